/*
 * Sends orders to the database's own functions and tables and checks what becomes of them: they go
 * on, wait with reasons, are refused, or cost a salesperson's flex budget. The setup clears the
 * sample's limits and gives one customer's price table a flat price of 20, so that expected
 * amounts can be worked out by hand. Orders are sent under the claims of a login, while rules and
 * prices are changed directly, without one. Before each test prices, limits and switches are put
 * back, but orders, customers and offers stay, so later tests build on what earlier ones leave.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { fillSample } from '../sample';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

/**
 * The open record lets a test send any further column of a line, such as a combo or a unit, next
 * to the three that are required.
 */
type Line = Record<string, unknown> & { produto_id: string; quantidade: number; preco_unitario: number };
/**
 * The amounts arrive as text, which is why the tests wrap them in Number before they compare.
 */
type Order = {
  id: string;
  status: string;
  motivos_espera: string[] | null;
  vendedor_id: string;
  updated_at: string;
  valor_total: string;
  valor_ipi: string;
};

let db: Database;
/**
 * Maps an email to its user id. It is filled in beforeAll and is still empty while the tests are
 * being collected, so a table of test cases may read it only inside a function.
 */
const logins: Record<string, string> = {};
const seller = 'vendedor@exemplo.com.br';
const colleague = 'fernanda@exemplo.com.br';
const customer = 'cliente@exemplo.com.br';
const admin = 'admin@exemplo.com.br';
let own: { cliente_id: string; tabela_preco_id: string; tenant_id: string; vendedor_id: string };
let goods: { id: string; codigo: string; price: number }[];

beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  const { rows } = await db.query<{ id: string; email: string }>('select id, email from auth.users');
  for (const { id, email } of rows) logins[email] = id;
  // Takes away what the sample brings in minimum value, margins, stock, discount limits, debts and
  // units. A test that needs one of these sets it itself, and where beforeEach doesn't cover it,
  // has to remove it again.
  await db.exec(`
    update empresa_configuracoes set valor_minimo_pedido = 0, tabela_preco_bonificacao_id = null;
    update flex_settings set flex_margin_percent = 0, flex_enabled = true;
    update produtos set margem = null, estoque_disponivel = null; update precos_produto set margem = null;
    delete from desconto_maximo_vendedor; delete from desconto_maximo_uf_valor; delete from politicas_desconto;
    delete from boletos; delete from produtos_unidades`);
  own = await one(
    `select c.id as cliente_id, c.tabela_preco_id, c.tenant_id, c.vendedor_id from clientes c
     join vendedores v on v.id = c.vendedor_id where v.user_id = $1 and c.status = 'ativo' order by c.codigo limit 1`,
    [logins[seller]],
  );
  // Sets the price and collects the goods in one statement. Tests pick goods by their place in
  // this list. The rows come in no fixed order, so a place stands for some active product of the
  // table and not for a particular one.
  goods = (
    await db.query<(typeof goods)[0]>(
      `update precos_produto t set preco = 20 from produtos p
       where p.id = t.produto_id and t.tabela_preco_id = $1 and p.ativo returning p.id, p.codigo, t.preco::int as price`,
      [own.tabela_preco_id],
    )
  ).rows;
  // A change of price leaves the old one in this table, where it can still justify an order.
  // Without this, the sample's own prices would count beside the 20.
  await db.exec('delete from private.precos_passados');
  // In the first days of a month the sample's budget is too small for all that is sold here.
  await as(
    admin,
    `select process_flex_transaction(current_tenant_id(), null, null, null, 'ADJUSTMENT', 0, 0, 0, 1, 500, 'Verba', $1)`,
    [own.vendedor_id],
  );
}, 120_000);
afterAll(() => db?.close());
// The prices are set before the past prices are deleted, because setting them writes new past
// prices. The other way round, the 30 of one test would be a known price in the next. Only rows
// that still exist in this one table are reset.
beforeEach(() =>
  db.exec(`update empresa_configuracoes set limite_flexibilidade_preco = 10, aprovacao_pedido_com_observacao = false;
    update precos_produto set preco = 20 where tabela_preco_id = '${own.tabela_preco_id}';
    delete from private.precos_passados; update produtos set ativo = true; update tabelas_preco set ativo = true`),
);

const one = async <Row>(sql: string, args: unknown[] = []) => (await db.query<Row>(sql, args)).rows[0]!;
/**
 * Runs one statement under the claims of the given login, so that the database can tell who is
 * asking. Returns the first row, which is undefined for a statement that returns none; callers
 * that only change something ignore it.
 */
const as = <Row>(who: string, sql: string, args: unknown[] = []) =>
  withClaims(
    db,
    { sub: logins[who] },
    'authenticated',
    async (tx) => (await tx.query<Row>(sql, args)).rows[0]!,
  );
const stored = (id: string) => one<Order>('select * from pedidos where id = $1', [id]);
/**
 * The plain line is 10 pieces at 20, so 200 without a discount, and most of the amounts expected
 * below start from it.
 */
const line = (place = 0, fields: Partial<Line> = {}): Line => ({
  produto_id: goods[place]!.id,
  quantidade: 10,
  preco_unitario: 20,
  preco_referencia: 20,
  ...fields,
});
/**
 * Builds the two arguments that the order functions take. A line's value is worked out, for
 * example 10 × 20 less 5 % = 190, unless the line brings its own, because its fields are spread
 * last. The header's fields win in the same way over the customer, the empty salesperson and the
 * sum of the lines, which lets a test send a total that doesn't fit.
 */
const payload = (lines: Line[], header: object) => {
  const itens = lines.map((each) => ({
    valor_total: each.quantidade * each.preco_unitario * (1 - Number(each.percentual_desconto ?? 0) / 100),
    ...each,
  }));
  const valor_total = itens.reduce((sum, each) => sum + each.valor_total, 0);
  return [{ ...own, vendedor_id: null, valor_total, ...header }, JSON.stringify(itens)];
};
const create = (lines: Line[], header: object = {}, who = seller) =>
  as<Order>(who, 'select * from create_pedido_com_itens($1, $2)', payload(lines, header));
/**
 * The payload fills $1 and $2, so the id goes last and is $3. The order is read again afterwards,
 * so the caller sees what was stored and not what was sent.
 */
const edit = async (id: string, lines: Line[], header: object = {}, who = seller) => {
  await as(who, 'select update_pedido_com_itens($3, $1, $2)', [...payload(lines, header), id]);
  return stored(id);
};
const movements = async (id: string) =>
  (
    await db.query<{ type: string; amount: number; vendedor_id: string }>(
      `select transaction_type as type, amount::float, vendedor_id from flex_transaction where pedido_id = $1
       order by created_at`,
      [id],
    )
  ).rows;
/**
 * What the order has cost on balance: a debit adds and every other type takes away, so a debit of
 * 10 that is booked back comes to 0.
 */
const spent = async (id: string) =>
  (await movements(id)).reduce((sum, { type, amount }) => sum + (type === 'DEBIT' ? amount : -amount), 0);

test('what was agreed stays agreed, and only what has changed is judged by today', async () => {
  const sold = [
    line(0, { percentual_desconto: 5 }),
    line(0, { percentual_desconto: 5, quantidade: 1 }),
    line(1),
  ];
  // The first line gives away 5 % of 200 = 10, the second 5 % of 20 = 1, and the third nothing.
  const { id } = await create(sold);
  const before = await movements(id);
  expect(await spent(id)).toBeCloseTo(11);
  // Each of these changes would hold or refuse a new order of the same lines. The edit that
  // follows alters only a remark and must notice none of them.
  await db.exec(`update precos_produto set preco = 30; update empresa_configuracoes set limite_flexibilidade_preco = 0;
    update produtos set ativo = false; update tabelas_preco set ativo = false`);
  expect(await edit(id, sold, { observacoes: 'Cedo' })).toMatchObject({
    status: 'pending',
    motivos_espera: null,
  });
  expect(await movements(id), 'a remark moves no budget').toEqual(before);
  // A salesperson who calls the reversal by hand gets nothing back for an order that goes on.
  await as(seller, 'select reverse_pedido_flex($1)', [id]);
  expect(await movements(id)).toEqual(before);

  // With the past prices gone, the 20 can come only from what was kept with the order itself.
  await db.exec(`update produtos set ativo = true; delete from private.precos_passados;
    update empresa_configuracoes set limite_flexibilidade_preco = 10`);
  // 5 % of 20 × 20 is 20, plus 1 for the small line. Measured by the new price of 30 the added
  // pieces would cost far more.
  await edit(id, [{ ...sold[0]!, quantidade: 20 }, sold[1]!, sold[2]!]);
  expect(await spent(id), 'more of it at the price of then').toBeCloseTo(21);
  // The added goods were never agreed at 20, so they are held against today's 30, and theirs is
  // the single reason given.
  const dearer = await edit(id, [...sold, line(2)]);
  expect(dearer.status).toBe('pending_approval');
  expect(dearer.motivos_espera).toEqual([expect.stringContaining('abaixo do preço de R$ 30,00')]);
  await db.exec('update tabelas_preco set ativo = true');
  // The dear line is gone again, but an order that waits isn't released by an edit. The second,
  // equal edit shows that the earlier reason is carried on as it was, and not wrapped in itself
  // once more.
  await edit(id, sold);
  expect(await edit(id, sold), 'it goes on waiting, and says what was').toMatchObject({
    status: 'pending_approval',
    motivos_espera: [
      'O pedido foi alterado enquanto aguardava aprovação.',
      `Motivo anterior: ${dearer.motivos_espera![0]}`,
    ],
  });
});

test('what is left of a big order keeps no discount that only its value has earned', async () => {
  // Each row holds up to its order value: at most 1 % up to 300 and at most 9 % up to 9999.
  await db.query(
    `insert into desconto_maximo_uf_valor (tenant_id, sg_uf, vl_pedido, vl_desconto) values ($1, '', 300, 1), ($1, '', 9999, 9)`,
    [own.tenant_id],
  );
  try {
    const cheap = line(0, { percentual_desconto: 9 });
    // The order is worth 182 + 200 + 20 = 402, where 9 % is allowed. Without the small line it is
    // 382 and keeps its band. The discounted line alone is worth 182, which falls under the 1 %
    // and is refused, although that line itself never changed.
    const { id } = await create([cheap, line(1), line(2, { quantidade: 1 })]);
    expect((await edit(id, [cheap, line(1)])).status, 'still in its band').toBe('pending');
    await expect(edit(id, [cheap])).rejects.toThrow('acima do limite de 1.00 % para o estado');
    expect((await edit(id, [line(1)])).status).toBe('pending');
  } finally {
    // beforeEach doesn't clear this table, so a failing test would otherwise pass its limits on to
    // those that follow.
    await db.exec('delete from desconto_maximo_uf_valor');
  }
});

describe('no side road gives a better deal than the straight one', () => {
  // These ids exist as soon as the tests are collected, so both the setup and the cases can name
  // rows that are inserted later.
  const [box, bale, group, ended, mix, giving, dear] = Array.from({ length: 7 }, () => crypto.randomUUID());
  const campanha_id = 990_001;
  // Goods of their own for this group; the tests outside it use the first four places.
  const [A, B, C] = [5, 6, 7];
  let buyer: { cliente_id: string; tabela_preco_id: string };
  let theirs: { cliente_id: string };
  beforeAll(async () => {
    const [tenant, a, b, c] = [own.tenant_id, ...[A, B, C].map((place) => goods[place]!.id)];
    // One offer of each kind, for the cases to bend. Kit K7 is 10 of A at 20 with 10 of C at 1,
    // and K6 is 2 boxes of B, 10 pieces each, at 190 a box. Group G7 takes 15 % off A, while G6
    // with its 60 % is switched off. Mix M7 gives up to 10 of C for nothing. The first campaign
    // gives up to 20 of B at 2 from an order value of 300, the second has a gift operation and no
    // least value.
    await db.exec(`
      update empresa_configuracoes set controle_bonificacao_ativo = true, valor_maximo_bonificacao_sem_aprovacao = 150;
      update produtos set visivel_b2b = true, preco_base = 17 where id in ('${a}', '${b}', '${c}');
      update combos set permitir_desconto_b2b = false; update combos_grupo set permitir_desconto_b2b = false;
      insert into unidades_medida (id, tenant_id, codigo) values ('${box}', '${tenant}', 'CX9'), ('${bale}', '${tenant}', 'FD9');
      insert into produtos_unidades (produto_id, unidade_id, fator_conversao) values ('${b}', '${box}', 10);
      insert into operacoes (id, tenant_id, codigo, descricao) values ('${giving}', '${tenant}', '0002', 'BRINDE');
      insert into condicoes_pagamento (id, tenant_id, codigo, descricao) values ('${dear}', '${tenant}', 'L9', '90 dias');
      insert into condicao_pag_tabela (tenant_id, tabela_preco_codigo, condicao_pagamento_codigo, pr_acrescimo)
        select tenant_id, codigo, 'L9', 5 from tabelas_preco where id = '${own.tabela_preco_id}';
      with kit as (insert into combos (tenant_id, codigo, nome) values ('${tenant}', 'K7', 'Kit') returning id)
        insert into combos_itens (combo_id, produto_id, quantidade, preco_unitario)
        select id, '${a}'::uuid, 10, 20 from kit union all select id, '${c}', 10, 1 from kit;
      with kit as (insert into combos (tenant_id, codigo, nome) values ('${tenant}', 'K6', 'Caixas') returning id)
        insert into combos_itens (combo_id, produto_id, quantidade, preco_unitario, unidade_id)
        select id, '${b}', 2, 190, '${box}' from kit;
      insert into combos_grupo (id, tenant_id, codigo, nome, desconto_percentual, ativo)
        values ('${group}', '${tenant}', 'G7', 'Grupo', 15, true), ('${ended}', '${tenant}', 'G6', 'Antigo', 60, false);
      insert into combos_grupo_produtos (combo_grupo_id, produto_id) values ('${group}', '${a}'), ('${ended}', '${a}');
      insert into combos_mix_bonus (id, tenant_id, codigo, nome) values ('${mix}', '${tenant}', 'M7', 'Mix');
      insert into combos_mix_bonus_elegiveis (combo_id, produto_id) values ('${mix}', '${a}');
      with tier as (insert into combos_mix_bonus_faixas (combo_id, qtd_venda_minima, qtd_bonus_maxima) values ('${mix}', 1, 10) returning id)
        insert into combos_mix_bonus_faixa_itens (faixa_id, produto_id, preco_unitario) select id, '${c}', 0 from tier;
      insert into campanhas_comerciais (id, tenant_id, cd_produto_compra, qt_produto_compra, cd_produto_ganha,
        qt_produto_ganha, vl_produto_ganha, id_opcao_qtd, operacao, vl_minimo_pedido)
      values (${campanha_id}, '${tenant}', '${goods[A]!.codigo}', 1, '${goods[B]!.codigo}', 20, 2, 3, '', 300),
        (${campanha_id + 1}, '${tenant}', '${goods[A]!.codigo}', 1, '${goods[B]!.codigo}', 20, 20, 3, '2', 0)`);
    // Both customers are bound to the price table of 20. One belongs to the seller and the other
    // to his colleague, which the cases need to see whose budget pays.
    const served = async (code: string, who: string) =>
      one<typeof buyer>(
        `insert into clientes (tenant_id, codigo, razao_social, uf, tabela_preco_id, restringir_tabela_preco, vendedor_id)
         select tenant_id, $1, $1, 'SP', $2, true, id from vendedores where user_id = $3 returning id as cliente_id, tabela_preco_id`,
        [code, own.tabela_preco_id, logins[who]],
      );
    [buyer, theirs] = [await served('B9', seller), await served('T9', colleague)];
    await db.query('insert into clientes_usuarios (tenant_id, user_id, cliente_id) values ($1, $2, $3)', [
      tenant,
      logins[customer],
      buyer.cliente_id,
    ]);
  });
  // The link has to go, because later tests look up the customer of this login by user id alone
  // and expect the sample's one.
  afterAll(() =>
    db.exec(`update pedidos set status = 'cancelled' where cliente_id in ('${buyer.cliente_id}', '${theirs.cliente_id}');
      delete from clientes_usuarios where cliente_id = '${buyer.cliente_id}'`),
  );

  const sell = async (lines: Line[], header = {}) => (await create(lines, { ...buyer, ...header })).id;
  const change = async (before: Line[], after: Line[]) => (await edit(await sell(before), after, buyer)).id;
  // Each change is a statement of its own, so an order passes through the states one after the
  // other, first back to a draft and then on.
  const patch = async (id: string, ...changes: string[]) => {
    for (const columns of changes) await as(seller, `update pedidos set ${columns} where id = $1`, [id]);
    return id;
  };
  /** As earlier versions of the portal send it: the order, then its lines. */
  const post = async (lines: Line[], header = {}, id: string = crypto.randomUUID()) => {
    const [order, itens] = payload(lines, { ...buyer, id, ...header });
    await as(
      customer,
      `insert into pedidos (id, cliente_id, valor_total, operacao_id)
       select id, cliente_id, valor_total, operacao_id from jsonb_populate_record(null::pedidos, $1) on conflict do nothing`,
      [order],
    );
    await as(
      customer,
      `insert into itens_pedido (pedido_id, produto_id, quantidade, preco_unitario, valor_total, campanha_operacao)
       select $1, produto_id, quantidade, preco_unitario, valor_total, campanha_operacao
       from jsonb_populate_recordset(null::itens_pedido, $2)`,
      [id, itens],
    );
    return id;
  };
  /** Runs it under a rule that the other rows don't have. */
  const under = async (rule: string, undo: string, run: () => Promise<string>) => {
    await db.exec(rule);
    // The rule is undone before the caller reads the outcome, also when the order is refused, and
    // the refusal still reaches the caller.
    return run().finally(() => db.exec(undo));
  };
  // Each call makes a new combo_id, so two kit lines have in common the code K7 and not the id.
  const inKit = (place: number, preco_unitario: number) =>
    line(place, { preco_unitario, combo_id: crypto.randomUUID(), combo_codigo: 'K7' });
  // One piece of B at the campaign's price of 2. The campaign asks for a purchase of A and an
  // order value of 300, which each case has to supply or leave out.
  const given = () => line(B, { quantidade: 1, preco_unitario: 2, campanha_id });
  // The database is given no factor for this unit, so how much a bale holds is merely what the
  // sender says.
  const inBales = (fator_conversao: number) =>
    line(A, { unidade_id: bale, fator_conversao, preco_unitario: 40, preco_referencia: 40 });
  // The way by which a waiting order might be sent on: back to a draft, then pending with the flag
  // for approval cleared in the same statement.
  const again = ["status = 'draft'", "status = 'pending', requer_aprovacao_preco = false"];

  // Each case tries to get goods for less than they cost, and the last column says how it must
  // end. The cases are functions because goods and customers exist only once the setup has run.
  // Amounts follow from the plain line: 5 % off 200 is 10, and so is the 5 % by which the dear
  // payment condition raises 200. A gift operation that is named without a right to it must end as
  // billed, which means that it was taken off.
  test.each<[string, () => Promise<string>, string]>([
    ['a line names a gift operation', () => sell([line(A, { campanha_operacao: '2' })]), 'billed, FLEX 0'],
    [
      'a customer names one, for a line and the whole',
      () => post([line(A, { campanha_operacao: '2' })], { operacao_id: giving }),
      'billed, FLEX 0',
    ],
    [
      'an order gets one afterwards',
      async () => patch(await sell([line(A)]), `operacao_id = '${giving}'`),
      'waits',
    ],
    [
      "a campaign's goods and operation without the purchase",
      () =>
        sell([
          {
            ...given(),
            preco_unitario: 20,
            percentual_desconto: 1,
            campanha_id: campanha_id + 1,
            campanha_operacao: '2',
          },
        ]),
      'waits',
    ],
    [
      'a huge price at 100 % off',
      () => sell([line(A, { preco_unitario: 1e6, percentual_desconto: 100, combo_grupo_id: group })]),
      'waits',
    ],
    [
      'a price typed far below the table',
      () => sell([line(A, { preco_unitario: 999.9, percentual_desconto: 99.8, valor_total: 20.3 })]),
      'waits',
    ],
    [
      "a campaign's goods show more than is billed, behind a huge price",
      () =>
        sell([
          line(A, { quantidade: 20 }),
          { ...given(), preco_unitario: 1e5, percentual_desconto: 99.99, valor_total: 14 },
        ]),
      'refused',
    ],
    [
      "an order that a colleague's budget has paid is taken over",
      async () =>
        patch(
          await sell([line(A, { percentual_desconto: 5 })], theirs),
          `cliente_id = '${buyer.cliente_id}'`,
        ),
      'billed, FLEX 10',
    ],
    [
      'dearer terms in the request that approves',
      async () => patch(await sell([line(A)]), `condicao_pagamento_id = '${dear}', status = 'approved'`),
      'refused',
    ],
    [
      'an edit keeps the cheap half of a kit',
      () => change([inKit(A, 20), inKit(C, 1)], [inKit(C, 1)]),
      'waits',
    ],
    [
      'goods in another unit make a kit whole',
      () =>
        sell([inKit(A, 20), { ...inKit(A, 20), unidade_id: bale }, { ...inKit(C, 1), quantidade: 20 }], {
          status: 'draft',
        }).then((id) => patch(id, `status = 'pending', cliente_id = '${theirs.cliente_id}'`)),
      'waits',
    ],
    ['an edit fills a unit with more', () => change([inBales(2)], [inBales(100)]), 'waits'],
    [
      "boxes at a campaign's price for a piece",
      () => sell([line(A, { quantidade: 20 }), given(), { ...given(), unidade_id: box }]),
      'waits',
    ],
    [
      "an edit takes away a campaign's least value",
      () =>
        change(
          [line(A, { quantidade: 1, preco_unitario: 300 }), given()],
          [line(A, { quantidade: 1 }), given()],
        ),
      'waits',
    ],
    [
      "a mix combo's dear gift makes room for others",
      () =>
        change(
          [line(A), line(C, { is_bonificado: true, combo_mix_bonus_id: mix, preco_unitario: 1000 })],
          [line(A), line(C, { is_bonificado: true, quantidade: 8 })],
        ),
      'waits',
    ],
    [
      'gifts at the discount of a group that has ended',
      () => sell([line(A, { is_bonificado: true, combo_grupo_id: ended, percentual_desconto: 60 })]),
      'waits',
    ],
    [
      "a big order's discount on a rest that names a group",
      () => {
        // One piece at 9 % off is worth 18.20. Together with A the order is worth 218.20 and lies
        // in the band of 9 %; alone it falls to the 1 % below 100. The group named on the line
        // holds A and not C, so it doesn't cover the discount.
        const cheap = line(C, { quantidade: 1, percentual_desconto: 9, combo_grupo_id: group });
        return under(
          `insert into desconto_maximo_uf_valor (tenant_id, sg_uf, vl_pedido, vl_desconto)
           values ('${own.tenant_id}', '', 100, 1), ('${own.tenant_id}', '', 9999, 9)`,
          'delete from desconto_maximo_uf_valor',
          () => change([cheap, line(A)], [cheap]),
        );
      },
      'waits',
    ],
    [
      'no table for a customer who is bound to his',
      () => sell([line(A, { preco_unitario: 17, preco_referencia: 17 })], { tabela_preco_id: null }),
      'waits',
    ],
    [
      'no payment condition for a debtor',
      () =>
        under(
          `insert into boletos (tenant_id, cliente_id, numero_boleto, valor, data_vencimento)
           values ('${own.tenant_id}', '${buyer.cliente_id}', '1', 10, current_date - 5)`,
          'delete from boletos',
          () => sell([line(A)]),
        ),
      'refused',
    ],
    [
      "a customer's own price, by a draft",
      async () => patch(await post([line(A, { preco_unitario: 0.01 })]), ...again),
      'waits',
    ],
    [
      "a customer's own total, by a draft",
      async () => patch(await post([line(A)], { valor_total: 0 }), ...again),
      'waits',
    ],
    ['a customer pays more than is asked', () => post([line(A, { preco_unitario: 9e6 })]), 'waits'],
    [
      "the portal's price on dearer terms, by a draft",
      async () =>
        patch(
          await post([line(A)]),
          `status = 'draft'`,
          `condicao_pagamento_id = '${dear}'`,
          `status = 'pending'`,
        ),
      'billed, FLEX 10',
    ],
    [
      "a customer's order without lines is sent on",
      async () => patch(await post([]), `status = 'pending'`),
      'refused',
    ],
    [
      'a customer gives lines to his invoiced order',
      async () => {
        // Written without a login, since this is the state of affairs before the customer acts.
        const { id } = await one<Order>(
          `insert into pedidos (cliente_id, status, valor_total) values ($1, 'invoiced', 9000) returning id`,
          [buyer.cliente_id],
        );
        return post([line(A)], {}, id);
      },
      'refused',
    ],
  ])('%s', async (_, forge, outcome) => {
    // Sums up an order in a few words. It is given when the order or one of its lines still has an
    // operation. The amount counts movements of the order's present salesperson only, so a cost
    // that stayed with a former one shows up as FLEX 0.
    const fateOf = async (id: string) => {
      const order = await one<{ status: string; is_given: boolean; paid: number }>(
        `select status, operacao_id is not null
           or exists (select from itens_pedido where pedido_id = o.id and campanha_operacao is not null) as is_given,
           (select coalesce(-sum(private.flex_effect(transaction_type, amount)), 0)::float from flex_transaction
            where pedido_id = o.id and vendedor_id = o.vendedor_id) as paid
         from pedidos o where id = $1`,
        [id],
      );
      if (order.status === 'pending_approval' || order.status === 'draft') return 'waits';
      return `${order.is_given ? 'given' : 'billed'}, FLEX ${order.paid}`;
    };
    // 23514 is a violated check and 42501 a missing privilege; these two count as a refusal. Any
    // other error becomes its own text, so that a broken statement can't pass for a refused order.
    const fate = await forge().then(fateOf, (error: { code?: string }) =>
      error.code === '23514' || error.code === '42501' ? 'refused' : String(error),
    );
    // Comes before the assertion, so that a failing case too leaves no open order of this customer
    // to the next one.
    await db.query(`update pedidos set status = 'cancelled' where cliente_id = $1`, [buyer.cliente_id]);
    expect(fate).toBe(outcome);
  });

  test("a group's discount on a gift that its combo gives no more costs the budget nothing", async () => {
    const gift = line(C, { is_bonificado: true, combo_mix_bonus_id: mix, preco_unitario: 1, quantidade: 1 });
    const ofMix = `where faixa_id in (select id from combos_mix_bonus_faixas where combo_id = '${mix}')`;
    // The tier's gift costs 1 for the moment, which makes the gift line right when it is sold. Its
    // removal afterwards turns the same line into one that no combo gives.
    await db.exec(`update combos_mix_bonus_faixa_itens set preco_unitario = 1 ${ofMix}`);
    const id = await sell([line(A), gift]);
    await db.exec(`delete from combos_mix_bonus_faixa_itens ${ofMix}`);
    const inGroup = { combo_grupo_id: group, percentual_desconto: 15 };
    // A is in the group and its 15 % is covered. The gift C is not, so the order waits, and
    // nothing may be booked for it meanwhile.
    const { status } = await edit(id, [line(A, inGroup), { ...gift, ...inGroup }], buyer);
    expect([status, await spent(id)]).toEqual(['pending_approval', 0]);
  });

  test.each([
    ['more of what a group has brought costs what it did then', 30, { quantidade: 20 }],
    ['a group composed again costs what it does now', 10, { preco_unitario: 10 }],
  ])('%s', async (_, preco, changes) => {
    // In the first case the table rises to 30 and 20 pieces still go at the old 20 less 15 %. In
    // the second it falls to 10, and the line may follow with the same 15 %. Both cost nothing,
    // because the discount is the group's.
    const brought = line(A, { combo_grupo_id: group, percentual_desconto: 15, preco_referencia: null });
    const id = await sell([brought]);
    // Without the past prices, the price of the first sale can be known only from the order.
    await db.exec(`update precos_produto set preco = ${preco}; delete from private.precos_passados`);
    const { status } = await edit(id, [{ ...brought, ...changes }], buyer);
    expect([status, await spent(id)]).toEqual(['pending', 0]);
  });

  test('the boxes of a fixed combo leave the stock full', async () => {
    // The setup has left the stock empty, so the first call sets it to 100. The second call finds
    // a number, leaves it alone and merely reads it.
    const counted =
      'update produtos set estoque_disponivel = coalesce(estoque_disponivel, 100) where id = $1 returning estoque_disponivel::int as left';
    await one(counted, [goods[B]!.id]);
    await sell([
      line(B, {
        quantidade: 2,
        preco_unitario: 190,
        unidade_id: box,
        combo_id: crypto.randomUUID(),
        combo_codigo: 'K6',
      }),
    ]);
    // 2 boxes of 10 pieces take 20 from the 100; counted by the quantity alone it would be 98.
    expect(await one(counted, [goods[B]!.id])).toEqual({ left: 80 });
  });
});

test('a line that an edit leaves alone takes the value that the form has worked out anew', async () => {
  const typed = line(0, { quantidade: 100, percentual_desconto: 3.33 });
  // 2000 less 3.33 % is 1933.40, but the draft is stored with 1933.33, as if it had been rounded
  // on another path. The edit sends the same price, quantity and discount with the exact value,
  // and the total has to follow although nothing else differs. The comparison is exact to half a
  // cent, so the old total would fail.
  const [order] = payload([typed], { status: 'draft', valor_total: 1933.33 });
  const { id } = await as<Order>(seller, 'select * from create_pedido_com_itens($1, $2)', [
    order,
    JSON.stringify([{ ...typed, valor_total: 1933.33 }]),
  ]);
  expect(Number((await edit(id, [typed], { status: 'draft' })).valor_total)).toBeCloseTo(1933.4);
});

test('an order from before its terms were kept costs what was booked', async () => {
  const { id } = await create([line(0, { percentual_desconto: 5 })]);
  // Leaves the order without its kept terms and raises the price to 30. Judged by that price the
  // line would cost 300 - 190 = 110, whereas the 10 that was booked has to stand.
  await db.exec('delete from private.termos_itens; update precos_produto set preco = 30');
  const before = await movements(id);
  expect(await edit(id, [line(0, { percentual_desconto: 5 })])).toMatchObject({ status: 'pending' });
  expect(await movements(id)).toEqual(before);
});

test('a device without a network knows the prices of its day, for seven days', async () => {
  // The change to 30 files the 20 as a past price, and the second statement makes it end two days
  // ago.
  await db.exec(`update precos_produto set preco = 30;
    update private.precos_passados set ate = now() - interval '2 days'`);
  // An order that brings a date counts as taken at that time, one without a date as taken now.
  const taken = (days: number, sold = line()) =>
    create([sold], { data_pedido: new Date(Date.now() - days * 86_400_000).toISOString() });
  const honest = await taken(3);
  expect([honest.status, await spent(honest.id)]).toEqual(['pending', 0]);
  // Dated a day after the price had ended, it is still accepted at 20.
  expect((await taken(1)).status, 'the list on the device may be older than the order').toBe('pending');
  expect((await create([line()])).status, 'online the form knows better').toBe('pending_approval');
  // Once the price ended more than seven days ago, a date from before that end doesn't bring it
  // back.
  await db.exec(`update private.precos_passados set ate = now() - interval '8 days'`);
  expect((await taken(9)).status).toBe('pending_approval');

  // So they do where the office has deleted a price since.
  await db.query('update precos_produto set preco = 20 where produto_id = $1', [goods[3]!.id]);
  // Clears the trace of the line above, so that the past price found afterwards is the one that
  // the deletion itself leaves. The row isn't restored: goods[3] has no price in this table from
  // here on, and the base price of 50 stays too.
  await db.exec('delete from private.precos_passados');
  await db.query('delete from precos_produto where produto_id = $1', [goods[3]!.id]);
  await db.exec(`update produtos set preco_base = 50;
    update private.precos_passados set ate = now() - interval '2 days'`);
  const gone = await taken(3, line(3));
  expect([gone.status, await spent(gone.id)]).toEqual(['pending', 0]);
  expect((await create([line(3)])).status).toBe('pending_approval');

  // An offer that ended long ago doesn't come back with an order that claims to be older still.
  await db.query(
    `with policy as (
       insert into politicas_desconto (tenant_id, nome, produto_id, data_inicio, data_fim)
       values ($1, 'Ontem', $2, current_date - 60, current_date - 30) returning id)
     insert into faixas_desconto (politica_id, quantidade_minima, percentual_desconto) select id, 1, 40 from policy`,
    [own.tenant_id, goods[1]!.id],
  );
  // The price is today's 30, so the discount of 40 % is the one thing in question. The date lies
  // within the offer's time, 60 to 30 days ago, and still doesn't earn it.
  const late = [line(1, { preco_unitario: 30, preco_referencia: 30, percentual_desconto: 40 })];
  const data_pedido = new Date(Date.now() - 40 * 86_400_000).toISOString();
  expect((await create(late, { data_pedido })).status).toBe('pending_approval');
});

test('a draft counts on the day on which it is sent', async () => {
  const data_pedido = new Date(Date.now() - 3 * 86_400_000).toISOString();
  // A draft keeps the date with which it came. Sending it sets the date to today, so time spent as
  // a draft can't make an old price or offer count.
  const { id } = await create([line()], { status: 'draft', data_pedido });
  const age = () => one('select now()::date - data_pedido::date as days from pedidos where id = $1', [id]);
  expect(await age()).toEqual({ days: 3 });
  await as(seller, `update pedidos set status = 'pending' where id = $1`, [id]);
  expect(await age()).toEqual({ days: 0 });
});

test('an order waits with all its reasons, and a refused one says the first', async () => {
  await db.exec('update empresa_configuracoes set aprovacao_pedido_com_observacao = true');
  await db.query('update produtos set ativo = false where id = $1', [goods[1]!.id]);
  // The three reasons come in a fixed order: 12 % against a limit of 10, goods that are switched
  // off, and the remark that has to be read.
  const lines = [line(0, { percentual_desconto: 12 }), line(1)];
  const { status, motivos_espera } = await create(lines, { observacoes: 'Cedo' });
  expect(status).toBe('pending_approval');
  expect(motivos_espera).toEqual([
    expect.stringContaining('desconto de 12,00 %'),
    expect.stringContaining('desativado'),
    expect.stringContaining('observação'),
  ]);
  await db.query(`update clientes set status = 'bloqueado' where id = $1`, [own.cliente_id]);
  // The same order from a blocked customer has two fates. With a date it was taken earlier and is
  // kept waiting, so that the work isn't lost; without one it is refused on the spot, and the
  // message is the block and not one of the other reasons.
  const sendLater = create(lines, { data_pedido: new Date().toISOString() });
  expect((await sendLater).motivos_espera).toContain(
    'Cliente bloqueado. Não é possível digitar pedidos para este cliente.',
  );
  await expect(create(lines)).rejects.toThrow('Cliente bloqueado');
  // beforeEach doesn't touch customers, so the block has to be lifted here.
  await db.query(`update clientes set status = 'ativo' where id = $1`, [own.cliente_id]);
  // Nobody but the judge says why.
  await as(admin, `update pedidos set motivos_espera = '{}' returning id`);
  expect(
    await one<Order>(
      `select * from pedidos where status = 'pending_approval' and motivos_espera is not null limit 1`,
    ),
  ).toBeDefined();
});

test.each<[string, Partial<Line>, object?, string?]>([
  ['a campaign that does not exist', { campanha_id: 999_999, is_bonificado: true }],
  [
    'a combo that nobody knows',
    { combo_id: crypto.randomUUID(), combo_codigo: 'nenhum', percentual_desconto: 50 },
  ],
  ['a mix combo that nobody knows', { combo_mix_bonus_id: crypto.randomUUID(), is_bonificado: true }],
])('%s gives nothing: the budget pays', async (_, fields) => {
  const { id } = await create([line(0, { quantidade: 1, ...fields })]);
  // One piece at 20: the made-up combo's 50 % costs 10, and a gift costs its full 20.
  expect(await spent(id)).toBeCloseTo(fields.percentual_desconto ? 10 : 20);
});

// The changes are undone by beforeEach, which sets the prices to 20 and switches goods and tables
// on again.
test.each([
  ['by a table that is switched off', 'update tabelas_preco set ativo = false', 20],
  ['of goods that are switched off', 'update produtos set ativo = false', 20],
  ['of goods without a price, for a cent', 'update precos_produto set preco = null', 0.01],
])('an order %s waits', async (_, change, price) => {
  await db.exec(change);
  const order = await create([line(0, { preco_unitario: price, preco_referencia: price })]);
  expect(order.status).toBe('pending_approval');
});

test.each([seller, 'lider@exemplo.com.br', admin, customer])(
  'whoever sends it, goods for a cent do not go on: %s',
  async (who) => {
    const { cliente_id } = await one<{ cliente_id: string }>(
      'select cliente_id from clientes_usuarios where user_id = $1',
      [logins[customer]],
    );
    const forged = line(0, { preco_unitario: 0.01, preco_referencia: 0.01 });
    // The sender asks for an approved order outright. Neither that wish nor the rank of the login
    // may carry goods at 0.01 past the judge.
    const answer = await create([forged], { cliente_id, status: 'approved' }, who);
    expect(['draft', 'pending_approval']).toContain(answer.status);
    // The staff see the reasons, while the customer gets null in their place.
    expect(answer.motivos_espera === null, 'why is for the staff to know').toBe(who === customer);
  },
);

test('many crumbs of less than a cent are no gift', async () => {
  const { cliente_id } = await one<{ cliente_id: string }>(
    'select cliente_id from clientes_usuarios where user_id = $1',
    [logins[customer]],
  );
  // Takes goods that the portal shows, at the price of this customer's own table or else the base
  // price.
  const { id, price } = await one<{ id: string; price: number }>(
    `select p.id, coalesce(t.preco, p.preco_base)::float as price from clientes c
     join produtos p on p.tenant_id = c.tenant_id and p.visivel_b2b and p.ativo and p.preco_base > 0
     left join precos_produto t on t.produto_id = p.id and t.tabela_preco_id = c.tabela_preco_id
     where c.id = $1 order by p.codigo limit 1`,
    [cliente_id],
  );
  const sent = await as<{ id: string }>(
    customer,
    `insert into pedidos (numero, cliente_id, valor_total, status) values ('TEMP', $1, 0, 'pending') returning id`,
    [cliente_id],
  );
  // Each line holds 0.008 ÷ price pieces and so is worth 0.008, which rounds to 0.00. The 300
  // lines together are worth 2.40 and must not pass as an order of 0, so the judge can't rely on
  // rounding line by line.
  await as(
    customer,
    `insert into itens_pedido (pedido_id, produto_id, quantidade, preco_unitario, valor_total)
     select $1, $2, $3, $4, 0 from generate_series(1, 300)`,
    [sent.id, id, 0.008 / price, price],
  );
  expect((await stored(sent.id)).status).toBe('pending_approval');
});

test('with a dearer payment condition a stored order is judged and charged again', async () => {
  // Picks two different payment conditions by the smallest and largest id. Which of them is dear
  // is decided below, where the other surcharges are deleted and this one gets 5 %.
  const { cheap, dear } = await one<{ cheap: string; dear: string }>(
    `select min(id::text) as cheap, max(id::text) as dear from condicoes_pagamento where tenant_id = $1`,
    [own.tenant_id],
  );
  await db.query(`delete from condicao_pag_tabela where tenant_id = $1`, [own.tenant_id]);
  await db.query(
    `insert into condicao_pag_tabela (tenant_id, tabela_preco_codigo, condicao_pagamento_codigo, pr_acrescimo)
     select c.tenant_id, t.codigo, c.codigo, 5 from condicoes_pagamento c, tabelas_preco t where c.id = $1 and t.id = $2`,
    [dear, own.tabela_preco_id],
  );
  const { id } = await create([line()], { condicao_pagamento_id: cheap });
  expect(await spent(id)).toBe(0);
  // Changes the header alone and sends no lines. The stored 200 is 5 % short under the new
  // condition, which is the 10 that the budget has to pay.
  await as(seller, 'update pedidos set condicao_pagamento_id = $2 where id = $1', [id, dear]);
  expect(await spent(id)).toBe(10);
});

test('nobody orders more than a million units of anything', async () => {
  // One piece above the limit is enough for a refusal. It is an error and not a wait, and it holds
  // for the seller as for the customer.
  await expect(create([line(0, { quantidade: 1_000_001 })])).rejects.toThrow('1.000.000');
  const { cliente_id } = await one<{ cliente_id: string }>(
    'select cliente_id from clientes_usuarios where user_id = $1',
    [logins[customer]],
  );
  await expect(create([line(0, { quantidade: 2e6 })], { cliente_id }, customer)).rejects.toThrow('1.000.000');
});

test("a customer's order that a salesperson rewrites is judged as his", async () => {
  const { cliente_id } = await one<{ cliente_id: string }>(
    'select cliente_id from clientes_usuarios where user_id = $1',
    [logins[customer]],
  );
  const [product] = (
    await db.query<{ id: string; price: number }>(
      `select p.id, coalesce(t.preco, p.preco_base)::float as price from produtos p join clientes c on c.tenant_id = p.tenant_id
       left join precos_produto t on t.produto_id = p.id and t.tabela_preco_id = c.tabela_preco_id
       where c.id = $1 and p.visivel_b2b and p.preco_base > 0 order by p.codigo limit 1`,
      [cliente_id],
    )
  ).rows;
  const ordered: Line = { produto_id: product!.id, quantidade: 1, preco_unitario: product!.price };
  // The customer's own order at the proper price goes on and is marked as the portal's. That mark
  // stays when somebody else rewrites it.
  const order = await create([ordered], { cliente_id }, customer);
  expect(await stored(order.id)).toMatchObject({ status: 'pending', origem: 'b2b' });
  const header = { cliente_id };
  // 1000 pieces for nothing under a campaign that doesn't exist. The edit comes from an admin, yet
  // the order has to stop.
  const given = { ...ordered, quantidade: 1000, is_bonificado: true, campanha_id: 999_999 };
  const changed = await edit(order.id, [given], header, admin);
  expect(['draft', 'pending_approval']).toContain(changed.status);
});

test('who pays: whoever serves the customer, not whom the sender names', async () => {
  const { id: other } = await one<{ id: string }>('select id from vendedores where user_id = $1', [
    logins[colleague],
  ]);
  const discounted = [line(0, { percentual_desconto: 5 })];
  const named = { vendedor_id: other };
  // The seller names a colleague and is overruled, because the customer is his own. The same wish
  // from an admin is granted.
  const order = await create(discounted, named);
  expect(order.vendedor_id).toBe(own.vendedor_id);
  expect((await create(discounted, named, admin)).vendedor_id).toBe(other);

  // The customer goes to a colleague; the order and what it cost stay.
  await db.query('update clientes set vendedor_id = $2 where id = $1', [own.cliente_id, other]);
  await db.query(
    'update clientes_vendedores set vendedor_id = $2, data_vinculo = now() where cliente_id = $1',
    [own.cliente_id, other],
  );
  // Even a discount that is added after the move is paid by the salesperson to whom the order
  // belongs.
  expect((await edit(order.id, [...discounted, line(1, { percentual_desconto: 5 })])).vendedor_id).toBe(
    own.vendedor_id,
  );
  expect(new Set((await movements(order.id)).map(({ vendedor_id }) => vendedor_id))).toEqual(
    new Set([own.vendedor_id]),
  );
  // So does one that was taken before, and has waited for a network since.
  await db.query(
    'insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id, ativo) values ($1, $2, $3, false)',
    [own.tenant_id, own.cliente_id, own.vendedor_id],
  );
  const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();
  // Both numbers are days ago, and 0.1 is a little over two hours. An order from before today's
  // move stays his. After a move 6 days ago he still gets new ones, after 8 days no longer, so the
  // limit lies between. An order said to be 30 days old doesn't bring the customer back after a
  // move of 15 days ago.
  for (const { moved, taken, payer } of [
    { moved: 0, taken: 0.1, payer: own.vendedor_id },
    // His device has not heard of the move for days.
    { moved: 6, taken: 0.1, payer: own.vendedor_id },
    { moved: 8, taken: 0.1, payer: other },
    // No date keeps the customer for him.
    { moved: 15, taken: 30, payer: other },
  ]) {
    await db.query('update clientes_vendedores set data_vinculo = $2 where cliente_id = $1', [
      own.cliente_id,
      daysAgo(moved),
    ]);
    const waited = { vendedor_id: own.vendedor_id, data_pedido: daysAgo(taken) };
    expect((await create(discounted, waited)).vendedor_id).toBe(payer);
  }
  expect((await create(discounted)).vendedor_id).toBe(other);
  // The second of two salespeople keeps his orders.
  await db.query('update clientes_vendedores set ativo = true where cliente_id = $1', [own.cliente_id]);
  expect((await create(discounted)).vendedor_id).toBe(own.vendedor_id);
});

test('of two who change one order the second is told, and an edit sent twice is one', async () => {
  const order = await create([line()]);
  // Takes the time as JSON text, because a JavaScript date has no room for the microseconds and
  // the version would no longer match.
  const versao = (
    await one<{ seen: string }>('select to_jsonb(updated_at) as seen from pedidos where id = $1', [order.id])
  ).seen;
  const edicao_id = crypto.randomUUID();
  const first = await edit(order.id, [line(1)], { versao, edicao_id, ordem_compra: 'OC-1' });
  // The version was read before the first edit and is now out of date, so this new edit is turned
  // away with a code that the form can recognise.
  await expect(edit(order.id, [line(2)], { versao, edicao_id: crypto.randomUUID() })).rejects.toMatchObject({
    code: 'PT409',
    message: 'O pedido mudou enquanto você o editava.',
  });
  // The repeated edit carries the same outdated version. It gets the stored result, the same
  // updated_at included, so its id has to be recognised before the versions are compared.
  expect(await edit(order.id, [line(1)], { versao, edicao_id })).toEqual(first);
});

test('orders that come from an import or a backup are facts', async () => {
  const { id } = await create([line(0, { percentual_desconto: 50 })], { status: 'draft' });
  // Unlike a plain update of the status, an upsert by an admin isn't judged. Half off 200 would
  // otherwise wait or cost 100, and here it goes on and costs nothing.
  const restore = `insert into pedidos (id, cliente_id, status) select id, cliente_id, $2 from pedidos where id = $1
    on conflict (id) do update set status = excluded.status`;
  await as(admin, restore, [id, 'pending']);
  expect([(await stored(id)).status, await spent(id)]).toEqual(['pending', 0]);
});

test('open orders follow the tax rates, until they are sent to the ERP', async () => {
  await db.query(`update clientes set uf = 'SP' where id = $1`, [own.cliente_id]);
  await db.exec('delete from impostos_produto');
  const [open, gone] = [await create([line()]), await create([line()])];
  // The mark that the order has gone to the ERP is the one difference between the two.
  await db.query('update pedidos set enviado_erp_em = now() where id = $1', [gone.id]);
  const before = await stored(open.id);
  await db.query(
    `insert into impostos_produto (tenant_id, produto_codigo, uf, pc_ipi) values ($1, $2::bigint, 'SP', 10)`,
    [own.tenant_id, goods[0]!.codigo],
  );
  // 10 % of 200 is 20. The order that was sent keeps its 0, on the header as well as on the line.
  expect(Number((await stored(open.id)).valor_ipi)).toBe(20);
  expect(Number((await stored(gone.id)).valor_ipi)).toBe(0);
  const ofLine = 'select valor_ipi::float as ipi from itens_pedido where pedido_id = $1';
  expect([await one(ofLine, [open.id]), await one(ofLine, [gone.id])]).toEqual([{ ipi: 20 }, { ipi: 0 }]);
  // The form uses this time as the version of an order. If a new tax rate moved it, whoever has
  // the order open would be told that somebody else had changed it.
  expect((await stored(open.id)).updated_at, 'which is no change that somebody made').toEqual(
    before.updated_at,
  );
});

test('an offer gives what it says: not by the box, not for other goods, and none of tomorrow', async () => {
  // Makes every offer in one statement. The ids are drawn first in "made", so the parts can refer
  // to each other and the test gets them back. PostgreSQL carries out the inserts even though the
  // final select reads only "made". The unit holds 24 pieces, the group takes 10 % off from 10
  // pieces, the kit sells one piece at 15, the mix gives up to 48 pieces at 10, and the 40 % begin
  // tomorrow.
  const { unit, group, mix } = await one<{ [name: string]: string }>(
    `with made as (
       select gen_random_uuid() as "group", gen_random_uuid() as combo, gen_random_uuid() as mix, gen_random_uuid() as tier,
         (select id from unidades_medida where tenant_id = $1 limit 1) as unit),
     boxes as (insert into produtos_unidades (produto_id, unidade_id, fator_conversao) select $2, unit, 24 from made),
     groups as (insert into combos_grupo (id, tenant_id, codigo, nome, desconto_percentual, quantidade_minima)
       select "group", $1, 'G9', 'Grupo', 10, 10 from made returning id),
     of_group as (insert into combos_grupo_produtos (combo_grupo_id, produto_id, preco_unitario) select id, $2, 20 from groups),
     kits as (insert into combos (id, tenant_id, codigo, nome) select combo, $1, 'C9', 'Combo' from made returning id),
     of_kit as (insert into combos_itens (combo_id, produto_id, quantidade, preco_unitario) select id, $2, 1, 15 from kits),
     mixes as (insert into combos_mix_bonus (id, tenant_id, codigo, nome) select mix, $1, 'M9', 'Mix' from made returning id),
     sold as (insert into combos_mix_bonus_elegiveis (combo_id, produto_id) select id, $3 from mixes),
     tiers as (insert into combos_mix_bonus_faixas (id, combo_id, qtd_venda_minima, qtd_bonus_maxima)
       select tier, mix, 1, 48 from made returning id),
     of_tier as (insert into combos_mix_bonus_faixa_itens (faixa_id, produto_id, preco_unitario) select id, $2, 10 from tiers),
     soon as (insert into politicas_desconto (tenant_id, nome, produto_id, data_inicio, data_fim)
       values ($1, 'Amanhã', $4, current_date + 1, current_date + 9) returning id),
     of_soon as (insert into faixas_desconto (politica_id, quantidade_minima, percentual_desconto) select id, 1, 40 from soon)
     select * from made`,
    [own.tenant_id, goods[0]!.id, goods[1]!.id, goods[2]!.id],
  );
  const inGroup = { combo_grupo_id: group, preco_referencia: null, percentual_desconto: 10 };
  const inKit = { combo_id: crypto.randomUUID(), combo_codigo: 'C9', preco_unitario: 15 };
  const gift = { is_bonificado: true, combo_mix_bonus_id: mix, quantidade: 2, preco_unitario: 10 };
  const tomorrow = new Date(Date.now() + 23 * 3_600_000).toISOString();
  const outcomes = [];
  // The first three use the offers as they are meant. Then come a box at the group's price for a
  // piece, a single piece whose minimum is filled with goods outside the group, a box at the kit's
  // price, and gifts by the box: two of them are 48 pieces and within the tier, but 10 is the
  // price of a piece. The last claims tomorrow's discount by a date 23 hours ahead.
  for (const [lines, header] of [
    [[line(0, inGroup)]],
    [[line(0, inKit)]],
    [[line(1), line(0, gift)]],
    [[line(0, { ...inGroup, unidade_id: unit })]],
    [[line(0, { ...inGroup, quantidade: 1 }), line(1, { combo_grupo_id: group })]],
    [[line(0, { ...inKit, unidade_id: unit })]],
    [[line(1), line(0, { ...gift, unidade_id: unit })]],
    [[line(2, { percentual_desconto: 40 })], { data_pedido: tomorrow }],
  ] as [Line[], object?][]) {
    outcomes.push((await create(lines, header)).status === 'pending');
  }
  expect(outcomes).toEqual([true, true, true, false, false, false, false, false]);
});

test('a gift keeps the price at which it was sold, not the one of a draft', async () => {
  const { mix } = await one<{ mix: string }>(
    `with mixes as (insert into combos_mix_bonus (tenant_id, codigo, nome) values ($1, 'M8', 'Mix') returning id),
     sold as (insert into combos_mix_bonus_elegiveis (combo_id, produto_id) select id, $2 from mixes),
     tiers as (insert into combos_mix_bonus_faixas (combo_id, qtd_venda_minima, qtd_bonus_maxima)
       select id, 1, 48 from mixes returning id),
     of_tier as (insert into combos_mix_bonus_faixa_itens (faixa_id, produto_id, preco_unitario) select id, $3, 1 from tiers)
     select id as mix from mixes`,
    [own.tenant_id, goods[1]!.id, goods[0]!.id],
  );
  const gift = line(0, {
    is_bonificado: true,
    combo_mix_bonus_id: mix,
    preco_unitario: 1,
    preco_referencia: null,
  });
  const sold = await create([line(1), gift]);
  const draft = await create([line(1), gift], { status: 'draft' });
  // The gift now costs 15. The order that was sold keeps its 1, even for 5 pieces in place of 10,
  // whereas the draft was never a sale and is measured by the 15 when it is sent.
  await db.exec('update combos_mix_bonus_faixa_itens set preco_unitario = 15');
  expect((await edit(sold.id, [line(1), { ...gift, quantidade: 5 }])).status).toBe('pending');
  expect(await spent(sold.id)).toBe(0);
  await as(seller, `update pedidos set status = 'pending' where id = $1`, [draft.id]);
  expect((await stored(draft.id)).status).toBe('pending_approval');

  // goods[2] don't count towards the mix, so the gift is no longer earned. With goods[1] back it
  // is, and what remains is just the general reason that a waiting order was altered.
  expect((await edit(sold.id, [line(2), gift])).motivos_espera![0]).toContain('não atinge');
  expect((await edit(sold.id, [line(1), gift])).motivos_espera![0], 'earned again').toContain('foi alterado');
});

test('an approval covers what was approved, not what is added to it', async () => {
  // 11 % is over the limit of 10, so the order waits until the admin releases it under his name.
  // The approval survives an edit that adds a line at full price.
  const cheap = line(0, { percentual_desconto: 11, quantidade: 1 });
  const { id } = await create([cheap]);
  await as(admin, `update pedidos set status = 'pending', aprovado_por = auth.uid() where id = $1`, [id]);
  expect(await edit(id, [cheap, line(2)], { ordem_compra: 'OC-1' })).toMatchObject({
    status: 'pending',
    aprovado_por: logins[admin],
  });
  // 9 % is within the limit, but on 100,000 pieces at 20 it comes to 180,000. The order stops
  // again, and the cost of the part approved before is taken back as long as it waits.
  const more = await edit(id, [cheap, line(1, { percentual_desconto: 9, quantidade: 100_000 })]);
  expect(['draft', 'pending_approval']).toContain(more.status);
  expect(await spent(id)).toBeCloseTo(0);
});

test('a price does not sink cent by cent with every edit', async () => {
  const { id } = await create([line()]);
  // Each edit names its own new price as the reference, so that every step looks like a single
  // cent or none. Measured by the first price of 20, the last one is 0.03 lower on 10 pieces,
  // which makes 0.30.
  for (const price of [19.99, 19.98, 19.97])
    await edit(id, [line(0, { preco_unitario: price, preco_referencia: price })]);
  expect(await spent(id)).toBeCloseTo(0.3);
});

test.each([
  ['a gift without a price', { is_bonificado: true, preco_unitario: 0, preco_referencia: 0 }],
  ['a line that names no goods', { produto_id: '' }],
])('%s waits', async (_, fields) => {
  await db.exec('update precos_produto set preco = null');
  expect((await create([line(0, fields)])).status).toBe('pending_approval');
});

test('what the portal asked of one customer is no price for another', async () => {
  // Puts the customer on a table of his own that sells goods[0] at 5, so his order at 5 is right
  // and goes on.
  const { cliente_id } = await one<{ cliente_id: string }>(
    `with cheap as (insert into tabelas_preco (tenant_id, codigo, nome) values ($1, '999', 'Barata') returning id),
     price as (insert into precos_produto (tenant_id, tabela_preco_id, produto_id, preco) select $1, id, $3, 5 from cheap),
     shown as (update produtos set visivel_b2b = true where id = $3)
     update clientes c set tabela_preco_id = cheap.id from cheap, clientes_usuarios u
     where u.cliente_id = c.id and u.user_id = $2 returning c.id as cliente_id`,
    [own.tenant_id, logins[customer], goods[0]!.id],
  );
  const { id, status } = await create([line(0, { preco_unitario: 5 })], { cliente_id }, customer);
  expect(status).toBe('pending');
  // Moves the order to another active customer and to the table of 20 in one update. The price of
  // 5 was agreed with the first customer only and has to be judged anew.
  await as(
    admin,
    `update pedidos set tabela_preco_id = $3, cliente_id = (
       select id from clientes where tenant_id = $4 and status = 'ativo' and id <> $2 limit 1) where id = $1`,
    [id, cliente_id, own.tabela_preco_id, own.tenant_id],
  );
  expect((await stored(id)).status).toBe('pending_approval');
});

describe('an order at prices that no form has made', () => {
  // Filled before each test, so that the table of cases can name a condition by its key before the
  // ids are known.
  const terms = { cash: '', late: '', later: '' };
  let buyer: { cliente_id: string };
  // The portal sends no reference price with its lines.
  const atPortal = (quantidade: number, fields: Partial<Line> = {}) =>
    line(0, { quantidade, preco_referencia: null, ...fields });

  beforeEach(async () => {
    const { rows } = await db.query<{ id: string }>(
      'select id from condicoes_pagamento where tenant_id = $1 order by id',
      [own.tenant_id],
    );
    Object.assign(terms, { cash: rows[0]!.id, late: rows[1]!.id, later: rows[2]!.id });
    buyer = await one('select cliente_id from clientes_usuarios where user_id = $1', [logins[customer]]);
    // Runs after the outer beforeEach, so the table price is 20. Paying in cash adds nothing, late
    // 5 % and later 10 %, which makes 20, 21 and 22. The volume offer gives 5 % from 20 to 39
    // pieces and 15 % from 40. Other combos, groups and policies are switched off or deleted, so
    // that nothing else can explain a discount.
    await db.exec(`
      update flex_settings set flex_allow_negative_balance = true, flex_policy_types_excluded = '{ESCALONADO}',
        flex_exclude_items_with_commercial_policy = true;
      update combos set ativo = false; update combos_grupo set ativo = false;
      update produtos set visivel_b2b = true where id = '${goods[0]!.id}';
      update clientes set tabela_preco_id = '${own.tabela_preco_id}', condicao_pagamento_id = '${terms.late}'
        where id = '${buyer.cliente_id}';
      delete from condicao_pag_tabela; delete from politicas_desconto;
      insert into condicao_pag_tabela (tenant_id, tabela_preco_codigo, condicao_pagamento_codigo, pr_acrescimo)
        select c.tenant_id, t.codigo, c.codigo, percent
        from (values ('${terms.late}'::uuid, 5), ('${terms.later}', 10)) dear (id, percent)
        join condicoes_pagamento c using (id) join tabelas_preco t on t.id = '${own.tabela_preco_id}';
      with policy as (
        insert into politicas_desconto (tenant_id, nome, produto_id, permitir_desconto_b2b, data_inicio, data_fim)
        values ('${own.tenant_id}', 'Volume', '${goods[0]!.id}', true, current_date - 1, current_date + 1) returning id)
      insert into faixas_desconto (politica_id, quantidade_minima, quantidade_maxima, percentual_desconto)
        select id, band.* from policy, (values (20, 39, 5), (40, null, 15)) band;
      delete from private.precos_passados`);
  });

  // 50 pieces at 20 less the volume's 15 % are 850. The line shows the full price and the discount
  // is only in the total. The customer pays late, yet the portal hasn't charged the 5 % for it,
  // and the edits below have to respect that.
  const ordered = async () => {
    const cart = payload([atPortal(50)], { ...buyer, id: crypto.randomUUID(), valor_total: 850 });
    return (await as<Order>(customer, 'select * from enviar_pedido_b2b($1, $2)', cart)).id;
  };
  const change = (id: string, lines: Line[], condition: keyof typeof terms = 'late') =>
    edit(id, lines, { ...buyer, condicao_pagamento_id: terms[condition] }, admin);
  const outcome = async (id: string) => {
    const { status, total } = await one<{ status: string; total: number }>(
      'select status, valor_total::float as total from pedidos where id = $1',
      [id],
    );
    return [status, total, await spent(id)];
  };

  // The numbers are the new total and the cost to the budget. 30 pieces fall into the lower band:
  // 600 less 5 % = 570. A further 5 % costs 30 and leaves 9.75 % off in all, a further 6 % costs
  // 36 and leaves 10.7 %, which is past the limit of 10. At 19 in cash, 50 × 1 is missing, because
  // the surcharge that would be saved was never paid. On the latest terms 22 is due, so 20 costs
  // 50 × 2 = 100.
  test.each<[string, Partial<Line>, keyof typeof terms, unknown[]]>([
    ['nothing but its header', {}, 'late', ['pending', 850, 0]],
    ['more', { quantidade: 60 }, 'late', ['pending', 1020, 0]],
    ['less, in another band', { quantidade: 30 }, 'late', ['pending', 570, 0]],
    ['too little for a discount', { quantidade: 10 }, 'late', ['pending', 200, 0]],
    ['the same discount once more', { percentual_desconto: 15 }, 'late', ['pending_approval', 722.5, 150]],
    [
      'more on top, within the limit',
      { quantidade: 30, percentual_desconto: 5 },
      'late',
      ['pending', 541.5, 30],
    ],
    [
      'more on top, beyond it',
      { quantidade: 30, percentual_desconto: 6 },
      'late',
      ['pending_approval', 535.8, 36],
    ],
    ['cheaper terms', {}, 'cash', ['pending', 850, 0]],
    [
      'cheaper terms, less a surcharge never paid',
      { preco_unitario: 19 },
      'cash',
      ['pending_approval', 807.5, 50],
    ],
    ["dearer terms at the table's price", { preco_unitario: 22 }, 'later', ['pending', 935, 0]],
    ["dearer terms at the portal's", {}, 'later', ['pending_approval', 850, 100]],
  ])("the portal's is changed: %s", async (_name, fields, condition, expected) => {
    const id = await ordered();
    await change(id, [atPortal(50, { preco_referencia: 20, ...fields })], condition);
    expect(await outcome(id)).toEqual(expected);
  });

  test("the portal's keeps price and discount through every edit, also when its offer is over", async () => {
    const id = await ordered();
    // The offer is deleted before the first edit, which also takes the quantity below any band.
    // With 100 pieces the 15 % are back all the same: 2000 less 300 = 1700, at no cost.
    await db.exec('delete from politicas_desconto');
    await change(id, [line(0, { quantidade: 10 })]);
    await change(id, [line(0, { quantidade: 100 })], 'cash');
    expect(await outcome(id)).toEqual(['pending', 1700, 0]);
  });

  test.each([
    ['combo_id', 21],
    ['combo_grupo_id', null],
    ['price of the table', 21],
  ])("the portal's keeps its price behind the same goods with a %s", async (column, preco_referencia) => {
    // The same goods stand twice in the edit, and the line that doesn't come from the portal is
    // sent first. If the portal's terms went to the first match, the 10 pieces behind it would
    // lose their price of 20.
    const id = await ordered();
    const group = await one<{ id: string }>('select id from combos_grupo where tenant_id = $1', [
      own.tenant_id,
    ]);
    const offer = { [column]: group.id, preco_referencia };
    // 21 is the table's price with the 5 % for late payment, so the total is 21 + 200 = 221 and
    // neither line costs anything.
    await change(id, [line(0, { quantidade: 1, preco_unitario: 21, ...offer }), line(0, { quantidade: 10 })]);
    expect(await outcome(id)).toEqual(['pending', 221, 0]);
  });

  test('a price that the customer has made up is no reference', async () => {
    // The customer sends 10 as his price, and the admin's release afterwards lets the order go on.
    // It doesn't make the 10 a price to go by: the edit is measured by 21, which costs 10 × 11 =
    // 110.
    const { id } = await create([atPortal(50, { preco_unitario: 10 })], buyer, customer);
    await as(admin, `update pedidos set status = 'pending', requer_aprovacao_preco = false where id = $1`, [
      id,
    ]);
    await change(id, [atPortal(10, { preco_unitario: 10, preco_referencia: 10 })]);
    expect(await outcome(id)).toEqual(['pending_approval', 100, 110]);
  });

  test.each([
    ['an imported one', 'erp', 720, 702, 'pending'],
    ["one of the portal's from before its offers were kept", 'b2b', 648, 631.8, 'pending_approval'],
  ])('%s keeps its price when less is sold', async (_name, origem, total, expected, withVolume) => {
    // Written straight into the tables, so no terms are agreed through the order functions. The
    // line is worth 40 × 18 = 720. The imported order has that as its total, while the portal's
    // has 648 and so holds 10 % off that stands on no line.
    const { id } = await one<{ id: string }>(
      `with brought as (
         insert into pedidos (tenant_id, cliente_id, vendedor_id, tabela_preco_id, condicao_pagamento_id, origem, valor_total)
         select tenant_id, id, vendedor_id, tabela_preco_id, condicao_pagamento_id, $2, $3 from clientes where id = $1
         returning id, tenant_id)
       insert into itens_pedido (tenant_id, pedido_id, produto_id, quantidade, preco_unitario, valor_total)
       select tenant_id, id, $4, 40, 18, 720 from brought returning pedido_id as id`,
      [buyer.cliente_id, origem, total, goods[0]!.id],
    );
    // With 39 pieces the imported order comes to 702. The portal's keeps the 10 % that its total
    // implies: 702 less 70.20 = 631.80.
    await change(id, [line(0, { quantidade: 39, preco_unitario: 18, preco_referencia: 18 })]);
    expect(await outcome(id)).toEqual(['pending', expected, 0]);
    // 5 % is what the volume offer gives for 39 pieces. The imported order may have it on top of
    // its 18, while the portal's already has a discount in its total and has to wait.
    await change(id, [line(0, { quantidade: 39, preco_unitario: 18, percentual_desconto: 5 })]);
    expect((await stored(id)).status, 'with the discount for its quantity').toBe(withVolume);
  });
});
