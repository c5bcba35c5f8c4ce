import { useCallback, useEffect, useState } from 'react';
import type { OrderOutboxEntry } from '../rules/storedRecords';
import { countPendingOutboxOrders, listUnsentOutboxOrders, subscribePendingOrderCount } from './orderOutbox';
import { type OutboxFlushRecord, readLastOutboxFlush, subscribeOutboxFlush } from './outboxFlushes';

/** The signed-in user's orders that the backend doesn't have yet, oldest first. */
export function usePendingOrders() {
  const [pending, setPending] = useState<{ orders: OrderOutboxEntry[]; count: number }>({
    orders: [],
    count: 0,
  });
  const refresh = useCallback(async () => {
    try {
      const [orders, count] = await Promise.all([listUnsentOutboxOrders(), countPendingOutboxOrders()]);
      setPending({ orders, count });
    } catch (error) {
      // What was shown stays: the orders are there, only their list could not be read.
      console.warn('[pedidoOutbox] Leitura dos pedidos pendentes falhou:', error);
    }
  }, []);
  useEffect(() => {
    void refresh();
    return subscribePendingOrderCount(() => void refresh());
  }, [refresh]);
  return { ...pending, refresh };
}

export function useLastOutboxFlush(): OutboxFlushRecord | null {
  const [record, setRecord] = useState(readLastOutboxFlush);
  useEffect(() => subscribeOutboxFlush(setRecord), []);
  return record;
}
