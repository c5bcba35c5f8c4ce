/*
 * Tests what the database does by itself when logins, sellers, goals and visits change: rows are
 * written with plain SQL and read back to see which login or seller record they name now. The
 * tests share one database and leave their rows in it. The first reads goals and visits without a
 * filter, so it has to run before another test adds a goal.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Database } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
beforeAll(async () => {
  db = await createTestDatabase();
}, 60_000);
afterAll(() => db?.close());

/**
 * Gives the column named `value` of the first row, so each statement has to alias its result that
 * way. One that returns no row throws here instead of giving undefined.
 */
const value = async <Value = string>(sql: string, values: unknown[] = []) =>
  (await db.query<{ value: Value }>(sql, values)).rows[0]!.value;

const addLogin = (email: string) =>
  value('insert into auth.users (id, email) values (gen_random_uuid(), $1) returning id as value', [email]);

test('whoever was registered first gets his login by the address, and his goals and visits follow him', async () => {
  const tenant = await value(`insert into tenants (name) values ('Norte') returning id as value`);
  // This user_id belongs to no login, and the first check below expects it to be null. The address
  // has a capital and a trailing space, which the later match must overlook.
  const seller = await value(
    `insert into vendedores (tenant_id, codigo, nome, email, user_id)
     values ($1, '1', 'Ana', 'Ana@norte.com.br ', gen_random_uuid()) returning id as value`,
    [tenant],
  );
  const customer = await value(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, '1', 'Mercado') returning id as value`,
    [tenant],
  );
  await db.query(
    `insert into promotores (tenant_id, codigo, nome, email) values ($1, '1', 'Ana', 'ana@norte.com.br')`,
    [tenant],
  );
  await db.query(
    'insert into metas_vendas (tenant_id, vendedor_id, mes, ano, valor_meta) values ($1, $2, 1, 2026, 10)',
    [tenant, seller],
  );
  await db.query(
    `insert into roteiros_visita (tenant_id, vendedor_id, cliente_id, data_programada) values ($1, $2, $3, '2026-01-05')`,
    [tenant, seller, customer],
  );
  // Lists the seller's login, whom his goal and his visit name, and the login in promotores. A
  // subquery without a condition fails on a second row, so there may be one goal, one visit and
  // one promotor at this point.
  const whose = () =>
    value<(string | null)[]>(
      `select array[(select user_id from vendedores where id = $1), (select vendedor_id from metas_vendas),
         (select vendedor_id from roteiros_visita), (select user_id from promotores)] as value`,
      [seller],
    );
  expect(await whose()).toEqual([null, seller, seller, null]);

  const login = await addLogin('ana@norte.com.br');
  await db.query('insert into tenant_members (tenant_id, user_id) values ($1, $2)', [tenant, login]);
  expect(await whose(), 'not before the company lets the login in').toEqual([null, seller, seller, null]);
  // Membership alone bound nothing; the approval does. Goal and visit then change from the id of
  // the seller record to that of the login.
  await db.query('update profiles set aprovado = true where id = $1', [login]);
  expect(await whose()).toEqual([login, login, login, login]);

  // He typed the address himself, and was let in to buy.
  const buyer = await addLogin('diretora@norte.com.br');
  await db.query('insert into tenant_members (tenant_id, user_id) values ($1, $2)', [tenant, buyer]);
  // This login is a member and gets approved like the one before, but it also has a B2B request.
  // The seller record with its address comes last, so the insert of a record must leave such a
  // login alone too.
  await db.query('insert into solicitacoes_b2b (user_id, cliente_id) values ($1, $2)', [buyer, customer]);
  await db.query('update profiles set aprovado = true where id = $1', [buyer]);
  const director = await value(
    `insert into vendedores (tenant_id, codigo, nome, email, cargo)
     values ($1, '2', 'Bia', 'diretora@norte.com.br', 'diretor') returning coalesce(user_id::text, 'nobody') as value`,
    [tenant],
  );
  expect(director).toBe('nobody');

  // Taking the login away hands goal and visit back to the id of the seller record, while
  // promotores keeps its own login.
  await db.query('update vendedores set user_id = null where id = $1', [seller]);
  expect(await whose()).toEqual([null, seller, seller, login]);
  // He is approved already, so writing true once more must not count as a new approval and bind
  // him again.
  await db.query('update profiles set aprovado = true, email = email where id = $1', [login]);
  expect(await whose(), 'he may write his profile as it is').toEqual([null, seller, seller, login]);
  const other = await addLogin('outra@norte.com.br');
  await db.query('update vendedores set user_id = $2 where id = $1', [seller, other]);
  expect(await whose()).toEqual([other, other, other, login]);
});

test("another company's records change neither whose a goal is nor who gets a combo", async () => {
  const addCompany = (name: string) =>
    value('insert into tenants (name) values ($1) returning id as value', [name]);
  const [ours, theirs] = [await addCompany('Sul'), await addCompany('Leste')];
  const [login, stranger] = [await addLogin('rui@sul.com.br'), await addLogin('eva@leste.com.br')];
  // The other company's seller record gets the very id of our login. A lookup by id alone would
  // take the goal's vendedor_id for that record and put the stranger's login in its place.
  await db.query(
    `insert into vendedores (id, tenant_id, codigo, nome, user_id) values ($1, $2, '1', 'Eva', $3)`,
    [login, theirs, stranger],
  );
  expect(
    await value(
      `insert into metas_vendas (tenant_id, vendedor_id, mes, ano, valor_meta) values ($1, $2, 1, 2026, 10)
       returning vendedor_id as value`,
      [ours, login],
    ),
  ).toBe(login);

  const combo = await value(
    `insert into combos (tenant_id, codigo, nome) values ($1, '1', 'Kit') returning id as value`,
    [ours],
  );
  const isOfferedAfterRuleOf = async (company: string) => {
    await db.query(
      `insert into combo_visibilidade (tenant_id, combo_id, tipo, valor, modo) values ($1, $2, 'uf', 'SP', 'bloquear')`,
      [company, combo],
    );
    return value(`select exists (select from listar_combos_visiveis('SP')) as value`);
  };
  // The elements are awaited in order, so the other company's rule is tried alone first and the
  // combo stays on offer. Our own rule for the same 'SP' then blocks it.
  expect([await isOfferedAfterRuleOf(theirs), await isOfferedAfterRuleOf(ours)]).toEqual([true, false]);
});

test('the sign-in service, which finds only its own tables by itself, deletes the login of an administrator who sells', async () => {
  const login = await addLogin('ivo@oeste.com.br');
  await db.query(`insert into user_roles (user_id, role) values ($1, 'admin')`, [login]);
  await db.query(
    `with company as (insert into tenants (name) values ('Oeste') returning id)
     insert into vendedores (tenant_id, codigo, nome, user_id) select id, '1', 'Ivo', $1 from company`,
    [login],
  );
  await db.transaction(async (tx) => {
    // Under this path a bare table name is not looked up in public, so whatever the delete sets
    // off there must name its tables in full. `local` ends with the transaction, which lets the
    // check below find vendedores again.
    await tx.query('set local search_path = auth');
    await tx.query('delete from users where id = $1', [login]);
  });
  // The seller record has to outlive the login: were it deleted too, `value` would find no row and
  // throw.
  expect(await value(`select user_id as value from vendedores where nome = 'Ivo'`)).toBeNull();
});
