import { dateOfDay, formatDate, formatExactTime, toDate } from '@/shared/dates';

const MOMENT = /^\d{4}-\d\d-\d\d([T ].*)?$/;

/** A bare calendar date is that day wherever it is read, and has no time. Null for a text that is no date. */
export function dateText(value: unknown, withTime: boolean): string | null {
  const text = String(value);
  if (!MOMENT.test(text)) return null;
  const isDay = text.length === 10;
  const date = isDay ? dateOfDay(text) : toDate(text);
  if (!date || Number.isNaN(date.getTime()) || (isDay && date.getDate() !== Number(text.slice(8))))
    return null;
  return isDay || !withTime ? formatDate(date) : formatExactTime(date);
}

/** A value of a result as people read it. */
export function cellText(value: unknown): string {
  if (value === null || value === undefined) return '—';
  if (typeof value === 'boolean') return value ? 'Sim' : 'Não';
  if (typeof value === 'object') return JSON.stringify(value);
  return (typeof value === 'string' && dateText(value, true)) || String(value);
}
