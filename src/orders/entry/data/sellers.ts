/*
 * Looks up which sellers an order can belong to and which customers a seller serves. The two hooks
 * cache their answers for five minutes; the customers' ids go through a fetch that can fall back
 * on rows saved on the device, and end as a set for the market rules. The look-up of a customer's
 * seller stands apart: it asks the backend anew at each call and keeps nothing.
 */
import { useMemo } from 'react';
import { dataOrNone, dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import type { VendedorId } from '@/shared/ids';
import type { Market } from '../rules/market';

/** The salespeople among whom an administrator chooses. */
export const useVendedoresAtivosPedido = (enabled: boolean) =>
  useQuery({
    queryKey: ['vendedores-ativos-pedido'],
    reads: ['vendedores'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vendedores')
          .select('id, codigo, nome')
          .eq('ativo', true)
          .order('nome')
          .order('id'),
      ),
    enabled,
    staleTime: 5 * 60_000,
  });

type Link = { cliente_id: string; vendedor_id: VendedorId; ativo: boolean | null };

export async function fetchServedOnline(sellerId: VendedorId): Promise<string[]> {
  // Pages are cut by position, so the fixed order keeps a customer from being repeated or skipped
  // between two of them.
  const links = await fetchAllPages<Pick<Link, 'cliente_id'>>((from, to) =>
    supabase
      .from('clientes_vendedores')
      .select('cliente_id')
      .eq('vendedor_id', sellerId)
      .eq('ativo', true)
      .order('cliente_id')
      .range(from, to),
  );
  return links.map((link) => link.cliente_id);
}

const fetchServed = (sellerId: VendedorId) =>
  fetchOrReadSaved(
    () => fetchServedOnline(sellerId),
    async () => {
      const links = await readCatalogTable<Link>('clientes_vendedores');
      // The saved table holds other sellers' links too. A link whose `ativo` is null counts as
      // served here; only false drops it.
      const own = links.filter(({ vendedor_id, ativo }) => vendedor_id === sellerId && ativo !== false);
      return own.map((link) => link.cliente_id);
    },
  );

/** The user as a salesperson, with the customers whom he serves. */
export function useOwnSeller(sellerId: VendedorId | undefined): Market['ownSeller'] {
  const { data: served } = useQuery({
    queryKey: ['clientes-do-vendedor-no-pedido', sellerId],
    reads: ['clientes_vendedores'],
    // `enabled` holds the query back until there is a seller, which is what the `!` relies on.
    queryFn: () => fetchServed(sellerId!),
    enabled: sellerId !== undefined,
    staleTime: 5 * 60_000,
  });
  // Null means not known yet, while a seller without customers gets an empty set. The memo keeps
  // the same set between renders until the seller or the list changes.
  return useMemo(
    () => (sellerId && served ? { id: sellerId, customers: new Set(served) } : null),
    [sellerId, served],
  );
}

/** Who looks after a customer whose row on the form names nobody. A failed look-up finds nobody either. */
export async function findCustomerSeller(customerId: string): Promise<VendedorId | null> {
  const customer = dataOrNone(
    await supabase.from('clientes').select('vendedor_id').eq('id', customerId).maybeSingle(),
  );
  // The seller on the customer's own row wins; the links are asked only when that row is missing,
  // unread or names nobody.
  if (customer?.vendedor_id) return customer.vendedor_id;
  // Of several active links the oldest counts: with one from March and one from May, March's
  // seller is returned. Without the limit, `maybeSingle` would answer two rows with an error.
  const link = dataOrNone(
    await supabase
      .from('clientes_vendedores')
      .select('vendedor_id')
      .eq('cliente_id', customerId)
      .eq('ativo', true)
      .order('data_vinculo')
      .limit(1)
      .maybeSingle(),
  );
  return link?.vendedor_id ?? null;
}
