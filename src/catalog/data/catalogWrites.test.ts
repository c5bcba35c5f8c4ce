/*
 * Exercises the catalog's writes against a test backend with a real database: stock movements,
 * price import, combos, campaigns and plain row writes. The tests share one company, one signed-in
 * administrator and four products, and they run in order on the same data, so a test that changes
 * stock or constraints can affect those after it. Several tests lose an answer after the backend
 * has done its work and then repeat the write, which must not count twice.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { matchingSearch } from '@/backend/matchingSearch';
import { deleteRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import { changedColumns } from '@/shared/changedColumns';
import { newId } from '@/shared/ids';
import { createCampaign } from '../campaigns/data/campaigns';
import { campaignDraft, campaignOf, campanhaComercialDefaults } from '../campaigns/rules/campaign';
import { createCombo, fetchCombo, updateCombo } from '../combos/data/fixedCombos';
import { importPrices } from '../prices/data/importPrices';
import { fetchProducts } from '../products/data/products';
import { type Product, productFinder } from '../products/rules/product';
import { registerMovement } from '../stock/data/movements';

let company: Awaited<ReturnType<typeof openTestBackend>>;
/**
 * Read once before the tests; the stock in these objects does not follow later movements, so the
 * tests ask the database for it.
 */
let products: Product[];
const productOf = (codigo: string) => products.find((product) => product.codigo === codigo)!;

// The order matters: the member must exist before signing in, and the products are read through
// the signed-in client. Each product starts with price 10 and stock 10, the numbers that the stock
// tests count from.
beforeAll(async () => {
  company = await openTestBackend();
  await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'admin@exemplo.com.br', password: company.password });
  const names = { A: 'Água 500ml', B: 'Biscoito (leite, mel)', C: 'Café 100% "arábica"', D: 'Doce' };
  for (const [codigo, nome] of Object.entries(names)) {
    // Names go in as parameters, so their quotes, commas and percent signs arrive unchanged.
    await company.db.query(
      'insert into produtos (tenant_id, codigo, nome, preco_base, estoque_disponivel) values ($1, $2, $3, 10, 10)',
      [company.tenantId, codigo, nome],
    );
  }
  products = await fetchProducts();
});
afterAll(() => company.close());

/** The backend does what it is asked, and the device never hears of it. */
async function loseAnswers(method: string, deed: () => Promise<unknown>) {
  // Kept before stubbing, since the stub sends through it and it is put back at the end.
  const send = globalThis.fetch;
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    // Waiting for the answer first makes sure the backend has acted; only then does the call fail,
    // and only for the chosen method.
    const answer = await send(input, init);
    if (init?.method === method) throw new TypeError('Failed to fetch');
    return answer;
  });
  // Restores fetch even when the deed fails, so that the following tests are not cut off.
  await deed().finally(() => vi.stubGlobal('fetch', send));
}

// The awkward cases: a lone % finds everything as a blank does, the star in 'b*o' is no wildcard
// although Biscoito would fit it, text shaped like a filter finds nothing, and words match in any
// order, with or without accents.
test.each([
  { search: '(leite, mel)', codes: ['B'] },
  { search: '%', codes: ['A', 'B', 'C', 'D'] },
  { search: 'arabica CAFE', codes: ['C'] },
  { search: '"arábica"', codes: ['C'] },
  { search: 'b*o', codes: [] },
  { search: 'x"),ativo.eq.true', codes: [] },
  { search: 'AGUA', codes: ['A'] },
  { search: ' ', codes: ['A', 'B', 'C', 'D'] },
])('on the device and in the backend, the search "$search" finds $codes', async ({ search, codes }) => {
  // Both searches must give the same codes in the same order; a picker working offline would
  // otherwise differ from the online one.
  expect(productFinder(products)(search).map((product) => product.codigo)).toEqual(codes);
  const stored = await matchingSearch(supabase.from('produtos').select('codigo'), search).order('codigo');
  expect(stored.data?.map((product) => product.codigo)).toEqual(codes);
});

test('two stock entries at the same moment both count', async () => {
  const entry = {
    produtoId: productOf('A').id,
    produtoCodigo: 'A',
    tipo: 'entrada',
    quantidade: 5,
    observacao: null,
  } as const;
  await Promise.all([
    registerMovement({ id: newId(), ...entry }),
    registerMovement({ id: newId(), ...entry }),
  ]);
  // The query names no product, so it relies on the table holding only the two movements just
  // made.
  const { rows } = await company.db.query(
    `select quantidade_anterior::int as before, quantidade_posterior::int as after, estoque_disponivel::int as stock
     from movimentacoes_estoque join produtos on produtos.id = produto_id order by quantidade_anterior`,
  );
  // The entries must chain, 10 to 15 and 15 to 20. Had both read 10, the stock would end at 15.
  // The stock column shows 20 twice because it is the product's present value.
  expect(rows).toEqual([
    { before: 10, after: 15, stock: 20 },
    { before: 15, after: 20, stock: 20 },
  ]);
});

// Registering a movement involves both methods, and an answer can get lost at either step, so each
// is tried.
test.each(['PATCH', 'POST'])(
  'a stock entry repeated after a lost answer to its %s counts once',
  async (method) => {
    const { id: produtoId } = productOf('D');
    const entry = {
      id: newId(),
      produtoId,
      produtoCodigo: 'D',
      tipo: 'entrada',
      quantidade: 5,
      observacao: null,
    } as const;
    // The rejection is expected inside the deed, so that it is settled while fetch is still
    // stubbed.
    await loseAnswers(method, () => expect(registerMovement(entry)).rejects.toThrow());
    // Same id, but 6 instead of 5, which tells the outcomes apart: 16 means the retry replaced the
    // first try, 15 would mean it was ignored, and 21 that both counted.
    await registerMovement({ ...entry, quantidade: 6 });
    const { rows } = await company.db.query(
      `select quantidade_anterior::int as before, quantidade_posterior::int as after, estoque_disponivel::int as stock
     from movimentacoes_estoque join produtos on produtos.id = produto_id where produto_id = $1`,
      [produtoId],
    );
    expect(rows).toEqual([{ before: 10, after: 16, stock: 16 }]);
    // Clears the movement and resets the stock, because the next method's case again starts from
    // 10 with the same product.
    await company.db.query('delete from movimentacoes_estoque where produto_id = $1', [produtoId]);
    await company.db.query('update produtos set estoque_disponivel = 10 where id = $1', [produtoId]);
  },
);

test('stock does not move when its movement cannot be recorded', async () => {
  const { id } = productOf('B');
  const exit = {
    produtoId: id,
    produtoCodigo: 'B',
    tipo: 'saida',
    quantidade: 4,
    observacao: 'recusada',
  } as const;
  // Makes the database refuse this one movement. Earlier rows have a null remark, which a check
  // constraint lets pass.
  await company.db.exec(`alter table movimentacoes_estoque add check (observacao <> 'recusada')`);
  await expect(registerMovement({ id: newId(), ...exit })).rejects.toThrow();
  const { rows } = await company.db.query(
    'select estoque_disponivel::int as stock from produtos where id = $1',
    [id],
  );
  // Still 10 and not 6: taking out the stock and recording the movement succeed or fail together.
  expect(rows).toEqual([{ stock: 10 }]);
});

test('a price sheet names each bad line, keeps margins, and writes nothing twice', async () => {
  const { data: table } = await supabase
    .from('tabelas_preco')
    .insert({ codigo: '1', nome: 'Varejo' })
    .select()
    .single();
  const tabela_preco_id = table!.id;
  // Product A already has a price with a margin of 3, which the import must leave alone while it
  // changes the price.
  await supabase
    .from('precos_produto')
    .insert({ tabela_preco_id, produto_id: productOf('A').id, preco: 8, margem: 3 });
  // The check refuses the price of 5000, and the trigger counts each row that is really written.
  // It is created after the first price of A, so that insert is not counted.
  await company.db.exec(`
    alter table precos_produto add check (preco < 1000);
    create table writes (id int);
    create function count_write() returns trigger language plpgsql security definer as
      $$ begin insert into writes values (1); return new; end $$;
    create trigger count_write after insert or update on precos_produto for each row execute function count_write();`);
  const run = () =>
    importPrices({
      tableId: tabela_preco_id,
      products,
      records: [
        { codigo: 'A', preco_tabela: '12,50' },
        { codigo: 'B', preco_tabela: 5000 },
        { codigo: 'C', preco_tabela: 7 },
        { codigo: 'D', preco_tabela: 9 },
        { codigo: 'Z', preco_tabela: 1 },
      ],
      onProgress: () => undefined,
    });
  // Three of five lines get in. Z has no product and B breaks the check; the unknown code is
  // listed first although it comes last in the sheet.
  const report = {
    imported: 3,
    problems: [
      { codigo: 'Z', message: 'Código Z: produto não encontrado' },
      { codigo: 'B', message: 'Código B: erro ao salvar' },
    ],
  };
  expect(await run()).toEqual(report);
  // The second run gives the same report, though its good prices are already stored.
  expect(await run()).toEqual(report);
  const { rows } = await company.db.query(
    `select codigo, preco::float, precos_produto.margem::float from precos_produto join produtos on produtos.id = produto_id
     order by codigo`,
  );
  expect(rows).toEqual([
    { codigo: 'A', preco: 12.5, margem: 3 },
    { codigo: 'C', preco: 7, margem: null },
    { codigo: 'D', preco: 9, margem: null },
  ]);
  // One write each for A, C and D, all from the first run; the repeated run adds none.
  expect((await company.db.query('select * from writes')).rows).toHaveLength(3);
});

test('a combo keeps its lines when new ones are refused, and is made once however often it is sent', async () => {
  const id = crypto.randomUUID();
  const good = { produto_id: productOf('A').id, quantidade: 2, preco_unitario: 4 };
  // A random id that belongs to no product, so the line is refused.
  const bad = { ...good, produto_id: crypto.randomUUID() };
  const fields = { id, codigo: 'K', nome: 'Kit' };

  await expect(createCombo({ ...fields, itens: [bad] })).rejects.toThrow();
  // Uses the id of the refused try, which must not stand in its way.
  await createCombo({ ...fields, itens: [good] });
  await expect(updateCombo({ id, itens: [bad] })).rejects.toThrow();
  // The refused change left the old line in place, and the suggested price is 2 × 4 = 8.
  expect(await fetchCombo(id)).toMatchObject({ preco_sugerido: 8, itens: [good] });

  // A change that brings no lines leaves them as they are; the next one replaces them, giving 2 ×
  // 4 + 1 × 4 = 12.
  await updateCombo({ id, nome: 'Kit Verão' });
  await updateCombo({ id, itens: [good, { ...good, quantidade: 1 }] });
  const combo = await fetchCombo(id);
  expect(combo).toMatchObject({ nome: 'Kit Verão', preco_sugerido: 12 });
  expect(combo.itens).toHaveLength(2);
});

test('a changed combo whose answer got lost has no line twice, and its lines keep their order', async () => {
  const id = newId();
  // Every line has the same product, so the quantity is what tells lines and their order apart.
  const lines = (...quantities: number[]) =>
    quantities.map((quantidade) => ({ produto_id: productOf('A').id, quantidade, preco_unitario: 4 }));
  const quantities = async () => (await fetchCombo(id)).itens.map((line) => line.quantidade);
  await createCombo({ id, codigo: 'L', nome: 'Linhas', itens: lines(1, 2, 3, 4, 5) });
  // The caller sees a failure, yet the backend has already stored the new lines.
  await loseAnswers('POST', () => expect(updateCombo({ id, itens: lines(9, 8, 7, 6, 5) })).rejects.toThrow());
  expect(await quantities()).toEqual([9, 8, 7, 6, 5]);
  // Six lines replace five, then two replace six, so both growing and shrinking are covered.
  await updateCombo({ id, itens: lines(3, 1, 2, 6, 5, 4) });
  expect(await quantities()).toEqual([3, 1, 2, 6, 5, 4]);
  await updateCombo({ id, itens: lines(2, 1) });
  expect(await quantities()).toEqual([2, 1]);
});

test('a combo with more lines than one answer holds gets its new lines and keeps none of the old', async () => {
  const line = { produto_id: productOf('A').id, quantidade: 2, preco_unitario: 4 };
  const id = crypto.randomUUID();
  await createCombo({ id, codigo: 'G', nome: 'Grande', itens: [line] });
  // Inserted directly to get past the thousand rows that one answer holds; with the first line
  // there are 1101 to replace.
  await company.db.query(
    'insert into combos_itens (combo_id, produto_id, quantidade) select $1, $2, n from generate_series(1, 1100) n',
    [id, line.produto_id],
  );
  await updateCombo({ id, itens: [line] });
  expect((await fetchCombo(id)).itens).toMatchObject([line]);
});

test('a combo with more lines than its editor was shown keeps the rest of them, in their order', async () => {
  const id = newId();
  await createCombo({ id, codigo: 'M', nome: 'Muitos', itens: [] });
  await company.db.query(
    'insert into combos_itens (combo_id, produto_id, quantidade) select $1, $2, n from generate_series(1, 1100) n',
    [id, productOf('A').id],
  );
  const seen = { itens: (await fetchCombo(id)).itens };
  // The editor sees only 1000 of the 1100 lines; the last hundred are the ones at risk.
  expect(seen.itens).toHaveLength(1000);
  const itens = seen.itens.map((line, place) => (place === 0 ? { ...line, quantidade: 5000 } : line));
  await updateCombo({ id, ...changedColumns(seen, { itens }) });
  const { rows } = await company.db.query<{ lines: number[] }>(
    'select array_agg(quantidade::int) as lines from combos_itens where combo_id = $1',
    [id],
  );
  // The first quantity changed from 1 to 5000, and 2 to 1100 follow untouched, including the
  // hundred that were not shown.
  expect(rows[0]?.lines).toEqual([5000, ...Array.from({ length: 1099 }, (_, place) => place + 2)]);
});

test('a campaign whose answer got lost is changed by the next try, not made twice; an equal one may follow', async () => {
  const campaign = campaignOf({
    ...campaignDraft(campanhaComercialDefaults),
    bloqueia: '7, 8',
    qt_minima: 2.5,
  });
  // Gives the rows of the whole table, so this test needs it to hold no other campaigns.
  const count = async () => (await supabase.from('campanhas_comerciais').select('prioridade')).data;
  await loseAnswers('POST', () => expect(createCampaign('first form', campaign)).rejects.toThrow());
  // The same form key leads back to the campaign already stored, so its priority becomes 5 and no
  // second row appears.
  await createCampaign('first form', { ...campaign, prioridade: 5 });
  expect(await count()).toEqual([{ prioridade: 5 }]);
  // A new form key makes a second campaign, even with equal contents.
  await createCampaign('second form', { ...campaign, prioridade: 5 });
  expect(await count()).toHaveLength(2);
});

test('saving a record without any change is no failure, where it is still there', async () => {
  const { id } = productOf('A');
  await expect(updateRow('produtos', id, {})).resolves.toMatchObject({ id });
  // An empty change must still notice that the row is missing.
  await expect(updateRow('produtos', newId(), {})).rejects.toThrow('O registro não existe mais');
});

test('deleting a row that is already gone is a failure, told in words for people', async () => {
  await expect(deleteRow('combos', crypto.randomUUID())).rejects.toThrow('O registro não existe mais');
});
