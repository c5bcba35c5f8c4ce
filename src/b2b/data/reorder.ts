/*
 * Buys a past order again. The order's lines are read first, then their products for this
 * customer, and `reorder` decides what can still be bought before anything goes into the cart. A
 * notice tells how it ended, also on failure, so a caller has no promise to wait for or catch.
 */
import { useState } from 'react';
import { showTitledNotice } from '@/shared/notices';
import { reorder, reorderedText } from '../rules/history';
import { useB2BCart } from './B2BCartProvider';
import { fetchPortalProducts } from './catalog';
import { fetchB2BOrderItems } from './orders';

/** Puts a past order into the cart again, at today's prices. */
export function useReorder(clienteId: string | null) {
  const { addItem } = useB2BCart();
  const [runningFor, setRunningFor] = useState<string | null>(null);

  async function run(orderId: string) {
    // Without a customer there are no prices to ask for, and further calls are dropped while an
    // order is loading.
    if (!clienteId || runningFor) return;
    setRunningFor(orderId);
    try {
      const items = await fetchB2BOrderItems(orderId);
      const ids = new Set(items.flatMap(({ produto_id }) => produto_id ?? []));
      // Both reads come before the first `addItem`, so a failed one leaves the cart as it was.
      const added = reorder(items, await fetchPortalProducts(clienteId, [...ids]));
      for (const item of added) addItem(item);
      showTitledNotice({
        title: added.length > 0 ? 'Itens adicionados ao carrinho' : 'Nada foi adicionado ao carrinho',
        description: reorderedText(added.length, items),
      });
    } catch {
      showTitledNotice({
        title: 'Erro',
        description: 'Não foi possível carregar os itens do pedido.',
        variant: 'destructive',
      });
    } finally {
      setRunningFor(null);
    }
  }
  return { reorder: (orderId: string) => void run(orderId), runningFor };
}
