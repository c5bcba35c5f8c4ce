import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  activeInOrder,
  type MarkupRule,
  markupPrice,
  type PricedGood,
  shopPrice,
} from '../../src/shop/rules/markup';
import { fillSample } from '../sample';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
const logins: Record<string, string> = {};
const owner = 'cliente@exemplo.com.br';
const newcomer = 'loja@exemplo.com.br';

beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  const { rows } = await db.query<{ email: string; id: string }>('select email, id from auth.users');
  for (const { email, id } of rows) logins[email] = id;
}, 120_000);
afterAll(() => db?.close());

const as = async <Row>(email: string, sql: string, values: unknown[] = []) =>
  (await withClaims(db, { sub: logins[email]! }, 'authenticated', (tx) => tx.query<Row>(sql, values))).rows;

test('a kit is saved with its lines or stays as it was, and only in its own shop', async () => {
  const stored = () =>
    as<{ id: string; nome: string; preco_combo: number; lines: { quantidade: number }[] }>(
      owner,
      `select id, nome, preco_combo, (select jsonb_agg(i order by ordem) from vitrine_combo_itens i where combo_id = c.id) as lines
       from vitrine_combos c`,
    );
  const [before] = await stored();
  const save = (email: string, combo: object, lines: object[]) =>
    as(email, 'select salvar_combo_vitrine($1, $2, $3)', [before!.id, combo, lines]);

  const nothing = { produto_tipo: 'interno', produto_interno_id: null, quantidade: 1 };
  await expect(save(owner, { nome: 'Outro' }, [before!.lines[0]!, nothing])).rejects.toThrow();
  await expect(save(newcomer, { nome: 'Meu' }, [])).rejects.toThrow('Este combo não existe mais.');
  expect(await stored()).toEqual([before]);

  await save(owner, { nome: 'Lanche' }, [{ ...before!.lines[1]!, quantidade: 3 }]);
  expect(await stored()).toMatchObject([
    { nome: 'Lanche', preco_combo: before!.preco_combo, lines: [{ quantidade: 3 }] },
  ]);
});

test('a customer has one shop, sees the goods of his supplier once he has it, and none of another shop goes into his kits', async () => {
  const open = (slug: string) =>
    as(
      newcomer,
      `insert into vitrines (cliente_id, slug, nome_loja) values ((my_customer_ids())[1], $1, 'Mercadinho')`,
      [slug],
    );
  const goods = 'select id from vitrine_catalogo';
  expect(await as(newcomer, goods)).toEqual([]);
  await expect(open('emporio-da-praca')).rejects.toThrow('vitrines_slug_key');
  await open('mercadinho');
  await expect(open('mercadinho-2')).rejects.toThrow('vitrines_cliente_id_key');
  expect((await as(newcomer, goods)).length).toBeGreaterThan(100);

  const [own] = await as<{ id: string }>(newcomer, 'select id from vitrines');
  const [good] = await as<{ id: string }>(owner, 'select id from vitrine_produtos_externos');
  const kit = {
    vitrine_id: own!.id,
    nome: 'Kit',
    preco_combo: 1,
    preco_original: 1,
    data_inicio: new Date(),
  };
  await expect(
    as(newcomer, 'select salvar_combo_vitrine(gen_random_uuid(), $1, $2)', [
      kit,
      [{ produto_tipo: 'externo', produto_externo_id: good!.id, quantidade: 1 }],
    ]),
  ).rejects.toThrow('row-level security');
});

test('visitors read the prices that the owner sees, and none of what they are made of', async () => {
  const pairs = Array.from({ length: 600 }, (_, n) => [(n * 37 + 1) / 100, (n * 13) % 90] as const);
  const reckoned = await db.query<{ price: string }>(
    'select preco_com_markup((pair ->> 0)::numeric, (pair ->> 1)::numeric)::text as price from jsonb_array_elements($1) pair',
    [[[1.15, 30], [1, 0.5], [0.01, 0], [123456.78, 12.5], ...pairs]],
  );
  expect(reckoned.rows.slice(0, 4).map(({ price }) => Number(price))).toEqual([1.49, 1, 0.01, 138888.88]);
  expect(reckoned.rows.slice(4).map(({ price }) => Number(price))).toEqual(
    pairs.map(([base, markup_percentual]) => markupPrice(base, { markup_percentual })),
  );

  await db.query('update vitrine_regras_markup set ativo = true');
  const { rows: rules } = await db.query<MarkupRule & { ativo: boolean; prioridade: number }>(
    'select r.*, markup_percentual::float8, preco_max::float8 from vitrine_regras_markup r order by prioridade desc, id',
  );
  const { rows: goods } = await db.query<PricedGood & { id: string }>(
    `select o.id, 'interno' as tipo, o.preco_venda::float8, preco_base_distribuidor::float8, p.preco_base::float8,
       categoria, grupo_id
     from vitrine_produtos o join produtos p on p.id = produto_id where o.ativo order by o.id`,
  );
  const seen = await withClaims(db, {}, 'anon', (tx) =>
    tx.query<{ id: string; preco: string }>("select * from loja_produtos where tipo = 'interno' order by id"),
  );
  expect(seen.rows.map(({ id, preco }) => [id, Number(preco)])).toEqual(
    goods.map((good) => [good.id, shopPrice(activeInOrder(rules), good)]),
  );
  expect(Object.keys(seen.rows[0]!).filter((name) => /custo|base|markup|margem/.test(name))).toEqual([]);
});
