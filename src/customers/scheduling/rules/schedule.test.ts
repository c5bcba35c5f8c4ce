/*
 * Pins how stored schedule words are read: a phase survives only beside a frequency that offers
 * it, whatever the case or outer spaces, and day codes become weekday numbers.
 */
import { expect, test } from 'vitest';
import { normalizeQuinzenaInicio, weekdaysOf } from './schedule';

test.each([
  ['Quinzenal ', 'Segunda', 'segunda'],
  ['quinzenal', '1', null],
  ['mensal', '4', '4'],
  ['mensal', '5', null],
  ['21_dias', 'primeira', null],
  ['semanal', '1', null],
  [null, 'primeira', null],
])('a visit every %s starting with %s keeps the phase %s', (frequency, phase, kept) => {
  expect(normalizeQuinzenaInicio(frequency, phase)).toBe(kept);
});

test('service days are read in any case, and Sunday is a day', () => {
  expect(weekdaysOf(['SEG', 'dom', 'feriado'])).toEqual([1, 0]);
});
