/*
 * Pins down how stored values are read into a form, how a form's values become a patch, and how a
 * label becomes a key.
 */
import { expect, test } from 'vitest';
import {
  type CustomField,
  camposToCustomFieldValues,
  coerceCustomFieldValue,
  customFieldValuesToCampos,
  slugifyCustomFieldKey,
} from './customField';

// The text "1" is not true although the number 1 is, broken JSON comes back as its text, and a
// whole number stops at the comma.
test.each([
  ['true', 'bool', true],
  ['1', 'bool', false],
  [1, 'bool', true],
  ['["a","b"]', 'multiselect', ['a', 'b']],
  ['{broken', 'json', '{broken'],
  ['12,5', 'int', 12],
  [7, 'text', '7'],
  [null, 'int', null],
])('stored %o reads as %s: %o', (stored, type, value) => {
  expect(coerceCustomFieldValue(stored, type)).toEqual(value);
});

// "antigo" belongs to no field and is not read into the form. "segmento" is missing from the
// values, so it stays out of the patch, whereas the emptied "rota" is in it as null.
test('only touched fields are written, emptied ones as no value', () => {
  const fields = ['segmento', 'rota', 'porte'].map(
    (key) => ({ id: `id-${key}`, key, data_type: 'text' }) as CustomField,
  );
  expect(camposToCustomFieldValues(fields, { rota: 'A', antigo: 'x' })).toEqual({ 'id-rota': 'A' });
  expect(customFieldValuesToCampos(fields, { 'id-rota': '', 'id-porte': 'G' })).toEqual({
    rota: null,
    porte: 'G',
  });
});

// A label without a letter or digit leaves an empty key, so a caller has to expect one.
test.each([
  ['Segmento de Mercado', 'segmento_de_mercado'],
  ['Região/Área', 'regiao_area'],
  ['!!!', ''],
])('"%s" is kept under "%s"', (label, key) => expect(slugifyCustomFieldKey(label)).toBe(key));
