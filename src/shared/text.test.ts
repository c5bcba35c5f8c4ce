import { expect, test } from 'vitest';
import { initialsOf, matchesSearch } from './text';

test.each([
  ['Açúcar Cristal 5kg', 'acucar 5', true],
  ['Açúcar Cristal 5kg', 'cristal AÇU', true],
  ['Açúcar Cristal 5kg', 'refinado', false],
  ['Açúcar Cristal 5kg', '  ', true],
])('"%s" found by "%s": %s', (text, search, expected) => expect(matchesSearch(text, search)).toBe(expected));

test('initials are two letters at most', () => {
  expect(initialsOf('maria  da Silva')).toBe('MD');
  expect(initialsOf('')).toBe('');
});
