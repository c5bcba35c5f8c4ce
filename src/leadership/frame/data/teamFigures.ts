import { useQuery } from '@/backend/queries';
import type { TableName } from '@/backend/tableEffects';
import type { VendedorId } from '@/shared/ids';
import type { QueryLike } from '@/shared/queryLike';
import type { Team } from '../rules/team';
import { useLeadershipTeam } from './leader';

const FRESH_MS = 15 * 60_000;
const KEPT_MS = 60 * 60_000;

/** Days go to the backend as days, with the clock by which they begin. */
export const deviceZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone;

type Options<Sums, Figures> = {
  /** Besides the team: the days that the figures are of. */
  queryKey: readonly [name: string, ...days: string[]];
  reads: readonly TableName[];
  read: (vendedorIds: VendedorId[]) => Promise<Sums>;
  /** Keep it the same function, or it is run with every drawing. */
  select: (sums: Sums) => Figures;
  /** Of a team without anybody. */
  none: Sums;
  keptOnDevice?: false;
  /** Figures of what was done, which whoever was switched off has done all the same. */
  withFormer?: boolean;
};

/** Figures of the current leader's team. Where the team itself is missing, they fail or wait with it. */
export function useTeamFigures<Sums, Figures>({
  queryKey: [name, ...days],
  reads,
  read,
  select,
  none,
  keptOnDevice,
  withFormer,
}: Options<Sums, Figures>): QueryLike<Figures> {
  const team = useLeadershipTeam();
  const { vendedorIds } = withFormer ? team.comDesligados : team;
  const figures = useQuery({
    queryKey: [name, vendedorIds, ...days],
    reads,
    queryFn: () => read(vendedorIds),
    select,
    enabled: vendedorIds.length > 0,
    staleTime: FRESH_MS,
    gcTime: KEPT_MS,
    meta: { keptOnDevice },
  });
  return vendedorIds.length > 0 ? figures : withoutTeam(team.query, () => select(none));
}

const withoutTeam = <Figures>(team: QueryLike<Team>, figures: () => Figures): QueryLike<Figures> => ({
  ...team,
  data: team.data && figures(),
});
