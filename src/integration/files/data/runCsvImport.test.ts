/*
 * Tests the import from CSV text to stored records, with the real parser, mapping, check and batch
 * writer against a test backend. One company is opened for all tests and its administrator signed
 * in; four tables are emptied before each test. `load` takes a text through the whole import, and
 * `rows` then asks the database what is really there.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { checkCsv, summaryOf } from '../rules/checkCsv';
import { mapAutomatically } from '../rules/csvMapping';
import type { CsvTable } from '../rules/csvTables';
import { parseCsvText } from '../rules/parseCsv';
import { type CsvImport, type CsvImportResult, runCsvImport } from './runCsvImport';

let company: Awaited<ReturnType<typeof openTestBackend>>;
beforeAll(async () => {
  company = await openTestBackend();
  await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'admin@exemplo.com.br', password: company.password });
});
afterAll(() => company.close());
beforeEach(() =>
  company.db.exec('delete from boletos; delete from pedidos; delete from produtos; delete from clientes'),
);

/**
 * Does without the worker: the batches are cut here from the checked rows in the same way.
 * `options` override the plan, and `earlier` makes it the continuation of a lost run.
 */
function load(
  table: CsvTable,
  text: string,
  options: Partial<CsvImport> = {},
  onProgress?: (done: number) => void,
  earlier?: CsvImportResult,
) {
  const file = parseCsvText(text);
  const checked = checkCsv(file, mapAutomatically(table, file.headers), table);
  const rows = {
    batch: async (at: number, size: number) => checked.valid.slice(at * size, (at + 1) * size),
    keys: async () => checked.keys,
  };
  const plan = {
    checked: summaryOf(checked),
    rows,
    skipInvalid: true,
    postSql: '',
    softDelete: false,
    tenantId: company.tenantId,
  };
  return runCsvImport({ ...plan, ...options }, onProgress, earlier);
}
const rows = async (sql: string) => (await company.db.query(sql)).rows;
const products = (count: number, lineOf = (n: number) => `${n};Produto ${n};${n},50`) =>
  ['codigo;nome;preco_base', ...Array.from({ length: count }, (_, n) => lineOf(n + 1))].join('\n');

// Product 120 is in the second batch, which is refused as a whole and then halved: the part that
// holds it shrinks from 100 rows to 50, 25, 13, 7, 3, 2 and 1. The other 249 rows get written on
// the way.
test('a refused row is told with its value, and all others are written', async () => {
  const file = products(250, (n) => `${n};Produto ${n};${n === 120 ? '-1' : '1'}`);
  const { updated, errors } = await load('produtos', file);
  expect(updated).toBe(249);
  expect(errors).toEqual(['Linha 121: preco_base "-1": Um dos valores está fora do permitido.']);
});

test('with skipping off, one bad row keeps the whole file out', async () => {
  const { updated, errors } = await load('produtos', 'codigo;nome\n1;Sal\n2;', { skipInvalid: false });
  expect({ updated, errors }).toEqual({ updated: 0, errors: ['Linha 3: campos obrigatórios vazios: nome'] });
  expect(await rows('select from produtos')).toHaveLength(0);
});

test('a lost connection says what is in, and the import goes on from there', async () => {
  // Progress is told after each batch, so the network goes down with 100 rows written and the
  // second batch is the one that fails.
  const lost = await load('produtos', products(250), {}, () => {
    company.network.isUp = false;
  });
  company.network.isUp = true;
  expect(lost).toMatchObject({
    updated: 100,
    errors: ['Conexão perdida: 100 de 250 registros estão gravados'],
  });
  // The second run starts at batch 1 and counts on from 100: 100 + 100 + 50 = 250. The message
  // about the lost connection is dropped from the errors taken over.
  expect(await load('produtos', products(250), {}, undefined, lost)).toMatchObject({
    updated: 250,
    errors: [],
    lostAfter: null,
  });
  expect(await rows('select count(*)::int as n from produtos')).toEqual([{ n: 250 }]);
});

test('products come with their prices by code, and a day stays the day that was written', async () => {
  await load('produtos', products(3));
  await load('tabelas_preco', 'codigo;nome\nA;Atacado');
  const prices = 'produto;tabela;preco\n1;A;9,90\n2;A;1.234,50\n77;A;1';
  for (const _time of [1, 2]) {
    const { updated, errors } = await load('precos_produto', prices);
    expect({ updated, errors }).toEqual({ updated: 2, errors: ['Linha 4: não há "77" em Produtos'] });
  }
  expect(await rows('select preco::float from precos_produto order by preco')).toEqual([
    { preco: 9.9 },
    { preco: 1234.5 },
  ]);
  await load('clientes', 'codigo;razao_social\nC1;Mercado');
  // The same day with and without a time must be stored as one date; a shifted one would show up
  // as a second row or another day.
  await load(
    'boletos',
    'numero_boleto;cliente;valor;data_vencimento\n1;C1;10;05/03/2026\n2;C1;10;05/03/2026 00:00:00',
  );
  expect(await rows('select distinct data_vencimento::text as day from boletos')).toEqual([
    { day: '2026-03-05' },
  ]);
});

test('afterwards the SQL runs, and only what the file lacks is switched off', async () => {
  await load(
    'clientes',
    'codigo;razao_social;status\n1;Antigo;\n2;Sem nome depois;bloqueado\n3;Fica;bloqueado',
  );
  const { deactivated } = await load('clientes', 'codigo;razao_social;status\n2;;\n3;Fica;', {
    softDelete: true,
    postSql: "update clientes set canal = 'novo' where codigo = '3'",
  });
  expect(deactivated).toBe(1);
  expect(await rows('select codigo, status, canal from clientes order by codigo')).toEqual([
    { codigo: '1', status: 'inativo', canal: null },
    { codigo: '2', status: 'bloqueado', canal: null },
    { codigo: '3', status: 'bloqueado', canal: 'novo' },
  ]);
  // The line without a code could be any customer that seems absent, so none is switched off. The
  // first error is the one for the skipped line itself.
  const nameless = await load('clientes', 'codigo;razao_social\n3;Fica\n;Sem código', { softDelete: true });
  expect(nameless).toMatchObject({
    deactivated: 0,
    errors: [expect.anything(), 'Nada foi desativado, pois há registros sem codigo'],
  });
});

// Both settings are tried because each ends in a different database call, and either one has to
// bring the records back.
test.each([true, false])(
  'what a file switched off comes back with the next (soft delete: %s)',
  async (softDelete) => {
    await load('produtos', products(4));
    // Product 4 is switched off by hand, so no file may bring it back. The next load holds only
    // product 1 and switches off 2 and 3; of these the last file brings back 2, while 3 stays off
    // by its own `N`.
    await company.db.exec(`update produtos set ativo = false where codigo = '4'`);
    await load('produtos', products(1), { softDelete: true });
    await load('produtos', 'codigo;nome;ativo\n1;Um;\n2;Volta;\n3;Saiu de linha;N\n4;Desligado à mão;', {
      softDelete,
    });
    expect(await rows('select codigo from produtos where ativo order by 1')).toEqual([
      { codigo: '1' },
      { codigo: '2' },
    ]);
  },
);

test("a file's stock stands as it comes, and cancelling an earlier order adds nothing to it", async () => {
  const count = () => load('produtos', 'codigo;nome;estoque_disponivel\n1;Sal;100');
  const stock = () => rows('select estoque_disponivel::int as n from produtos');
  await count();
  // The order takes 60 of the 100, which leaves 40. The next file sets 100 again, and cancelling
  // must not give the 60 back on top, which would make 160.
  await company.db.exec(`
    insert into pedidos (tenant_id, status) values ('${company.tenantId}', 'draft');
    insert into itens_pedido (tenant_id, pedido_id, produto_id, quantidade)
      select o.tenant_id, o.id, p.id, 60 from pedidos o, produtos p;
    update pedidos set status = 'pending'`);
  expect(await stock()).toEqual([{ n: 40 }]);
  await count();
  expect(await stock()).toEqual([{ n: 100 }]);
  await company.db.exec(`update pedidos set status = 'cancelled'`);
  expect(await stock()).toEqual([{ n: 100 }]);
});
