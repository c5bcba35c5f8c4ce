/*
 * Turns a chosen preset into two moments in the reader's local time, and a period into the list of
 * its days. `now` is a parameter so that a result can be repeated for a fixed moment.
 */
import { addDays, type DayKey, dateOfDay, dayKeyOf } from '@/shared/dates';

export const reportPeriodPresets = [
  { value: '7d', label: 'Últimos 7 dias' },
  { value: '30d', label: 'Últimos 30 dias' },
  { value: 'thisMonth', label: 'Este mês' },
  { value: 'lastMonth', label: 'Mês passado' },
  { value: 'custom', label: 'Personalizado' },
] as const;

export type ReportPreset = (typeof reportPeriodPresets)[number]['value'];

/** Two moments, both included. */
export type ReportPeriod = { start: Date; end: Date };

/**
 * Works on a copy, because `setDate` changes the date it is called on. The time of day stays, so
 * seven days before 10 March 9:00 is 3 March 9:00, and the period touches eight calendar days.
 */
const daysBefore = (now: Date, days: number) => {
  const start = new Date(now);
  start.setDate(start.getDate() - days);
  return start;
};

const lastInstantBefore = (moment: Date) => new Date(moment.getTime() - 1);

/**
 * Counting from the first of the month avoids days that the other month lacks, such as 31
 * February. `Date` carries a month of -1 into December of the year before.
 */
const monthFrom = (now: Date, offset: number): ReportPeriod => ({
  start: new Date(now.getFullYear(), now.getMonth() + offset, 1),
  end: lastInstantBefore(new Date(now.getFullYear(), now.getMonth() + offset + 1, 1)),
});

/** A missing day of one's own choice leaves the last 30 days on its side. */
export function reportPeriodRange(
  preset: ReportPreset,
  from: DayKey | null,
  to: DayKey | null,
  now = new Date(),
): ReportPeriod {
  switch (preset) {
    case '7d':
      return { start: daysBefore(now, 7), end: now };
    case '30d':
      return { start: daysBefore(now, 30), end: now };
    case 'lastMonth':
      return monthFrom(now, -1);
    case 'custom': {
      // An address may name them the wrong way round.
      const [first, last] = from && to && from > to ? [to, from] : [from, to];
      // The end is the last millisecond of the chosen day, found by stepping back from the next
      // midnight, so the whole day is included.
      return {
        start: first ? dateOfDay(first) : daysBefore(now, 30),
        end: last ? lastInstantBefore(dateOfDay(addDays(last, 1))) : now,
      };
    }
    // This month runs to its end, not to `now`, so days still to come belong to it.
    default:
      return monthFrom(now, 0);
  }
}

export function daysOf({ start, end }: ReportPeriod): DayKey[] {
  const days: DayKey[] = [];
  const last = dayKeyOf(end);
  // Day keys such as `2027-03-02` sort as text in calendar order, which makes `<=` a comparison of
  // dates.
  for (let day = dayKeyOf(start); day <= last; day = addDays(day, 1)) days.push(day);
  return days;
}
