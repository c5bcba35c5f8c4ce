/*
 * Checks `wipeTables` against a test backend with two members, an admin and one without that role.
 * Each test begins with one product, one unit and the row that links them, so the unit is in use
 * for as long as the product exists. The tests sign in themselves, because the outcome depends on
 * who asks.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { wipeTables } from './wipeTables';

let company: Awaited<ReturnType<typeof openTestBackend>>;
beforeAll(async () => {
  company = await openTestBackend();
  await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  await company.addMember('vendedor@exemplo.com.br');
});
afterAll(() => company.close());
// Products go first: a unit that one of them still uses could not be deleted.
beforeEach(async () => {
  await company.db.exec('delete from produtos; delete from unidades_medida');
  await company.db.query(
    `with product as (insert into produtos (tenant_id, codigo, nome) values ($1, '1', 'Sal') returning id),
       unit as (insert into unidades_medida (tenant_id, codigo, descricao) values ($1, 'CX', 'Caixa') returning id)
     insert into produtos_unidades (produto_id, unidade_id) select product.id, unit.id from product, unit`,
    [company.tenantId],
  );
});
const signIn = (email: string) => supabase.auth.signInWithPassword({ email, password: company.password });

test('a table that others still used goes after them, and one that fails holds none back', async () => {
  await signIn('admin@exemplo.com.br');
  expect(await wipeTables(['unidades_medida'])).toEqual({
    wiped: [],
    failed: [{ key: 'unidades_medida', message: 'mantida, ainda em uso em: unidades de venda de produtos' }],
  });
  // The first round holds the unit back, records `nowhere` as failed and empties `produtos`. The
  // second tries the unit alone and succeeds, hence the order in `wiped`.
  expect(await wipeTables(['unidades_medida', 'nowhere', 'produtos'])).toEqual({
    wiped: ['produtos', 'unidades_medida'],
    failed: [{ key: 'nowhere', message: expect.any(String) }],
  });
});

test('a refused wipe is told, though the backend raises no error', async () => {
  await signIn('vendedor@exemplo.com.br');
  const { wiped, failed } = await wipeTables(['produtos']);
  expect(wiped).toEqual([]);
  // The 1 is the single product from the setup, found by the count that follows the delete.
  expect(failed[0]!.message).toMatch(/^1 registros não puderam/);
});
