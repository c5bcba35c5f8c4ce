/*
 * Checks that the price a visitor reckons in the shop and the price the database reckons for the
 * same order agree to the cent. One shop with goods, markup, campaigns, kits and coupons is set up
 * once, and the tests share it. `visit` reads the public views as an anonymous visitor, the rules
 * in storeOrder price those rows, and `send` hands the same lines to `private.enviar_pedido_loja`.
 * The remaining tests cover orders that must be answered without being written, and an order that
 * is sent again.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Campaign } from '../../src/shop/rules/promotions';
import { type CartLine, type Kit, orderAmounts, priceLine } from '../../src/shop/rules/storeOrder';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
const tenant = randomUUID();
const [shop, otherShop] = [randomUUID(), randomUUID()];
const account = randomUUID();
const [bread, cake, honey, foreign] = [randomUUID(), randomUUID(), randomUUID(), randomUUID()];
const [kit, gift] = [randomUUID(), randomUUID()];

beforeAll(async () => {
  db = await createTestDatabase();
  const run = (sql: string, values: unknown[]) => db.query(sql, values);
  await run(`insert into tenants (id, name, slug) values ($1, 'Distribuidora', 'distribuidora')`, [tenant]);
  // Both shops belong to the same tenant, so a product of the second one is foreign by its shop
  // alone. Each shop charges 7 for delivery, the 7 that `orderAmounts` is given below.
  for (const [id, slug] of [
    [shop, 'padaria'],
    [otherShop, 'outra'],
  ]) {
    const customer = randomUUID();
    await run(`insert into clientes (id, tenant_id, codigo, razao_social) values ($1, $2, $3, $3)`, [
      customer,
      tenant,
      slug,
    ]);
    await run(
      `insert into vitrines (id, tenant_id, cliente_id, slug, nome_loja, taxa_entrega) values ($1, $2, $3, $4, $4, 7)`,
      [id, tenant, customer, slug],
    );
  }
  // `preco_venda` is 1 throughout, so a price read from it instead of cost plus markup shows at
  // once. The stock of 5 is the limit that six units of honey exceed further down.
  await run(
    `insert into vitrine_produtos_externos (id, vitrine_id, tenant_id, nome, preco_custo, preco_venda, estoque)
     select id, vitrine_id, $1, 'Produto', base, 1, 5
     from jsonb_to_recordset($2) r (id uuid, vitrine_id uuid, base numeric)`,
    [
      tenant,
      [
        { id: bread, vitrine_id: shop, base: 1.15 },
        { id: cake, vitrine_id: shop, base: 15.377 },
        { id: honey, vitrine_id: shop, base: 33.33 / 1.3 },
        { id: foreign, vitrine_id: otherShop, base: 1 },
      ],
    ],
  );
  await run(
    `insert into vitrine_regras_markup (vitrine_id, tenant_id, nome, tipo_filtro, markup_percentual)
     values ($1, $2, 'Todos', 'geral', 30)`,
    [shop, tenant],
  );
  // Both campaigns cover the cake and differ in `ordem`: the one with 10 percent has to win, not
  // the one with the larger discount.
  await run(
    `insert into vitrine_campanhas (vitrine_id, tenant_id, titulo, tipo, desconto_percentual, produto_ids, ordem)
     values ($1, $2, 'Bolo', 'desconto_produto', 10, $3, 1), ($1, $2, 'Tarde demais', 'desconto_produto', 50, $3, 2)`,
    [shop, tenant, [cake]],
  );
  // `kit` can be put together from this shop's goods. `gift` contains `foreign`, which this shop
  // does not have, so visitors must not see it.
  for (const [id, price, lines] of [
    [kit, 10, { [bread]: 2, [honey]: 1 }],
    [gift, 1, { [bread]: 1, [foreign]: 1 }],
  ] as const) {
    await run(
      `insert into vitrine_combos (id, vitrine_id, tenant_id, nome, preco_combo) values ($1, $2, $3, 'Café', $4)`,
      [id, shop, tenant, price],
    );
    await run(
      `insert into vitrine_combo_itens (combo_id, produto_tipo, produto_externo_id, quantidade)
       select $1, 'externo', key::uuid, value::integer from jsonb_each_text($2)`,
      [id, lines],
    );
  }
  // DEZ has a limit of 0 and is still accepted below, so zero counts as no limit, like null.
  // UMAVEZ can be used once, ONTEM ended yesterday, and GRANDE needs an order of at least 50.
  await run(
    `insert into vitrine_cupons (vitrine_id, tenant_id, codigo, tipo_desconto, valor_desconto, limite_uso, data_fim,
       valor_minimo_pedido)
     values ($1, $2, 'DEZ', 'percentual', 10, 0, null, 0), ($1, $2, 'MENOS50', 'valor_fixo', 50, null, null, 0),
       ($1, $2, 'FRETE', 'frete_gratis', 0, null, null, 0), ($1, $2, 'UMAVEZ', 'valor_fixo', 1, 1, null, 0),
       ($1, $2, 'ONTEM', 'valor_fixo', 1, null, now() - interval '1 day', 0),
       ($1, $2, 'GRANDE', 'valor_fixo', 1, null, null, 50)`,
    [shop, tenant],
  );
  await run(
    `insert into private.loja_contas (id, vitrine_id, cpf, nome, telefone, email, senha_hash)
     values ($1, $2, '52998224725', 'Ana', '19 99811-2040', 'ana@exemplo.com.br', '')`,
    [account, shop],
  );
}, 120_000);
afterAll(() => db?.close());

/**
 * An order that stands is answered with `pedido_id`, a refused one with `erro`. `mudou` means that
 * nothing was ordered and carries the total and goods that hold now.
 */
type Answer = {
  pedido_id?: string;
  erro?: string;
  mudou?: { total: number; cupom_recusado: string | null; itens: { id: string; disponivel: boolean }[] };
};
const line = (id: string, quantidade: number, combo_id: string | null = null) => ({
  id,
  quantidade,
  combo_id,
});

/**
 * `more` is spread last, so a case can replace the payment or add a coupon. Passing the same `id`
 * again is how a test repeats an order.
 */
async function send(itens: CartLine[], total: number, more: object = {}, id: string = randomUUID()) {
  const order = { itens, total, forma_pagamento: 'pix', ...more };
  const { rows } = await db.query<{ answer: Answer }>(
    'select private.enviar_pedido_loja($1, $2, $3) as answer',
    [id, account, order],
  );
  return rows[0]!.answer;
}
/**
 * Runs with the role and the empty claims of a visitor, so only what the views show to strangers
 * comes back. `to_jsonb` turns numeric columns into plain numbers for the price rules. A view's
 * name cannot be a parameter, so it is written into the statement.
 */
const visit = async <Row>(view: string) =>
  (
    await withClaims(db, {}, 'anon', (tx) =>
      tx.query<{ row: Row }>(`select to_jsonb(v) as row from ${view} v where vitrine_id = '${shop}'`),
    )
  ).rows.map(({ row }) => row);

// Worked amounts: 1.15 × 1.3 is 1.495 and has to become 1.49, not 1.50, on both sides. The cake
// costs 15.377 × 1.3 = 19.99, less 10 percent 17.99. DEZ takes 3.33 from 33.33, which leaves
// 30.00, and delivery makes it 37. A kit's lines cost 10 together only while they are complete;
// the honey alone goes back to 33.33.
test.each([
  ['1.15 + 30 % is 1.49', [line(bread, 2)], '', 2.98, 9.98],
  ['the first campaign counts', [line(cake, 1)], '', 17.99, 24.99],
  ['a coupon in percent', [line(honey, 1)], 'dez', 33.33, 37],
  ['a coupon never takes more than the goods', [line(bread, 2)], 'MENOS50', 2.98, 7],
  ['free delivery', [line(bread, 2)], 'FRETE', 2.98, 2.98],
  ['a whole kit', [line(bread, 2, kit), line(honey, 1, kit)], '', 10, 17],
  [
    'a kit and one of its goods alone',
    [line(bread, 2, kit), line(honey, 1, kit), line(bread, 1)],
    '',
    11.49,
    18.49,
  ],
  ['a kit with one unit more', [line(bread, 3, kit), line(honey, 1, kit)], '', 11.49, 18.49],
  ['two kits', [line(bread, 4, kit), line(honey, 2, kit)], '', 20, 27],
  ['what is left of a kit', [line(honey, 1, kit)], '', 33.33, 40.33],
])('the shop and its visitor reckon alike: %s', async (_, lines, code, subtotal, total) => {
  const [goods, kits, campaigns, coupons] = await Promise.all([
    visit<{ id: string; preco: number; categoria: null }>('loja_produtos'),
    visit<Kit>('loja_combos'),
    visit<Campaign & { ordem: number }>('loja_campanhas'),
    visit<{ codigo: string; tipo_desconto: string; valor_desconto: number }>('loja_cupons'),
  ]);
  // The view is read without an order, and the first matching campaign decides the price.
  campaigns.sort((one, other) => one.ordem - other.ordem);
  // Each line is priced with all lines at hand, because whether a kit is complete depends on its
  // other lines. One line can yield several priced parts: three loaves for a kit of two are a
  // kit's share and one loaf at 1.49.
  const priced = lines.flatMap((each) =>
    priceLine(each, goods.find(({ id }) => id === each.id)!, lines, kits, campaigns),
  );
  const coupon = coupons.find(({ codigo }) => codigo === code.toUpperCase()) ?? null;
  expect(orderAmounts(priced, 7, coupon)).toMatchObject({ subtotal, total });

  const { pedido_id } = await send(lines, total, { cupom: code });
  // The units are summed through the suborders, so an item lost or doubled when the order is split
  // shows even if the amounts are right.
  const { rows } = await db.query(
    `select subtotal::float8, total::float8,
       (select sum(quantidade)::integer from vitrine_itens_pedido i join vitrine_subpedidos s on s.id = subpedido_id
        where i.pedido_id = p.id) as units
     from vitrine_pedidos p where id = $1`,
    [pedido_id],
  );
  expect(rows).toEqual([
    { subtotal, total, units: lines.reduce((sum, { quantidade }) => sum + quantidade, 0) },
  ]);
});

test('visitors see no kit that the shop cannot deliver, and no coupon that is over', async () => {
  expect((await visit<Kit>('loja_combos')).map(({ id }) => id)).toEqual([kit]);
  expect((await visit<{ codigo: string }>('loja_cupons')).map(({ codigo }) => codigo)).not.toContain('ONTEM');
});

// Apart from the forged price, the totals sent are what the buyer would expect, so another rule
// must stop the order. Six units of honey do cost 199.98 + 7, but only 5 are there. With ONTEM,
// 1.49 + 7 − 1 is 7.49.
test.each([
  ['a forged price', [line(honey, 1)], 7.01, {}, { total: 40.33 }],
  ['more than there is, in two lines', [line(honey, 3), line(honey, 3, kit)], 206.98, {}, { total: 206.98 }],
  ['goods of another shop', [line(bread, 1), line(foreign, 1)], 8.49, {}, { total: 8.49 }],
  ['a coupon that is over', [line(bread, 1)], 7.49, { cupom: 'ONTEM' }, { cupom_recusado: 'Cupom expirado' }],
  [
    'too small an order',
    [line(bread, 1)],
    7.49,
    { cupom: 'GRANDE' },
    { cupom_recusado: 'Pedido mínimo: R$50.00' },
  ],
])('%s is answered with what holds, and nothing is written', async (_, lines, total, more, now) => {
  const id = randomUUID();
  expect(await send(lines, total, more, id)).toMatchObject({ mudou: now });
  expect((await db.query('select from vitrine_pedidos where id = $1', [id])).rows).toEqual([]);
});

test('quantities below one and a payment that the shop does not take are refused', async () => {
  // The two lines add up to one loaf and 8.49 is its right total, so only a check of each line's
  // quantity can refuse this.
  expect(await send([line(bread, 3), line(bread, -2)], 8.49)).toHaveProperty('erro');
  expect(await send([line(bread, 1)], 8.49, { forma_pagamento: 'cartao_credito' })).toHaveProperty('erro');
});

test('an order sent twice is one order and one use of its coupon, whose last use goes to one order', async () => {
  const id = randomUUID();
  const coupon = { cupom: 'UMAVEZ' };
  const twice = [
    await send([line(bread, 1)], 7.49, coupon, id),
    await send([line(bread, 1)], 7.49, coupon, id),
  ];
  const answer = { pedido_id: id, itens: [{ id: bread, quantidade: 1 }], outro: false };
  expect(twice).toEqual([answer, answer]);
  // The same id with other goods gets the first order back with its own items, and `outro` tells
  // that what was sent differs from it. The total sent is right: 1.49 + 17.99 + 7 − 1 = 25.48.
  expect(await send([line(bread, 1), line(cake, 1)], 25.48, coupon, id)).toEqual({ ...answer, outro: true });
  // A new id is a new order, and the coupon's single use is already taken.
  expect(await send([line(bread, 1)], 7.49, coupon)).toMatchObject({
    mudou: { cupom_recusado: 'Cupom esgotado' },
  });
  const { rows } = await db.query(`select usos_realizados from vitrine_cupons where codigo = 'UMAVEZ'`);
  expect(rows).toEqual([{ usos_realizados: 1 }]);
});
