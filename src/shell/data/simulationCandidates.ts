import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { candidatesOf } from '../rules/simulationCandidates';

async function fetchCandidates(tenantId: string) {
  const members = dataOrThrow(
    await supabase
      .from('tenant_members')
      .select('user_id, ativo')
      .eq('tenant_id', tenantId)
      .eq('ativo', true),
  );
  const userIds = members.flatMap(({ user_id }) => (user_id ? [user_id] : []));
  if (userIds.length === 0) return [];
  // Names are a help, not a condition: without them a member is still listed.
  const [profiles, vendedores] = await Promise.all([
    supabase.from('profiles').select('id, nome, email, ativo').in('id', userIds),
    supabase.from('vendedores').select('user_id, codigo, cargo, nome').in('user_id', userIds),
  ]);
  return candidatesOf(userIds, profiles.data ?? [], vendedores.data ?? []);
}

export function useSimulationCandidates(enabled: boolean) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['simulacao-usuarios-tenant', tenantId],
    reads: ['profiles', 'tenant_members', 'vendedores'],
    enabled: enabled && Boolean(tenantId),
    queryFn: () => fetchCandidates(tenantId as string),
  });
}
