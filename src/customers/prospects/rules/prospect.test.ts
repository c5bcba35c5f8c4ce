/*
 * Checks the pure rules for prospects with small literal objects, so no screen or network takes
 * part: the cleaning and checking of a form first, then the sorting of rows by export state, tab
 * and search.
 */
import { expect, test } from 'vitest';
import {
  emptyProspeccaoForm,
  exportStateOf,
  filterProspeccoes,
  type Prospeccao,
  prospeccaoColumns,
  prospeccaoFormErrors,
} from './prospect';

test('a form becomes columns: trimmed name, capital state, no value for empty texts', () => {
  const form = {
    ...emptyProspeccaoForm,
    nome: ' Bar Novo ',
    estado: 'sp',
    latitude: -23.55,
  };
  expect(prospeccaoColumns(form)).toMatchObject({
    nome: 'Bar Novo',
    estado: 'SP',
    latitude: -23.55,
    cnpj: null,
  });
});

test('a form without a name, or with a text in place of a coordinate, is not sent', () => {
  // NaN satisfies the number type of latitude, so the checks have to catch it; null, the value of
  // the untouched longitude, raises no error.
  const form = { ...emptyProspeccaoForm, nome: '  ', latitude: Number.NaN };
  expect(prospeccaoFormErrors(form)).toEqual({ nome: 'Informe o nome', latitude: 'Coordenada inválida' });
});

const row = (fields: Partial<Prospeccao>) => ({ nome: 'Bar', status: 'aprovado', ...fields }) as Prospeccao;

test('an approved prospect is sent, failed or waiting; the failed ones have their own tab', () => {
  const failed = row({ export_erro: 'CNPJ', cnpj: '11.222.333/0001-44' });
  // The second row keeps an old error but counts as sent, because exportado is looked at first.
  const rows = [
    failed,
    row({ exportado: true, export_erro: 'antigo' }),
    row({}),
    row({ status: 'pendente' }),
  ];
  expect(rows.map(exportStateOf)).toEqual(['failed', 'sent', 'waiting', null]);
  expect(filterProspeccoes(rows, 'erro', ' 222.333 ')).toEqual([failed]);
  expect(filterProspeccoes(rows, 'todos', '')).toHaveLength(4);
});
