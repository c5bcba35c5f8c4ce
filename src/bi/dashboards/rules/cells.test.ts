/*
 * Pins down how cells are written and sorted, including the values that don't fit their format.
 */
import { expect, test } from 'vitest';
import { compareCells, formatBiCellValue } from './cells';

// A value that its format can't read comes back as it was: 'abc' as a number, or month 13 as a
// date.
test.each([
  [null, 'number', '-'],
  ['abc', 'number', 'abc'],
  [1234.5, 'number', '1.234,5'],
  ['1234.5', 'currency', 'R$\u00a01.234,50'],
  [0.125, 'percent', '12.5%'],
  ['2024-05-01', 'date', '01/05/2024'],
  ['2024-05-01', 'text', '2024-05-01'],
  ['2024-13-45', 'date', '2024-13-45'],
])('%s as %s', (value, format, text) => expect(formatBiCellValue(value, format)).toBe(text));

test('cells sort by value, with nothing at the end', () => {
  // As texts '10' would come before '9'; as numbers 9 comes first.
  expect([null, 10, '9'].sort(compareCells)).toEqual(['9', 10, null]);
  expect(['b', 'A'].sort(compareCells)).toEqual(['A', 'b']);
});
