/*
 * Pins day keys, date formats and typed days to one fixed moment, passed as `now` wherever the
 * result depends on the clock.
 */
import { expect, test } from 'vitest';
import { addDays, dayKeyOf, daysBetween, formatAge, formatDate, parseDay } from './dates';

const now = new Date(2026, 11, 25, 22, 30);

test('late evening still belongs to the local day', () => {
  expect(dayKeyOf(now)).toBe('2026-12-25');
  expect(formatDate('2026-12-25')).toBe('25/12/2026');
  // 01:30 UTC falls on the 25th only where the clock runs more than an hour and a half behind UTC,
  // so this line needs such a time zone.
  expect(formatDate('2026-12-26T01:30:00Z')).toBe('25/12/2026');
  expect(formatDate('não é data')).toBe('');
});

test('days are counted across months and years', () => {
  expect(addDays('2026-12-31', 1)).toBe('2027-01-01');
  // 2028 is a leap year, so 29 February lies between the two.
  expect(daysBetween('2028-02-28', '2028-03-01')).toBe(2);
});

// A missing year comes from `now`. 31/02 rolls over to 3 March, and the changed month gives it
// away as null.
test.each<[string, string | null]>([
  ['25/12/2026', '2026-12-25'],
  ['5/1/27', '2027-01-05'],
  ['25/12', '2026-12-25'],
  ['25122026', '2026-12-25'],
  ['2026-12-25', '2026-12-25'],
  ['31/02/2026', null],
  ['12/25/2026', null],
  ['amanhã', null],
])('the typed day "%s" reads as %s', (text, expected) => expect(parseDay(text, now)).toBe(expected));

test.each([
  [59, 'há 59s'],
  [60, 'há 1min'],
  [3600, 'há 1h'],
  [86_400, '24/12/2026 22:30'],
])('%s seconds ago reads "%s"', (seconds, text) =>
  expect(formatAge(now.getTime() - seconds * 1000, now)).toBe(text),
);
