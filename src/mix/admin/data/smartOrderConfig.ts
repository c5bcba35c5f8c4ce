/*
 * Reads and saves the smart order settings of the current tenant, one row keyed by tenant_id. Both
 * hooks take the tenant from useTenantId, and the save names the table that the query reads.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { upsertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import type { SmartOrderSettings } from '../rules/smartOrderSettings';

export function useSmartOrderConfig() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['smart-order-config', tenantId],
    reads: ['smart_order_config'],
    enabled: Boolean(tenantId),
    // The query is disabled without a tenant, which is what allows tenantId! here. maybeSingle
    // gives null, not an error, when the tenant has no row.
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('smart_order_config').select('*').eq('tenant_id', tenantId!).maybeSingle(),
      ),
  });
}

export function useSaveSmartOrderConfig() {
  const tenantId = useTenantId();
  return useWrite({
    write: async (changes: Partial<SmartOrderSettings>) => {
      // Stops before the upsert, which needs tenant_id as its key.
      if (!tenantId) throw new Error('Tenant não encontrado');
      return upsertRow('smart_order_config', { tenant_id: tenantId, ...changes }, 'tenant_id');
    },
    success: 'Configurações salvas',
    failure: 'Erro ao salvar configurações',
    changes: ['smart_order_config'],
  });
}
