/*
 * Splits the cart into this shop's goods and the rest, and prices the first part from the shop's
 * current lists. Three queries are folded into one query-like object, so that a screen can treat
 * the priced cart as a single read.
 */
import type { Store } from '../data/shopRows';
import { useLojaProducts, useLojaPromotions } from '../data/store';
import { priceCart } from '../rules/cart';
import { useLojaCartContext } from './LojaCart';

/** What lies in the cart of this shop, at today's prices; goods of other shops are counted only. */
export function usePricedCart(store: Store) {
  const { items } = useLojaCartContext();
  const products = useLojaProducts(store.id);
  const { campanhas, combos, cupons } = useLojaPromotions(store.id);
  const own = items.filter(({ produto }) => produto.vitrine_id === store.id);
  // Coupons stay out because priceCart does not need them: if they fail, the list is empty and the
  // cart is still priced.
  const queries = [products, campanhas, combos];
  return {
    own,
    foreign: items.filter(({ produto }) => produto.vitrine_id !== store.id),
    totalItens: own.reduce((sum, { quantidade }) => sum + quantidade, 0),
    cupons: cupons.data ?? [],
    /** Without one of the lists no price is right. */
    query: {
      data:
        products.data && campanhas.data && combos.data
          ? priceCart(own, products.data, combos.data, campanhas.data)
          : undefined,
      error: queries.find(({ error }) => error)?.error ?? null,
      isError: queries.some(({ isError }) => isError),
      isFetching: queries.some(({ isFetching }) => isFetching),
      isPending: queries.some(({ isPending }) => isPending),
      dataUpdatedAt: products.dataUpdatedAt,
      fetchStatus: queries.find(({ fetchStatus }) => fetchStatus !== 'idle')?.fetchStatus ?? 'idle',
      // Coupons are fetched again too, although their state is not reported above.
      refetch: () => Promise.all([...queries, cupons].map((query) => query.refetch())),
    },
  };
}
