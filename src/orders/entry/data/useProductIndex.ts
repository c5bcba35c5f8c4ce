import { useMemo } from 'react';
import type { OrderDraft } from '../rules/draft';
import type { OrderProduct } from '../rules/market';
import { resolveTablePrice } from '../rules/pricing/tablePrice';
import { indexProducts } from '../rules/search/productSearch';

/** The products for sale at the order's prices, ready to be searched. */
export function useProductIndex(draft: OrderDraft, products: readonly OrderProduct[]) {
  const { priceTableId, market, followed } = draft;
  // biome-ignore lint/correctness/useExhaustiveDependencies: prices follow these, not every change of the draft
  return useMemo(
    () => indexProducts(products, (id, basePrice) => resolveTablePrice(draft, id, basePrice)),
    [products, priceTableId, market.prices, market.tables, followed.surcharge],
  );
}

/** The products of the bonus table; one that isn't in it has no price. */
export function useBonusProductIndex({ market }: OrderDraft, products: readonly OrderProduct[]) {
  const { bonusPrices } = market;
  return useMemo(
    () => indexProducts(products, (id) => Number(bonusPrices.get(id)?.preco ?? 0)),
    [products, bonusPrices],
  );
}
