/*
 * Checks the limits that hold when widgets are moved and resized.
 */
import { expect, test } from 'vitest';
import { moved, resized } from './grid';

// Column 7 + 3 is cut to 12 - 4 = 8; width 6 - 1 is cut to 12 - 8 = 4.
test('a widget stays within the twelve columns, also one stored beyond them', () => {
  expect(moved({ x: 7, y: 0, w: 4, h: 2 }, 3, -1)).toEqual({ x: 8, y: 0, w: 4, h: 2 });
  expect(resized({ x: 8, y: 1, w: 6, h: 2 }, -1, -1)).toEqual({ x: 8, y: 1, w: 4, h: 2 });
});
