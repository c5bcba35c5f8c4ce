/*
 * Reads the shops of the current tenant, totals their orders and switches a shop on or off. Both
 * queries carry the tenant's id in their key and wait until it is known. The switch names
 * 'vitrines' as changed, the same table the list declares among its reads.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

/**
 * The joined customer is null when the shop's row comes without one, so readers must allow for
 * that.
 */
export type TenantVitrine = Row<'vitrines'> & {
  clientes: { razao_social: string; nome_fantasia: string | null; codigo: string | null } | null;
};

export function useTenantVitrines() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['admin-vitrines', tenantId],
    reads: ['vitrines', 'clientes'],
    // The id settles the order of shops created at the same moment. The tenant's id cannot be null
    // here, as the query is disabled until then.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vitrines')
          .select('*, clientes(razao_social, nome_fantasia, codigo)')
          .eq('tenant_id', tenantId!)
          .order('created_at', { ascending: false })
          .order('id'),
      ) as TenantVitrine[],
    enabled: tenantId !== null,
  });
}

/** What all shops of the company have sold; what was called off counts nowhere. */
export function useVitrineSales() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['admin-vitrines-stats', tenantId],
    reads: ['vitrine_pedidos'],
    // Adds up in the browser: orders of 50 and 30 give 2 and 80, no orders give 0 and 0.
    queryFn: async () => {
      const orders = dataOrThrow(
        await supabase
          .from('vitrine_pedidos')
          .select('id, total')
          .eq('tenant_id', tenantId!)
          .neq('status', 'cancelado')
          .order('id'),
      );
      return {
        totalPedidos: orders.length,
        faturamento: orders.reduce((sum, { total }) => sum + total, 0),
      };
    },
    enabled: tenantId !== null,
  });
}

export const useSwitchVitrine = () =>
  useWrite({
    write: ({ id, ativo }: { id: string; ativo: boolean }) => updateRow('vitrines', id, { ativo }),
    failureTitle: 'Erro ao atualizar',
    changes: ['vitrines'],
  });
