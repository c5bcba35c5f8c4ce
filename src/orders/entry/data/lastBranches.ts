/*
 * Reads the newest orders that have a branch and reduces them to the last branch of each customer,
 * plus the latest branch of all. An admin's read isn't narrowed to one seller, and the seller is
 * part of the query key, so the two results are cached apart.
 */
import { useIsAdmin, useMeuCargo } from '@/access/data/roles';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { VendedorId } from '@/shared/ids';
import type { Market } from '../rules/market';

/** Some weeks of somebody's orders: those of his customers are among them. */
const READ_ORDERS = 300;

async function fetchLastBranches(seller: VendedorId | null): Promise<NonNullable<Market['lastBranches']>> {
  let read = supabase.from('pedidos').select('cliente_id, filial_id').not('filial_id', 'is', null);
  if (seller) read = read.eq('vendedor_id', seller);
  const orders = dataOrThrow(
    await read.order('data_pedido', { ascending: false }).order('id').limit(READ_ORDERS),
  );
  const byCustomer: Record<string, string> = {};
  // Orders come newest first and `??=` keeps the first branch seen: for a customer with B2 today
  // and B1 last week, B2 stays.
  for (const { cliente_id, filial_id } of orders) if (cliente_id) byCustomer[cliente_id] ??= filial_id!;
  return { byCustomer, latest: orders[0]?.filial_id ?? null };
}

/** From which branch customers were last sold to. */
export function useLastBranches() {
  const isAdmin = useIsAdmin().data;
  const cargo = useMeuCargo();
  const seller = isAdmin ? null : (cargo.data?.id ?? null);
  return useQuery({
    queryKey: ['ultimas-filiais', seller],
    reads: ['pedidos'],
    queryFn: () => fetchLastBranches(seller),
    enabled: isAdmin !== undefined && cargo.data !== undefined,
    staleTime: 30 * 60_000,
  });
}
