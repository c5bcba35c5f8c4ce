import type { SalesDay } from '@/reports/analytics/rules/salesReport';
import { addDays, type DayKey, daysBetween, todayKey } from '@/shared/dates';
import { wholePercentReached } from '@/shared/numbers';

export type SalesFigures = {
  vendasHoje: number;
  pedidosHoje: number;
  vendasOntem: number;
  pedidosOntem: number;
  vendasMes: number;
};

/** Today's hold what phones with a fast clock have dated tomorrow. */
export function salesFigures(days: readonly SalesDay[], today = todayKey()): SalesFigures {
  const yesterday = addDays(today, -1);
  const figures: SalesFigures = {
    vendasHoje: 0,
    pedidosHoje: 0,
    vendasOntem: 0,
    pedidosOntem: 0,
    vendasMes: 0,
  };
  for (const { date, total, count } of days) {
    if (date >= today) {
      figures.vendasHoje += total;
      figures.pedidosHoje += count;
    } else if (date === yesterday) {
      figures.vendasOntem += total;
      figures.pedidosOntem += count;
    }
    if (date.slice(0, 7) === today.slice(0, 7)) figures.vendasMes += total;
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
