/*
 * Checks one-cell tables through `csvText`: formula-like text gains an apostrophe, while signed
 * plain numbers pass unchanged.
 */
import { expect, test } from 'vitest';
import { csvText } from './csv';

// '\r=1' gets the apostrophe and also quotes, because a carriage return would end the line; a tab
// needs no quotes.
test.each([
  ['=HYPERLINK("http://x")', `"'=HYPERLINK(""http://x"")"`],
  ['@SUM(A1)', "'@SUM(A1)"],
  ['-2+3', "'-2+3"],
  ['\t=1', "'\t=1"],
  ['\r=1', `"'\r=1"`],
  [-12.5, '-12.5'],
  ['-12.50', '-12.50'],
  ['+5511999990000', '+5511999990000'],
  ['a-b = c', 'a-b = c'],
  [null, ''],
])('a cell %j is shown, never run', (value, written) => {
  expect(csvText(['h'], [[value]])).toBe(`\uFEFFh\n${written}`);
});
