import { useMemo } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { fetchSubordinados } from '@/access/data/hierarchy';
import { isLeaderCargo } from '@/access/rules/cargos';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { fetchInChunks } from '@/shared/chunks';
import type { VendedorId } from '@/shared/ids';
import type { QueryLike } from '@/shared/queryLike';
import { type Team, type TeamPerson, teamOf } from '../rules/team';
import { useLeadershipView } from './LeadershipViewProvider';

const PERSON_COLUMNS = 'id, user_id, codigo, nome, email, celular, cargo, ativo';

async function fetchActivePerson(column: 'id' | 'user_id', id: string): Promise<TeamPerson | null> {
  const answer = await supabase
    .from('vendedores')
    .select(PERSON_COLUMNS)
    .eq(column, id as never)
    .eq('ativo', true)
    .maybeSingle();
  return dataOrThrow(answer) as unknown as TeamPerson | null;
}

/** The signed-in user's own active record, whoever is looked at. */
export function useMeuVendedor() {
  const { user } = useAuth();
  return useQuery({
    queryKey: ['meu-vendedor', user?.id],
    reads: ['vendedores'],
    queryFn: () => fetchActivePerson('user_id', user!.id),
    enabled: user !== null,
  });
}

/**
 * The leader whose team and whose own work the pages show and write. While somebody else is looked at, nobody
 * stands in for him: what is written then would be filed under the wrong person.
 */
export function useCurrentLeader() {
  const { selectedLeader, isViewingAs, canViewAs } = useLeadershipView();
  const own = useMeuVendedor();
  const selected = useQuery({
    queryKey: ['vendedor-selecionado', selectedLeader?.id],
    reads: ['vendedores'],
    queryFn: () => fetchActivePerson('id', selectedLeader!.id),
    enabled: isViewingAs,
  });
  const query = isViewingAs ? selected : own;
  const lider = query.data ?? null;
  return {
    lider,
    supervisor: lider,
    vendedorId: lider?.id ?? null,
    isLideranca: isLeaderCargo(lider?.cargo),
    isLoading: query.isLoading,
    isViewingAs,
    canViewAs,
    selectedLeader,
    /** For `QueryState`: a leader who could not be read is not one who is missing. */
    query,
  };
}

async function fetchTeam(leaderId: VendedorId): Promise<TeamPerson[]> {
  const people = await fetchInChunks(await fetchSubordinados(leaderId), async (ids) =>
    dataOrThrow(await supabase.from('vendedores').select(PERSON_COLUMNS).in('id', ids)),
  );
  return people as unknown as TeamPerson[];
}

const emptyTeam = teamOf([]);

/** Everybody below the current leader, at every level. */
export function useLeadershipTeam(): Team & { isLoading: boolean; query: QueryLike<Team> } {
  const leader = useCurrentLeader();
  const { vendedorId } = leader;
  const people = useQuery({
    queryKey: ['subordinados-hierarquia', vendedorId],
    reads: ['vendedores', 'hierarquia_comercial'],
    queryFn: () => fetchTeam(vendedorId!),
    enabled: vendedorId !== null,
  });
  const team = useMemo(() => people.data && teamOf(people.data), [people.data]);
  // Without a leader there is no team, unless it is the leader who could not be read.
  const query: QueryLike<Team> = vendedorId
    ? { ...people, data: team }
    : { ...leader.query, data: leader.query.data === null ? emptyTeam : undefined };
  return {
    ...(team ?? emptyTeam),
    isLoading: leader.isLoading || people.isLoading,
    query,
  };
}
