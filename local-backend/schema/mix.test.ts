/*
 * Runs the suggestion functions, and some rules kept in the database, against sample data in the
 * place of different people. `as` puts a statement under somebody's claims, `call` builds on it to
 * give an edge function its context, and plain `db` queries prepare or inspect rows without
 * claims. The tests share that database, so a setting changed in one is seen by the next. The last
 * one switches the ideal mix off step by step and does not put it back, so a test that needs it
 * belongs above.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import analyseAffinities from '../functions/analyze-affinities';
import suggestMix from '../functions/generate-mix-suggestions';
import suggestOrder from '../functions/generate-smart-order';
import { fillSample } from '../sample';
import { type Database, withClaims } from '../server/database';
import type { EdgeFunction, FunctionContext } from '../server/functionRoutes';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
/**
 * Ids by e-mail address, read from the filled database, so that the tests can name people by their
 * address.
 */
const logins: Record<string, string> = {};
let tenantId: string;
/** Somebody whose shelf was counted this week. */
let customerId: string;

beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  const { rows } = await db.query<{ email: string; id: string }>('select email, id from auth.users');
  for (const { email, id } of rows) logins[email] = id;
  const found = await db.query<{ tenant_id: string; cliente_id: string }>(
    `select s.tenant_id, s.cliente_id from stock_checks s join clientes c on c.id = s.cliente_id
     where c.status = 'ativo' order by s.data_registro desc, s.id limit 1`,
  );
  tenantId = found.rows[0]!.tenant_id;
  customerId = found.rows[0]!.cliente_id;
}, 120_000);
afterAll(() => db?.close());

/**
 * The `!` silences the type check alone: an address that the sample lacks gives an undefined
 * `sub`.
 */
const as = async <Row>(email: string, sql: string, values: unknown[] = []) =>
  (await withClaims(db, { sub: logins[email]! }, 'authenticated', (tx) => tx.query<Row>(sql, values))).rows;

/**
 * Calls an edge function directly, without a server. `asCaller` is bound to the person's claims,
 * `asService` is not. The cast hides that the context has no more than these three members, so a
 * function that reads another one finds undefined. Refusals are parsed as JSON too, so they need a
 * JSON body.
 */
async function call(run: EdgeFunction, email: string, body: object) {
  const context = {
    claims: { sub: logins[email] },
    asCaller: (sql: string, values?: unknown[]) => as(email, sql, values),
    asService: async (sql: string, values?: unknown[]) => (await db.query(sql, values)).rows,
  };
  const request = new Request('http://local', { method: 'POST', body: JSON.stringify(body) });
  const answer = await run(request, context as unknown as FunctionContext);
  return { status: answer.status, body: await answer.json() };
}

describe('suggestions', () => {
  const seller = 'vendedor@exemplo.com.br';

  test('name each product once, none that the order holds, all with price and quantity', async () => {
    const ask = async (itens_atuais: object[]) =>
      (await call(suggestOrder, seller, { cliente_id: customerId, itens_atuais, tabela_preco_id: null })).body
        .sugestoes as { produto_id: string; preco_venda: number; quantidade_sugerida: number }[];
    // The empty order gives the list to compare with; its first product then goes into the order
    // and must be missing from the second list. Asking for more than two gives the check for
    // duplicates something to work on.
    const all = await ask([]);
    expect(all.length).toBeGreaterThan(2);
    expect(new Set(all.map(({ produto_id }) => produto_id)).size).toBe(all.length);
    expect(all.every((each) => each.preco_venda > 0 && each.quantidade_sugerida >= 1)).toBe(true);
    const taken = all[0]!.produto_id;
    const rest = await ask([{ produto_id: taken, quantidade: 1 }]);
    expect(rest.map(({ produto_id }) => produto_id)).not.toContain(taken);
  });

  test.each([
    { name: 'smart order', run: suggestOrder },
    { name: 'mix', run: suggestMix },
  ])('$name: nothing is told of another company’s customer, nor to a customer', async ({ run }) => {
    // Both get 404 rather than 403, so the status does not tell them that the customer exists.
    for (const email of ['admin@outra.com.br', 'cliente@exemplo.com.br'])
      expect((await call(run, email, { cliente_id: customerId })).status).toBe(404);
  });

  test('what never was bought is left out where the company wants it so', async () => {
    // Keeps what stands before the first underscore, so each type that begins with "mix_" counts
    // as "mix".
    const kinds = async () =>
      (await call(suggestOrder, seller, { cliente_id: customerId })).body.sugestoes.map(
        (each: { tipo_sugestao: string }) => each.tipo_sugestao.split('_')[0],
      );
    await db.query(
      `update smart_order_config set tratamento_sem_historico = 'ocultar', nbo_habilitado = false`,
    );
    // These are two checks because a negated arrayContaining with both kinds would already pass
    // when one of them is missing.
    expect(await kinds()).not.toEqual(expect.arrayContaining(['mix']));
    expect(await kinds()).not.toEqual(expect.arrayContaining(['nbo']));
    // The tests below use the same database, so both kinds are switched on again.
    await db.query(
      `update smart_order_config set tratamento_sem_historico = 'mix_ideal', nbo_habilitado = true`,
    );
  });
});

test('products bought together are told to the company’s own administrator, without the stored pairs', async () => {
  // The body names the company, but that gives no right to it: the same tenant_id is refused to a
  // seller and to another company's administrator.
  const ask = (email: string) =>
    call(analyseAffinities, email, { tenant_id: tenantId, min_co_occurrences: 5 });
  expect((await ask('vendedor@exemplo.com.br')).status).toBe(403);
  expect((await ask('admin@outra.com.br')).status).toBe(403);
  const [first] = (await ask('admin@exemplo.com.br')).body.suggestions;
  // A lift above 1 means that the two products meet in orders more often than chance would bring
  // them together.
  expect(first.lift).toBeGreaterThan(1);
  await as(
    'admin@exemplo.com.br',
    'insert into product_affinity (produto_origem_id, produto_destino_id) values ($1, $2)',
    [first.produto_origem_id, first.produto_destino_id],
  );
  const after = (await ask('admin@exemplo.com.br')).body.suggestions as (typeof first)[];
  // The key keeps the direction, origin first, so the stored pair must be gone while its reverse
  // may still be suggested.
  const pairOf = (each: typeof first) => `${each.produto_origem_id} ${each.produto_destino_id}`;
  expect(after.map(pairOf)).not.toContain(pairOf(first));
});

test('a shelf counted nearly empty warns once, and a full one takes the warning back', async () => {
  // Product and customer come from the latest sale that names both, so this customer has bought
  // what is counted below.
  const { rows } = await db.query<{ produto_id: string; cliente_id: string }>(
    `select i.produto_id, o.cliente_id from pedidos o join itens_pedido i on i.pedido_id = o.id
     where o.tenant_id = $1 and private.is_sale(o.status) and o.cliente_id is not null and i.produto_id is not null
     order by o.data_pedido desc, o.id, i.id limit 1`,
    [tenantId],
  );
  const { produto_id: product, cliente_id: buyer } = rows[0]!;
  // Enters one count as the seller and gives the levels of the alerts still open. Nothing here
  // writes to rupture_alerts: the insert into stock_checks has to open and resolve them by itself.
  const levels = async (quantity: number) => {
    await as(
      'vendedor@exemplo.com.br',
      'insert into stock_checks (cliente_id, produto_id, quantidade_estoque) values ($1, $2, $3)',
      [buyer, product, quantity],
    );
    const open = await db.query<{ nivel_risco: string }>(
      'select nivel_risco from rupture_alerts where cliente_id = $1 and produto_id = $2 and resolvido_em is null',
      [buyer, product],
    );
    return open.rows.map(({ nivel_risco }) => nivel_risco);
  };
  // The counts run from left to right and build on each other. The second zero must leave one
  // 'critico', not two, and 100,000 pieces then resolve it.
  expect([await levels(0), await levels(0), await levels(100_000)]).toEqual([['critico'], ['critico'], []]);
});

test('coverage goes by products, then by the lines of the type, then by all lines', async () => {
  const coverage = async () => {
    // The function returns its report as one JSON value, so there is a single row, and its `rows`
    // holds the list of customers.
    const [{ rows }] = (await as<{ rows: Record<string, unknown>[] }>(
      'admin@exemplo.com.br',
      `select get_mix_cobertura(now() - interval '90 days') as rows`,
    )) as [{ rows: Record<string, unknown>[] }];
    return rows.find(({ cliente_id }) => cliente_id === customerId);
  };
  expect(await coverage()).toMatchObject({ por_linha: false, produtos_total: 6 });
  // Each update takes away the source in use, and the next one takes over: 6 products, then the 2
  // lines of the type with a priority below 2, then 5 lines in all. With no active line left the
  // customer drops out of the report, so the last answer is undefined and not a total of 0.
  await db.query('update mix_ideal_produtos set ativo = false');
  await db.query('update mix_ideal_tipo_cliente set ativo = prioridade < 2');
  expect(await coverage()).toMatchObject({ por_linha: true, produtos_total: 2 });
  await db.query('update mix_ideal_tipo_cliente set ativo = false');
  expect(await coverage()).toMatchObject({ por_linha: true, produtos_total: 5 });
  await db.query('update linhas_produto set ativo = false');
  expect(await coverage()).toBeUndefined();
});
