/*
 * Asks the database for the same sales figure through each function that reports it and expects
 * them all to agree. Setup creates one salesperson with two customers, and a table of SQL
 * expressions groups the places by the kind of figure they show. The test changes orders step by
 * step and, after each step, reads whole groups in one query as that salesperson. The steps build
 * on each other, so their order cannot be changed.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { writeSql } from '../functions/shared/writeSql';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

const company = '00000000-0000-4000-8000-000000000001';
const login = '00000000-0000-4000-8000-000000000101';
const seller = '00000000-0000-4000-8000-000000000201';
/**
 * Both customers belong to the salesperson, but closed is inactive, so the count of active
 * customers must be 1 and not 2.
 */
const [bar, closed] = ['00000000-0000-4000-8000-000000000301', '00000000-0000-4000-8000-000000000302'];

let db: Database;
beforeAll(async () => {
  db = await createTestDatabase();
  // No profile is inserted: the update relies on the one that comes with the new login.
  await db.exec(`
    insert into tenants (id, name, slug) values ('${company}', 'Uma', 'uma');
    insert into auth.users (id, email) values ('${login}', 'v@uma.com');
    update profiles set aprovado = true;
    insert into tenant_members (tenant_id, user_id) values ('${company}', '${login}');
    insert into vendedores (id, tenant_id, user_id, codigo, nome, cargo) values
      ('${seller}', '${company}', '${login}', '1', 'Vito', 'vendedor');
    insert into clientes (id, tenant_id, codigo, razao_social, status) values
      ('${bar}', '${company}', '1', 'Bar', 'ativo'), ('${closed}', '${company}', '2', 'Fechado', 'inativo');
    insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id) values
      ('${company}', '${bar}', '${seller}'), ('${company}', '${closed}', '${seller}');`);
}, 120_000);
afterAll(() => db?.close());

/**
 * Text that is pasted into queries, not a value, so the database works out the month each time it
 * is asked.
 */
const month = "date_trunc('month', now())";
/**
 * Ending tomorrow takes in today's orders whether or not the function counts the end date itself.
 */
const days = `(${month})::date, (now() + interval '1 day')::date, (now() + interval '1 day')::date`;
const team = `array['${seller}']::uuid[]`;
const performance = `get_lideranca_desempenho(${team}, (${month} - interval '1 month')::date, ${days}, '{sent}', current_setting('TimeZone')) -> 0`;
const report = `get_relatorio_vendas(${month}, now(), current_setting('TimeZone'), ${team})`;
/**
 * The named argument skips the team list and leaves it at its default.
 */
const ownReport = `get_relatorio_vendas(${month}, now(), current_setting('TimeZone'), p_equipe_de => '${seller}')`;

/** Whoever shows the figure, by how he asks for it. */
const places = {
  net: {
    'reports by day, home': `(select sum((day ->> 'total')::numeric) from jsonb_array_elements(${report} -> 'dias') day)`,
    'reports of one who asks for his own': `(select sum((day ->> 'total')::numeric) from jsonb_array_elements(${ownReport} -> 'dias') day)`,
    'reports by salesperson': `get_vendas_por_vendedor(${month}, now()) -> 0 -> 'totalVendas'`,
    'health of the customer': `get_cliente_saude('${bar}') -> 'faturamento' -> 'mes_atual'`,
    'typed questions': `(${writeSql('vendas do mês')})`,
  },
  gross: {
    goals: `get_vendas_realizadas(${month}, now() + interval '1 day', ${team}) -> 'valorTotal'`,
    'goals of a team': `get_vendas_realizadas_equipe(${month}, now() + interval '1 day') -> '${login}' -> 'total'`,
    leadership: `${performance} -> 'vendas'`,
  },
  day: { 'orders since a moment': `get_vendas_desde(${month}, '${seller}')` },
  customers: { home: `contar_clientes_ativos(${team})`, leadership: `${performance} -> 'carteira'` },
};

async function answersOf(figure: keyof typeof places) {
  const { rows } = await withClaims(db, { sub: login }, 'authenticated', (tx) =>
    tx.query<Record<string, unknown>>(
      `select ${Object.entries(places[figure])
        .map(([place, question]) => `${question} as "${place}"`)
        .join(', ')}`,
    ),
  );
  // A sum over no orders is null and is read as 0; Number also evens out figures that arrive as
  // text.
  return Object.fromEntries(Object.entries(rows[0]!).map(([place, answer]) => [place, Number(answer ?? 0)]));
}
/**
 * Repeats one value for every place, so that a failure shows by name which place differs.
 */
const everywhere = (figure: keyof typeof places, value: number) =>
  Object.fromEntries(Object.keys(places[figure]).map((place) => [place, value]));

const order = (numero: string, status: string, total: number, gift = 0) =>
  `insert into pedidos (tenant_id, numero, cliente_id, vendedor_id, status, valor_total, valor_bonificacao, data_pedido)
   values ('${company}', '${numero}', '${bar}', '${seller}', '${status}', ${total}, ${gift}, now())`;

test('one month of one salesperson and customer is the same wherever it is shown, after each deed', async () => {
  // B has 50 with a bonus of 20, adding 30 to net and day but 50 to gross. The draft D adds 7 to
  // gross and day only. When B becomes a draft at the end, net alone falls, from 40 to 10.
  for (const [deed, net, gross, day] of [
    [order('A', 'pending', 100), 100, 100, 100],
    [order('B', 'pending', 50, 20), 130, 150, 130],
    [order('C', 'pending', 30, 30), 130, 180, 130],
    [order('D', 'draft', 7), 130, 187, 137],
    [order('E', 'pending_approval', 10), 140, 197, 147],
    ["update pedidos set status = 'cancelled' where numero = 'A'", 40, 97, 47],
    ["update pedidos set status = 'draft' where numero = 'B'", 10, 97, 47],
  ] as const) {
    await db.exec(deed);
    // The deed stands on both sides only so that a failure tells after which step the figures
    // parted.
    expect([deed, await answersOf('net')]).toEqual([deed, everywhere('net', net)]);
    expect([deed, await answersOf('gross')]).toEqual([deed, everywhere('gross', gross)]);
    expect([deed, await answersOf('day')]).toEqual([deed, everywhere('day', day)]);
  }
  expect(await answersOf('customers')).toEqual(everywhere('customers', 1));
});
