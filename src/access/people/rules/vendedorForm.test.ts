/*
 * Pins which form fields are reported as faulty, and that saving leaves out documents that were
 * not loaded.
 */
import { expect, test } from 'vitest';
import { emptyVendedorForm, vendedorFormFaults, vendedorFormOf, vendedorRecordOf } from './vendedorForm';

const filled = { ...emptyVendedorForm, codigo: 'V1', nome: 'Ana' };

// The keys are compared in order, so `codigo` comes before `nome` as in the checks; a commission
// of 100 still passes and 100.01 does not.
test.each([
  { name: 'nothing filled in', form: emptyVendedorForm, faulty: ['codigo', 'nome'] },
  { name: 'code and name only', form: filled, faulty: [] },
  { name: 'the highest commission', form: { ...filled, comissao_percentual: 100 }, faulty: [] },
  {
    name: 'a commission above it',
    form: { ...filled, comissao_percentual: 100.01 },
    faulty: ['comissao_percentual'],
  },
  { name: 'a text that is no address', form: { ...filled, email: 'ana' }, faulty: ['email'] },
])('a form with $name', ({ form, faulty }) => expect(Object.keys(vendedorFormFaults(form))).toEqual(faulty));

test('documents that never arrived are not wiped by saving the rest', () => {
  const stored = { ...filled, telefone: '19 9999' };
  const form = vendedorFormOf(stored);
  expect(vendedorRecordOf(form, new Set())).toMatchObject({ nome: 'Ana', telefone: '19 9999' });
  expect(Object.keys(vendedorRecordOf(form, new Set()))).not.toEqual(expect.arrayContaining(['cpf']));
  // The form carries the 0 of the empty form here, which would overwrite the stored commission if
  // it went out.
  expect(vendedorRecordOf(form, new Set())).not.toHaveProperty('comissao_percentual');
  // A known document may be emptied on purpose.
  expect(vendedorRecordOf({ ...form, rg: '' }, new Set(['rg'] as const))).toMatchObject({ rg: '' });
});
