/*
 * Pins the rules of the registration form by calling them directly, without a screen or a backend:
 * the next code, the settled pair of frequency and start, the errors, the doubts about a document
 * and the address to look up. Forms are spread from emptyClienteForm, so a case names only the
 * values it is about.
 */
import { expect, test } from 'vitest';
import { emptyClienteForm } from '@/customers/rules/clienteInput';
import { addressToGeocode, changeClienteForm, clienteFormErrors, documentDoubt } from './clienteForm';
import { nextClienteCodigo } from './nextCode';

// 'CLIENTE' has no digits after its prefix and 'X12' has no such prefix; both count as 0, so the
// numbering starts at 1.
test.each([
  [[], 'CLI001'],
  [['CLI041', 'CLI007'], 'CLI042'],
  [['CLI999', 'CLI1000'], 'CLI1001'],
  [['CLIENTE', 'X12'], 'CLI001'],
])('after %o comes %s', (codes, next) => expect(nextClienteCodigo(codes)).toBe(next));

test('a new frequency drops a start that does not belong to it, and keeps one that does', () => {
  const form = { ...emptyClienteForm, frequencia_atendimento: '21_dias', quinzena_inicio: '2' };
  expect(changeClienteForm(form, { frequencia_atendimento: 'mensal' }).quinzena_inicio).toBe('2');
  expect(changeClienteForm(form, { frequencia_atendimento: 'quinzenal' }).quinzena_inicio).toBeNull();
});

test('the form says what keeps it from being saved', () => {
  // The code is one character over its limit of 20, and the required razao_social stays empty.
  const form = {
    ...emptyClienteForm,
    codigo: 'x'.repeat(21),
    email: 'sem-arroba',
    limite_credito: -1,
    latitude: Number.NaN,
  };
  // Sorted, because the order in which errors are found does not matter.
  expect(Object.keys(clienteFormErrors(form)).sort()).toEqual([
    'codigo',
    'email',
    'latitude',
    'limite_credito',
    'razao_social',
  ]);
  // The least that can be saved: a code and a name, with no position and no email.
  expect(clienteFormErrors({ ...emptyClienteForm, codigo: '1', razao_social: 'A' })).toEqual({});
});

test.each([
  ['', null, null],
  ['11.222.333/0001-81', null, null],
  ['529.982.247-25', null, null],
  ['11.222.333/0001-82', null, 'Confira: os dígitos não formam um CNPJ ou CPF válido'],
  ['11.222.333/0001', null, 'Confira: faltam ou sobram dígitos'],
  ['11.222.333/0001-81', '7 - Bar', 'Confira: este documento já é do cliente 7 - Bar'],
])('the document "%s" of %s is doubted: %s', (document, owner, doubt) => {
  expect(documentDoubt(document, owner)).toBe(doubt);
});

test('a place is looked for with at least two parts of its address', () => {
  const place = { ...emptyClienteForm, cidade: 'Campinas' };
  expect(addressToGeocode(place)).toBeNull();
  expect(addressToGeocode({ ...place, uf: 'SP' })).toBe('Campinas, SP, Brasil');
});
