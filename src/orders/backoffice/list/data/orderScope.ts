import type { UseQueryResult } from '@tanstack/react-query';
import { useAuth } from '@/access/data/AuthProvider';
import { fetchTeamIds } from '@/access/data/hierarchy';
import { type MeuCargo, useIsAdmin, useMeuCargo } from '@/access/data/roles';
import { isLeaderCargo } from '@/access/rules/cargos';
import type { VendedorId } from '@/shared/ids';

export type OrderReader = { isAdmin: boolean; me: MeuCargo | null };

/** Whose orders a user follows. `null` sets no filter: row security alone decides. */
export async function resolveSellerScope({ isAdmin, me }: OrderReader): Promise<VendedorId[] | null> {
  return isAdmin || !me ? null : fetchTeamIds(me);
}

/** Who reads, once all of it is known. */
export function useOrderReader() {
  const { user } = useAuth();
  const admin = useIsAdmin();
  const cargo = useMeuCargo();
  const isKnown = user !== null && admin.data !== undefined && cargo.data !== undefined;
  const reader: OrderReader = { isAdmin: admin.data === true, me: cargo.data ?? null };
  const key = [user?.id, reader.isAdmin, reader.me?.id ?? null, isLeaderCargo(reader.me?.cargo)] as const;
  const failed = [admin, cargo].find((query) => query.data === undefined && query.isError);

  /** A list whose reader cannot be told has failed; it would otherwise seem to load for ever. */
  const orFailure = <T>(query: UseQueryResult<T>): UseQueryResult<T> =>
    failed ? (failed as UseQueryResult<never>) : query;
  return { isKnown, reader, key, orFailure };
}
