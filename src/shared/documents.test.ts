/*
 * Checks the check digits of CPF and CNPJ with and without punctuation, then the masks on partial
 * and complete numbers.
 */
import { expect, test } from 'vitest';
import {
  formatCnpj,
  formatCpfOrCnpj,
  formatPhone,
  formatStoredPhone,
  isValidCnpj,
  isValidCpf,
} from './documents';

// Eleven equal ones would pass the arithmetic (54 % 11 = 10 gives 1, 65 % 11 = 10 gives 1 again),
// so repeated digits are refused before it.
test.each([
  ['529.982.247-25', true],
  ['52998224725', true],
  ['529.982.247-24', false],
  ['111.111.111-11', false],
  ['5299822472', false],
])('CPF %s valid: %s', (text, expected) => expect(isValidCpf(text)).toBe(expected));

test.each([
  ['11.222.333/0001-81', true],
  ['11.222.333/0001-80', false],
  ['00.000.000/0000-00', false],
  ['52998224725', false],
])('CNPJ %s valid: %s', (text, expected) => expect(isValidCnpj(text)).toBe(expected));

test('masks follow the typing', () => {
  expect(formatCnpj('112')).toBe('11.2');
  expect(formatCpfOrCnpj('112223330001')).toBe('11.222.333/0001');
  expect(formatPhone('1133334444')).toBe('(11) 3333-4444');
  expect(formatPhone('11933334444')).toBe('(11) 93333-4444');
  expect(formatStoredPhone('5511933334444')).toBe('(11) 93333-4444');
  // Here 55 is an area code: only eight digits follow, and the prefix is dropped only before ten
  // or eleven.
  expect(formatStoredPhone('5533334444')).toBe('(55) 3333-4444');
});
