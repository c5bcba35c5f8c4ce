/*
 * Follows a record through its form: stored values are loaded over defaults, what was typed is
 * judged and settled, and the outcome is compared with what was loaded. Most tests share one set
 * of defaults and fields. The last goes the other way, from a refused write back to the fields to
 * mark.
 */
import { expect, test } from 'vitest';
import { changedColumns } from './changedColumns';
import { fieldErrors, loadedValues, type RecordField, settledValues, takenFieldErrors } from './recordForm';

type Condition = { codigo: string; parcelas: number | null; intervalo: number | null; teto: number | null };
const defaults: Condition = { codigo: '', parcelas: 1, intervalo: 30, teto: null };
/**
 * An emptied `intervalo` is saved as 0, although a new record starts with 30; `teto` has no
 * `whenEmpty` and stays null.
 */
const fields: RecordField<Condition>[] = [
  { name: 'codigo', label: 'Código', kind: 'text', required: true },
  { name: 'parcelas', label: 'Parcelas', kind: 'whole', min: 1, whenEmpty: 1 },
  { name: 'intervalo', label: 'Intervalo', kind: 'whole', min: 0, whenEmpty: 0 },
  { name: 'teto', label: 'Teto', kind: 'decimal' },
];

test('a payment condition stored without interval between instalments keeps it when saved unchanged', () => {
  // Only null and undefined give way to a default: `parcelas` becomes 1, while the stored 0 must
  // not turn into 30.
  const form = loadedValues(defaults, { codigo: 'AV', parcelas: null, intervalo: 0 });
  expect(form).toEqual({ codigo: 'AV', parcelas: 1, intervalo: 0, teto: null });
  expect(settledValues(fields, form)).toEqual(form);
});

test('a discount typed too high is refused, never saved as 100 %', () => {
  const percent: RecordField<{ desconto: number | null }>[] = [
    { name: 'desconto', label: 'Desconto', kind: 'percent', min: 0, max: 100, rangeText: 'De 0 a 100' },
  ];
  // The limits themselves are allowed: 100 passes, 100.01 does not.
  expect(fieldErrors(percent, { desconto: 100.01 })).toEqual({ desconto: 'De 0 a 100' });
  expect(fieldErrors(percent, { desconto: 100 })).toEqual({});
});

test('emptied numbers are saved as what they stand for, blank texts are refused', () => {
  const form = { codigo: '  ', parcelas: null, intervalo: null, teto: null };
  expect(settledValues(fields, form)).toMatchObject({ parcelas: 1, intervalo: 0, teto: null });
  expect(fieldErrors(fields, form)).toEqual({ codigo: 'Preencha este campo' });
  // With `isStored` true, fixed fields are skipped before any check, so even the blank required
  // code raises nothing.
  const fixed = fields.map((field) => ({ ...field, fixed: true }));
  expect(fieldErrors(fixed, form, true)).toEqual({});
});

test('an edit sends what was changed, not what another administrator may have changed meanwhile', () => {
  const loaded = loadedValues(defaults, { codigo: 'AV', parcelas: null, intervalo: 0 });
  expect(changedColumns(loaded, { ...loaded, teto: 5 })).toMatchObject({ teto: 5 });
  expect(changedColumns(loaded, { ...loaded, intervalo: null })).toMatchObject({ intervalo: null });
  expect(Object.keys(changedColumns(loaded, { ...loaded }))).toEqual([]);
});

// Only what follows the last "tenant_id" is searched. In the second message that leaves
// "_codigo_key", so the "_preco_" in the table's name does not mark `preco`.
test.each([
  ['duplicate key value violates unique constraint "produtos_tenant_id_codigo_key"', ['codigo']],
  ['duplicate key value violates unique constraint "tabelas_preco_tenant_id_codigo_key"', ['codigo']],
  ['new row violates row-level security policy', []],
])('a refused record marks the fields that another one holds: %s', (message, marked) => {
  const refusal = new Error('Escolha outro.', { cause: new Error(message) });
  expect(Object.keys(takenFieldErrors(refusal, ['codigo', 'preco']))).toEqual(marked);
});
