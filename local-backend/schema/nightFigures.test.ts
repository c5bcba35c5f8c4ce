/*
 * Puts a few orders into a test database, runs the nightly SQL on them and compares the history,
 * curve, suggestion and mix figures that it leaves behind. The tests share one database, one
 * tenant and one customer, and what one test inserts stays for the next. The history test
 * therefore has to come first: it reads its table without a filter, and the later tests add sales
 * of their own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Database } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
let tenant: string;
let customer: string;
beforeAll(async () => {
  db = await createTestDatabase();
  tenant = await idOf(`insert into tenants (name) values ('Norte') returning id`);
  customer = await idOf(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, 'CLI001', 'Mercado') returning id`,
    [tenant],
  );
}, 60_000);
afterAll(() => db?.close());

const rows = async (sql: string, values: unknown[] = []) =>
  (await db.query<Record<string, unknown>>(sql, values)).rows;
/**
 * Takes the first row without a check, so the statement has to return an id.
 */
const idOf = async (sql: string, values: unknown[] = []) => (await rows(sql, values))[0]!.id as string;

const addProduct = (code: string) =>
  idOf('insert into produtos (tenant_id, codigo, nome) values ($1, $2, $2) returning id', [tenant, code]);

/**
 * Makes an order with one line that is sold by the box, with 12 pieces to the box and 24 as the
 * price of a box. The default of 2 boxes gives a value of 48 and shows up in the history as 24,
 * because the history counts pieces.
 */
async function addOrder(product: string, daysAgo: number, { status = 'delivered', boxes = 2 } = {}) {
  const order = await idOf(
    `insert into pedidos (tenant_id, cliente_id, status, data_pedido, valor_total)
     values ($1, $2, $3, now() - $4 * interval '1 day', $5) returning id`,
    [tenant, customer, status, daysAgo, boxes * 24],
  );
  await db.query(
    `insert into itens_pedido (tenant_id, pedido_id, produto_id, quantidade, fator_conversao, preco_unitario, valor_total)
     values ($1, $2, $3, $4::int, 12, 24, $4::int * 24)`,
    [tenant, order, product, boxes],
  );
  return order;
}

const night = async () => {
  await db.query('select private.refresh_analytics($1)', [tenant]);
  await db.query('select private.fill_figures($1)', [tenant]);
};
const history = () =>
  rows(
    `select cliente, produto, quantidade::float, cliente_id is not null and produto_id is not null as linked
     from pedido_historico order by data, quantidade`,
  );

test('the history holds each sale once, the ERP’s as far as it reaches and the orders after it', async () => {
  const coffee = await addProduct('CAFE');
  await addOrder(coffee, 20);
  const changed = await addOrder(coffee, 2, { boxes: 1 });
  await addOrder(coffee, 1, { status: 'cancelled' });
  await night();
  // The second run must not add the same sales again.
  await night();
  const line = { cliente: 'CLI001', produto: 'CAFE', linked: true };
  expect(await history()).toEqual([
    { ...line, quantidade: 24 },
    { ...line, quantidade: 12 },
  ]);

  // This sale is already in the history and has to leave it with the next night.
  await db.query(`update pedidos set status = 'cancelled' where id = $1`, [changed]);
  await night();
  expect(await history()).toEqual([{ ...line, quantidade: 24 }]);

  // The ERP has the order of twenty days ago, under its own number.
  await db.query(
    `insert into pedido_historico (tenant_id, pedido, cliente, produto, quantidade, data)
     values ($1, 900, 'CLI001', 'CAFE', 24, current_date - 20), ($1, 901, '0077', 'CHA', 5, current_date - 10)`,
    [tenant],
  );
  // This order is newer than the last imported day, ten days ago, so it still comes from the
  // orders: 4 boxes make 48 pieces. The one of twenty days ago lies within the ERP's reach, and
  // its 24 pieces must not appear twice.
  await addOrder(coffee, 3, { boxes: 4 });
  // The imported row writes this customer as 0077. It is linked to code 77 all the same, and the
  // history then shows the code of the customer's own record.
  await rows(`insert into clientes (tenant_id, codigo, razao_social) values ($1, '77', 'Bar')`, [tenant]);
  await addProduct('CHA');
  await night();
  expect(await history()).toEqual([
    { ...line, quantidade: 24 },
    { cliente: '77', produto: 'CHA', quantidade: 5, linked: true },
    { ...line, quantidade: 48 },
  ]);
});

test('the curve is worked out where none has been imported', async () => {
  const curve = async (id: string) =>
    (await rows('select curva_abc from produtos where id = $1', [id]))[0]!.curva_abc;
  const [own, imported] = [await addProduct('P1'), await addProduct('P2')];
  await db.query(`update produtos set curva_abc = 'C' where id = $1`, [imported]);
  // 900 boxes are worth 21,600 and 800 are worth 19,200. P1 gets its A from these sales, while P2
  // keeps the C that was set by hand.
  await addOrder(own, 5, { boxes: 900 });
  await addOrder(imported, 5, { boxes: 800 });
  await night();
  expect([await curve(own), await curve(imported)]).toEqual(['A', 'C']);
  // 90,000 boxes are worth 2,160,000, which leaves P1 about 1 % of the sales. Its A of the night
  // before has to give way to a C, so a letter that was worked out must not be mistaken for an
  // imported one.
  await addOrder(imported, 5, { boxes: 90_000 });
  await night();
  expect([await curve(own), await curve(imported)]).toEqual(['C', 'C']);
});

test('the month tells which suggestions and offers were taken, changed and left', async () => {
  const seller = await idOf(
    `insert into vendedores (tenant_id, codigo, nome) values ($1, '1', 'Vito') returning id`,
    [tenant],
  );
  await db.query('update clientes set vendedor_id = $2 where id = $1', [customer, seller]);
  const goods = [];
  for (const code of ['TAKEN', 'CHANGED', 'LEFT', 'OFFERED', 'IGNORED']) goods.push(await addProduct(code));
  const [taken, changed, left, offered, ignored] = goods as [string, string, string, string, string];
  const show = (quantities: object, offers: string[]) =>
    db.query('select private.note_suggestions($1, null, $2, $3)', [
      customer,
      JSON.stringify(quantities),
      offers,
    ]);
  // The two showings count as one: 3 suggested products and 2 offers, although CHANGED, LEFT and
  // OFFERED are shown twice.
  await show({ [taken]: 2, [changed]: 5, [left]: 3 }, [offered]);
  // Asked anew with each product that goes into the order.
  await show({ [changed]: 5, [left]: 3 }, [offered, ignored]);
  for (const [product, suggested] of [
    [taken, 2],
    [changed, 5],
    [offered, 2],
  ] as const) {
    const order = await addOrder(product, 0);
    await db.query(
      `with sold as (update pedidos set vendedor_id = $2 where id = $1)
       update itens_pedido set quantidade_sugerida = $3 where pedido_id = $1`,
      [order, seller, suggested],
    );
  }
  await night();
  // Suggested are 2 + 5 + 3 = 10 and bought 2 + 2 + 0 = 4, so the error is 0 + 3 + 3 = 6. OFFERED
  // was bought too, but counts among the offers and not among the items.
  expect(
    await rows(
      `select total_itens_sugeridos as items, itens_aceitos as taken, itens_editados as changed, itens_zerados as left,
         soma_sugerido::int as suggested, soma_comprado::int as bought, soma_erro_absoluto::int as error,
         total_nbo_exibidos as offers, nbo_aceitos as accepted
       from smart_order_kpis where vendedor_id = $1`,
      [seller],
    ),
  ).toEqual([
    {
      ...{ items: 3, taken: 1, changed: 1, left: 1 },
      ...{ suggested: 10, bought: 4, error: 6 },
      ...{ offers: 2, accepted: 1 },
    },
  ]);
});

test('each sale keeps the share of the ideal mix that it held, as long as it is one', async () => {
  // The tenant is $1, so the values start at $2: two values give "$2,$3". Table and columns go
  // into the text as they are.
  const insert = (table: string, columns: string, ...values: unknown[]) =>
    idOf(
      `insert into ${table} (tenant_id, ${columns}) values ($1, ${values.map((_, place) => `$${place + 2}`).join()}) returning id`,
      [tenant, ...values],
    );
  const type = await insert('tipos_cliente', 'codigo, descricao', 'T', 'Mercado');
  await db.query('update clientes set tipo_cliente_id = $2 where id = $1', [customer, type]);
  const product = await addProduct('MIX');
  for (const code of ['L1', 'L2', 'L3']) {
    const line = await insert('linhas_produto', 'codigo, nome', code, code);
    await insert(
      'mix_ideal_tipo_cliente',
      'tipo_cliente_id, linha_produto_id, tipo_item',
      type,
      line,
      'BASE',
    );
    if (code === 'L1')
      await db.query('update produtos set linha_produto_id = $2 where id = $1', [product, line]);
  }
  // The product belongs to L1, one of three lines in the ideal mix, hence 33.
  const order = await addOrder(product, 3);
  const scores = () =>
    rows('select percentual_mix::int as share, status from pedido_mix_score where pedido_id = $1', [order]);
  await night();
  expect(await scores()).toEqual([{ share: 33, status: 'VERMELHO' }]);
  // The product itself becomes a fourth part of the ideal mix. The order now holds two of four,
  // and the next night scores it again at 50.
  await insert('mix_ideal_produtos', 'tipo_cliente_id, produto_id, tipo_item', type, product, 'BASE');
  await night();
  expect(await scores()).toEqual([{ share: 50, status: 'AMARELO' }]);
  await db.query(`update pedidos set status = 'cancelled' where id = $1`, [order]);
  await night();
  expect(await scores()).toEqual([]);
});
