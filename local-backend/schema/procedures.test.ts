/*
 * Drives the rules that live in the database by sending SQL to it as different logins, then
 * reading back what was stored, refused or changed. One database, filled once, serves the whole
 * run, and what a test writes stays for the tests after it, so their order matters wherever one
 * deletes ceilings or spends a budget. Before each test a fresh, valid order is built from stored
 * goods; the test bends it and sends it under a login's claims. Queries made directly on the
 * database arrange data or check results without those claims.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { fillSample } from '../sample';
import { type Database, type Transaction, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
/**
 * Maps an email to its user id, which becomes the subject of the claims. It is filled from the
 * sample once; one later test adds a login of its own under a short key.
 */
const logins: Record<string, string> = {};
/**
 * Head and lines of the order under test. Tests change it in place, and the helpers read it at the
 * moment they are called, so a changed field counts for each later call in the same test.
 */
let order: { pedido: Record<string, unknown>; itens: Record<string, unknown>[] };

// The logins must be read before the budget is booked, because the last query looks the seller up
// by his id. The constant with his address stands further down, which works because the hook runs
// only after the module has been evaluated.
beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  const { rows } = await db.query<{ id: string; email: string }>('select id, email from auth.users');
  for (const { id, email } of rows) logins[email] = id;
  // Tests sell for as little as a few cents; with a minimum of 0 such an order is judged by its
  // price and not turned away for its size.
  await db.exec('update empresa_configuracoes set valor_minimo_pedido = 0');
  // No order is to stay a draft for want of a budget.
  await db.query(
    `select process_flex_transaction(tenant_id, null, null, null, 'ADJUSTMENT', 0, 0, 0, 0, 2000, null, id)
     from vendedores where user_id = $1`,
    [logins[seller]],
  );
});
// The database is still undefined if the setup failed, and a plain call would then add a second
// error to the first.
afterAll(() => db?.close());

/**
 * Runs the callback under the claims of one login with the role authenticated, so that row rules
 * and permission checks apply as they would for that user. An address missing from the map gives
 * an undefined subject instead of an error here.
 */
const as = <T>(email: string, run: (tx: Transaction) => Promise<T>) =>
  withClaims(db, { sub: logins[email] }, 'authenticated', run);
/**
 * Takes the first column of the first row, whatever its name, and gives undefined if there is no
 * row. The type is only asserted, so a caller that names the wrong one gets no warning.
 */
const value = async <T>(tx: Pick<Transaction, 'query'>, sql: string, args: unknown[] = []) =>
  Object.values((await tx.query<Record<string, T>>(sql, args)).rows[0] ?? {})[0] as T;
const seller = 'vendedor@exemplo.com.br';

// Builds an order that passes as it stands: 2 boxes of 12 at 40 make 80, and a bonus line of 20
// brings the total to 100. The goods must cost less than 40 a box by base price and have over 100
// in stock, enough for the 24 pieces. The sort keeps the choice steady from test to test, and the
// new key keeps one test's order from counting as a repeat of another's.
beforeEach(async () => {
  order = await value(
    db,
    `select jsonb_build_object(
       'pedido', jsonb_build_object(
         'tenant_id', c.tenant_id, 'cliente_id', c.id, 'vendedor_id', c.vendedor_id, 'status', 'pending',
         'valor_total', 100, 'idempotency_key', gen_random_uuid(), 'observacoes', ''),
       'itens', jsonb_build_array(
         jsonb_build_object('produto_id', p.id, 'quantidade', 2, 'fator_conversao', 12, 'preco_unitario', 40,
           'valor_total', 80, 'is_bonificado', false, 'combo_id', ''),
         jsonb_build_object('produto_id', '', 'quantidade', 1, 'preco_unitario', 20, 'valor_total', 20,
           'is_bonificado', true)))
     from clientes c join vendedores v on v.id = c.vendedor_id, produtos p
     where v.user_id = $1 and c.status = 'ativo' and p.tenant_id = c.tenant_id and p.estoque_disponivel > 100
       and p.preco_base * 12 < 40
     order by c.codigo, p.codigo limit 1`,
    [logins[seller]],
  );
});

/** Values as a device works them out. */
function addUp() {
  // Rewrites the line values and the total in place. 2 x 40 with a discount of 10 gives 72, and
  // with the bonus line of 20 the total is 92.
  for (const line of order.itens) {
    // A missing or null discount counts as 0, which leaves the factor at 1.
    const discount = 1 - Number(line.percentual_desconto ?? 0) / 100;
    // A null quantity becomes 0 in this product, so the totals still agree while the line itself
    // keeps its null.
    line.valor_total = Number(line.quantidade) * Number(line.preco_unitario) * discount;
  }
  order.pedido.valor_total = order.itens.reduce((sum, line) => sum + Number(line.valor_total), 0);
}

/**
 * Brings the totals into line before sending, so a refusal has some other cause than the sums. A
 * test that wants false sums must call send directly.
 */
const create = (tx: Transaction) => {
  addUp();
  return send(tx);
};
/**
 * Sends the order as it stands, totals included, and returns the stored head. A refusal by the
 * database rejects the promise, and then the transaction keeps nothing.
 */
const send = (tx: Transaction) =>
  tx
    .query<{
      id: string;
      numero: string;
      status: string;
      valor_bonificacao: string;
      observacoes: string | null;
    }>('select * from create_pedido_com_itens($1, $2)', [order.pedido, JSON.stringify(order.itens)])
    .then(({ rows }) => rows[0]!);
/**
 * Follows the product of the first line at the time of the call, so a before and after comparison
 * holds only while that line keeps its product.
 */
const stock = () =>
  value<string>(db, 'select estoque_disponivel from produtos where id = $1', [
    order.itens[0]!.produto_id,
  ]).then(Number);

test('an order arrives whole and once, and holds its goods until it is cancelled', async () => {
  const before = await stock();
  const saved = await as(seller, create);
  // The bonus of 20 comes from the second line, which is worked out by the database since the head
  // sent no such figure.
  expect(saved).toMatchObject({ status: 'pending', valor_bonificacao: '20', observacoes: null });
  expect(saved.numero).toMatch(/^PED-\d{6}$/);
  // 2 boxes of 12 take 24 pieces. The bonus line names no product and so takes none.
  expect(await stock()).toBe(before - 24);

  // The key is the same as in the first call, so the unique constraint answers with 23505. The
  // stock must not move, or a device that repeats a request after a lost reply would reserve the
  // goods twice.
  await expect(as(seller, create)).rejects.toMatchObject({ code: '23505', message: /idempotency/ });
  expect(await stock()).toBe(before - 24);

  // Leaves one box and no bonus line. After the update 12 pieces are held, not 36, so the old
  // reservation has to be released before the new one is made.
  order.itens = [{ ...order.itens[0], quantidade: 1 }];
  addUp();
  await as(seller, (tx) =>
    tx.query('select update_pedido_com_itens($1, $2, $3)', [
      saved.id,
      order.pedido,
      JSON.stringify(order.itens),
    ]),
  );
  expect(await stock()).toBe(before - 12);

  // Cancelling returns the 12 pieces still held, which brings the stock back to where it began.
  await as(seller, (tx) => tx.query(`update pedidos set status = 'cancelled' where id = $1`, [saved.id]));
  expect(await stock()).toBe(before);
});

test('an order with a broken line, or for another company, leaves nothing behind', async () => {
  const count = () => value(db, 'select count(*) from pedidos');
  const before = await count();
  // The totals are recomputed as 80 + 0 and agree, so it is the null itself that is refused, with
  // the not-null code 23502. The good first line must vanish along with the broken one.
  order.itens[1]!.quantidade = null;
  await expect(as(seller, create)).rejects.toMatchObject({ code: '23502' });
  order.itens[1]!.quantidade = 1;
  // These goods belong to another company than the one named in the head, which the expected
  // message depends on.
  order.itens[0]!.produto_id = await value(db, `select id from produtos where nome like 'Ração%' limit 1`);
  await expect(as(seller, create)).rejects.toThrow('não pertence');
  // The head still names the seller's company, so a login from elsewhere is turned away.
  await expect(as('admin@outra.com.br', create)).rejects.toThrow('não pertence');
  expect(await count()).toBe(before);
});

// In four cases the total does agree with the lines: 1 + 20 = 21, 0 + 20 = 20, -80 + 20 = -60 and,
// as 150 percent off 80 leaves -40, -40 + 20 = -20. A check that only added up the lines would let
// those through. The case with untouched lines is the reverse: sound lines worth 100 under a total
// of 1.
test.each([
  ['a line that costs less than its goods', { valor_total: 1 }, 21],
  ['a line that names no value', { valor_total: null }, 20],
  ['a total that its lines do not make', {}, 1],
  ['goods taken back to lower the total', { quantidade: -2, valor_total: -80 }, -60],
  ['a discount of more than everything', { percentual_desconto: 150, valor_total: -40 }, -20],
])('an order with %s is refused', async (_, line, total) => {
  Object.assign(order.itens[0]!, line);
  order.pedido.valor_total = total;
  // Goes through send, because create would recompute the totals and wipe out the false values
  // just set.
  await expect(as(seller, send)).rejects.toThrow('não conferem');
});

test('a price that needs approval is held for it, whatever status is asked for', async () => {
  // With ceilings in place a high discount would be refused outright; without them it is stored
  // and held for approval, which is what is looked at here.
  await db.exec('delete from desconto_maximo_vendedor; delete from desconto_maximo_uf_valor');
  // Changes the same line again and again, so a field stays until a later call overwrites it. Each
  // order needs its own key, or the second would fail as a duplicate.
  const sell = (fields: object) => {
    Object.assign(order.itens[0]!, fields);
    order.pedido.idempotency_key = crypto.randomUUID();
    return as(seller, create);
  };
  // The boundary itself is allowed: 10 goes through and 10.5 waits.
  expect(await sell({ percentual_desconto: 10 })).toMatchObject({ status: 'pending' });
  expect(await sell({ percentual_desconto: 10.5 })).toMatchObject({ status: 'pending_approval' });
  // Not a word of a discount: the box is simply said to cost next to nothing.
  const forged = { percentual_desconto: 0, preco_unitario: 2, preco_referencia: 2 };
  // With price and claimed reference both at 2 the line shows no discount of its own, so the hold
  // can only come from comparing 2 for a box of 12 with the stored price.
  expect(await sell(forged)).toMatchObject({ status: 'pending_approval' });
  // Asking for the approved status must not skip the judgement.
  order.pedido.status = 'approved';
  expect(await sell(forged)).toMatchObject({ status: 'pending_approval' });
});

test.each([
  ['a campaign', `'campanha_id', (select min(id) from campanhas_comerciais)`],
  ['a bonus', `'is_bonificado', true`],
  ['a combo', `'combo_id', gen_random_uuid(), 'combo_codigo', 'C1'`],
  ['a combo group', `'combo_grupo_id', (select id from combos_grupo where codigo = 'M1')`],
  ['a tiny unit', `'fator_conversao', 0.001`],
  ['a product named by its code alone', `'produto_id', null, 'produto_codigo', produto.codigo`],
])('goods at next to nothing need approval, also as %s', async (_, claim) => {
  const line = order.itens[0]!;
  // When a key occurs twice, jsonb keeps the last value. That is how a claim placed at the end
  // replaces the factor of 1 with 0.001, or the product id with null.
  const fields = await value<object>(
    db,
    `select jsonb_build_object('preco_unitario', 0.05, 'fator_conversao', 1, ${claim}) from produtos produto where id = $1`,
    [line.produto_id],
  );
  // The bonus line is dropped, so the outcome rests on the cheap goods alone.
  order.itens = [Object.assign(line, fields)];
  expect(await as(seller, create)).toMatchObject({ status: 'pending_approval' });
});

test('prices of another table wait for approval where the customer is held to his own', async () => {
  order.itens.length = 1;
  // Picks the table with the lowest adjustment other than the customer's own. A customer without a
  // table would find no row, since a comparison with null is never true.
  order.pedido.tabela_preco_id = await value(
    db,
    `select t.id from tabelas_preco t join clientes c on c.tenant_id = t.tenant_id and c.tabela_preco_id <> t.id
     where c.id = $1 order by t.percentual_ajuste limit 1`,
    [order.pedido.cliente_id],
  );
  // Only the customer's setting differs between the two calls. The same order passing when he is
  // not held shows that the table caused the wait, and not the price.
  const sell = async (isHeld: boolean) => {
    await db.query('update clientes set restringir_tabela_preco = $1 where id = $2', [
      isHeld,
      order.pedido.cliente_id,
    ]);
    order.pedido.idempotency_key = crypto.randomUUID();
    return (await as(seller, create)).status;
  };
  expect(await sell(true)).toBe('pending_approval');
  expect(await sell(false)).toBe('pending');
});

test('a stored order costs what it cost, whoever writes to its rows', async () => {
  const { id } = await as(seller, create);
  const change = (sql: string) => as(seller, (tx) => tx.query(sql, [id]));
  const cheaper =
    'update itens_pedido set preco_unitario = 1, valor_total = 2 where pedido_id = $1 returning id';
  // The row rules hide the lines from an update, so it succeeds and changes nothing; looking for
  // an error would miss the point, hence the returned ids.
  expect((await change(cheaper)).rows).toEqual([]);
  // Here the refusal is an error with the permission code 42501, unlike the silent one for the
  // lines.
  for (const forged of ['valor_total = 1', 'valor_bonificacao = 100', 'enviado_erp_em = now()']) {
    await expect(change(`update pedidos set ${forged} where id = $1`)).rejects.toMatchObject({
      code: '42501',
    });
  }

  // An adjustment of 900 makes the goods dear in this table, so the 40 agreed for a box looks like
  // a deep cut once the order points to it.
  const dearTable = await value(
    db,
    `insert into tabelas_preco (tenant_id, codigo, nome, percentual_ajuste) values ($1, 'D', 'D', 900) returning id`,
    [order.pedido.tenant_id],
  );
  await as(seller, (tx) =>
    tx.query('update pedidos set tabela_preco_id = $2 where id = $1', [id, dearTable]),
  );
  // The seller may switch the table, but the stored order is then judged anew and falls back to
  // waiting.
  expect(await value(db, 'select status from pedidos where id = $1', [id])).toBe('pending_approval');
});

test('only administrators and leaders approve', async () => {
  // The price is an ordinary one; asking for approval is enough to have the order wait.
  order.pedido.status = 'pending_approval';
  const { id } = await as(seller, create);
  const approve = (email: string) =>
    as(email, (tx) =>
      tx.query(
        `update pedidos set status = 'pending', aprovado_por = auth.uid() where id = $1 returning id`,
        [id],
      ),
    );
  await expect(approve(seller)).rejects.toMatchObject({ code: '42501' });
  // The count matters: an update that the row rules filter out raises no error either, it just
  // returns no rows.
  expect((await approve('lider@exemplo.com.br')).rows).toHaveLength(1);
});

test('nobody promotes himself, and customers change no prices', async () => {
  // Two ways of saying no are checked: changing one's own rank raises 42501, while a customer's
  // price update runs and finds no rows.
  await expect(
    as(seller, (tx) => tx.query(`update vendedores set cargo = 'diretor' where user_id = auth.uid()`)),
  ).rejects.toMatchObject({ code: '42501' });
  const changed = await as('cliente@exemplo.com.br', (tx) =>
    tx.query('update produtos set preco_base = 0 returning id'),
  );
  expect(changed.rows).toEqual([]);
});

test('no discount passes the ceilings, however the order is sent', async () => {
  const line = order.itens[0]!;
  const { cliente_id, vendedor_id, tenant_id } = order.pedido;
  // Clears the sample's ceilings and discount policies, so that only those inserted below decide.
  await db.exec(
    'delete from desconto_maximo_vendedor; delete from desconto_maximo_uf_valor; delete from politicas_desconto',
  );
  // Three ceilings fit this line: 15 for the company, 10 for the seller and 20 for the product.
  // The seller's 10 is the one that applies, as 10 passes and 11 is refused.
  await db.query(
    `insert into desconto_maximo_vendedor (tenant_id, vendedor_id, produto_id, percentual_desconto)
     values ($1, null, null, 15), ($1, $2, null, 10), ($1, null, $3, 20)`,
    [tenant_id, vendedor_id, line.produto_id],
  );
  await db.query(
    `insert into desconto_maximo_uf_valor (tenant_id, sg_uf, vl_pedido, vl_desconto) values ($1, '', 50, 3)`,
    [tenant_id],
  );
  // Only the discount goes back to 0 with each call. Price, reference, flexibility and combo
  // fields stay as the last call left them, even if that call was refused, so the order of the
  // calls below is part of the test.
  const sell = (fields: object) => {
    Object.assign(line, { percentual_desconto: 0, ...fields });
    order.pedido.idempotency_key = crypto.randomUUID();
    return as(seller, create);
  };
  await sell({ percentual_desconto: 10 });
  await expect(sell({ percentual_desconto: 11 })).rejects.toThrow(/desconto.*máximo do vendedor/);
  // What the sender calls the reference price counts for nothing; a cut that he tells of does.
  await sell({ preco_referencia: 50, preco_unitario: 40 });
  await expect(sell({ percentual_flexibilidade: 20 })).rejects.toThrow('desconto de 20.00 %');
  await expect(sell({ preco_unitario: 20, percentual_flexibilidade: 4 })).rejects.toThrow(
    /desconto.*limite.*estado/,
  );
  // Would otherwise remain at 4 from the refused call and add to the discounts tried next.
  line.percentual_flexibilidade = 0;
  const group = await value(
    db,
    `insert into combos_grupo (tenant_id, codigo, nome, desconto_percentual) values ($1, 'G', 'G', 30) returning id`,
    [tenant_id],
  );
  const full = { preco_referencia: null, preco_unitario: 40 };
  // The group's own 30 percent replaces the seller's 10 as the limit. The next call keeps the
  // group on the line, so 31 is measured against 30.
  await sell({ ...full, percentual_desconto: 30, combo_grupo_id: group });
  await expect(sell({ percentual_desconto: 31 })).rejects.toThrow('desconto de 31.00 %');
  // Nobody knows this combo; it may have been taken off the list since.
  const ownCombo = { percentual_desconto: 80, combo_grupo_id: '', combo_id: crypto.randomUUID() };
  // At 80 percent the order is held and not refused, because the combo cannot be checked and a
  // person has to decide.
  expect(await sell(ownCombo)).toMatchObject({ status: 'pending_approval' });

  // A draft may carry a discount above the ceiling, since nothing has been sold yet. The ceiling
  // is applied once the draft is sent.
  order.pedido.status = 'draft';
  const { id } = await sell({ percentual_desconto: 60, combo_id: '' });
  const send = as(seller, (tx) => tx.query(`update pedidos set status = 'pending' where id = $1`, [id]));
  await expect(send).rejects.toThrow('máximo do vendedor');

  // The quantity discount began after the draft was written.
  await db.query(`update pedidos set data_pedido = now() - interval '3 days' where id = $1`, [id]);
  await db.query(
    `with policy as (
       insert into politicas_desconto (tenant_id, nome, cliente_id, data_inicio)
       values ($1, 'Volume', $2, current_date) returning id)
     insert into faixas_desconto (politica_id, quantidade_minima, percentual_desconto) select id, 2, 60 from policy`,
    [tenant_id, cliente_id],
  );
});

/**
 * Resolves even when the row rules let no row through, and the database may store another status
 * than the one asked for. Callers that need to know must read the status back.
 */
const setStatus = (email: string, id: string, status: string) =>
  as(email, (tx) => tx.query('update pedidos set status = $2 where id = $1', [id, status]));
/**
 * Reads without a login's claims, so it finds the order whoever may see it.
 */
const statusOf = (id: string) => value<string>(db, 'select status from pedidos where id = $1', [id]);

test('no way round leads an order at one cent to the ERP', async () => {
  order.itens[0]!.preco_unitario = 0.01;
  const { id } = await as(seller, create);
  // The order waits for approval at this point. Even plain pending is barred to the seller,
  // because leaving the queue that way would amount to approving his own price.
  for (const detour of ['approved', 'pending', 'delivered', 'sent_to_erp']) {
    await expect(setStatus(seller, id, detour)).rejects.toMatchObject({ code: '42501' });
  }
  // Taken back it may be, and what is sent again is judged again, whatever the draft says of its approval.
  await as(seller, (tx) =>
    tx.query(`update pedidos set status = 'draft', requer_aprovacao_preco = false where id = $1`, [id]),
  );
  // The request succeeds, yet the stored status is the waiting one, so only reading it back shows
  // the judgement.
  await setStatus(seller, id, 'pending');
  expect(await statusOf(id)).toBe('pending_approval');
  // So it is after an approval, which was given for the order as it stood.
  await setStatus('lider@exemplo.com.br', id, 'pending');
  // The update named nothing but the status; the approver is filled in by the database from the
  // login.
  expect(await value(db, 'select aprovado_por from pedidos where id = $1', [id])).toBe(
    logins['lider@exemplo.com.br'],
  );
  // Going back to a draft drops the approval. If it survived, the seller could have one price
  // approved and then send another under it.
  await setStatus(seller, id, 'draft');
  await setStatus(seller, id, 'pending');
  expect(await value(db, 'select aprovado_por from pedidos where id = $1', [id])).toBeNull();
  expect(await statusOf(id)).toBe('pending_approval');
  // Giving the order up is open to the seller while it waits, but from there no way leads back to
  // approved.
  await setStatus(seller, id, 'cancelled');
  await expect(setStatus(seller, id, 'approved')).rejects.toMatchObject({ code: '42501' });
});

test('an ordinary order goes its way by hand, one step after the other', async () => {
  const { id } = await as(seller, create);
  // Shipping straight from pending would skip a step.
  await expect(setStatus(seller, id, 'shipped')).rejects.toMatchObject({ code: '42501' });
  // Each step starts from the status that the one before it stored, so they are awaited in turn.
  // Once delivered, the order can no longer be cancelled.
  for (const step of ['approved', 'shipped', 'delivered']) await setStatus(seller, id, step);
  await expect(setStatus(seller, id, 'cancelled')).rejects.toMatchObject({ code: '42501' });
});

test('nobody inserts a value without the goods that make it', async () => {
  // Writes to the table directly, past the function that takes head and lines together, with a
  // claimed value and a claimed approval.
  const insert = `insert into pedidos (cliente_id, status, valor_total, aprovado_por) values ($1, 'pending', 1000000, auth.uid())
    returning id`;
  const { cliente_id } = order.pedido;
  await expect(as(seller, (tx) => tx.query(insert, [cliente_id]))).rejects.toThrow('ao menos um item');
});

test("a customer's order is sent by its lines, at their value less the discounts open to him", async () => {
  const customer = 'cliente@exemplo.com.br';
  const goods = await value<{ id: string; price: number }>(
    db,
    `select jsonb_build_object('id', p.id, 'price', round(p.preco_base, 2))
     from clientes_usuarios u join clientes c on c.id = u.cliente_id join produtos p on p.tenant_id = c.tenant_id
     where u.user_id = $1 and p.estoque_disponivel > 100 order by p.codigo limit 1`,
    [logins[customer]],
  );
  // Inserts the head only, with the total the customer claims to pay. It is kept as a draft until
  // the lines arrive in a second call.
  const start = (total: number) =>
    as(customer, (tx) =>
      value<string>(
        tx,
        `insert into pedidos (numero, cliente_id, status, valor_total, origem)
         select 'TEMP', (my_customer_ids())[1], 'pending', $1, 'b2b' returning id`,
        [total],
      ),
    );
  // Adds one line of 2 pieces, worth twice the given price.
  const addLines = (id: string, price = goods.price) =>
    as(customer, (tx) =>
      tx.query(
        `insert into itens_pedido (pedido_id, produto_id, quantidade, preco_unitario, valor_total)
         values ($1, $2, 2, $3::numeric, $3::numeric * 2)`,
        [id, goods.id, price],
      ),
    );
  const stored = (id: string) =>
    db
      .query('select status, valor_total::float from pedidos where id = $1', [id])
      .then(({ rows }) => rows[0]);

  const id = await start(goods.price * 2);
  // The claimed total is not shown yet: without lines the order counts as a draft worth 0. The
  // arrival of the lines sends it and brings the value in.
  expect(await stored(id)).toEqual({ status: 'draft', valor_total: 0 });
  await addLines(id);
  expect(await stored(id)).toEqual({ status: 'pending', valor_total: goods.price * 2 });
  await expect(addLines(id)).rejects.toThrow('já foi enviado');
  // Repeats the head under the same id with a total of 0. The conflict leaves the stored order
  // alone, and it must not reopen it for more lines either.
  await as(customer, (tx) =>
    tx.query(
      `insert into pedidos (id, cliente_id, valor_total) select $1, (my_customer_ids())[1], 0 on conflict do nothing`,
      [id],
    ),
  );
  await expect(addLines(id)).rejects.toThrow('já foi enviado');
  await setStatus(customer, id, 'delivered'); // Not his to change: no row is found.
  expect(await statusOf(id)).toBe('pending');

  // Full-price lines under a total of 0.01 mean a discount of nearly everything, so the order is
  // held at the claimed value.
  const cheap = await start(0.01);
  await addLines(cheap);
  expect(await stored(cheap)).toEqual({ status: 'pending_approval', valor_total: 0.01 });
  // Here total and lines agree, 2 x 0.01 = 0.02, and it is the unit price that gives the order
  // away.
  const cheapGoods = await start(0.02);
  await addLines(cheapGoods, 0.01);
  expect(await stored(cheapGoods)).toMatchObject({ status: 'pending_approval' });
  // A total above the worth of the lines cannot be a discount, so it is refused and not held.
  const inflated = await start(1_000_000);
  await expect(addLines(inflated)).rejects.toThrow('não conferem');

  // Refusal comes with the head, before any line is sent. The active status is last, so that the
  // customer can order again in the tests that follow.
  for (const status of ['bloqueado', 'Inativo', 'ativo']) {
    await db.query(
      'update clientes set status = $2 where id in (select cliente_id from clientes_usuarios where user_id = $1)',
      [logins[customer], status],
    );
    if (status !== 'ativo') await expect(start(goods.price), status).rejects.toThrow('não está liberado');
  }
});

test('a customer pays the prices of his portal, less exactly what is open to him', async () => {
  const customer = 'cliente@exemplo.com.br';
  // Takes the two cheapest goods shown in the portal, at the price of the customer's own table or
  // else the base price.
  const goods = await value<{ id: string; price: number; code: string }[]>(
    db,
    `select jsonb_agg(found) from (
       select p.id, p.codigo as code, coalesce(t.preco, p.preco_base) as price
       from clientes_usuarios u join clientes c on c.id = u.cliente_id
       join produtos p on p.tenant_id = c.tenant_id and p.visivel_b2b and p.ativo
       left join precos_produto t on t.produto_id = p.id and t.tabela_preco_id = c.tabela_preco_id
       where u.user_id = $1 order by coalesce(t.preco, p.preco_base) limit 2) found`,
    [logins[customer]],
  );
  const [a, b] = goods as [(typeof goods)[0], (typeof goods)[0]];
  const tenant = order.pedido.tenant_id;
  // Switches off the other offers, then sets up known ones. The first product gets 5 percent for 1
  // to 10 pieces and 12 from 20 on, with a gap from 11 to 19. One combo of both products gives 7
  // percent and is open to customers; another gives 50 on the first product but lacks that
  // permission and must not count.
  await db.exec(`
    delete from politicas_desconto; update combos set ativo = false; update combos_grupo set ativo = false;
    with policy as (
      insert into politicas_desconto (tenant_id, nome, produto_id, data_inicio, data_fim, permitir_desconto_b2b, prioridade)
      values ('${tenant}', 'Dez', '${a.id}', current_date - 1, current_date + 1, true, 5) returning id)
    insert into faixas_desconto (politica_id, quantidade_minima, quantidade_maxima, percentual_desconto)
    select id, least_, most, percent from policy, (values (1, 10, 5), (20, null, 12)) band (least_, most, percent);
    with offer as (
      insert into combos (tenant_id, codigo, nome, desconto_percentual, permitir_desconto_b2b)
      values ('${tenant}', 'PORTAL', 'Dupla', 7, true) returning id)
    insert into combos_itens (combo_id, produto_id) select offer.id, p.id from offer, produtos p where p.id in ('${a.id}', '${b.id}');
    with offer as (
      insert into combos (tenant_id, codigo, nome, desconto_percentual)
      values ('${tenant}', 'RUA', 'Só de vendedores', 50) returning id)
    insert into combos_itens (combo_id, produto_id) select id, '${a.id}' from offer;`);
  // Rounds to whole cents, so that 0.1 + 0.2 is sent as 0.3 and not with a trailing fraction.
  const cents = (amount: number) => Math.round(amount * 100) / 100;
  type Line = { of: typeof a; quantity: number; price?: number; claims?: object };
  // Places an order the way a customer does, head first and lines after, and returns the stored
  // status. The discount is never named: it is just the gap between the lines and the total.
  const place = async (lines: Line[], discount: number) => {
    const rows = lines.map(({ of, quantity, price = of.price, claims }) => ({
      produto_id: of.id,
      quantidade: quantity,
      preco_unitario: cents(price),
      valor_total: cents(price * quantity),
      produto_codigo: null,
      is_bonificado: false,
      campanha_id: null,
      fator_conversao: 1,
      ...claims,
    }));
    const total = cents(rows.reduce((sum, row) => sum + row.valor_total, 0) - discount);
    const id = await as(customer, (tx) =>
      value<string>(
        tx,
        'insert into pedidos (cliente_id, valor_total) select (my_customer_ids())[1], $1 returning id',
        [total],
      ),
    );
    // The lines go in with one statement, because their arrival sends the order and a later line
    // would be refused.
    await as(customer, (tx) =>
      tx.query(
        `insert into itens_pedido (pedido_id, produto_id, quantidade, preco_unitario, valor_total, produto_codigo,
           is_bonificado, campanha_id, fator_conversao)
         select $1, produto_id, quantidade, preco_unitario, valor_total, produto_codigo, is_bonificado, campanha_id,
           fator_conversao
         from jsonb_populate_recordset(null::itens_pedido, $2)`,
        [id, JSON.stringify(rows)],
      ),
    );
    return statusOf(id);
  };
  // Both offers are taken from the full value, not one after the other, and each is rounded by
  // itself. At prices of 2 and 3 the combo gives 7 percent of 13, or 0.91, and the volume band 5
  // percent of 10, or 0.50, together 1.41.
  const both = cents(((a.price * 5 + b.price) * 7) / 100) + cents((a.price * 5 * 5) / 100);
  const pair = [
    { of: a, quantity: 5 },
    { of: b, quantity: 1 },
  ];
  expect(await place(pair, both), 'volume and combo together').toBe('pending');
  expect(await place(pair, both + 0.1), 'a little more than that').toBe('pending_approval');
  expect(await place([{ of: a, quantity: 15 }], 0), 'between two bands').toBe('pending');
  // One piece free out of 15 is nearly 7 percent, but no band covers 15 pieces and the combo lacks
  // its second product.
  expect(await place([{ of: a, quantity: 15 }], a.price), 'a discount between two bands').toBe(
    'pending_approval',
  );
  // 12 percent of 500 pieces is the worth of 60, which uses the open band to the full.
  expect(await place([{ of: a, quantity: 500 }], cents(a.price * 60)), 'the open band').toBe('pending');
  expect(await place([{ of: b, quantity: 10, price: b.price * 0.9 }], 0), 'a lower price').toBe(
    'pending_approval',
  );
  // Campaign, bonus mark, foreign code and small factor are things a customer has no say in, so
  // none of them may explain a price of 0.01.
  const forged = { campanha_id: 1, is_bonificado: true, produto_codigo: a.code, fator_conversao: 0.01 };
  expect(await place([{ of: b, quantity: 50, price: 0.01, claims: forged }], 0), 'a gift of his own').toBe(
    'pending_approval',
  );
  // Later tests need combos again. The deleted discount policies are not restored.
  await db.exec('update combos set ativo = true; update combos_grupo set ativo = true');
});

test("a gift is counted over all lines, and nobody else's purchase earns it", async () => {
  const [bought, given, dear] = await value<{ id: string; codigo: string; price: number }[]>(
    db,
    `select jsonb_agg(found) from (
       select id, codigo, preco_base * 2 as price from produtos where tenant_id = $1 order by preco_base limit 3) found`,
    [order.pedido.tenant_id],
  );
  // Ten pieces of the first product earn one of the second at 0.01.
  const campaign = await value<number>(
    db,
    `insert into campanhas_comerciais (tenant_id, cd_produto_compra, qt_produto_compra, cd_produto_ganha,
       qt_produto_ganha, vl_produto_ganha, id_opcao_qtd) values ($1, $2, 10, $3, 1, 0.01, 2) returning id`,
    [order.pedido.tenant_id, bought!.codigo, given!.codigo],
  );
  // Prices the goods at twice their base price, rounded up, so that an ordinary line raises no
  // question and only the gift can cause a wait.
  const line = (of: typeof bought, quantidade: number, fields: object = {}) => ({
    produto_id: of!.id,
    produto_codigo: of!.codigo,
    quantidade,
    preco_unitario: Math.ceil(of!.price),
    ...fields,
  });
  const gift = { campanha_id: campaign, preco_unitario: 0.01 };
  const sell = async (...itens: Record<string, unknown>[]) => {
    order.itens = itens;
    order.pedido.idempotency_key = crypto.randomUUID();
    return (await as(seller, create)).status;
  };
  expect(await sell(line(bought, 10), line(given, 1, gift))).toBe('pending');
  // Each gift line would be earned if looked at alone; together they give away 2 for 10 bought.
  expect(await sell(line(bought, 10), line(given, 1, gift), line(given, 1, gift))).toBe('pending_approval');
  // Adds a unit of 20 pieces for the gift, choosing one that the product does not have yet. One
  // such box is 20 pieces where 1 was earned.
  const [box] = await value<string[]>(
    db,
    `with box as (
       insert into produtos_unidades (produto_id, unidade_id, fator_conversao)
       select $2, id, 20 from unidades_medida u
       where tenant_id = $1 and not exists (select from produtos_unidades where produto_id = $2 and unidade_id = u.id)
       limit 1 returning unidade_id)
     select jsonb_agg(unidade_id) from box`,
    [order.pedido.tenant_id, given!.id],
  );
  expect(await sell(line(bought, 10), line(given, 1, { ...gift, unidade_id: box }))).toBe('pending_approval');
  const unknown = { produto_id: null, produto_codigo: 'nada', preco_unitario: 0.01 };
  expect(await sell(line(bought, 10), line(dear, 5, unknown))).toBe('pending_approval');
  const factor = () =>
    value<number>(db, 'select fator_conversao::int from itens_pedido order by created_at desc limit 1');
  expect(await sell(line(bought, 10), line(given, 1, { ...gift, fator_conversao: 500 }))).toBe('pending');
  expect(await factor(), 'a gift is one unit, whatever its sender says').toBe(1);
  // The product id names the dear goods and the code names the gift. The id has to win, or the
  // campaign would cover goods it was not made for.
  const disguised = { ...gift, produto_codigo: given!.codigo };
  expect(await sell(line(bought, 10), line(dear, 1, disguised))).toBe('pending_approval');
  // The same trick on the other side: goods that only carry the code of the required product earn
  // nothing.
  const asPurchase = { produto_codigo: bought!.codigo };
  expect(await sell(line(dear, 10, asPurchase), line(given, 1, gift))).toBe('pending_approval');
  await db.query('update campanhas_comerciais set ativo = false where id = $1', [campaign]);
  expect(await sell(line(bought, 10), line(given, 1, gift))).toBe('pending_approval');
  // Both are valid numeric values in Postgres. They travel as text, while the totals computed from
  // them turn to null in JSON, so the check constraint on the line, code 23514, has to stop them.
  for (const quantidade of ['NaN', 'Infinity']) {
    await expect(sell(line(bought, 1), { ...line(dear, 1), quantidade })).rejects.toMatchObject({
      code: '23514',
    });
  }
});

test('ten percent off the price and ten more as a discount are nineteen', async () => {
  await db.exec(
    'delete from desconto_maximo_vendedor; delete from desconto_maximo_uf_valor; delete from politicas_desconto',
  );
  const { id, preco } = await value<{ id: string; preco: number }>(
    db,
    `select jsonb_build_object('id', id, 'preco', preco_base) from produtos where tenant_id = $1 and preco_base > 10 limit 1`,
    [order.pedido.tenant_id],
  );
  // Neither step is above 10 percent by itself, but they multiply: 0.9 x 0.9 = 0.81. A base price
  // of 20 gives a unit price of 18, and 16.20 after the discount.
  const net = { produto_id: id, quantidade: 10, preco_unitario: Math.round(preco * 90) / 100 };
  order.itens = [{ ...net, percentual_desconto: 10 }];
  expect(await as(seller, create)).toMatchObject({ status: 'pending_approval' });
});

// Postgres accepts infinity as a date, so the value sent must be replaced and not merely parsed. A
// date chosen by the sender could otherwise reach a discount period that is over or has not begun.
test.each(['infinity', '2099-01-01', '1999-01-01'])('an order of %s is one of today', async (data_pedido) => {
  order.pedido.data_pedido = data_pedido;
  const { id } = await as(seller, create);
  expect(await value(db, 'select data_pedido::date = current_date from pedidos where id = $1', [id])).toBe(
    true,
  );
});

const balance = () =>
  as(seller, (tx) => value<string>(tx, 'select flex_saldo_mes($1)', [order.pedido.vendedor_id])).then(Number);
/** What a device says of the movements; the answer tells whether the budget carries the order. */
const postFlex = (id: string, items: object[] = []) =>
  as(seller, (tx) =>
    value<{ flex_saldo: { blocked: boolean; faltante: number } }>(
      tx,
      'select process_order_flex_batch($1, $2)',
      [id, JSON.stringify(items)],
    ),
  );

test('an order moves the budget by what it sells for, once, whatever its sender claims', async () => {
  const before = await balance();
  // Claims a tiny reference price, which would make nearly the whole 40 look like a gain for the
  // budget.
  order.itens = [{ ...order.itens[0], preco_referencia: 0.01 }];
  const { id } = await as(seller, create);
  const [item, reference] = await value<[string, number]>(
    db,
    'select jsonb_build_array(id, preco_referencia) from itens_pedido where pedido_id = $1',
    [id],
  );
  // Each of the 2 boxes earns what it sells for above the stored reference: at a reference of 30
  // that would be 20.
  const earned = before + (40 - reference) * 2;
  expect(reference).toBeGreaterThan(1);
  const forged = { transaction_type: 'CREDIT', amount: 5000, item_pedido_id: item };
  await postFlex(id, [forged, forged]);
  await as(seller, (tx) =>
    tx.query(`select process_flex_transaction($1, $2, $3, $4, 'CREDIT', 0, 0, 0, 1, 5000)`, [
      order.pedido.tenant_id,
      order.pedido.cliente_id,
      id,
      item,
    ]),
  );
  // The forged credits are ignored, and the order's own gain does not show either; it counts only
  // from the invoice on.
  expect(await balance()).toBeCloseTo(before);
  // A price that changes on the way to the invoice does not change what was agreed.
  await db.exec('begin; update precos_produto set preco = preco * 2');
  await db.query(`update pedidos set status = 'invoiced' where id = $1`, [id]);
  await db.exec('update precos_produto set preco = preco / 2; commit');
  expect(await balance()).toBeCloseTo(earned);
  // The call goes through but takes nothing back, as the order is invoiced by now.
  await as(seller, (tx) => tx.query('select reverse_pedido_flex($1)', [id]));
  expect(await balance()).toBeCloseTo(earned);
  await db.query(`update pedidos set status = 'draft' where id = $1`, [id]);
  await postFlex(id, [forged]);
  expect(await balance()).toBeCloseTo(before);
});

test('an order that spends more than the month holds goes back to a draft and gives the budget back', async () => {
  const before = await balance();
  // Makes an order of one bonus line, which costs the budget exactly its worth.
  const giveAway = async (worth: number) => {
    order.itens = [{ ...order.itens[0], quantidade: 1, preco_unitario: worth, is_bonificado: true }];
    order.pedido.idempotency_key = crypto.randomUUID();
    return (await as(seller, create)).id;
  };
  // Spends 10 more than there is, so the answer must name a shortfall of 10. The balance stays
  // whole because the blocked order is put back to a draft.
  const dear = await giveAway(before + 10);
  expect(await postFlex(dear)).toEqual({ flex_saldo: { blocked: true, faltante: 10 } });
  expect(await balance()).toBeCloseTo(before);
  expect(await statusOf(dear)).toBe('draft');

  // Spending the budget to the last cent is allowed. It stays spent for the tests after this one.
  expect(await postFlex(await giveAway(before))).toMatchObject({ flex_saldo: { blocked: false } });
  expect(await balance()).toBeCloseTo(0);
});

test('a new login sees nothing of the company it asks for until it is approved', async () => {
  const id = '00000000-0000-4000-8000-000000000001';
  await db.query(`insert into auth.users (id, email) values ($1, 'novo@exemplo.com.br')`, [id]);
  logins.novo = id;
  const visible = () => as('novo', (tx) => value<number>(tx, 'select count(*)::int from clientes'));
  // The code is found despite the blanks and capitals. Joining only files a request: the login
  // learns the company's name but sees none of its customers.
  expect(await as('novo', (tx) => value(tx, `select join_tenant_by_code(' Serra-Azul ')`))).toEqual({
    success: true,
    pending_approval: true,
    tenant_name: 'Distribuidora Serra Azul',
  });
  expect(await visible()).toBe(0);
  // The profile is the login's own, yet the approval in it can only be given by someone else, here
  // an administrator.
  await expect(
    as('novo', (tx) => tx.query('update profiles set aprovado = true where id = $1', [id])),
  ).rejects.toMatchObject({ code: '42501' });
  await as('admin@exemplo.com.br', (tx) =>
    tx.query('update profiles set aprovado = true where id = $1', [id]),
  );
  expect(await visible()).toBeGreaterThan(100);
});

test("a customer's login sees its own orders only", async () => {
  // The counts run inside the login's own claims, so the row rules shape them. A line whose order
  // is hidden from the customer would show up among the strange ones.
  const seen = await as('cliente@exemplo.com.br', (tx) =>
    value(
      tx,
      `select jsonb_build_object(
         'customers', (select count(*) from clientes),
         'buyers', (select count(distinct cliente_id) from pedidos),
         'strangeLines', (select count(*) from itens_pedido where pedido_id not in (select id from pedidos)),
         'hasProducts', exists (select from portal_produtos),
         'priceTables', (select count(distinct tabela_preco_id) from portal_precos))`,
    ),
  );
  expect(seen).toEqual({ customers: 1, buyers: 1, strangeLines: 0, hasProducts: true, priceTables: 1 });
});

test('keys of outside services are written with the settings and never read back with them', async () => {
  await as('admin@exemplo.com.br', (tx) =>
    tx.query(`update empresa_configuracoes set erp_api_token = 'segredo'`),
  );
  const settings = await as(seller, (tx) => tx.query('select * from get_empresa_config_public()'));
  // The column is still part of the answer but comes back null, while the function for the
  // credentials refuses the seller altogether and gives the administrator the stored value.
  expect(settings.rows).toMatchObject([{ erp_api_token: null }]);
  await expect(as(seller, (tx) => tx.query('select * from get_empresa_credenciais()'))).rejects.toThrow();
  const kept = await as('admin@exemplo.com.br', (tx) => tx.query('select * from get_empresa_credenciais()'));
  expect(kept.rows).toMatchObject([{ erp_api_token: 'segredo' }]);
});

test('a custom field takes its values along when it is removed, also those of orders under way', () =>
  as('admin@exemplo.com.br', async (tx) => {
    for (const [entity, table] of [
      ['cliente', 'clientes'],
      ['pedido', 'pedidos'],
    ]) {
      const field = await value(
        tx,
        `insert into custom_fields (entity_type, key, label, data_type) values ($1, 'rota', 'Rota', 'text') returning id`,
        [entity],
      );
      // The second key belongs to no field definition and has to survive the removal.
      await tx.query(`update ${table} set campos_custom = '{"rota": "A", "outro": 1}'`);
      await tx.query('delete from custom_fields where id = $1', [field]);
      // Gathers the distinct values left in the table, so a single row that kept the removed key
      // would add a second entry and fail the comparison.
      const left = await value(tx, `select jsonb_agg(distinct campos_custom) from ${table}`);
      expect(left, table).toEqual([{ outro: 1 }]);
    }
  }));

test('a combo is shown where every kind of its rules lets it through', async () => {
  const combo = await value<string>(db, `update combos set ativo = true where codigo = 'C1' returning id`);
  // Stores the list of values for one kind of rule and one mode, as an administrator.
  const rule = (tipo: string, modo: string, valores: string[]) =>
    as('admin@exemplo.com.br', (tx) =>
      tx.query('select salvar_regras_visibilidade_combo($1, $2, $3, $4, $5)', [
        combo,
        tipo,
        modo,
        valores,
        'combo',
      ]),
    );
  const shown = (uf: string | null) =>
    as(seller, (tx) =>
      value<boolean>(tx, 'select $1::uuid in (select id from listar_combos_visiveis($2, null, null))', [
        combo,
        uf,
      ]),
    );
  await rule('uf', 'permitir', ['sp', 'MG']);
  // With a list of permitted states an unknown state is not let through. The lower-case entry
  // matches SP all the same.
  expect([await shown('SP'), await shown('PR'), await shown(null)]).toEqual([true, false, false]);
  // Blocking takes the place of the earlier permission: a null state is shown the combo again,
  // which the old list would have prevented.
  await rule('uf', 'bloquear', ['MG']);
  expect([await shown('SP'), await shown('MG'), await shown(null)]).toEqual([true, false, true]);

  // Taken along to a customer who does not get it, the combo's discount needs approval.
  const { cliente_id } = order.pedido;
  // Builds the order from the combo's own items and quantities, so that the discount of 8 is
  // backed by a complete combo.
  order.itens = await value(
    db,
    `select jsonb_agg(jsonb_build_object('produto_id', produto_id, 'quantidade', quantidade,
       'preco_unitario', preco_unitario, 'percentual_desconto', 8, 'combo_id', $1::uuid, 'combo_codigo', 'C1'))
     from combos_itens where combo_id = $1`,
    [combo],
  );
  const sell = () => {
    order.pedido.idempotency_key = crypto.randomUUID();
    return as(seller, create);
  };
  expect(await sell()).toMatchObject({ status: 'pending' });
  // The rule on states is still there and lets the customer pass; one kind of rule that blocks him
  // is enough.
  await rule('cliente', 'bloquear', [String(cliente_id)]);
  expect(await sell()).toMatchObject({ status: 'pending_approval' });
});

test('in a ticket only a named approver of the sector answers, and once', async () => {
  const leader = 'lider@exemplo.com.br';
  // Asks for an approval on the oldest ticket and names who is to give it. Naming the seller
  // himself fails already at this point.
  const ask = (approver: string) =>
    as(seller, (tx) =>
      value<string>(
        tx,
        `insert into chamados_aprovacoes (chamado_id, tipo_aprovacao, aprovador_id)
         select id, 'desconto', $1 from chamados_operacionais order by created_at, id limit 1 returning id`,
        [logins[approver]],
      ),
    );
  // Returns how many rows were changed, because an answer from the wrong person, or a second one,
  // meets no row and raises no error.
  const answer = (email: string, id: string) =>
    as(email, (tx) =>
      tx.query(`update chamados_aprovacoes set status = 'aprovada' where id = $1 returning id`, [id]),
    ).then(({ rows }) => rows.length);
  await expect(ask(seller)).rejects.toMatchObject({ code: '42501' });
  const id = await ask(leader);
  expect(await answer(seller, id)).toBe(0);
  expect(await answer(leader, id)).toBe(1);
  expect(await answer(leader, id)).toBe(0);
});

test.each(['zwicky EMPORIO', '12.345.678/0001-95', '12345678', '(19) 99876-1234', '19998761234'])(
  'the customers are searched as on the device: "%s"',
  async (search) => {
    // The tax number is stored as bare digits and the phone number with punctuation, so a search
    // has to ignore punctuation on both sides. The first search joins the trade name with a word
    // of the company name, in other capitals and without the accent.
    await db.query(
      `update clientes set razao_social = 'Empório São João', nome_fantasia = 'Zwicky', cnpj_cpf = '12345678000195',
       telefone = '(19) 99876-1234'
     where id = $1`,
      [order.pedido.cliente_id],
    );
    const { rows } = await as('admin@exemplo.com.br', (tx) =>
      tx.query<{ data: { id: string } }>('select data from buscar_clientes_filtrados(p_search => $1)', [
        search,
      ]),
    );
    // Exactly one customer may match; a search that ignored what it could not read would return
    // more.
    expect(rows.map(({ data }) => data.id)).toEqual([order.pedido.cliente_id]);
  },
);

test('a registered promoter works with the login of the same address, if the company has it', async () => {
  const register = (codigo: string, email: string) =>
    as('admin@exemplo.com.br', (tx) =>
      value<string | null>(
        tx,
        'insert into promotores (tenant_id, codigo, nome, email) values (current_tenant_id(), $1, $1, $2) returning user_id',
        [codigo, email],
      ),
    );
  // The stray blank and the capital letter do not keep the address from its login. An address
  // without a login in this company is registered all the same, with no user attached.
  expect(await register('P-1', ' Lider@exemplo.com.br')).toBe(logins['lider@exemplo.com.br']);
  expect(await register('P-2', 'admin@nova.com.br')).toBeNull();
});
