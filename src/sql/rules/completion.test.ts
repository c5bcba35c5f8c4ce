/*
 * Pins down what the SQL editor is offered while someone types: which table names, or the columns
 * of which table, fit the word at the caret, and when nothing is offered.
 */
import { expect, test } from 'vitest';
import { columnsStartingWith, wantedAt } from './completion';

/**
 * 'clientes' also begins a longer name, and 'itens_pedido' holds "ped" in its middle, so the cases
 * show that a match may stand anywhere in a table name.
 */
const tables = ['clientes', 'clientes_vendedores', 'pedidos', 'itens_pedido'];

// The caret stands at the end of each text. The null cases matter as much as the others: there
// Enter must stay a line break.
test.each([
  ['select * from cli', { kind: 'tables', names: ['clientes', 'clientes_vendedores'], partial: 'cli' }],
  ['select * from clientes c where c.ra', { kind: 'columns', table: 'clientes', partial: 'ra' }],
  ['select * from Clientes AS c, pedidos p where p.', { kind: 'columns', table: 'pedidos', partial: '' }],
  ['select pedidos.', { kind: 'columns', table: 'pedidos', partial: '' }],
  ['cli', { kind: 'tables', names: ['clientes', 'clientes_vendedores'], partial: 'cli' }],
  ['select * from clientes c, ped', { kind: 'tables', names: ['pedidos', 'itens_pedido'], partial: 'ped' }],
  ['select * from "pedidos" p where p.', { kind: 'columns', table: 'pedidos', partial: '' }],
  // What is complete, or no table, is left as it was typed.
  ['select x.', null],
  ['select ', null],
  ['select nome, cli', null],
  ['select * from pedidos', null],
  ['select * from pedidos p', null],
  ['select * from pedidos\nwhere ped', null],
  ['select * from pedidos group by ped', null],
])('%s', (text, expected) => expect(wantedAt(text, text.length, tables)).toEqual(expected));

test('an alias is found also behind the caret', () => {
  // Caret 9 is right after "c.", before the FROM clause that gives the alias its table.
  expect(wantedAt('select c. from clientes c', 9, tables)).toMatchObject({ table: 'clientes' });
});

test('a whole column name needs no other in its place', () => {
  const columns = ['codigo', 'codigo_barras'].map((column_name) => ({ column_name, data_type: 'text' }));
  expect([columnsStartingWith(columns, 'cod'), columnsStartingWith(columns, 'codigo')]).toEqual([
    columns,
    [],
  ]);
});
