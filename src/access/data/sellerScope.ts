import type { UseQueryResult } from '@tanstack/react-query';
import type { LoginId, VendedorId } from '@/shared/ids';
import { isLeaderCargo } from '../rules/cargos';
import { useAuth } from './AuthProvider';
import { fetchCurrentUserId } from './currentUser';
import { fetchTeamIds } from './hierarchy';
import { fetchCargoOf, hasRole, type MeuCargo, useIsAdmin, useMeuCargo } from './roles';

/** Through whose eyes the screens look: the signed-in user's, or those of the one who is simulated. */
export type SellerReader = { isAdmin: boolean; me: Pick<MeuCargo, 'id' | 'cargo'> | null };

/** Whose orders and customers somebody sees: `null` is everybody's, an empty list nobody's. */
export type SellerScope = VendedorId[] | null;

/** An administrator sees all, a leader the team, everybody else the own. A failed read fails the caller. */
export async function fetchSellerScope({ isAdmin, me }: SellerReader): Promise<SellerScope> {
  if (isAdmin) return null;
  return me ? fetchTeamIds(me) : [];
}

export const fetchSellerReader = async (loginId: LoginId, isAdmin: boolean): Promise<SellerReader> => ({
  isAdmin,
  me: isAdmin ? null : await fetchCargoOf(loginId),
});

/** Whose sales count towards somebody's goal: who sells has one of his own, also as an administrator. */
export async function fetchGoalScope(loginId: LoginId): Promise<SellerScope> {
  const me = await fetchCargoOf(loginId);
  return fetchSellerScope({ isAdmin: !me && (await hasRole(loginId, 'admin')), me });
}

/** Whose recommended actions the signed-in user sees. A simulation doesn't change it. */
export async function fetchActionScope(): Promise<SellerScope> {
  const userId = await fetchCurrentUserId();
  const [isAdmin, me] = await Promise.all([hasRole(userId, 'admin'), fetchCargoOf(userId)]);
  return fetchSellerScope({ isAdmin, me });
}

type Answer = Pick<UseQueryResult, 'data' | 'isError'>;

/** A query that waits for others has failed when one of them has; it would otherwise seem to load for ever. */
export function unlessFailed<T>(needed: readonly Answer[], query: UseQueryResult<T>): UseQueryResult<T> {
  const failed = needed.find(({ data, isError }) => data === undefined && isError);
  return failed ? (failed as UseQueryResult<never>) : query;
}

/** Who reads, once all of it is known; `key` belongs into the key of every query that goes by it. */
export function useSellerReader() {
  const { user } = useAuth();
  const admin = useIsAdmin();
  const cargo = useMeuCargo();
  const isAdmin = admin.data === true;
  // Administrators see all, whoever they are: they wait for no salesperson's record, which most of them lack.
  const needed = isAdmin ? [admin] : [admin, cargo];
  const isKnown = user !== null && needed.every(({ data }) => data !== undefined);
  const reader: SellerReader = { isAdmin, me: isAdmin ? null : (cargo.data ?? null) };
  const key = [user?.id, isAdmin, reader.me?.id ?? null, isLeaderCargo(reader.me?.cargo)] as const;
  const orFailure = <T>(query: UseQueryResult<T>) => unlessFailed(needed, query);
  return { isKnown, reader, key, orFailure };
}
