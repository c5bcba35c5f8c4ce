import { expect, test } from 'vitest';
import { weeksOfMonth } from './MonthGrid';

test.each([
  ['2026-02-10', 4, '2026-02-01', '2026-02-28'],
  ['2026-08-31', 6, '2026-07-26', '2026-09-05'],
  ['2026-12-01', 5, '2026-11-29', '2027-01-02'],
])('the month of %s has %i weeks', (month, count, first, last) => {
  const weeks = weeksOfMonth(month);
  expect([weeks.length, weeks[0]![0], weeks.at(-1)![6]]).toEqual([count, first, last]);
});
