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
    latitude: '-23,55',
    longitude: '-46.123',
  };
  expect(prospeccaoColumns(form)).toMatchObject({
    nome: 'Bar Novo',
    estado: 'SP',
    latitude: -23.55,
    longitude: -46.123,
    vendedor_id: null,
  });
});

test.each([
  ['latitude', 'aqui', 'Latitude inválida'],
  ['latitude', '-235500', 'Latitude inválida'],
  ['longitude', '-46.633308', undefined],
  ['nome', '  ', 'Informe o nome'],
])('%s "%s" is told as %s', (field, text, message) => {
  const errors = prospeccaoFormErrors({ ...emptyProspeccaoForm, nome: 'Bar', [field]: text });
  expect(errors[field as 'nome']).toBe(message);
});

const row = (fields: Partial<Prospeccao>) => ({ nome: 'Bar', status: 'aprovado', ...fields }) as Prospeccao;

test('an approved prospect is sent, failed or waiting; the failed ones have their own tab', () => {
  const failed = row({ export_erro: 'CNPJ', cnpj: '11.222.333/0001-44' });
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
