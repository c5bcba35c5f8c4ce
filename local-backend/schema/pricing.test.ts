/*
 * Runs the analyses kept in the database on a filled sample company and checks what they leave in
 * the tables. The tests share one database and run in order, so rows and settings left by one are
 * the starting point of the next; the proposals counted in the second test come from the first.
 * The last test makes a company of its own instead. Analyses run as service_role, while rowsOf and
 * the changes to settings go straight to db.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { fillSample } from '../sample';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
let tenantId: string;

beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  const { rows } = await db.query<{ tenant_id: string }>('select tenant_id from intelligence_config');
  tenantId = rows[0]!.tenant_id;
}, 120_000);
// If the set-up fails db is still undefined, and the optional call avoids a second error on top of
// the first.
afterAll(() => db?.close());

/** With the rights of an edge function, which are less than the owner's. */
const run = (analysis: string) =>
  withClaims(db, {}, 'service_role', (tx) => tx.query(`select private.${analysis}($1)`, [tenantId]));
/**
 * Binds tenantId as $1 each time, so the statement must use $1: Postgres refuses a parameter that
 * the text does not mention.
 */
const rowsOf = async (sql: string) => (await db.query<Record<string, number>>(sql, [tenantId])).rows;

test('the analyses find the same again, and propose nothing twice', async () => {
  const analyses = [
    'cluster_customers',
    'detect_sales_events',
    'generate_forecast',
    'apply_learning',
    'generate_recommend_actions',
    'generate_executive_snapshot',
  ];
  // evento_id is compared as well, so a second pass has to keep the event rows it finds, not
  // replace them with new ones.
  const findings = async () => [
    await rowsOf(
      'select nome, total_clientes, valor_total_periodo from customer_clusters where tenant_id = $1 order by 1',
    ),
    await rowsOf(`select cliente_id, tipo_evento, titulo, prioridade from sales_events
      where tenant_id = $1 and status = 'pendente' order by 1, 2`),
    await rowsOf(
      'select periodo_referencia, valor_previsto, valor_min, valor_max from forecast_results where tenant_id = $1 order by 1',
    ),
    await rowsOf('select evento_id, prioridade from recommend_actions where tenant_id = $1 order by 1, 2'),
    await rowsOf(
      'select faturamento_realizado, variacao_faturamento, taxa_adocao_sugestoes from executive_snapshots where tenant_id = $1',
    ),
  ];
  for (const analysis of analyses) await run(analysis);
  const first = await findings();
  for (const analysis of analyses) await run(analysis);
  expect(await findings()).toEqual(first);
  // Two empty results would be equal too, so each of the five lists must hold something.
  expect(first.every((found) => found.length > 0)).toBe(true);
});

test('a proposal that nobody has taken up goes with its reason', async () => {
  const open = () =>
    rowsOf(`select count(*)::int as n from recommend_actions a join sales_events e on e.id = a.evento_id
      where a.tenant_id = $1 and a.status = 'sugerida' and e.status = 'resolvido'`);
  const before = await rowsOf(`select count(*)::int as n from recommend_actions where tenant_id = $1`);
  // Nobody is inactive for 9999 days, so detection has to resolve the inactivity events and their
  // open proposals must go with them.
  await db.query('update intelligence_config set evento_churn_dias_inativo = 9999');
  await run('detect_sales_events');
  expect(await open()).toEqual([{ n: 0 }]);
  expect(await rowsOf(`select count(*)::int as n from recommend_actions where tenant_id = $1`)).not.toEqual(
    before,
  );
  await db.query('update intelligence_config set evento_churn_dias_inativo = 45');
});

test('events follow the limits of the company', async () => {
  const countOf = async (type: string) =>
    (
      await rowsOf(`select count(*)::int as n from sales_events
      where tenant_id = $1 and status = 'pendente' and tipo_evento = '${type}'`)
    )[0]!.n!;
  const before = await countOf('queda_volume');
  // The check on falling volume needs at least one such event from the earlier tests, or nothing
  // could be less than before. Both limits stay changed for the tests below.
  await db.query('update intelligence_config set evento_queda_threshold = 70, evento_desconto_threshold = 0');
  await run('detect_sales_events');
  expect(await countOf('queda_volume')).toBeLessThan(before);
  expect(await countOf('desconto_excessivo')).toBeGreaterThan(0);
});

test('grave events are told once, to the salesperson and the administrators, unless the company wants no notices', async () => {
  const told = () =>
    rowsOf(`select u.email, titulo, mensagem from notificacoes n join auth.users u on u.id = n.usuario_id
      where tenant_id = $1 and tipo = 'eventos' order by 1`);
  // Actions point to events through evento_id, so they are deleted first. The events must go too,
  // because detection gives no second notice for one already there.
  const detectAnew = async () => {
    await db.query('delete from recommend_actions');
    await db.query('delete from sales_events');
    await db.query(`delete from notificacoes where tipo = 'eventos'`);
    await run('detect_sales_events');
  };
  await db.query('update intelligence_config set evento_churn_dias_inativo = 10');
  await detectAnew();
  const first = await told();
  expect(first.map(({ email }) => email)).toEqual(
    expect.arrayContaining(['admin@exemplo.com.br', 'vendedor@exemplo.com.br']),
  );
  expect(new Set(first.map(({ email }) => email)).size).toBe(first.length);
  await run('detect_sales_events');
  expect(await told()).toEqual(first);
  await db.query('update intelligence_config set notificar_eventos_criticos = false');
  await detectAnew();
  expect(await told()).toEqual([]);
});

test('each company gets one turn a night, a new one from its second day on', async () => {
  const turns = async () => {
    const found: unknown[] = [];
    // Asks until the answer is null. begin_night must remember each turn it gives, or this loop
    // would not end.
    for (;;) {
      const { rows } = await withClaims(db, {}, 'service_role', (tx) =>
        tx.query<{ tenant: string | null }>('select private.begin_night() as tenant'),
      );
      if (!rows[0]?.tenant) return found;
      found.push(rows[0].tenant);
    }
  };
  expect(await turns()).toEqual([]);
  await db.query(`update tenants set created_at = now() - interval '2 days' where id = $1`, [tenantId]);
  expect(await turns()).toEqual([tenantId]);
  // Moving the recorded start back a day stands in for the next night, so the same company is due
  // again.
  await db.query(`update private.noites_analisadas set iniciada_em = iniciada_em - interval '1 day'`);
  expect(await turns()).toEqual([tenantId]);
});

test('a month of budgets begins for everybody', async () => {
  const balances = `select vendedor_id, reference_month, current_balance from flex_account where tenant_id = $1 order by 1`;
  const before = await rowsOf(balances);
  await db.query(`update flex_account set reference_month = '2020-01'`);
  await withClaims(db, {}, 'service_role', (tx) => tx.query('select private.begin_flex_month()'));
  // The month must return from 2020-01 to what it was, while the balance may be any value except
  // null or undefined.
  expect(await rowsOf(balances)).toEqual(
    before.map((account) => ({ ...account, current_balance: expect.anything() })),
  );
});

test('the churn rule warns after sixty days, and is measured by who came back', async () => {
  const company = crypto.randomUUID();
  const login = crypto.randomUUID();
  await db.query(`insert into tenants (id, name) values ($1, 'Regra')`, [company]);
  await db.query(`insert into auth.users (id, email) values ($1, 'regra@exemplo.com.br')`, [login]);
  await db.query('update profiles set aprovado = true where id = $1', [login]);
  await db.query('insert into tenant_members (tenant_id, user_id) values ($1, $2)', [company, login]);
  await db.query(`insert into user_roles (user_id, role) values ($1, 'admin')`, [login]);
  // Six orders make five customers, since distinct folds the two rows of 'came back' into one. The
  // ages 61 and 59 lie on either side of the sixty-day limit.
  await db.query(
    `with bought (who, days) as (values ('warned', 61), ('in time', 59), ('long gone', 130), ('came back', 5),
       ('came back', 95), ('stayed away', 100)),
     customers as (
       insert into clientes (tenant_id, codigo, razao_social) select distinct $1::uuid, who, who from bought
       returning id, codigo)
     insert into pedidos (tenant_id, numero, cliente_id, status, data_pedido)
     select $1, 'R' || days, id, 'draft', now() - make_interval(days => days) from bought join customers on codigo = who`,
    [company],
  );
  // The function takes no company, so the login made above is what ties the answer to this one.
  const { rows } = await withClaims(db, { sub: login }, 'authenticated', (tx) =>
    tx.query<{ found: object }>('select get_ml_baseline() as found'),
  );
  // Three customers last bought over sixty days ago (61, 100 and 130), yet flagged is 1, so it is
  // not a plain count of those past the limit. A falsePositive of 0.5 fits one return out of two,
  // 'came back' against 'stayed away'. The empty objects accept any content, but windows must have
  // exactly three entries.
  expect(rows[0]?.found).toMatchObject({
    clientes_ativos: 5,
    windows: [{ days: 30, total: 0, rate: 0 }, {}, {}],
    churn: { flagged: 1, recovered: 1, falsePositive: 0.5 },
  });
});
