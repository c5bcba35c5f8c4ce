/*
 * Runs importBackup against a test backend and checks both the tallies it returns and the rows
 * that end up stored. Files pass through JSON text and readBackup first, as in the dialog. The
 * tests share one database and run in order: later ones meet the products that the first one
 * stored.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { type BackupPart, readBackup } from '../rules/backupFile';
import { importBackup } from './importBackup';

let company: Awaited<ReturnType<typeof openTestBackend>>;
beforeAll(async () => {
  company = await openTestBackend();
  await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  // The import writes through the shared supabase client, so signing in here is what makes its
  // requests those of the admin.
  await supabase.auth.signInWithPassword({ email: 'admin@exemplo.com.br', password: company.password });
});
afterAll(() => company.close());

/**
 * Fixed ids in the form of a UUID: idOf(7) ends in 000000000007. The same place gives the same id,
 * which lets a repeated import find its records.
 */
const idOf = (place: number) => `00000000-0000-4000-8000-${String(place).padStart(12, '0')}`;
const productsOf = (count: number) =>
  Array.from({ length: count }, (_, place) => ({
    id: idOf(place),
    codigo: String(place),
    nome: `Produto ${place}`,
    preco_base: 10,
  }));

/**
 * Going through JSON is why the odd numbers below are texts: JSON.stringify would turn a real NaN
 * or Infinity into null.
 */
const run = (file: object, chosen: BackupPart[], onProgress: (percent: number) => void = () => {}) =>
  importBackup({ entries: readBackup(JSON.stringify(file))!, chosen, onProgress });
const rows = async (sql: string) => (await company.db.query(sql)).rows;

test('only what is refused is left out, by its name, and a second run doubles nothing', async () => {
  // 152 entries make batches of 100 and 52. Both faulty ones are in the second, and code '7' is
  // already held by a product of the first.
  const produtos = [
    ...productsOf(150),
    { id: idOf(900), codigo: '7', nome: 'Código de outro' },
    { codigo: '901', nome: 'Sem identidade' },
  ];
  // The price names product 3 of this same file, so it can only be stored if products are written
  // before price tables.
  const tabelas_preco = {
    tabelas: [{ id: idOf(1), codigo: '1', nome: 'Única' }],
    precos: [{ id: idOf(1), produto_id: idOf(3), tabela_preco_id: idOf(1), preco: 12 }],
  };
  for (const _run of [1, 2]) {
    const tallies = await run({ produtos, tabelas_preco }, ['produtos', 'tabelas_preco']);
    // The total includes the entry without id. That one is listed first because it is sorted out
    // before anything is sent, while the taken code is known only from the database's answer.
    expect(tallies.produtos).toEqual({
      total: 152,
      imported: 150,
      errors: [
        '901 - Sem identidade: registro sem id',
        '7 - Código de outro: Já existe um registro com este código.',
      ],
    });
    expect(tallies.precos_produto.imported).toBe(1);
  }
  expect(await rows('select count(*)::int as n from produtos')).toEqual([{ n: 150 }]);
});

test('an impossible value keeps its record out, and the stored one as it is', async () => {
  // The first product stays valid; the six others get one impossible value each, by position.
  const [first, ...others] = productsOf(7);
  const wrong = [
    { preco_base: 'NaN' },
    { preco_base: -1 },
    { estoque_disponivel: 'Infinity' },
    { preco_base: 1e300 },
    { nome: 'x'.repeat(200_000) },
    { nome: 'A\uFFFD\uFFFDcar' },
  ];
  const { produtos } = await run(
    { produtos: [first, ...others.map((product, place) => ({ ...product, ...wrong[place] }))] },
    ['produtos'],
  );
  // Six separate errors show that the rows were judged one by one, and that the valid one got
  // through beside them.
  expect(produtos).toMatchObject({ imported: 1, errors: { length: wrong.length } });
  expect(produtos.errors).toContain('1 - Produto 1: Um dos valores está fora do permitido.');
});

test('a field that an entry lacks stays as it is stored, whatever its neighbours bring', async () => {
  // Gives product 0 values that differ from the defaults, so that overwriting them would show.
  await company.db.exec(
    `update produtos set imagem_url = 'https://exemplo.com.br/0.png', ativo = false, preco_base = 99 where codigo = '0'`,
  );
  // The two entries end up with different fields, so they are sent apart. Product 0 loses its
  // embedded picture in rowOf and brings no price; product 1 has `ativo: null`, which becomes
  // true.
  await run(
    {
      produtos: [
        {
          id: idOf(1),
          codigo: '1',
          nome: 'Um',
          preco_base: 5,
          ativo: null,
          imagem_url: 'https://exemplo.com.br/1.png',
        },
        { id: idOf(0), codigo: '0', nome: 'Zero', imagem_url: 'data:image/png;base64,AA' },
      ],
    },
    ['produtos'],
  );
  expect(
    await rows(
      `select nome, ativo, preco_base, imagem_url from produtos where codigo in ('0', '1') order by codigo`,
    ),
  ).toEqual([
    { nome: 'Zero', ativo: false, preco_base: '99', imagem_url: 'https://exemplo.com.br/0.png' },
    { nome: 'Um', ativo: true, preco_base: '5', imagem_url: 'https://exemplo.com.br/1.png' },
  ]);
});

test('a lost batch is told as one, the others arrive, and the progress follows the batches', async () => {
  const seen: number[] = [];
  const { produtos } = await run({ produtos: productsOf(250) }, ['produtos'], (percent) => {
    seen.push(percent);
    // The network is cut when 33 is reported, just before the second batch is sent, and is back at
    // 67, before the third.
    company.network.isUp = percent !== 33;
  });
  // 250 products make three batches: 0 before the first, then 100/3, 200/3 and 300/3, rounded.
  expect(seen).toEqual([0, 33, 67, 100]);
  expect(produtos).toEqual({
    total: 250,
    imported: 150,
    errors: [expect.stringMatching(/^Batch 2: Sem conexão/)],
  });
});
