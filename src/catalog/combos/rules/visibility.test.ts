/*
 * Runs isComboVisivel through a table of cases for the combo 'kit', each with its rules, the
 * buyer's context and the expected answer. The scope argument is left at its default, so the cases
 * cover the fixed combos.
 */
import { expect, test } from 'vitest';
import { isComboVisivel, type VisibilityRule } from './visibility';

const rule = (tipo: string, modo: string, valor: string, escopo: string | null = null): VisibilityRule => ({
  combo_id: 'kit',
  tipo,
  modo,
  valor,
  escopo,
});
/**
 * These two are used together: state SP must be permitted and seller v1 must not be blocked. The
 * cases write 'sp' and 'V1' on purpose, since matching ignores upper and lower case.
 */
const onlySp = rule('uf', 'permitir', 'SP');
const notV1 = rule('vendedor', 'bloquear', 'v1');

test.each([
  { name: 'no rule', rules: [], context: {}, visible: true },
  {
    name: 'state and seller let through',
    rules: [onlySp, notV1],
    context: { uf: 'sp', vendedorId: 'v2' },
    visible: true,
  },
  { name: 'another state', rules: [onlySp, notV1], context: { uf: 'RJ', vendedorId: 'v2' }, visible: false },
  {
    name: 'a blocked seller',
    rules: [onlySp, notV1],
    context: { uf: 'SP', vendedorId: 'V1' },
    visible: false,
  },
  {
    name: 'only some sellers, and none given',
    rules: [rule('vendedor', 'permitir', 'v1')],
    context: { uf: 'SP' },
    visible: false,
  },
  {
    name: 'rules of another kind of combo',
    rules: [rule('uf', 'permitir', 'SP', 'combo_grupo')],
    context: { uf: 'RJ' },
    visible: true,
  },
  {
    name: 'rules of another combo',
    rules: [{ ...onlySp, combo_id: 'outro' }],
    context: { uf: 'RJ' },
    visible: true,
  },
])('who sees a combo: $name', ({ rules, context, visible }) => {
  expect(isComboVisivel('kit', rules, context)).toBe(visible);
});
