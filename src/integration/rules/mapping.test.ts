/*
 * Checks that a column's source and lookup change together, that columns find their sources by
 * name, and when a query gets a row limit.
 */
import { expect, test } from 'vitest';
import { withLimit } from './limitedQuery';
import { autoMapColumns, changeLookup, mapColumn } from './mapping';

const empty = { fields: {}, lookups: {} };

test('a column that is mapped by hand gets its lookup, and loses it with its source', () => {
  const mapped = mapColumn(empty, 'cliente_id', 'cod_cli');
  expect(mapped.lookups.cliente_id).toEqual({
    lookup_table: 'clientes',
    match_column: 'codigo',
    return_column: 'id',
  });
  const changed = changeLookup(mapped, 'cliente_id', { match_column: 'cnpj_cpf' });
  // A lookup changed by hand outlives a new source: the default `codigo` doesn't come back.
  expect(mapColumn(changed, 'cliente_id', 'cnpj').lookups.cliente_id?.match_column).toBe('cnpj_cpf');
  expect(mapColumn(changed, 'cliente_id', null)).toEqual(empty);
  // `pedido_id` has no default lookup, so mapping it adds none.
  expect(mapColumn(empty, 'pedido_id', 'num').lookups).toEqual({});
});

// `codigo` passes over the earlier `CODIGO`. `uf` has no exact match and takes `UF`, the first of
// two; `email` finds nothing and is left out.
test('the very name goes before one in other capitals', () =>
  expect(autoMapColumns(['codigo', 'uf', 'email'], ['CODIGO', 'codigo', 'UF', 'Uf'])).toEqual({
    codigo: 'codigo',
    uf: 'UF',
  }));

// The last case stays without a limit because `limite_credito` contains the word.
test.each([
  ['select 1;', 'select 1\nLIMIT 5'],
  ['select 1 -- um', 'select 1 -- um\nLIMIT 5'],
  ['select limite_credito from c', 'select limite_credito from c'],
])('%s', (typed, run) => expect(withLimit(typed, 5)).toBe(run));
