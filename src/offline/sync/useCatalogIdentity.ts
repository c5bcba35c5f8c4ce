import { useIsAdmin, useMeuCargo } from '@/access/data/roles';
import type { VendedorId } from '@/shared/ids';
import { queryClient } from '../queries/queryClient';
import type { CatalogIdentity } from '../rules/bootPath';

/** The salesperson's record as the role queries know it; null while either is still on its way. */
export function useCatalogIdentity(): CatalogIdentity | null {
  const cargo = useMeuCargo();
  const admin = useIsAdmin();
  const isLoaded = (query: { isFetched: boolean; data: unknown }) =>
    query.isFetched || query.data !== undefined;
  if (!isLoaded(cargo) || !isLoaded(admin)) return null;
  return {
    vendedorId: cargo.data?.id ?? null,
    cargo: cargo.data?.cargo ?? null,
    isAdmin: Boolean(admin.data),
  };
}

/** A second look before the user is told that their salesperson record is missing. */
export async function askIdentityAgain(userId: string): Promise<CatalogIdentity> {
  await Promise.allSettled([
    queryClient.refetchQueries({ queryKey: ['meu-cargo', userId] }),
    queryClient.refetchQueries({ queryKey: ['is-admin', userId] }),
  ]);
  const seller = queryClient.getQueryData<{ id: VendedorId; cargo: string | null } | null>([
    'meu-cargo',
    userId,
    null,
  ]);
  return {
    vendedorId: seller?.id ?? null,
    cargo: seller?.cargo ?? null,
    isAdmin: Boolean(queryClient.getQueryData(['is-admin', userId])),
  };
}
