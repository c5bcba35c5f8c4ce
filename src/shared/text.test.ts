/*
 * Pins down which searches find which texts, and how initials are made.
 */
import { expect, test } from 'vitest';
import { initialsOf, matchesSearch } from './text';

// The last row holds a limit: a space between digits is dropped only when at least four digits or
// spaces follow it, and "97" has two.
test.each([
  ['Açúcar Cristal 5kg', 'acucar 5', true],
  ['Açúcar Cristal 5kg', 'cristal AÇU', true],
  ['Açúcar Cristal 5kg', 'refinado', false],
  ['Açúcar Cristal 5kg', '  ', true],
  ['Açúcar Cristal 5 kg', 'açucar 5kg', true],
  ['12.345.678/0001-95', '12345678', true],
  ['12345678000195', '12.345.678/0001', true],
  ['(19) 99876-1234', '19998761234', true],
  ['19998761234', '(19) 99876-1234', true],
  ['Refrigerante 2 97', '297', false],
])('"%s" found by "%s": %s', (text, search, expected) => expect(matchesSearch(text, search)).toBe(expected));

test('initials are two letters at most', () => {
  expect(initialsOf('maria  da Silva')).toBe('MD');
  expect(initialsOf('')).toBe('');
});
