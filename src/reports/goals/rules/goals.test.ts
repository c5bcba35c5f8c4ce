/*
 * Checks the progress towards a goal and the edges of months and years. Each case fixes its own
 * day, so the results do not depend on when the tests run.
 */
import { expect, test } from 'vitest';
import { goalYears, monthBounds } from './goalMonth';
import { revenueProgress } from './goalProgress';

// Mid-month, 6,000 are missing and 10 days are left after the 21st: 600 a day. 690 sold is 6.9 %
// and counts as 7; 12,550 is 125.5 % and counts as 126.
test.each([
  {
    name: 'mid-month',
    month: [3, 2027],
    today: [2027, 3, 21],
    sold: 4000,
    percent: 40,
    days: 10,
    perDay: 600,
  },
  {
    name: 'last day',
    month: [3, 2027],
    today: [2027, 3, 31],
    sold: 4000,
    percent: 40,
    days: 0,
    perDay: null,
  },
  {
    name: 'past December',
    month: [12, 2026],
    today: [2027, 3, 5],
    sold: 0,
    percent: 0,
    days: 0,
    perDay: null,
  },
  {
    name: 'January ahead',
    month: [1, 2028],
    today: [2027, 3, 5],
    sold: 690,
    percent: 7,
    days: 31,
    perDay: 9310 / 31,
  },
  {
    name: 'goal passed',
    month: [3, 2027],
    today: [2027, 3, 5],
    sold: 12_550,
    percent: 126,
    days: 26,
    perDay: null,
  },
])(
  'a goal of 10,000, $name',
  ({ name: _name, month: [mes, ano], today: [year, month, day], sold, ...expected }) => {
    const now = new Date(year!, month! - 1, day);
    expect(revenueProgress(sold, 10_000, { mes: mes!, ano: ano! }, now)).toEqual(expected);
  },
);

test('the running year and the next can be chosen, and one month ends where the next begins', () => {
  // 2031 + 3 - 2024 makes ten years.
  expect(goalYears(new Date(2031, 0, 1))).toEqual([
    2024, 2025, 2026, 2027, 2028, 2029, 2030, 2031, 2032, 2033,
  ]);
  // Month 12 rolls over into January, so no instant falls between the two or into both.
  expect(monthBounds({ mes: 12, ano: 2027 }).p_antes).toBe(monthBounds({ mes: 1, ano: 2028 }).p_inicio);
});
