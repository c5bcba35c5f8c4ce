import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';

/** Everybody of the sales team with a login, who could be named as a viewer. */
export function useViewers() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['bi-viewers', tenantId],
    reads: ['vendedores'],
    enabled: !!tenantId,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vendedores')
          .select('user_id, nome, email, cargo')
          .eq('tenant_id', tenantId!)
          .not('user_id', 'is', null)
          .order('nome')
          .order('id'),
      ),
  });
}
