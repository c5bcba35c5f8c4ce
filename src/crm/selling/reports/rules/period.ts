/** First and last moment, both included. */
export type DateRange = { start: Date; end: Date };

/** `from` and `to` count months from the running one. */
const months =
  (from: number, to: number) =>
  (now = new Date()): DateRange => ({
    start: new Date(now.getFullYear(), now.getMonth() + from, 1),
    end: new Date(now.getFullYear(), now.getMonth() + to + 1, 0, 23, 59, 59, 999),
  });

export const periodPresets = [
  { key: 'current_month', label: 'Este mês', range: months(0, 0) },
  { key: 'last_month', label: 'Mês anterior', range: months(-1, -1) },
  { key: 'last_3_months', label: '3 meses', range: months(-2, 0) },
  { key: 'last_6_months', label: '6 meses', range: months(-5, 0) },
] as const;

/** A day that the earlier month lacks becomes its last one. */
function monthEarlier(date: Date): Date {
  const earlier = new Date(date);
  earlier.setDate(1);
  earlier.setMonth(earlier.getMonth() - 1);
  const lastDay = new Date(earlier.getFullYear(), earlier.getMonth() + 1, 0).getDate();
  earlier.setDate(Math.min(date.getDate(), lastDay));
  return earlier;
}

/** What a period is compared with. */
export const previousPeriod = ({ start, end }: DateRange): DateRange => ({
  start: monthEarlier(start),
  end: monthEarlier(end),
});
