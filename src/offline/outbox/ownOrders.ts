import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { useQuery } from '@/backend/queries';
import { mayHaveArrived, type OrderOutboxEntry, unknownAt } from '../rules/storedRecords';
import { readCatalogRows } from '../store/catalogRows';
import { listRecentOwnOrders, lookForUnansweredOrders } from './orderOutbox';
import { OWN_WORK } from './ownWork';

/** An order that this device has taken, whether or not it has arrived, with the customer as the catalog knows it. */
export type OwnOrder = OrderOutboxEntry & { cliente: object | null };

async function readOwnOrders(): Promise<OwnOrder[]> {
  const orders = await listRecentOwnOrders();
  const ids = [...new Set(orders.map(({ pedido }) => String(pedido.cliente_id)))];
  const customers = new Map(
    (await readCatalogRows<{ id: string }>('clientes', ids)).map((row) => [row.id, row]),
  );
  return orders.map((order) => ({
    ...order,
    cliente: customers.get(String(order.pedido.cliente_id)) ?? null,
  }));
}

const NONE: OwnOrder[] = [];

const useOwnOrders = () =>
  useQuery({
    queryKey: [OWN_WORK, 'pedidos'],
    // Read from the device alone.
    reads: [],
    meta: { keptOnDevice: false },
    queryFn: readOwnOrders,
    networkMode: 'always',
    staleTime: Infinity,
  }).data ?? NONE;

/**
 * Lays over an answer of the server what this device has sold since, so that a lost signal hides no order from the one
 * who took it. What the server gave is stored as it came. `lay` is the same function with every drawing.
 */
export function useWithOwnOrders<T>(
  query: UseQueryResult<T>,
  lay: (data: T, orders: readonly OwnOrder[]) => T,
  isOwn = true,
): UseQueryResult<T> {
  const orders = useOwnOrders();
  const { data, dataUpdatedAt } = query;
  // An answer that is newer than an unanswered attempt may hold the order or not: only the backend can tell.
  const isInDoubt = orders.some((order) => mayHaveArrived(order) && order.triedAt![0]! < dataUpdatedAt);
  const doubtedAnswer = isInDoubt ? dataUpdatedAt : null;
  useEffect(() => {
    if (doubtedAnswer !== null) lookForUnansweredOrders().catch(console.warn);
  }, [doubtedAnswer]);
  const laid = useMemo(() => {
    const unknown = isOwn ? unknownAt(orders, dataUpdatedAt) : NONE;
    return data === undefined || unknown.length === 0 ? data : lay(data, unknown);
  }, [data, dataUpdatedAt, orders, isOwn, lay]);
  return laid === data ? query : ({ ...query, data: laid } as UseQueryResult<T>);
}
