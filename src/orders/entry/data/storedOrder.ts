/*
 * Reads a stored order in two halves, its head and its lines, each with a query that goes to the
 * backend. For the head, and for lines that are only looked at, a second reader supplies what the
 * device holds, and reports its age through `tellAge` where that is known. `orderItemsQuery` has
 * no such second reader, so its failure reaches the caller. Rows from either source go through
 * `toOrderHead` or `toOrderItem` or come from saved results, so that screens get one shape.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions, useQuery } from '@/backend/queries';
import { readOrderNames } from '@/offline/outbox/orderNames';
import { listOutboxOrders } from '@/offline/outbox/orderOutbox';
import { fetchOrReadSaved, type TellAge } from '@/offline/queries/fetchOrReadSaved';
import { savedResults } from '@/offline/queries/queryClient';
import { readCatalogTable } from '@/offline/store/catalogRows';
import {
  HEAD_COLUMNS,
  LINE_COLUMNS,
  type OrderHead,
  type OrderItemRow,
  toOrderHead,
  toOrderItem,
} from './orderRows';
import { findRecentOrder } from './recentOrders';

/**
 * An id that matches no row gives null, while a failed request throws; callers can tell a missing
 * order from an unread one.
 */
async function fetchOrderDetails(orderId: string): Promise<OrderHead | null> {
  const { data, error } = await supabase.from('pedidos').select(HEAD_COLUMNS).eq('id', orderId).maybeSingle();
  if (error) throw error;
  return data && toOrderHead(data);
}

/**
 * Throws rather than giving null, because null from the backend read means that there is no such
 * order.
 */
async function readSavedDetails(orderId: string, tellAge: TellAge): Promise<OrderHead> {
  const saved = await findRecentOrder(orderId);
  if (!saved) throw new Error('Sem conexão e sem dados em cache');
  tellAge(saved.at);
  return saved.head;
}

export const orderDetailsQuery = (orderId: string | null | undefined) =>
  queryOptions({
    queryKey: ['order-details', orderId],
    reads: ['clientes', 'pedidos'],
    queryFn: () =>
      orderId
        ? fetchOrReadSaved<OrderHead | null>(
            () => fetchOrderDetails(orderId),
            (tellAge) => readSavedDetails(orderId, tellAge),
            // Not where the line is merely slow: whoever changes the order needs it as it stands now.
            () => false,
          )
        : null,
    enabled: !!orderId,
  });
export const useOrderDetails = (orderId: string | null | undefined) => useQuery(orderDetailsQuery(orderId));

/**
 * Lines written at the same moment share `created_at`; the second sort by `id` keeps their order
 * the same from one read to the next.
 */
async function fetchOrderItems(orderId: string): Promise<OrderItemRow[]> {
  const rows = dataOrThrow(
    await supabase
      .from('itens_pedido')
      .select(LINE_COLUMNS)
      .eq('pedido_id', orderId)
      .order('created_at')
      .order('id'),
  );
  return rows.map(toOrderItem);
}

/** The lines as they were last read, or as this device sent them. */
export async function readSavedItems(orderId: string, tellAge?: TellAge): Promise<OrderItemRow[]> {
  // This key must stay equal to the one in `orderItemsQuery`, or lines that were already shown are
  // not found here.
  const [shown] = savedResults<OrderItemRow[]>(['order-items', orderId], { exact: true });
  const recent = await findRecentOrder(orderId);
  // The younger copy wins, and a tie goes to the shown one: shown at 100 and recent at 120 gives
  // the recent lines. Without a recent order the comparison is with 0.
  const saved =
    shown && shown.at >= (recent?.at ?? 0) ? shown : recent && { data: recent.lines, at: recent.at };
  if (saved) {
    tellAge?.(saved.at);
    return saved.data;
  }
  // Last resort: the order as this device sent it, found by the id that the backend gave it. No
  // age is told on this path.
  const sent = (await listOutboxOrders('sent')).find(({ remoteId }) => remoteId === orderId);
  if (!sent) throw new Error('Os itens deste pedido não estão neste aparelho.');
  const [names, units] = await Promise.all([
    readOrderNames([sent]),
    readCatalogTable<{ id: string; codigo: string }>('unidades_medida'),
  ]);
  // A sent line has no backend id here, so one is made from order and position: the lines of order
  // p7 become p7:0 and p7:1.
  return sent.itens.map((item, index) =>
    toOrderItem({
      ...item,
      id: `${orderId}:${index}`,
      produto: names.productOf(item),
      unidade: units.find(({ id }) => id === item.unidade_id) ?? null,
    }),
  );
}

export const orderItemsQuery = (orderId: string | null | undefined) =>
  queryOptions({
    queryKey: ['order-items', orderId],
    reads: ['itens_pedido', 'produtos', 'unidades_medida'],
    queryFn: () => (orderId ? fetchOrderItems(orderId) : []),
    enabled: !!orderId,
  });

/** To look at, also without a network. Whoever changes the order needs its lines as they stand now. */
export const useOrderItems = (orderId: string) =>
  useQuery({
    ...orderItemsQuery(orderId),
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchOrderItems(orderId),
        (tellAge) => readSavedItems(orderId, tellAge),
        () => true,
      ),
  });
