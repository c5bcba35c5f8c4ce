/*
 * Turns orders and order lines into the figures shown about a customer: a year of buying with its
 * trend, the use of credit, and the products that bring in the most. The functions are pure and
 * take missing amounts as 0. Dates are handled in two ways: the summary turns them into times,
 * whereas the product ranking compares them as text.
 */
import { type DateLike, toDate } from '@/shared/dates';

export type PurchaseOrder = {
  id: string;
  numero: string | null;
  data_pedido: string | null;
  valor_total: number | null;
  status: string;
};

/**
 * A missing date becomes 0, the start of 1970, so such an order falls outside the twelve months
 * and loses to any later date when the last order is sought.
 */
const timeOf = (value: DateLike) => toDate(value)?.getTime() ?? 0;

/**
 * Works on a copy, so the caller's date is untouched. A day that the target month lacks rolls
 * over: twelve months before 29 February 2028 is 1 March 2027.
 */
export function monthsBefore(count: number, now = new Date()): Date {
  const date = new Date(now);
  date.setMonth(date.getMonth() - count);
  return date;
}

const monthName = new Intl.DateTimeFormat('pt-BR', { month: 'short' });
const sumOf = (values: readonly (number | null)[]) =>
  values.reduce<number>((sum, value) => sum + (value ?? 0), 0);

/** Twelve months of buying, the running one last; null for a customer who never bought. */
export function summarizePurchases(orders: readonly PurchaseOrder[], now = new Date()) {
  if (orders.length === 0) return null;
  // This window starts on the same day and time a year ago, while the months below are whole
  // calendar months. Seen from 20 May 2026, an order of 25 May 2025 is counted here but belongs to
  // none of the twelve, which begin with June.
  const since = monthsBefore(12, now).getTime();
  const recent = orders.filter(({ data_pedido }) => timeOf(data_pedido) >= since);
  const totalRecent = sumOf(recent.map(({ valor_total }) => valor_total));
  const monthlyData = Array.from({ length: 12 }, (_, index) => {
    // A negative month runs back into the year before: in May, month 4, index 0 gives 4 - 11 = -7,
    // which is June of last year. The end is the first of the next month and is itself excluded,
    // so no order falls into two months.
    const start = new Date(now.getFullYear(), now.getMonth() - 11 + index, 1);
    const end = new Date(now.getFullYear(), now.getMonth() - 10 + index, 1);
    const inMonth = orders.filter(({ data_pedido }) => {
      const time = timeOf(data_pedido);
      return time >= start.getTime() && time < end.getTime();
    });
    return {
      month: monthName.format(start).replace('.', ''),
      total: sumOf(inMonth.map(({ valor_total }) => valor_total)),
    };
  });
  const totals = monthlyData.map(({ total }) => total);
  const prev6 = sumOf(totals.slice(0, 6));
  const last6 = sumOf(totals.slice(6));
  // The last order is sought among all orders, not just the recent ones; on equal times the one
  // earlier in the list stays. An older half of 0 gives a trend of 0, as there is nothing to
  // divide by.
  return {
    pedidosCount: recent.length,
    ticketMedio: recent.length > 0 ? totalRecent / recent.length : 0,
    lastPedido: orders.reduce((last, order) =>
      timeOf(order.data_pedido) > timeOf(last.data_pedido) ? order : last,
    ),
    monthlyData,
    trend: prev6 === 0 ? 0 : ((last6 - prev6) / prev6) * 100,
  };
}

type Credit = { status: string | null; limite_credito: number | null; saldo_devedor: number | null };

const HIGH_USAGE_PERCENT = 80;

export function creditOf({ status, limite_credito, saldo_devedor }: Credit) {
  const limit = limite_credito ?? 0;
  const owed = saldo_devedor ?? 0;
  // Without a limit the usage is 0 whatever is owed. A blocked customer keeps the real usage and
  // isHigh beside the blocked state.
  const usage = limit > 0 ? (owed / limit) * 100 : 0;
  const isHigh = usage >= HIGH_USAGE_PERCENT;
  const state =
    status === 'bloqueado'
      ? ({ label: 'Bloqueado', tone: 'danger' } as const)
      : isHigh
        ? ({ label: 'Atenção', tone: 'warning' } as const)
        : ({ label: 'Liberado', tone: 'success' } as const);
  return { limit, owed, usage, isHigh, state };
}

/** One line of an order, or of the history that came from the ERP. */
export type PurchaseLine = {
  /** What makes it the same product. */
  id: string;
  codigo: string;
  nome?: string;
  quantity: number | null;
  total: number | null;
  price: number | null;
  date: string | null;
};

const MOST_PRODUCTS = 10;

/** What is bought for the most money, each at the price of its newest purchase. */
export function topProducts(lines: readonly PurchaseLine[]) {
  const found = new Map<string, PurchaseLine & { quantity: number; total: number }>();
  for (const line of lines) {
    const known = found.get(line.id);
    // Dates compare as text, which follows time as long as they are written year first, as in
    // '2026-03-01'. A missing date counts as oldest, and on a tie the line already held stays.
    const newest = known && (known.date ?? '') >= (line.date ?? '') ? known : line;
    // The newest line supplies price and names, then the sums replace its own quantity and total.
    // Totals of 10, 90 and 5 become 105, while the price stays that of the newest line.
    found.set(line.id, {
      ...newest,
      quantity: (known?.quantity ?? 0) + (line.quantity ?? 0),
      total: (known?.total ?? 0) + (line.total ?? 0),
    });
  }
  // Sorted and cut only after all lines are summed, since many small purchases can lift a product
  // into the first ten.
  return [...found.values()].sort((a, b) => b.total - a.total).slice(0, MOST_PRODUCTS);
}
