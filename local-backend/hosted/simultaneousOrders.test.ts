import { afterAll, beforeAll, expect, test } from 'vitest';
import { fillSample } from '../sample';
import { type Database, withClaims } from '../server/database';
import { connectServer } from '../server/serverDatabase';
import { createTestDatabase } from '../server/testDatabase';

type Line = { produto_id: string; quantidade: number; preco_unitario: number; valor_total: number };
type Seller = { login: string; id: string; cliente_id: string; tabela_preco_id: string };

let made: Database & { address?: string };
/** One session a person where there is a server; the database inside this process answers one after the other. */
let db: Database;
let joao: Seller;
let fernanda: Seller;
let lider: Seller;
let goods: Line[];

beforeAll(async () => {
  made = await createTestDatabase({ fill: fillSample });
  db = made.address ? await connectServer(made.address, { sessions: 12 }) : made;
  await db.exec(`
    update empresa_configuracoes set valor_minimo_pedido = 0;
    update flex_settings set flex_distribution_mode = 'HIERARQUICA';
    delete from desconto_maximo_vendedor; delete from desconto_maximo_uf_valor; delete from boletos;`);
  const people = await db.query<Seller & { email: string }>(
    `select distinct on (u.email) u.email, u.id as login, v.id, c.id as cliente_id, c.tabela_preco_id
     from auth.users u join vendedores v on v.user_id = u.id
     join clientes c on c.tenant_id = v.tenant_id and c.status = 'ativo' and (c.vendedor_id = v.id or v.cargo <> 'vendedor')
     order by u.email, c.codigo`,
  );
  const personOf = (name: string) => people.rows.find(({ email }) => email.startsWith(`${name}@exemplo`))!;
  [joao, fernanda, lider] = [personOf('vendedor'), personOf('fernanda'), personOf('lider')];
  const { rows } = await db.query<{ id: string; price: number }>(
    `select id, ceil(preco_base * 2)::int as price from produtos
     where tenant_id = (select tenant_id from vendedores where id = $1) and ativo and estoque_disponivel > 0
     order by codigo limit 12`,
    [joao.id],
  );
  goods = rows.map(({ id, price }) => ({
    produto_id: id,
    quantidade: 1,
    preco_unitario: price,
    valor_total: price,
  }));
}, 240_000);
afterAll(async () => {
  if (db !== made) await db?.close();
  await made?.close();
});

const headerOf = (seller: Seller, lines: Line[]) => ({
  cliente_id: seller.cliente_id,
  tabela_preco_id: seller.tabela_preco_id,
  valor_total: lines.reduce((sum, line) => sum + line.valor_total, 0),
});
const as = <Row>(seller: Seller, sql: string, args: unknown[]) =>
  withClaims(
    db,
    { sub: seller.login },
    'authenticated',
    async (tx) => (await tx.query<Row>(sql, args)).rows[0]!,
  );
const create = (seller: Seller, lines: Line[]) =>
  as<{ id: string; status: string }>(seller, 'select * from create_pedido_com_itens($1, $2)', [
    headerOf(seller, lines),
    JSON.stringify(lines),
  ]);
const edit = (seller: Seller, id: string, lines: Line[]) =>
  as(seller, 'select update_pedido_com_itens($1, $2, $3)', [
    id,
    headerOf(seller, lines),
    JSON.stringify(lines),
  ]);
const setStatus = (id: string, status: string) =>
  db.query('update pedidos set status = $2 where id = $1', [id, status]);
const backwards = (lines: Line[]) => [...lines].reverse();

test('forty pairs of new, changed, cancelled and invoiced orders of the same goods never wait for each other in a circle', async () => {
  for (let pair = 0; pair < 10; pair++) {
    const [mine, yours, ours] = [
      await create(joao, goods.slice(0, 10)),
      await create(fernanda, backwards(goods.slice(0, 10))),
      await create(lider, goods.slice(0, 3)),
    ];
    await Promise.all([edit(joao, mine.id, goods.slice(1, 11)), create(fernanda, backwards(goods))]);
    await Promise.all([
      edit(joao, mine.id, goods.slice(2, 12)),
      edit(fernanda, yours.id, backwards(goods.slice(2, 12))),
    ]);
    await Promise.all([setStatus(yours.id, 'cancelled'), edit(joao, mine.id, backwards(goods))]);
    // Credits are shared up the hierarchy: both move the leader's account.
    await Promise.all([setStatus(mine.id, 'invoiced'), setStatus(ours.id, 'invoiced')]);
  }
}, 120_000);

test('of two orders at the same moment the one that the budget bears goes on', async () => {
  const gift = { ...goods[0]!, is_bonificado: true };
  const balance = await as<{ now: string }>(joao, 'select flex_saldo_mes($1) as now', [joao.id]);
  await db.query(
    `select process_flex_transaction(tenant_id, id, null, null, 'ADJUSTMENT', 0, 0, 0, 1, $2) from clientes where id = $1`,
    [joao.cliente_id, gift.valor_total * 1.5 - Number(balance.now)],
  );
  const outcomes = await Promise.all([create(joao, [gift]), create(joao, [gift])]);
  expect(outcomes.map(({ status }) => status).sort()).toEqual(['draft', 'pending']);
  // Asking again changes neither.
  for (const { id, status } of outcomes) {
    await as(joao, `select process_order_flex_batch($1, '[]')`, [id]);
    expect((await db.query('select status from pedidos where id = $1', [id])).rows).toEqual([{ status }]);
  }
});
