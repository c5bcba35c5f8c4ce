/*
 * Pins how Brazilian number text is read, rounded, limited and written, mostly through tables of
 * input and expected output. `roundTo` lies beneath the limits check and both money formats, so a
 * change to it can show up in several tables at once. The last test checks the hand-written
 * formatter against `Intl`.
 */
import { expect, test } from 'vitest';
import { formatMoney, formatUnitPrice } from './money';
import { formatNumber, numberFault, parseNumber, roundTo } from './numbers';

// "1.234" fits the pattern for grouped thousands, while "0.125" starts with zero and "1234.567"
// has four digits before its point, so both keep a decimal mark.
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

// The mark is moved in the text: "1.005e2" is 100.5, which rounds to 101 and moves back to 1.01.
// The sign is taken off first, because `Math.round` alone would bring -100.5 to -100.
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

// The sign is chosen after rounding, so -0.001 shows no minus.
test.each([
  [1234.5, 'R$\u00a01.234,50'],
  [-5, '-R$\u00a05,00'],
  [-0.001, 'R$\u00a00,00'],
])('money %s is written %s', (value, text) => expect(formatMoney(value)).toBe(text));

// Digits are judged before the range. A range is named only when both ends were narrowed;
// otherwise just the crossed end is told.
test.each([
  { value: 0, limits: { min: 0.001, maxDigits: 3 }, fault: 'O mínimo é 0,001' },
  { value: 150, limits: { min: 0, max: 100 }, fault: 'Use um valor de 0 a 100' },
  { value: 12.345, limits: { maxDigits: 2 }, fault: 'Use até 2 casas decimais' },
  { value: 1.5, limits: { maxDigits: 0 }, fault: 'Use um número inteiro' },
  { value: 1e23, limits: { min: 0 }, fault: 'O máximo é 999.999.999' },
  { value: 0.3, limits: { min: 0, max: 100, maxDigits: 1 }, fault: null },
  { value: null, limits: { min: 1 }, fault: null },
])('$value within $limits: $fault', ({ value, limits, fault }) =>
  expect(numberFault(value, limits)).toBe(fault),
);

// Three units at 261.648 make 784.94, but at 261.65 they would make 784.95, so a third digit is
// needed.
test.each([
  [284.4 * 0.92, 3, 'R$\u00a0261,648'],
  [284.4 * 0.92, 1, 'R$\u00a0261,65'],
  [4.9, 18, 'R$\u00a04,90'],
])('the price %d of %d units agrees with their total: %s', (price, quantity, text) =>
  expect(formatUnitPrice(price, quantity)).toBe(text),
);

test('a number is written as the language has it', () => {
  const values = [
    0, -0.001, 0.5, 5.005, -12.3, 999.999, 1000, -1234.5, 98765.4321, 1e6, 999_999_999, 123456789012.34,
  ];
  for (const value of values) {
    for (const [min, max] of [
      [0, 0],
      [0, 2],
      [2, 2],
      [1, 1],
      [0, 6],
      [2, 3],
    ] as const) {
      const language = new Intl.NumberFormat('pt-BR', {
        minimumFractionDigits: min,
        maximumFractionDigits: max,
      });
      // Rounded first, since `Intl` would write -0.001 as "-0".
      expect(formatNumber(value, max, min)).toBe(language.format(roundTo(value, max)));
    }
  }
});
