import { rightNow } from '@/shared/clock';
import { type DayKey, daysBetween, todayKey } from '@/shared/dates';
import { wholePercentReached } from '@/shared/numbers';
import { orderNetValue } from '@/shared/orderFigures';

export type SoldOrder = {
  data_pedido: string;
  valor_total: number | null;
  valor_bonificacao: number | null;
};

/** Local midnights: the user's day, not the server's. */
export function salesBounds(now = rightNow()) {
  const year = now.getFullYear();
  const month = now.getMonth();
  const day = now.getDate();
  return {
    today: new Date(year, month, day),
    yesterday: new Date(year, month, day - 1),
    month: new Date(year, month, 1),
    nextMonth: new Date(year, month + 1, 1),
  };
}

export type SalesFigures = {
  vendasHoje: number;
  pedidosHoje: number;
  vendasOntem: number;
  pedidosOntem: number;
  vendasMes: number;
};

export function salesFigures(orders: readonly SoldOrder[], now = rightNow()): SalesFigures {
  const { today, yesterday, month, nextMonth } = salesBounds(now);
  const figures: SalesFigures = {
    vendasHoje: 0,
    pedidosHoje: 0,
    vendasOntem: 0,
    pedidosOntem: 0,
    vendasMes: 0,
  };
  for (const order of orders) {
    const value = orderNetValue(order);
    if (value === 0) continue;
    const moment = new Date(order.data_pedido);
    if (moment >= today) {
      figures.vendasHoje += value;
      figures.pedidosHoje += 1;
    } else if (moment >= yesterday) {
      figures.vendasOntem += value;
      figures.pedidosOntem += 1;
    }
    if (moment >= month && moment < nextMonth) figures.vendasMes += value;
  }
  return figures;
}

/** Today against yesterday, in whole percent. From nothing to something is 100. */
export function percentChange(today: number, yesterday: number): number {
  if (yesterday === 0) return today > 0 ? 100 : 0;
  return Math.round(((today - yesterday) / yesterday) * 100);
}

/** Saved figures are of the day on which they were read: its "today" is no longer ours. */
export function figuresOnDay<Figures extends SalesFigures & { dia?: DayKey }>(
  saved: Figures,
  today = todayKey(),
): Figures {
  const { dia } = saved;
  if (!dia || dia === today) return saved;
  const wasYesterday = daysBetween(dia, today) === 1;
  return {
    ...saved,
    dia: today,
    vendasHoje: 0,
    pedidosHoje: 0,
    vendasOntem: wasYesterday ? saved.vendasHoje : 0,
    pedidosOntem: wasYesterday ? saved.pedidosHoje : 0,
    vendasMes: dia.slice(0, 7) === today.slice(0, 7) ? saved.vendasMes : 0,
  };
}

/** Null without a goal: nothing is reached then, and nothing is missing. */
export const goalProgress = (vendasMes: number, metaMes: number) =>
  metaMes > 0
    ? {
        missing: Math.max(0, metaMes - vendasMes),
        percent: Math.min(100, wholePercentReached((vendasMes / metaMes) * 100)),
      }
    : null;

/** Visits without an hour are due by the end of the working day. */
const END_OF_DAY = '18:00';

export function isVisitOverdue(horaProgramada: string | null, now = new Date()): boolean {
  const clock = `${String(now.getHours()).padStart(2, '0')}:${String(now.getMinutes()).padStart(2, '0')}`;
  return horaProgramada ? clock > horaProgramada.slice(0, 5) : clock >= END_OF_DAY;
}
