/*
 * Collects the users that can be simulated: the active members of the tenant, with names and
 * seller data added where they can be read. The membership list comes first because its ids drive
 * the other two reads, and `candidatesOf` joins the three.
 */
import { fetchProfiles } from '@/access/data/profiles';
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, readOrNone, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { fetchInChunks } from '@/shared/chunks';
import { asLoginId } from '@/shared/ids';
import { candidatesOf } from '../rules/simulationCandidates';

async function fetchCandidates(tenantId: string) {
  // The one read that must succeed; its error reaches the query and becomes `isError` for the
  // picker.
  const members = dataOrThrow(
    await supabase
      .from('tenant_members')
      .select('user_id, ativo')
      .eq('tenant_id', tenantId)
      .eq('ativo', true),
  );
  // Drops memberships that have no user id.
  const userIds = members.flatMap(({ user_id }) => (user_id ? [user_id] : []));
  // Names are a help, not a condition: without them a member is still listed.
  const [profiles, vendedores] = await Promise.all([
    readOrNone(fetchProfiles(userIds), []),
    readOrNone(
      fetchInChunks(userIds, async (ids) =>
        dataOrThrow(
          await supabase
            .from('vendedores')
            .select('user_id, codigo, cargo, nome')
            .in('user_id', ids.map(asLoginId)),
        ),
      ),
      [],
    ),
  ]);
  return candidatesOf(userIds, profiles, vendedores);
}

/**
 * The caller holds the read back through `enabled`; it also waits for a tenant, which is what
 * makes the cast below hold.
 */
export function useSimulationCandidates(enabled: boolean) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['simulacao-usuarios-tenant', tenantId],
    reads: ['profiles', 'tenant_members', 'vendedores'],
    enabled: enabled && Boolean(tenantId),
    queryFn: () => fetchCandidates(tenantId as string),
  });
}
