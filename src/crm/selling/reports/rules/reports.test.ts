/*
 * Checks the period and figure rules at their edges: turns of the year, short months, zero bases,
 * ties and the limits between states. Dates are built and printed in local time, so the expected
 * texts don't hang on a time zone.
 */
import { expect, test } from 'vitest';
import { formatDateTime } from '@/shared/dates';
import { changeOf, type SellerPerformance, targetProgress, topConverter } from './figures';
import { periodPresets, previousPeriod } from './period';

/**
 * Prints to the minute, so seconds and milliseconds go unchecked.
 */
const text = ({ start, end }: { start: Date; end: Date }) =>
  `${formatDateTime(start)} - ${formatDateTime(end)}`;

test.each([
  ['current_month', new Date(2026, 2, 15), '01/03/2026 00:00 - 31/03/2026 23:59'],
  ['last_month', new Date(2026, 0, 31), '01/12/2025 00:00 - 31/12/2025 23:59'],
  ['last_3_months', new Date(2026, 2, 15), '01/01/2026 00:00 - 31/03/2026 23:59'],
  ['last_6_months', new Date(2026, 2, 15), '01/10/2025 00:00 - 31/03/2026 23:59'],
])('%s on %s', (key, now, expected) =>
  expect(text(periodPresets.find((preset) => preset.key === key)!.range(now))).toBe(expected),
);

// The start moves from 1 January to 1 December, and 31 March becomes 28 February because 2026 has
// no later day in that month.
test('a period is held against the same days a month earlier, as far as that month has them', () =>
  expect(text(previousPeriod({ start: new Date(2026, 0, 1), end: new Date(2026, 2, 31, 23, 59) }))).toBe(
    '01/12/2025 00:00 - 28/02/2026 23:59',
  ));

test.each([
  [150, 100, 50],
  [0, 100, -100],
  [80, 0, 0],
])('%i after %i is a change of %i%%', (now, before, expected) =>
  expect(changeOf(now, before)).toBe(expected),
);

const seller = (user_id: string, deals_won: number, deals_lost: number): SellerPerformance => ({
  user_id,
  user_name: user_id,
  deals_won,
  deals_lost,
  total_value: 0,
});
// In the last case the rates are 25%, 50% and 50%, and the earlier of the equals wins.
test.each([
  ['one seller alone', [seller('a', 1, 0)], undefined],
  ['the first shares the best rate', [seller('a', 1, 1), seller('b', 2, 2)], undefined],
  ['the earlier of two equals', [seller('a', 1, 3), seller('b', 1, 1), seller('c', 2, 2)], 'b'],
])('best at closing: %s', (_, sellers, expected) => expect(topConverter(sellers)).toBe(expected));

// Five deals of three would be about 167%, hence the expected cap of 100 in each case.
test.each([
  [150, 100, 'Atingida ✓'],
  [70, 100, 'Em progresso'],
  [69.9, 100, 'Atenção'],
  [500, 0, 'Atenção'],
])('%s won of %s: %s', (achieved_value, target_value, label) =>
  expect(
    targetProgress({
      period_type: 'monthly',
      target_value,
      target_deals: 3,
      achieved_value,
      achieved_deals: 5,
    }),
  ).toMatchObject({ state: { label }, deals: 100 }),
);
