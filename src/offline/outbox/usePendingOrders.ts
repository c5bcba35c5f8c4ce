/*
 * Keeps the unsent orders and the last flush in React state. Each signal from the outbox makes the
 * first hook read orders, count and names again; the second takes the record that its subscription
 * hands over.
 */
import { useCallback, useEffect, useState } from 'react';
import type { OrderOutboxEntry } from '../rules/storedRecords';
import { namesFrom, type OrderNames, readOrderNames } from './orderNames';
import { countPendingOutboxOrders, listUnsentOutboxOrders, subscribePendingOrderCount } from './orderOutbox';
import { type OutboxFlushRecord, readLastOutboxFlush, subscribeOutboxFlush } from './outboxFlushes';

type PendingOrders = { orders: OrderOutboxEntry[]; count: number; names: OrderNames };
const NO_NAMES = namesFrom([], []);

/** The signed-in user's orders that the backend doesn't have yet, oldest first. */
export function usePendingOrders() {
  const [pending, setPending] = useState<PendingOrders>({ orders: [], count: 0, names: NO_NAMES });
  const refresh = useCallback(async () => {
    try {
      const [orders, count] = await Promise.all([listUnsentOutboxOrders(), countPendingOutboxOrders()]);
      // Names are an extra: if they can't be read, the orders still appear, with `NO_NAMES`.
      const names = await readOrderNames(orders).catch(() => NO_NAMES);
      // Set in one go, so no render mixes the orders of one reading with the count of another.
      setPending({ orders, count, names });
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
  // Passed uncalled: React calls it for the initial state only.
  const [record, setRecord] = useState(readLastOutboxFlush);
  useEffect(() => subscribeOutboxFlush(setRecord), []);
  return record;
}
