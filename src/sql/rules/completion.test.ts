import { expect, test } from 'vitest';
import { wantedAt } from './completion';

const tables = ['clientes', 'clientes_vendedores', 'pedidos', 'itens_pedido'];

test.each([
  ['select * from cli', { kind: 'tables', names: ['clientes', 'clientes_vendedores'], partial: 'cli' }],
  ['select * from clientes c where c.ra', { kind: 'columns', table: 'clientes', partial: 'ra' }],
  ['select * from Clientes AS c, pedidos p where p.', { kind: 'columns', table: 'pedidos', partial: '' }],
  ['select pedidos.', { kind: 'columns', table: 'pedidos', partial: '' }],
  ['select x.', { kind: 'tables', names: [], partial: 'x.' }],
  ['select ', null],
])('%s', (text, expected) => expect(wantedAt(text, text.length, tables)).toEqual(expected));

test('an alias is found also behind the caret', () => {
  expect(wantedAt('select c. from clientes c', 9, tables)).toMatchObject({ table: 'clientes' });
});
