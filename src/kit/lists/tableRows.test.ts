/*
 * Checks the order `sortRows` gives to mixed names, in both directions, and to plain numbers.
 */
import { expect, test } from 'vitest';
import { sortRows } from './tableRows';

test('names sort as Brazilians read them, numbers by size, and empty cells stay last both ways', () => {
  // Accent, letter case and digits each differ here from plain character order, which would put
  // "Item 10" before "Item 9".
  const names = [
    { v: 'Zé' },
    { v: null },
    { v: 'água' },
    { v: 'Abacaxi' },
    { v: 'Item 10' },
    { v: 'Item 9' },
  ];
  const sorted = (descending: boolean) => sortRows(names, (row) => row.v, descending).map((row) => row.v);
  expect(sorted(false)).toEqual(['Abacaxi', 'água', 'Item 9', 'Item 10', 'Zé', null]);
  expect(sorted(true)).toEqual(['Zé', 'Item 10', 'Item 9', 'água', 'Abacaxi', null]);
  expect(sortRows([{ v: 10 }, { v: 9 }, { v: -1 }], (row) => row.v, false).map((row) => row.v)).toEqual([
    -1, 9, 10,
  ]);
});
