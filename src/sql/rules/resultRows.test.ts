/*
 * Checks the places resultView answers, which are indexes into the rows, not the rows themselves.
 */
import { expect, test } from 'vitest';
import { resultView } from './resultRows';

test('a result is sorted by value and searched as it is stored, with nothing at the end', () => {
  const rows = [
    { n: 10, t: 'b', ativo: true },
    { n: null, t: 'A', ativo: false },
    { n: 9, t: null, ativo: true },
  ];
  const view = resultView(rows, ['n', 't', 'ativo']);
  expect(view('', null)).toEqual([0, 1, 2]);
  expect(view('', { column: 'n', descending: false })).toEqual([2, 0, 1]);
  expect(view('', { column: 'n', descending: true })).toEqual([0, 2, 1]);
  expect(view('', { column: 't', descending: true })).toEqual([0, 1, 2]);
  // Both rows that hold true match whatever the case typed, and 9 comes before 10.
  expect(view('TRUE', { column: 'n', descending: false })).toEqual([2, 0]);
  expect(view('sim', null)).toEqual([]);
});
