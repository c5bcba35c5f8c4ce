import { addDays, type DayKey, dateOfDay, dayKeyOf } from '@/shared/dates';

/** Days on the user's calendar; the backend turns them into moments by the clock of `p_fuso`. */
export type Month = { primeiro: DayKey; ultimo: DayKey; ano: number; mes: number };

/** The month of a day, or one so many months later. */
export function monthAround(day: DayKey, offset = 0): Month {
  const date = dateOfDay(day);
  const first = new Date(date.getFullYear(), date.getMonth() + offset, 1);
  const last = new Date(date.getFullYear(), date.getMonth() + offset + 1, 0);
  return {
    primeiro: dayKeyOf(first),
    ultimo: dayKeyOf(last),
    ano: first.getFullYear(),
    mes: first.getMonth() + 1,
  };
}

/** A period goes up to the day after its last one, so that all of the last day counts. */
export const dayAfter = (day: DayKey) => addDays(day, 1);
