/*
 * Gives a stock movement its label, tone and direction, works out the stock that a manual movement
 * leaves, and turns a named period into a pair of calendar days. The functions keep no state
 * between them and call no backend. Only the period depends on the clock, and a caller can pass
 * its own moment instead.
 */
import dayjs from 'dayjs';
import { todayKey } from '@/shared/dates';
import { roundTo } from '@/shared/numbers';

export type MovementType = 'reserva' | 'devolucao' | 'ajuste' | 'entrada' | 'saida';
export type ManualMovementType = 'entrada' | 'saida';

export type MovementLook = {
  label: string;
  tone: 'warning' | 'success' | 'neutral' | 'danger';
  direction: 'in' | 'out' | 'adjust';
};

export const movimentacaoTipoConfig: Record<MovementType, MovementLook> = {
  reserva: { label: 'Reserva', tone: 'warning', direction: 'out' },
  devolucao: { label: 'Devolução', tone: 'success', direction: 'in' },
  ajuste: { label: 'Ajuste', tone: 'neutral', direction: 'adjust' },
  entrada: { label: 'Entrada', tone: 'success', direction: 'in' },
  saida: { label: 'Saída', tone: 'danger', direction: 'out' },
};

/**
 * The cast lets any text in: a type that the table lacks gets the neutral look of an adjustment,
 * so a caller can read the label without a check.
 */
export const movementLook = (type: string): MovementLook =>
  movimentacaoTipoConfig[type as MovementType] ?? movimentacaoTipoConfig.ajuste;

/** Stock left by a movement made by hand. */
export const stockAfter = (type: ManualMovementType, before: number, quantity: number) =>
  roundTo(type === 'entrada' ? before + quantity : Math.max(0, before - quantity), 6);

export const MOVEMENT_PERIODS = [
  { value: 'todos', label: 'Todos' },
  { value: 'hoje', label: 'Hoje' },
  { value: 'ultima_semana', label: 'Última semana' },
  { value: 'ultimo_mes', label: 'Último mês' },
  { value: 'ultimos_3_meses', label: 'Últimos 3 meses' },
  { value: 'personalizado', label: 'Personalizado' },
] as const;

export type MovementPeriod = (typeof MOVEMENT_PERIODS)[number]['value'];

type Days = { start: string | null; end: string | null };

/** First and last calendar day of a named period, on the user's own calendar. */
export function movementPeriod(period: Exclude<MovementPeriod, 'personalizado'>, now = new Date()): Days {
  // Null on both sides means no bound at all.
  if (period === 'todos') return { start: null, end: null };
  const end = todayKey(now);
  // Both ends count, so the last week from 31 March runs from 24 March and spans eight days. Where
  // the earlier month is shorter, dayjs takes its last day: one month before 31 March 2026 is 28
  // February.
  const first = {
    hoje: () => dayjs(now),
    ultima_semana: () => dayjs(now).subtract(1, 'week'),
    ultimo_mes: () => dayjs(now).subtract(1, 'month'),
    ultimos_3_meses: () => dayjs(now).subtract(3, 'month'),
  }[period]();
  return { start: first.format('YYYY-MM-DD'), end };
}
