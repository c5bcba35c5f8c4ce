/*
 * Changes some of a tenant's permitted modules and leaves the rest as stored. mergeModulos reads
 * the current map, lays the patch over it and writes it back; useMergeModulos wraps that for
 * components and refreshes what they show.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useTenant } from '@/access/data/TenantProvider';
import type { ModulosPermitidos } from '@/access/rules/modulos';
import { dataOrThrow, supabase } from '@/backend/client';
import { updateRow } from '@/backend/rowWrites';
import type { Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { changedColumns } from '@/shared/changedColumns';

/** Into the map as it is stored now: the platform may have changed other modules since this page was opened. */
export async function mergeModulos(tenantId: string | null, patch: ModulosPermitidos) {
  if (!tenantId) throw new Error('Sem tenant');
  const { modulos_permitidos } = dataOrThrow(
    await supabase.from('tenants').select('modulos_permitidos').eq('id', tenantId).single(),
  );
  // The patch is spread last and so wins: { b2b: false, estoque: true } with { estoque: false }
  // gives both as false. A null map spreads to nothing, leaving just the patch.
  const merged = { ...(modulos_permitidos as ModulosPermitidos | null), ...patch };
  await updateRow(
    'tenants',
    tenantId,
    changedColumns({ modulos_permitidos }, { modulos_permitidos: merged }) as Update<'tenants'>,
  );
}

export function useMergeModulos() {
  const { tenantId, refetch } = useTenant();
  const queryClient = useQueryClient();
  return useWrite({
    write: async (patch: ModulosPermitidos) => {
      await mergeModulos(tenantId, patch);
      // Awaited, so the write isn't finished until the tenant has been read again. The wider
      // refresh after it runs on its own and holds nobody up.
      await refetch();
      void queryClient.invalidateQueries();
    },
    success: 'Configuração atualizada',
    changes: ['tenants'],
  });
}
