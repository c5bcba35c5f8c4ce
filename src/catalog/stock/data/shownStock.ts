import { type OwnOrder, useWithOwnOrders } from '@/offline/outbox/ownOrders';
import { isDraftOrder } from '@/offline/rules/storedRecords';
import { piecesOf } from '@/shared/orderFigures';
import { toNumber } from '@/shared/toNumber';
import { useProdutos } from '../../products/data/products';
import type { Product } from '../../products/rules/product';

function lessOwnOrders(products: Product[], orders: readonly OwnOrder[]): Product[] {
  const sold = new Map<unknown, number>();
  for (const item of orders.filter((order) => !isDraftOrder(order)).flatMap(({ itens }) => itens)) {
    sold.set(item.produto_id, (sold.get(item.produto_id) ?? 0) + piecesOf(item));
  }
  return products.map((product) =>
    sold.has(product.id) && product.estoque_disponivel !== null
      ? { ...product, estoque_disponivel: toNumber(product.estoque_disponivel) - sold.get(product.id)! }
      : product,
  );
}

/**
 * What can still be sold: without what waits on this device to be sent. Whoever may correct the stock sees and writes
 * the backend's own figure.
 */
export const useShownStock = (mayCorrect: boolean) =>
  useWithOwnOrders(useProdutos(), lessOwnOrders, !mayCorrect);
