/*
 * Checks that forbidden words are found only when they stand alone: `created_at` and `last_update`
 * pass, while a `delete` after a semicolon is named.
 */
import { expect, test } from 'vitest';
import { selectOnlyFault } from './selectOnly';

test.each([
  ['', null],
  ['with t as (select 1) select created_at, last_update from t', null],
  ['update x set y = 1', 'A consulta deve começar com SELECT'],
  [
    'select * from x where y = 1; delete from z',
    'Operação "DELETE" não é permitida. Apenas consultas SELECT são aceitas.',
  ],
])('%j: %j', (sql, fault) => expect(selectOnlyFault(sql)).toBe(fault));
