/*
 * Tests who may move customers between salespeople and what becomes of the customer's record and
 * links. One leader has two salespeople under him, a third stands outside his team, and the tests
 * run in order on the same customers. `move` sends a batch of transfers as a given person, and
 * `servedBy` reads back both places where the result shows: the salesperson in the customer's
 * record and the active links.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

/**
 * Fixed ids with a known order: `id(21)` ends in 000000000021. Lists sorted by id can therefore be
 * written down, with `boss` (11) before `ana` (12).
 */
const id = (last: number) => `00000000-0000-4000-8000-${String(last).padStart(12, '0')}`;
const [tenant, admin, leader] = [id(1), id(2), id(3)];
const [boss, ana, rui, stranger] = [id(11), id(12), id(13), id(14)];
const [market, bakery] = [id(21), id(22)];
let db: Database;

// The team is entered twice, as `superior_imediato_id` and in `hierarquia_comercial`. `stranger`
// has no superior in either, which puts him and his customer, the bakery, outside the leader's
// team.
beforeAll(async () => {
  db = await createTestDatabase();
  await db.exec(`
    insert into tenants (id, name) values ('${tenant}', 'Distribuidora');
    insert into auth.users (id, email) values ('${admin}', 'a@x.com'), ('${leader}', 'l@x.com');
    insert into tenant_members (tenant_id, user_id) values ('${tenant}', '${admin}'), ('${tenant}', '${leader}');
    insert into user_roles (user_id, role) values ('${admin}', 'admin');
    update profiles set aprovado = true;
    insert into vendedores (id, tenant_id, user_id, codigo, nome, cargo, superior_imediato_id) values
      ('${boss}', '${tenant}', '${leader}', '1', 'Líder', 'gerente', null),
      ('${ana}', '${tenant}', gen_random_uuid(), '2', 'Ana', 'vendedor', '${boss}'),
      ('${rui}', '${tenant}', gen_random_uuid(), '3', 'Rui', 'vendedor', '${boss}'),
      ('${stranger}', '${tenant}', gen_random_uuid(), '4', 'Eva', 'vendedor', null);
    insert into hierarquia_comercial (tenant_id, vendedor_id, superior_id) values
      ('${tenant}', '${ana}', '${boss}'), ('${tenant}', '${rui}', '${boss}');
    insert into clientes (id, tenant_id, codigo, razao_social, vendedor_id) values
      ('${market}', '${tenant}', '1', 'Mercado', '${ana}'), ('${bakery}', '${tenant}', '2', 'Padaria', '${stranger}');
    insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id) values
      ('${tenant}', '${market}', '${ana}'), ('${tenant}', '${market}', '${boss}'), ('${tenant}', '${bakery}', '${stranger}');
  `);
});
afterAll(() => db.close());

/**
 * Unless told otherwise, the new salesperson is the only one who serves the customer afterwards.
 */
const to = (cliente_id: string, vendedor_id: string, vinculos = [vendedor_id]) => ({
  cliente_id,
  vendedor_id,
  vinculos,
});
const as = (person: string, sql: string, values: unknown[]) =>
  withClaims(db, { sub: person }, 'authenticated', (tx) => tx.query(sql, values));
const move = (person: string, ...moves: ReturnType<typeof to>[]) =>
  as(person, 'select transferir_clientes($1)', [JSON.stringify(moves)]);

/**
 * Ended links are left out. `links` is null if nobody serves the customer, and the whole result is
 * undefined if there is no such customer.
 */
async function servedBy(customer: string) {
  const { rows } = await db.query<{ record: string; links: string[] }>(
    `select vendedor_id as record, (select json_agg(vendedor_id order by vendedor_id)
       from clientes_vendedores where cliente_id = c.id and ativo) as links from clientes c where id = $1`,
    [customer],
  );
  return rows[0];
}

test('a leader moves a customer and takes it back, with all who served it', async () => {
  await move(leader, to(market, rui));
  expect(await servedBy(market)).toEqual({ record: rui, links: [rui] });
  // Taking the customer back has to name `boss` too, because the first move ended his link along
  // with Ana's.
  await move(leader, to(market, ana, [ana, boss]));
  expect(await servedBy(market)).toEqual({ record: ana, links: [boss, ana] });
});

test('one customer of a stranger keeps the whole batch of a leader from moving', async () => {
  // The market could be moved on its own and comes first in the batch, so it would be with Rui now
  // if the moves were carried out one by one. The next line tries a target outside the team.
  await expect(move(leader, to(market, rui), to(bakery, rui))).rejects.toThrow('da sua equipe');
  await expect(move(leader, to(market, stranger))).rejects.toThrow('da sua equipe');
  expect(await servedBy(market)).toMatchObject({ record: ana });
});

test('an approved request moves the customer once, and only administrators approve', async () => {
  const request = id(31);
  // The bakery is a stranger's customer, which the leader could not move himself; he may still ask
  // for it.
  await as(
    leader,
    'insert into rezoneamentos (id, tenant_id, cliente_id, vendedor_destino_id) values ($1, $2, $3, $4)',
    [request, tenant, bakery, rui],
  );
  const approve = (person: string) => as(person, 'select aprovar_rezoneamento($1)', [request]);
  await expect(approve(leader)).rejects.toThrow('Somente administradores');
  await approve(admin);
  expect(await servedBy(bakery)).toEqual({ record: rui, links: [rui] });
  await expect(approve(admin)).rejects.toThrow('já foi decidida');
});

test("the office's orders go to one of those who serve the customer, however his links change", async () => {
  const shop = id(23);
  const link = (vendedor: string) =>
    as(admin, 'insert into clientes_vendedores (cliente_id, vendedor_id) values ($1, $2)', [shop, vendedor]);
  const end = (...people: string[]) =>
    as(
      admin,
      'update clientes_vendedores set ativo = false where cliente_id = $1 and vendedor_id = any ($2)',
      [shop, people],
    );
  const record = async () => (await servedBy(shop))?.record;
  // The new customer names `stranger` in the record but has no link yet, so the first link must
  // take the record over.
  await db.query(
    "insert into clientes (id, tenant_id, codigo, razao_social, vendedor_id) values ($1, $2, '3', 'Loja', $3)",
    [shop, tenant, stranger],
  );
  await link(ana);
  expect(await record()).toBe(ana);
  await link(rui);
  // A further link changes nothing while the person in the record still serves the customer.
  expect(await record()).toBe(ana);
  await end(ana);
  expect(await record()).toBe(rui);
  await end(rui);
  // With nobody left, the record keeps the last one instead of becoming empty.
  expect(await record()).toBe(rui);
  // Ana has an ended link to this customer already, and adding her again has to work all the same.
  await link(ana);
  expect(await record()).toBe(ana);
});
