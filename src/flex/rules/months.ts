import { metasMonthNames } from '@/shared/dates';

export const flexMonthOptions = metasMonthNames.map((label, index) => ({
  value: String(index + 1).padStart(2, '0'),
  label,
}));

/** "2026-12" as "Dezembro". */
export const monthNameOf = (month: string) => flexMonthOptions[Number(month.slice(5)) - 1]!.label;

/** Anybody may have changed the address that a month comes from. */
export const monthOr = (written: string, usual: string) =>
  /^\d{4}-(0[1-9]|1[0-2])$/.test(written) ? written : usual;

export const shortMonthOf = (month: string) => monthNameOf(month).slice(0, 3);

/** Two years back and two ahead. */
export const yearsAround = (now = new Date()) =>
  [-2, -1, 0, 1, 2].map((offset) => String(now.getFullYear() + offset));

/** The six months that end with this one, oldest first. */
export const halfYearUntil = (month: string): string[] => {
  const [year, index] = month.split('-').map(Number) as [number, number];
  return [5, 4, 3, 2, 1, 0].map((back) => {
    const place = year * 12 + index - 1 - back;
    return `${Math.floor(place / 12)}-${String((place % 12) + 1).padStart(2, '0')}`;
  });
};
