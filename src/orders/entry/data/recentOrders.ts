import { fetchCargoOf } from '@/access/data/roles';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { findCopy, keepCopy } from '@/offline/queries/savedCopies';
import { queryCacheEra } from '@/offline/store/queryCache';
import { fetchInChunks } from '@/shared/chunks';
import { addDays, dateOfDay, todayKey } from '@/shared/dates';
import { groupBy } from '@/shared/groupBy';
import type { LoginId } from '@/shared/ids';
import {
  HEAD_COLUMNS,
  LINE_COLUMNS,
  type OrderHead,
  type OrderItemRow,
  toOrderHead,
  toOrderItem,
} from './orderRows';

const DAYS = 60;
/** Enough for "the same as last time" at every door; more would fill the phone. */
const MOST_ORDERS = 400;
/** What was written while the last reading was under way. */
const OVERLAP_MS = 10 * 60_000;

type Whole = { head: OrderHead; lines: OrderItemRow[] };
type RecentOrders = Record<string, Whole>;

const KEY = ['pedidos-inteiros'];

/** The own orders of the last weeks with their lines, to look at and to copy without a signal. Asks for changes only. */
export async function keepRecentOrderLines(login: LoginId): Promise<void> {
  const era = queryCacheEra();
  const me = await fetchCargoOf(login);
  if (!me) return;
  const known = await findCopy<RecentOrders>(KEY);
  const start = dateOfDay(addDays(todayKey(), -DAYS)).toISOString();
  const heads = await fetchAllPages(async (from, to) => {
    // A page that is cut short ends the reading.
    if (from >= MOST_ORDERS) return { data: [], error: null };
    let changed = supabase
      .from('pedidos')
      .select(HEAD_COLUMNS)
      .eq('vendedor_id', me.id)
      .gte('data_pedido', start);
    if (known) changed = changed.gte('updated_at', new Date(known.at - OVERLAP_MS).toISOString());
    return changed
      .order('data_pedido', { ascending: false })
      .order('id')
      .range(from, Math.min(to, MOST_ORDERS - 1));
  });
  const lines = await fetchInChunks(
    heads.map(({ id }) => id),
    (ids) =>
      fetchAllPages((from, to) =>
        supabase.from('itens_pedido').select(LINE_COLUMNS).in('pedido_id', ids).order('id').range(from, to),
      ),
  );
  const linesOf = groupBy(lines, ({ pedido_id }) => pedido_id);
  const changed = heads.map((head): [string, Whole] => [
    head.id,
    { head: toOrderHead(head), lines: (linesOf.get(head.id) ?? []).map(toOrderItem) },
  ]);
  const all = Object.entries({ ...known?.data, ...Object.fromEntries(changed) })
    .filter(([, { head }]) => head.data_pedido >= start)
    .sort(([, a], [, b]) => b.head.data_pedido.localeCompare(a.head.data_pedido))
    .slice(0, MOST_ORDERS);
  await keepCopy(KEY, Object.fromEntries(all), era);
}

export async function findRecentOrder(orderId: string): Promise<(Whole & { at: number }) | null> {
  const copy = await findCopy<RecentOrders>(KEY);
  const order = copy?.data[orderId];
  return order ? { ...order, at: copy.at } : null;
}
