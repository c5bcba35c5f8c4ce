import { expect, test } from 'vitest';
import { formatMoney } from './money';
import { parseNumber, roundTo } from './numbers';

test.each<[string, number | null]>([
  ['1.234,56', 1234.56],
  ['1234,5', 1234.5],
  ['1234.5', 1234.5],
  ['1,234.56', 1234.56],
  ['1.234', 1234],
  ['12.34', 12.34],
  ['0.125', 0.125],
  ['1234.567', 1234.567],
  ['1.234.567', 1234567],
  [',5', 0.5],
  ['-,5', -0.5],
  ['5,', 5],
  ['R$ 1.000,00', 1000],
  ['12,5 %', 12.5],
  ['-3', -3],
  ['', null],
  ['-', null],
  [',', null],
  ['12a', null],
  ['1-2', null],
])('the typed number "%s" reads as %s', (text, expected) => expect(parseNumber(text)).toBe(expected));

test.each([
  [1.005, 2, 1.01],
  [-1.005, 2, -1.01],
  [2.675, 2, 2.68],
  [1e-7, 2, 0],
  [1234.5, 0, 1235],
  [1e21, 2, 1e21],
])('%s rounded to %s digits is %s', (value, digits, expected) =>
  expect(roundTo(value, digits)).toBe(expected),
);

test.each([
  [1234.5, 'R$\u00a01.234,50'],
  [-5, '-R$\u00a05,00'],
  [-0.001, 'R$\u00a00,00'],
])('money %s is written %s', (value, text) => expect(formatMoney(value)).toBe(text));
