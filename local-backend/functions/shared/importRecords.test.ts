/*
 * Runs imports against a test database and checks what they leave in its tables. A plan names the
 * table, fields and keys; `openImport` makes an importer of it, whose `write` stores records and
 * counts them, and whose `deactivateAbsent` switches off what a list of the source lacks. The
 * tests share one database, so they run on the companies and the administrator set up once and on
 * tables emptied before each test. The later tests cover orders and stock, SQL after an import and
 * the conversion of single values.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { rowsAs } from '../../server/database';
import type { FunctionContext } from '../../server/functionRoutes';
import { changeAs } from '../../server/reader';
import { createTestDatabase } from '../../server/testDatabase';
import { asColumnValue, openImport, runPostImportSql } from './importRecords';

const OURS = '00000000-0000-4000-8000-0000000000a1';
const THEIRS = '00000000-0000-4000-8000-0000000000b1';
const ADMIN = '00000000-0000-4000-8000-0000000000a2';

let db: Awaited<ReturnType<typeof createTestDatabase>>;
/**
 * The functions look up `db` when they are called: it is still undefined while this object is made
 * and is set only in `beforeAll`.
 */
const context: Pick<FunctionContext, 'asService' | 'asPerson' | 'changeAsPerson'> = {
  asService: (...statement) => rowsAs(db, {}, 'service_role')(...statement),
  asPerson: (sub: string) => rowsAs(db, { sub }, 'authenticated'),
  changeAsPerson: (sub: string, sql: string) => changeAs(db, { sub }, sql),
};
/**
 * Reads on the test's own connection and not as a person, so that rows of both companies show and
 * a change to the wrong one is noticed.
 */
const read = async (sql: string) => (await db.query<Record<string, unknown>>(sql)).rows;
/**
 * A lookup swaps a code of the source for the id of the row that has it: 'M' becomes the id of the
 * type 'Mercado'.
 */
const byCode = (lookup_table: string) => ({ lookup_table, match_column: 'codigo', return_column: 'id' });

beforeAll(async () => {
  db = await createTestDatabase();
  // A profile may be there already for the new user; the conflict clause leaves it approved and
  // active either way.
  await db.exec(`
    insert into tenants (id, name, slug) values ('${OURS}', 'Nossa', 'nossa'), ('${THEIRS}', 'Alheia', 'alheia');
    insert into auth.users (id, email) values ('${ADMIN}', 'a@exemplo.com');
    insert into profiles (id, email, aprovado, ativo) values ('${ADMIN}', 'a@exemplo.com', true, true)
      on conflict (id) do update set aprovado = true, ativo = true;
    insert into tenant_members (tenant_id, user_id, ativo) values ('${OURS}', '${ADMIN}', true);
    insert into user_roles (user_id, role) values ('${ADMIN}', 'admin') on conflict do nothing;`);
});
beforeEach(async () => {
  // The other company's customer also has code 1, so a write that matched by code alone would
  // change it. Type X exists only there, so that our lookup must not find it.
  await db.exec(`delete from pedidos; delete from clientes; delete from tipos_cliente; delete from produtos;
    insert into clientes (tenant_id, codigo, razao_social) values ('${THEIRS}', '1', 'Não mexer');
    insert into tipos_cliente (tenant_id, codigo, descricao) values ('${OURS}', 'M', 'Mercado'), ('${THEIRS}', 'X', 'X');`);
});
afterAll(() => db?.close());

/**
 * The plan names no keys, and records are then matched by `codigo`. The source `rota.nome` reaches
 * into a nested object, and `isCustom` puts its value into `campos_custom` under `rota`. Whatever
 * is in `more` is added to the plan.
 */
const customers = (more = {}) =>
  openImport(context, {
    tenantId: OURS,
    table: 'clientes',
    fields: [
      { source: 'cod', target: 'codigo' },
      { source: 'nome', target: 'razao_social' },
      { source: 'credito', target: 'limite_credito' },
      { source: 'situacao', target: 'status' },
      { source: 'tipo', target: 'tipo_cliente_id', lookup: byCode('tipos_cliente') },
      { source: 'rota.nome', target: 'rota', isCustom: true },
    ],
    ...more,
  });

test('good records go in, known ones are brought up to date, and each bad one is told', async () => {
  const importer = await customers();
  const first = await importer.write([
    { cod: ' 1 ', nome: 'Primeiro', credito: '1.500,50', tipo: 'M', rota: { nome: 'Norte' } },
    { cod: '2', nome: 'Segundo', credito: 'muito' },
    { cod: '3', nome: null },
    { cod: null, nome: 'Sem código' },
    { cod: '4', nome: 'Quarto', tipo: 'X' },
    { cod: '5', nome: 'Antes' },
    { cod: '5', nome: 'Depois' },
  ]);
  // Codes 1, 4 and 5 make the three. Code 4 is stored without its type although the type is
  // reported below, and code 5 comes twice but counts once, with the later name.
  expect(first).toMatchObject({ inserted: 3, updated: 0 });
  // Sorted, because the order in which errors are told is not part of what is checked. Each one
  // names its record by the key, or `vazio` where the key is empty.
  expect(first.errors.sort()).toEqual([
    'codigo 2: o valor muito não é permitido em limite_credito',
    'codigo 3: falta razao_social',
    'codigo 4: tipo_cliente_id: "X" não existe em tipos_cliente',
    'codigo vazio: falta codigo',
  ]);
  // An own field that the source says nothing of stays.
  expect(await (await customers()).write([{ cod: 1, nome: 'Novo nome' }])).toEqual({
    inserted: 0,
    updated: 1,
    errors: [],
  });
  // Customer 1 keeps credit, route and type, which the second write left out. The "C" collation
  // sorts by bytes, so "Não mexer" stands after "Novo nome" whatever the language of the database.
  expect(
    await read(`select c.codigo, razao_social, limite_credito::float8 as credito, c.campos_custom, t.codigo as tipo
      from clientes c left join tipos_cliente t on t.id = tipo_cliente_id order by razao_social collate "C"`),
  ).toEqual([
    { codigo: '5', razao_social: 'Depois', credito: 0, campos_custom: {}, tipo: null },
    { codigo: '1', razao_social: 'Novo nome', credito: 1500.5, campos_custom: { rota: 'Norte' }, tipo: 'M' },
    { codigo: '1', razao_social: 'Não mexer', credito: 0, campos_custom: {}, tipo: null },
    { codigo: '4', razao_social: 'Quarto', credito: 0, campos_custom: {}, tipo: null },
  ]);
});

test('own fields that come are added to those that the customer has', async () => {
  // `comprador` is in no field of the plan, so it shows whether the import merges own fields or
  // replaces them all.
  await db.exec(`insert into clientes (tenant_id, codigo, razao_social, campos_custom)
    values ('${OURS}', '1', 'Primeiro', '{"rota": "Norte", "comprador": "Rui"}')`);
  await (await customers()).write([{ cod: 1, nome: 'Primeiro', rota: { nome: 'Sul' } }]);
  expect(await read(`select campos_custom from clientes where tenant_id = '${OURS}'`)).toEqual([
    { campos_custom: { rota: 'Sul', comprador: 'Rui' } },
  ]);
});

test('what the source no longer has is deactivated, but not what it has and could not be written', async () => {
  await (await customers()).write([1, 2, 3].map((cod) => ({ cod, nome: `Cliente ${cod}`, situacao: 'A' })));
  // With 'fail' an unknown type keeps the whole record from being written, where the default would
  // store it without a type.
  const importer = await customers({ onMissingLookup: 'fail' });
  // An empty list switches off nothing; otherwise a source that answered with no rows would cost
  // the company all its customers.
  expect(await importer.deactivateAbsent([])).toBe(0);
  // A record without a code might be any customer, so nobody counts as absent, although 2 and 3
  // are not in the list.
  expect(await importer.deactivateAbsent([{ cod: '1' }, { cod: null }])).toBe(0);
  // Code 2 can't be written because of its type, but the source has it. Only 3 is absent.
  expect(await importer.deactivateAbsent([{ cod: '1' }, { cod: '2', tipo: 'nenhum' }])).toBe(1);
  expect(await read(`select codigo, tenant_id from clientes where status = 'inativo'`)).toEqual([
    { codigo: '3', tenant_id: OURS },
  ]);
});

test('a missing code can make its row; known rows can be skipped; stock makes no products', async () => {
  // The source gives nothing but the code, so the new type gets it as its description, too.
  await (await customers({ onMissingLookup: 'create' })).write([{ cod: 1, nome: 'A', tipo: 'NOVO' }]);
  expect(
    await read(`select descricao from tipos_cliente where codigo = 'NOVO' and tenant_id = '${OURS}'`),
  ).toEqual([{ descricao: 'NOVO' }]);
  // Code 1 is known and stays as it is, counted neither as inserted nor as updated; code 2 is new
  // and goes in.
  const skipping = await customers({ strategy: 'ignore' });
  expect(
    await skipping.write([
      { cod: 1, nome: 'B' },
      { cod: 2, nome: 'B' },
    ]),
  ).toMatchObject({ inserted: 1, updated: 0 });

  await db.exec(`insert into produtos (tenant_id, codigo, nome) values ('${OURS}', 'P1', 'Um')`);
  // Balances are kept in `produtos`: P1 gets its stock there, while P2 is refused, since a product
  // can't be made without a name.
  const counts = await openImport(context, {
    tenantId: OURS,
    table: 'estoque',
    fields: [
      { source: 'codigo', target: 'codigo' },
      { source: 'saldo', target: 'estoque_disponivel' },
    ],
  });
  expect(
    await counts.write([
      { codigo: 'P1', saldo: 7 },
      { codigo: 'P2', saldo: 1 },
    ]),
  ).toEqual({
    inserted: 0,
    updated: 1,
    errors: ['codigo P2: não existe em produtos, e falta nome para criar'],
  });
});

/**
 * Fields have the same name in source and table. `key` may hold several columns with commas
 * between them, as 'cliente_id,vendedor_id' does for a link.
 */
const plain = (table: string, key: string, ...columns: string[]) =>
  openImport(context, {
    tenantId: OURS,
    table,
    keys: key.split(','),
    fields: [...key.split(','), ...columns].map((name) => ({ source: name, target: name })),
  });

test('what an import switched off comes back as it was; what a person or the source did stays off', async () => {
  const importer = await customers();
  // The second write brings no state for customers 1 to 5, so what becomes of them depends on how
  // they were switched off; only for 6 does the source itself say inactive.
  const all = [1, 2, 3, 4, 5, 6].map((cod) => ({ cod, nome: 'Novo nome', situacao: cod === 6 ? 'I' : null }));
  await importer.write(
    all.map(({ cod }) => ({ cod, nome: 'Cliente', situacao: cod === 3 ? 'Bloqueado' : 'A' })),
  );
  // Goes through the signed-in person's role and not through an importer, so that the change
  // counts as made by hand.
  const byHand = (code: number, status: string) =>
    context.asPerson(ADMIN)(`update clientes set status = '${status}' where codigo = '${code}'`);
  await byHand(4, 'inativo');
  // Customers 2, 3, 5 and 6 are switched off. Customer 4 is inactive already and is not counted.
  expect(await importer.deactivateAbsent([{ cod: 1 }])).toBe(4);
  // Switched on and off again by a person, 5 is no longer off because of the import.
  await byHand(5, 'ativo');
  await byHand(5, 'inativo');
  const states = async () =>
    (await read(`select status from clientes where tenant_id = '${OURS}' order by codigo`))
      .map(({ status }) => status)
      .join(' ');

  // A list of balances doesn't say who is a customer.
  await (await plain('clientes', 'codigo', 'saldo_devedor')).write([{ codigo: 2, saldo_devedor: 10 }]);
  expect(await states()).toBe('ativo inativo inativo inativo inativo inativo');
  await importer.write(all);
  // Customer 2 returns as active and 3 as blocked, the states they had before. 4 and 5 stay off by
  // hand, and 6 by the word of the source.
  expect(await states()).toBe('ativo ativo bloqueado inativo inativo inativo');
});

// The names in `told` become further columns of the plan, so the links are written once with the
// key alone and once with their state.
test.each([
  ['only the pair', {}],
  ['its state, too', { ativo: 'S' }],
])(
  'a customer who returns to his salesperson has one active link, also where somebody has made it anew: %s',
  async (_, told) => {
    await (await customers()).write([{ cod: 1, nome: 'Cliente' }]);
    await (await plain('vendedores', 'codigo', 'nome')).write(
      ['A', 'B'].map((codigo) => ({ codigo, nome: codigo })),
    );
    const [withA, withB] = await read(`select c.id as cliente_id, v.id as vendedor_id
    from clientes c join vendedores v using (tenant_id) order by v.codigo`);
    const links = await plain('clientes_vendedores', 'cliente_id,vendedor_id', ...Object.keys(told));
    // Only half of this key is empty. Unlike the customer without a code, it must not keep the old
    // link from being switched off.
    const withNobody = { cliente_id: crypto.randomUUID(), vendedor_id: null };
    // One round of an import: the present link is written, then what the list lacks is switched
    // off. Just that link may be active afterwards.
    const moveTo = async (link = withA!) => {
      expect((await links.write([{ ...link, ...told }])).errors).toEqual([]);
      await links.deactivateAbsent([link, withNobody]);
      expect(await read('select cliente_id, vendedor_id from clientes_vendedores where ativo')).toEqual([
        link,
      ]);
    };
    for (const link of [withA, withB, withA, withB]) await moveTo(link);
    // The last round left B active and A switched off. The pair with A is now added again by hand,
    // and the following rounds must still end with one active link. The values come in the order
    // of the select above, customer first.
    await context.asPerson(ADMIN)(
      'insert into clientes_vendedores (cliente_id, vendedor_id) values ($1, $2)',
      Object.values(withA!),
    );
    for (const link of [withA, withB, withA]) await moveTo(link);
  },
);

const stock = async () => (await read('select estoque_disponivel::int as n from produtos'))[0]!.n;
const addProduct = () =>
  db.exec(
    `insert into produtos (tenant_id, codigo, nome, estoque_disponivel) values ('${OURS}', 'P1', 'Um', 100)`,
  );
/**
 * The order turns pending only when its items are in, so that there are pieces to take from the
 * stock: 100 − 60 = 40.
 */
const placeOrder = (numero: string, pieces: number) =>
  db.exec(`
    insert into pedidos (tenant_id, numero, status) values ('${OURS}', '${numero}', 'draft');
    insert into itens_pedido (tenant_id, pedido_id, produto_id, quantidade)
      select o.tenant_id, o.id, p.id, ${pieces} from pedidos o, produtos p where o.numero = '${numero}';
    update pedidos set status = 'pending' where numero = '${numero}'`);

// An order is cancelled by a word, by a code, or by a record that a stale one follows in the same
// write. For customers the later record wins; here the cancellation does.
test.each([
  [[{ status: 'Cancelado' }], 270],
  [[{ situacao_codigo: '261' }], 261],
  [[{ status: 'CANCELADO' }, { status: 'pending' }], 270],
])('%j cancels an order, and no stale state revives it', async (states, situation) => {
  await addProduct();
  await placeOrder('1', 60);
  expect(await stock()).toBe(40);
  const orders = await plain('pedidos', 'numero', 'status', 'situacao_codigo');
  await orders.write(states.map((state) => ({ numero: '1', ...state })));
  expect(await stock()).toBe(100);
  // A late record calls the order pending again. Status and stock must hold; 270 is taken over
  // where the first write brought no code, but it doesn't replace 261.
  await orders.write([{ numero: '1', status: 'pending', situacao_codigo: 270 }]);
  expect(await read('select status, situacao_codigo from pedidos')).toEqual([
    { status: 'cancelled', situacao_codigo: situation },
  ]);
  expect(await stock()).toBe(100);
});

/**
 * There is just one order in these tests, so the statements need no condition. `more` raises the
 * pieces from 60 to 70 and then has the stock settled for the new quantity.
 */
const orderSteps: Record<string, string> = {
  cancel: `update pedidos set status = 'cancelled'`,
  draft: `update pedidos set status = 'draft'`,
  again: `update pedidos set status = 'pending'`,
  more: 'update itens_pedido set quantidade = 70; select private.settle_order_stock(id) from pedidos',
};

// Each number is the stock after one step. In 'order 100 more cancel' the order takes 60 of 100,
// the import sets 100, ten more pieces leave 90, and cancelling gives back those ten alone: 100.
// Giving back all 70 would make 160, since the imported count already stands for itself. In the
// last case the draft returns its 60 before the import of 90, so that the order takes 60 anew and
// returns them.
test.each([
  // Orders that reach the ERP by a file or by hand stay pending for good.
  ['order 40 40', [40, 40, 40]],
  ['order 100 cancel', [40, 100, 100]],
  ['order 3 cancel', [40, 3, 3]],
  ['order 100 more cancel', [40, 100, 90, 100]],
  ['order draft 90 again cancel', [40, 100, 90, 30, 90]],
])(
  'imported stock stands as it comes, and an order gives back only what it took since: %s',
  async (steps, expected) => {
    const counts = await plain('estoque', 'codigo', 'estoque_disponivel');
    await addProduct();
    const seen = [];
    for (const step of steps.split(' ')) {
      if (step === 'order') await placeOrder('1', 60);
      else if (orderSteps[step]) await db.exec(orderSteps[step]);
      else await counts.write([{ codigo: 'P1', estoque_disponivel: step }]);
      // Read after every step, so that a wrong state in between can't be evened out by a later
      // one.
      seen.push(await stock());
    }
    expect(seen).toEqual(expected);
  },
);

// The plan is refused on opening, before there are any records. `clientes` and `vendedores` do
// take other fields in the tests above, so there it is the column that is refused.
test.each([
  ['user_roles', 'role'],
  ['vendedores', 'user_id'],
  ['clientes', 'tenant_id'],
])('%s.%s takes no imports', async (table, target) => {
  const plan = { tenantId: OURS, table, fields: [{ source: 'x', target }], keys: [target] };
  await expect(openImport(context, plan)).rejects.toThrow('não recebe importações');
});

test('SQL after an import reaches the rows of its own company alone', async () => {
  await (await customers()).write([{ cod: 1, nome: 'Nosso' }]);
  // Neither statement names a company, and a comment stands between them. Both must run, and still
  // touch only our rows.
  await runPostImportSql(
    context,
    OURS,
    `update clientes set canal = upper('varejo'); -- todos
    delete from tipos_cliente where codigo in (select codigo from tipos_cliente)`,
  );
  expect(await read('select razao_social, canal from clientes order by 1')).toEqual([
    { razao_social: 'Nosso', canal: 'VAREJO' },
    { razao_social: 'Não mexer', canal: null },
  ]);
  expect(await read('select codigo from tipos_cliente')).toEqual([{ codigo: 'X' }]);
  // Each of these must fail: tables outside the import, a change of role, a dropped table, a mere
  // query, a write inside a `with`, and a count over 90,000 × 90,000 = 8.1 billion pairs, which
  // has to be cut short. The second argument of `expect` names the statement that got through.
  for (const sql of [
    `update user_roles set role = 'admin'`,
    `update clientes set canal = set_config('role', 'service_role', true)`,
    'drop table clientes',
    'select 1',
    'with x as (delete from tenant_members returning 1) update clientes set canal = null',
    'update private.external_db_passwords set password = null',
    'update clientes set canal = (select count(*) from generate_series(1, 90000) a, generate_series(1, 90000) b where a + b = 1)::text',
  ])
    await expect(runPostImportSql(context, OURS, sql), sql).rejects.toThrow();
});

test('words that the app goes by are written as it writes them', async () => {
  const importer = await openImport(context, {
    tenantId: OURS,
    table: 'clientes',
    fields: ['codigo', 'razao_social', 'status', 'uf'].map((name) => ({ source: name, target: name })),
  });
  await importer.write([
    { codigo: 1, razao_social: 'A', status: 'Ativo', uf: 'rj' },
    { codigo: 2, razao_social: 'B', status: 'I', uf: 'São Paulo' },
  ]);
  // `ativo` is not in the plan and yet follows the status. A state written out in full becomes its
  // two letters, and small letters become capitals.
  expect(
    await read(`select status, uf, ativo from clientes where tenant_id = '${OURS}' order by codigo`),
  ).toEqual([
    { status: 'ativo', uf: 'RJ', ativo: true },
    { status: 'inativo', uf: 'SP', ativo: false },
  ]);
});

// The day comes first, and two-digit years land in either century: 26 is 2026, 85 is 1985.
// '12/25/2026' is not turned round to fit; it gives a month 25, which the database refuses. A dot
// separates thousands in '1.234,56', where a comma follows, but decimals in '1234.56'.
test.each([
  ['S', 'boolean', true],
  ['05/03/2026', 'date', '2026-03-05'],
  ['5/3/26', 'date', '2026-03-05'],
  ['05.03.85', 'date', '1985-03-05'],
  ['5-3-2026, 9:30', 'timestamp with time zone', '2026-03-05 9:30'],
  ['12/25/2026', 'date', '2026-25-12'],
  ['2026-03-05T09:30:00Z', 'timestamp with time zone', '2026-03-05T09:30:00Z'],
  ['1.234,56', 'numeric', '1234.56'],
  ['1234.56', 'numeric', '1234.56'],
  ['30.00', 'integer', '30'],
  ['  ', 'text', null],
])('"%s" as %s', (given, type, expected) => expect(asColumnValue(given, type)).toBe(expected));
