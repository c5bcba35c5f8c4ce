/*
 * Checks for three paths whether the bottom bar is kept.
 */
import { expect, test } from 'vitest';
import { hasLeadershipBottomBar } from './navigation';

test('pages with buttons at the bottom have no bar there', () => {
  // The closing slash of the prefix decides: `/lideranca/agenda` does not begin with
  // `/lideranca/agenda/`, a day below it does.
  expect(
    ['/lideranca/agenda', '/lideranca/agenda/2025-03-01', '/lideranca/despesas/nova'].map(
      hasLeadershipBottomBar,
    ),
  ).toEqual([true, false, false]);
});
