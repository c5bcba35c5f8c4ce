import { fetchTeamIds } from '@/access/data/hierarchy';
import { fetchCargoOf } from '@/access/data/roles';
import type { LoginId, VendedorId } from '@/shared/ids';

/** Whose orders and customers a person sees: `null` is everybody's, an empty list nobody's. */
export async function fetchOrderScope(userId: LoginId, seesAll: boolean): Promise<VendedorId[] | null> {
  if (seesAll) return null;
  const vendedor = await fetchCargoOf(userId);
  return vendedor ? fetchTeamIds(vendedor) : [];
}
