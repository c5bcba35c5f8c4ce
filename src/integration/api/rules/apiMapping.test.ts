/*
 * Checks how the mapping functions change field mappings and the upsert key. Each test builds a
 * small mapping inline, passes it through one or more functions and compares the result, so the
 * calls share no state. Between them they pin down the default lookups, the naming of new entries
 * and the key's fallback.
 */
import { expect, test } from 'vitest';
import {
  addKeyColumn,
  addManualEntry,
  adoptDetectedFields,
  changeLookup,
  changeTarget,
  duplicateEntry,
  forgetTargets,
  isAdvanced,
  lookupOf,
  removeKeyColumn,
  renameEntry,
  toAdvanced,
} from './apiMapping';

const vendedor = { lookup_table: 'vendedores', match_column: 'codigo', return_column: 'id' };

test('a column that refers to other rows gets its lookup once, and keeps one that was chosen', () => {
  const chosen = changeTarget({ rep: '' }, 'rep', { target_ref: 'vendedor_id' });
  expect(lookupOf(chosen.rep!)).toEqual(vendedor);
  // The change is merged into the present lookup, so only match_column differs. The later switch
  // to cliente_id finds a lookup in place and leaves it alone, vendedores included.
  const own = changeLookup(chosen, 'rep', { match_column: 'cpf' });
  expect(lookupOf(changeTarget(own, 'rep', { target_ref: 'cliente_id' }).rep!)).toEqual({
    ...vendedor,
    match_column: 'cpf',
  });
  // Null takes the lookup out, and transform goes with it because nothing else was in it.
  expect(changeLookup(own, 'rep', null).rep).toEqual({
    target_kind: 'base_column',
    target_ref: 'vendedor_id',
  });
  const policy = changeTarget({ p: '' }, 'p', { target_ref: 'politica_comercial_id' });
  expect(lookupOf(policy.p!)?.lookup_table).toBe('politicas_comerciais');
});

test('a test of the API leaves its own fields, each with the target that it had', () => {
  const before = { antigo: 'codigo', nome: 'razao_social', campo_3: '' };
  // The copy is named nome__2, which the test did not find, so it drops out along with antigo and
  // campo_3.
  const after = adoptDetectedFields(duplicateEntry(before, 'nome'), ['id', 'nome']);
  expect(Object.keys(after)).toEqual(['id', 'nome']);
  expect(after.nome).toBe('razao_social');
  expect(adoptDetectedFields(before, [])).toBe(before);
});

test('new entries take the next free name, and a rename never swallows another entry', () => {
  // The copy's source_path leads back to uf, hence uf__3 and not uf__2__2.
  const twice = duplicateEntry(duplicateEntry({ uf: 'uf' }, 'uf'), 'uf__2');
  expect(Object.keys(twice)).toEqual(['uf', 'uf__2', 'uf__3']);
  expect(twice.uf__3).toMatchObject({ source_path: 'uf', target_ref: '' });
  // With two entries the search starts at 3, so the free campo_2 is passed over.
  expect(Object.keys(addManualEntry({ campo_1: '', campo_3: '' }))).toEqual([
    'campo_1',
    'campo_3',
    'campo_4',
  ]);
  expect(renameEntry({ a: 'x', b: 'y' }, 'a', ' c ')).toEqual({ c: 'x', b: 'y' });
  expect(renameEntry({ a: 'x', b: 'y' }, 'a', 'b')).toBeNull();
});

test('another table empties the targets and keeps fields, kinds and lookups', () => {
  const mappings = changeTarget({ nome: 'nome', rep: '' }, 'rep', { target_ref: 'vendedor_id' });
  const after = forgetTargets(mappings);
  expect(after.nome).toBe('');
  expect(after.rep).toMatchObject({ target_ref: '', transform: { lookup: vendedor } });
  expect([isAdvanced({ nome: 'nome' }), isAdvanced(toAdvanced({ nome: 'nome' }))]).toEqual([false, true]);
});

test('the key never runs out of columns', () => {
  // Removing the last column falls back to codigo, even when codigo is the one removed.
  expect(removeKeyColumn('codigo', 'codigo')).toBe('codigo');
  expect(addKeyColumn('', 'tenant_id')).toBe('codigo,tenant_id');
  expect(removeKeyColumn('codigo,uf', 'codigo')).toBe('uf');
});
