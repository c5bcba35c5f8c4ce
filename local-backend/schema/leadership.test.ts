/*
 * Sets up one leader, one seller and one customer in a test database, then asks two database
 * functions about them under the leader's login. The rows are inserted once and serve both tests.
 * The cases sit close to a limit: midnight in the time zone that is passed in, and the day on
 * which a wait becomes too long.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

const company = '00000000-0000-4000-8000-000000000001';
const [leader, seller] = ['00000000-0000-4000-8000-000000000201', '00000000-0000-4000-8000-000000000202'];
const [leaderLogin, sellerLogin] = [
  '00000000-0000-4000-8000-000000000101',
  '00000000-0000-4000-8000-000000000102',
];
const bar = '00000000-0000-4000-8000-000000000301';

/** Somebody who was visited and did not buy was visited. The seller's record and login differ: goals and visits name the one, orders and portfolios the other. */
const setting = `
  insert into tenants (id, name, slug) values ('${company}', 'Uma', 'uma');
  insert into auth.users (id, email) values ('${leaderLogin}', 'l@uma.com'), ('${sellerLogin}', 's@uma.com');
  update profiles set aprovado = true;
  insert into tenant_members (tenant_id, user_id) select '${company}', id from auth.users;
  insert into vendedores (id, tenant_id, user_id, codigo, nome, cargo) values
    ('${leader}', '${company}', '${leaderLogin}', '1', 'Lia', 'gerente'),
    ('${seller}', '${company}', '${sellerLogin}', '2', 'Vito', 'vendedor');
  insert into hierarquia_comercial (tenant_id, vendedor_id, superior_id) values ('${company}', '${seller}', '${leader}');
  insert into clientes (id, tenant_id, codigo, razao_social, status) values ('${bar}', '${company}', '1', 'Bar', 'ativo');
  insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id) values ('${company}', '${bar}', '${seller}');
  insert into metas_vendas (tenant_id, vendedor_id, ano, mes, valor_meta) values ('${company}', '${sellerLogin}', 2027, 3, 1000);
  insert into roteiros_visita (tenant_id, vendedor_id, cliente_id, data_programada, status) values
    ('${company}', '${sellerLogin}', '${bar}', '2027-03-01', 'venda_sem_sucesso'),
    ('${company}', '${sellerLogin}', '${bar}', '2027-03-31', 'programada');
  insert into pedidos (tenant_id, numero, cliente_id, vendedor_id, status, valor_total, data_pedido) values
    ('${company}', 'A', '${bar}', '${seller}', 'completed', 100, '2027-03-20T22:30:00-03:00'),
    ('${company}', 'B', '${bar}', '${seller}', 'approved', 40, '2027-03-10T12:00:00-03:00'),
    ('${company}', 'C', '${bar}', '${seller}', 'cancelled', 900, '2027-03-10T12:00:00-03:00'),
    ('${company}', 'D', '${bar}', '${seller}', 'sent', 7, '2027-02-28T23:30:00-03:00');`;

let db: Database;
beforeAll(async () => {
  db = await createTestDatabase();
  await db.exec(setting);
}, 120_000);
// If the set-up fails, db is still undefined, and the optional call keeps the clean-up from
// throwing on top of it.
afterAll(() => db?.close());

/**
 * Runs one database function under the leader's claims. The call is pasted into the SQL text, so
 * it takes literals, not parameters. The type `never` lets each test compare or cast the answer as
 * it needs.
 */
const asked = async (call: string) => {
  const { rows } = await withClaims(db, { sub: leaderLogin }, 'authenticated', (tx) =>
    tx.query<{ answer: never }>(`select ${call} as answer`),
  );
  return rows[0]!.answer;
};

test('a month counts up to this evening, by the clock of whoever asks', async () => {
  const answer = await asked(
    `get_lideranca_desempenho(array['${seller}']::uuid[], '2027-02-01', '2027-03-01', '2027-03-21', '2027-04-01',
       array['completed', 'sent'], 'America/Sao_Paulo')`,
  );
  // Sales are A and B, 100 + 40, for C is cancelled. B is 'approved', which the list above leaves
  // out, so `faturado` is 100. In UTC, A falls on 21 March and D on 1 March: without the time zone
  // A would be lost and D would leave February. The visit of 31 March counts as planned although
  // it lies after the 21st.
  expect(answer).toEqual([
    expect.objectContaining({
      nome: 'Vito',
      vendas: 140,
      pedidos: 2,
      clientes: 1,
      faturado: 100,
      faturadoAnterior: 7,
      meta: 1000,
      carteira: 1,
      programadas: 2,
      realizadas: 1,
    }),
  ]);
});

test('the radar tells only of customers who wait too long', async () => {
  const lateOn = async (day: string) =>
    (
      (await asked(
        `get_radar_excecoes(array['${seller}']::uuid[], '2027-02-01', '2027-03-01', '2027-04-01', '2027-01-01', '${day}',
           7, 1.5, array['completed', 'approved'], 'America/Sao_Paulo')`,
      )) as { clientes: unknown[] }
    ).clientes;
  // From the visit of 1 March to the 11th are 10 days, short of 7 × 1.5 = 10.5. On the 12th it is
  // 11, and the customer appears. The visit of 31 March is still planned and does not end the
  // wait.
  expect(await lateOn('2027-03-11')).toEqual([]);
  expect(await lateOn('2027-03-12')).toEqual([
    [bar, '1', 'Bar', seller, '2027-03-01', 7, 70, expect.any(String)],
  ]);
});
