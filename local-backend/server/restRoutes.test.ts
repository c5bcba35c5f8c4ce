/*
 * Drives the REST routes through the real Supabase client against a test database filled from the
 * fixture folder. The client's `fetch` hands each request straight to the backend, so address,
 * headers, generated SQL and the client's reading of the answer are tested together without a
 * network port. One database, backend and client serve the whole run and are made once before the
 * first test. Expected ids and counts refer to the fixture's rows, so tests that add or change
 * products, orders or product lines put them back before later tests read them.
 */
import { fileURLToPath } from 'node:url';
import { createClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import ws from 'ws';
import { type Backend, createBackend } from './app';
import type { Database } from './database';
import { createTestDatabase } from './testDatabase';
import { signToken } from './tokens';

/**
 * Gives a UUID for a single digit; two digits would make the last group too long. Orders 1 and 3
 * exist in the fixture, while `order(9)` serves as an id that no order has.
 */
const order = (n: number) => `00000000-0000-4000-8000-00000000000${n}`;

let db: Database;
let backend: Backend;

/** Columns and tables of the fixture are not in the app's types. */
// biome-ignore lint/suspicious/noExplicitAny: the library infers rows from types that this schema has none of
type AnyDatabase = any;

/**
 * The key travels in the `apikey` header and the token as the bearer of `Authorization`. Without a
 * second argument the key plays both parts, as for a visitor or the service role; a login passes
 * the public key together with a token of its own.
 */
function clientWith(key: string, token = key) {
  return createClient<AnyDatabase>('http://localhost', key, {
    realtime: { transport: ws as unknown as typeof WebSocket },
    // The client asks this function for the bearer token of its requests, so no login session is
    // needed.
    accessToken: async () => token,
    global: { fetch: (input, init) => backend.fetch(new Request(input, init)) },
  });
}
let client: ReturnType<typeof clientWith>;

beforeAll(async () => {
  // The path is resolved from this module, so the tests find the fixture from whatever directory
  // they are started in.
  db = await createTestDatabase({ schema: fileURLToPath(new URL('./rest/fixture', import.meta.url)) });
  backend = await createBackend({
    db,
    secret: 'segredo-de-teste-com-32-caracteres',
    publicUrl: 'http://localhost',
  });
  // Tests that do not make a client of their own act as the service role.
  client = clientWith(backend.context.serviceRoleKey);
});
afterAll(() => db.close());

type Query = AnyDatabase;

describe('filters', () => {
  // Each case holds a name, a filter and the product ids it must leave. The filters are functions
  // because this table is built while tests are collected, before `beforeAll` has set `client`.
  // Backslashes are halved by the string literal: `'%100\\% (p%'` sends `\%`, a literal percent
  // sign, between two wildcards. A value with a comma, such as the name of product 1, must survive
  // the client's quoting and the server's splitting of lists. The empty `in` must give no rows
  // instead of a syntax error.
  test.each<[string, (q: Query) => PromiseLike<{ data: unknown; error: unknown }>, number[]]>([
    ['eq', (q) => q.eq('nome', 'Água, sem gás'), [1]],
    ['neq', (q) => q.neq('id', 1), [2, 3, 4]],
    ['gt and lte', (q) => q.gt('preco', 2.5).lte('preco', 12), [2, 3]],
    ['gte and lt', (q) => q.gte('preco', 2.5).lt('preco', 12), [1, 2]],
    ['like', (q) => q.like('nome', 'Sab%'), [3]],
    ['ilike with a literal percent sign', (q) => q.ilike('nome', '%100\\% (p%'), [3]],
    ['likeAnyOf', (q) => q.likeAnyOf('nome', ['Sab%', 'Vass%']), [3, 4]],
    ['in with a comma and quotes inside a value', (q) => q.in('nome', ['Água, sem gás', 'Vassoura']), [1, 4]],
    ['in without values', (q) => q.in('id', []), []],
    ['not in', (q) => q.not('id', 'in', '(1,2)'), [3, 4]],
    ['is null', (q) => q.is('linha_id', null), [4]],
    ['is not null', (q) => q.not('substituto_id', 'is', null), [2]],
    ['array contains', (q) => q.contains('etiquetas', ['frio', 'leve']), [1]],
    ['array contained', (q) => q.containedBy('etiquetas', ['frio']), [2, 3, 4]],
    ['array overlaps', (q) => q.overlaps('etiquetas', ['leve', 'x']), [1]],
    ['json contains', (q) => q.contains('dados', { medidas: { cor: 'verde' } }), [2]],
    ['json text', (q) => q.eq('dados->medidas->>cor', 'azul'), [1]],
    ['json number', (q) => q.gt('dados->peso', 1), [1]],
    ['json list item', (q) => q.eq('dados->notas->0', 7), [1]],
    ['text search', (q) => q.textSearch('nome', 'sabao | suco', { config: 'simple' }), [2]],
    ['match', (q) => q.match({ linha_id: 1, preco: 7.9 }), [2]],
    ['regular expression', (q) => q.filter('nome', 'match', '^S.*\\)$'), [3]],
    [
      'or with quoted values',
      (q) => q.or('nome.ilike."%, sem%",nome.eq."Suco \\"da casa\\"",id.eq.99'),
      [1, 2],
    ],
    ['nested or and and', (q) => q.or('and(linha_id.eq.1,preco.gt.5),not.and(id.lt.4,id.gt.0)'), [2, 4]],
    ['or with lists', (q) => q.or('id.in.(1,4),etiquetas.cs.{frio},id.not.in.(1,2,3)'), [1, 2, 4]],
    ['or on json', (q) => q.or('dados->>peso.eq.1,linha_id.is.null'), [2, 4]],
    ['a time without a zone is local', (q) => q.lte('alterado_em', '2026-01-10 08:30'), [1]],
    ['a quote is only a letter', (q) => q.eq('nome', "'; drop table produtos; --"), []],
  ])('%s', async (_name, filter, expected) => {
    // Sorting by id makes the result comparable with a plain list, since a query without an order
    // promises none.
    const { data, error } = await filter(client.from('produtos').select('id').order('id'));
    // Checked before the rows, so that a refused filter fails with its error and not with a
    // complaint about missing data.
    expect(error).toBeNull();
    expect((data as { id: number }[]).map(({ id }) => id)).toEqual(expected);
  });
});

test('values come back as the app reads them', async () => {
  const { data } = await client
    .from('produtos')
    .select(
      'preco, validade, alterado_em, etiquetas, cor:dados->medidas->>cor, peso:dados->peso, texto:preco::text',
    )
    .eq('id', 1)
    .single();
  // The types matter as much as the values. `preco` is a JSON number, but its cast to text keeps
  // both decimals. `->` leaves `peso` a number, while `->>` gives `cor` as text. The time carries
  // the offset of the local zone.
  expect(data).toEqual({
    preco: 2.5,
    validade: '2026-03-01',
    alterado_em: '2026-01-10T08:30:00-03:00',
    etiquetas: ['leve', 'frio'],
    cor: 'azul',
    peso: 1.5,
    texto: '2.50',
  });
});

describe('order and pages', () => {
  // Product 2 has no `validade`, so its place shows where nulls go: last when ascending, first
  // when descending, and last again when `nullsFirst` is false. The other three simply turn round,
  // from 4, 1, 3 to 3, 1, 4.
  test.each([
    ['nulls stand last when ascending', { ascending: true }, [4, 1, 3, 2]],
    ['and first when descending', { ascending: false }, [2, 3, 1, 4]],
    ['unless asked otherwise', { ascending: false, nullsFirst: false }, [3, 1, 4, 2]],
  ])('%s', async (_name, options, expected) => {
    const { data } = await client.from('produtos').select('id').order('validade', options).order('id');
    expect(data?.map(({ id }) => id)).toEqual(expected);
  });

  test('a page comes with the count of all rows', async () => {
    // Sorted by line and then by falling id, the products stand as 2, 1, 3, 4. The range counts
    // from zero and includes both ends, so 1 to 2 picks products 1 and 3. Two rows out of four
    // make the status 206.
    const { data, count, status } = await client
      .from('produtos')
      .select('id', { count: 'exact' })
      .order('linha_id')
      .order('id', { ascending: false })
      .range(1, 2);
    expect({ ids: data?.map(({ id }) => id), count, status }).toEqual({ ids: [1, 3], count: 4, status: 206 });

    // An offset of 10 lies beyond the total of 4, which is an error and not an empty page.
    const beyond = await client.from('produtos').select('id', { count: 'exact' }).range(10, 19);
    expect(beyond).toMatchObject({ status: 416, error: { code: 'PGRST103' } });
  });

  test('counting alone follows the filters, also those of an inner read', async () => {
    // `head` sends the request as HEAD: there is no body, and the client takes the count from the
    // `Content-Range` header.
    const head = { count: 'exact', head: true } as const;
    expect(await client.from('produtos').select('*', head).eq('linha_id', 1)).toMatchObject({
      count: 2,
      data: null,
    });
    // The count is of items, not of orders. The filter on the embedded order must narrow it,
    // because `!inner` drops items whose order does not match: two of the three items remain.
    const inner = client
      .from('itens')
      .select('id, pedidos!inner(status)', head)
      .eq('pedidos.status', 'aberto');
    expect(await inner).toMatchObject({ count: 2 });
  });

  test('lists end at a thousand rows, also embedded ones', async () => {
    // A procedure that returns a set of plain values comes back as a list of them, and a limit
    // above the cap is no error.
    const { data } = await client.rpc('ids_da_linha', { p_linhas: [1] }).limit(5000);
    expect(data).toEqual([1, 2]);
    // The series includes both ends and adds 1201 rows, enough to pass the cap of 1000 whatever
    // the fixture holds.
    await db.exec("insert into pessoas select n, 'P' || n from generate_series(1000, 2200) n");
    const people = await client.from('pessoas').select().limit(5000);
    // Removed before the length is checked, so a failing expectation does not leave the rows to
    // later tests.
    await db.exec('delete from pessoas where id >= 1000');
    expect(people.data).toHaveLength(1000);
    await db.exec(
      "insert into produtos (id, nome, linha_id) select n, 'P', 2 from generate_series(1000, 2200) n",
    );
    const line = await client.from('linhas').select('produtos(id)').eq('id', 2).single();
    await db.exec('delete from produtos where id >= 1000');
    expect(line.data?.produtos).toHaveLength(1000);
  });
});

describe('embedded reads', () => {
  test('follow keys two levels deep, by table, alias, column and constraint', async () => {
    // An order points to `pessoas` twice, as customer and as seller, so the bare table name would
    // be unclear. The customer is found by the name of the constraint and the seller by the name
    // of the column. `itens` points back to the order and becomes a list, while `produto` and
    // `linhas` are followed forwards and become objects.
    const { data, error } = await client
      .from('pedidos')
      .select(`
        numero,
        cliente:pessoas!pedidos_cliente_id_fkey(nome),
        vendedor:vendedor_id(nome),
        itens(quantidade, produto:produtos(nome, linhas(nome))),
        entregas(endereco)
      `)
      .order('numero')
      .order('quantidade', { referencedTable: 'itens' })
      .limit(2);
    expect(error).toBeNull();
    // The items of order 1 stand by quantity, 1 before 3, which shows that the second `order`
    // sorts inside the embedded list and not the orders. `entregas` arrives as one object, or as
    // null where there is none, and never as a list here.
    expect(data).toEqual([
      {
        numero: 1,
        cliente: { nome: 'Ana' },
        vendedor: { nome: 'Bruno' },
        itens: [
          { quantidade: 1, produto: { nome: 'Sabão 100% (pó)', linhas: { nome: 'Limpeza' } } },
          { quantidade: 3, produto: { nome: 'Água, sem gás', linhas: { nome: 'Bebidas' } } },
        ],
        entregas: { endereco: 'Rua A' },
      },
      {
        numero: 2,
        cliente: { nome: 'Ana' },
        vendedor: { nome: 'Carla' },
        itens: [{ quantidade: 5, produto: { nome: 'Suco "da casa"', linhas: { nome: 'Bebidas' } } }],
        entregas: null,
      },
    ]);
  });

  // The first two cases send the same filter and differ in `!inner` alone: without it orders 2 and
  // 3 stay with an empty list, with it they disappear. An embedded table with empty parentheses
  // takes part in filtering but adds no fields, hence the `produtos: {}` of the deep case. `is
  // null` on an embedded name asks for orders that have no such rows, which is order 3. In the
  // case with its own limit, order 1 has quantities 1 and 3; only the 3, of product 1, is above 2.
  test.each<[string, string, (q: Query) => Query, unknown]>([
    [
      'a filter on a plain one keeps the outer rows',
      'numero, itens(produto_id)',
      (q) => q.eq('itens.produto_id', 3),
      [
        { numero: 1, itens: [{ produto_id: 3 }] },
        { numero: 2, itens: [] },
        { numero: 3, itens: [] },
      ],
    ],
    [
      'an inner one drops them',
      'numero, itens!inner(produto_id)',
      (q) => q.eq('itens.produto_id', 3),
      [{ numero: 1, itens: [{ produto_id: 3 }] }],
    ],
    [
      'deep inner filters reach the top',
      'numero, itens!inner(produtos!inner(linhas!inner()))',
      (q) => q.eq('itens.produtos.linhas.nome', 'Limpeza'),
      [{ numero: 1, itens: [{ produtos: {} }] }],
    ],
    ['rows without any', 'numero, itens()', (q) => q.is('itens', null), [{ numero: 3 }]],
    [
      'counts',
      'numero, itens(count)',
      (q) => q.gte('numero', 2),
      [
        { numero: 2, itens: [{ count: 1 }] },
        { numero: 3, itens: [{ count: 0 }] },
      ],
    ],
    [
      'limits and conditions of their own',
      'numero, itens(produto_id)',
      (q) =>
        q
          .eq('numero', 1)
          .or('quantidade.gt.2,quantidade.lt.0', { referencedTable: 'itens' })
          .limit(1, { referencedTable: 'itens' }),
      [{ numero: 1, itens: [{ produto_id: 1 }] }],
    ],
    [
      'spread into the row',
      'numero, ...cliente_id(nome)',
      (q) => q.eq('numero', 3),
      [{ numero: 3, nome: 'Carla' }],
    ],
  ])('%s', async (_name, select, narrow, expected) => {
    // The select text varies from case to case, so the library cannot infer a row type from it;
    // the cast silences that and changes nothing at run time.
    const { data, error } = await narrow(client.from('pedidos').select(select).order('numero') as never);
    expect(error).toBeNull();
    expect(data).toEqual(expected);
  });

  test('rows are ordered by a column of the embedded row', async () => {
    // The sort uses the alias `v` and not the name of the table. By falling name of the seller,
    // order 2 comes before order 1.
    const { data } = await client.from('pedidos').select('numero, v:vendedor_id(nome)').order('v(nome)', {
      ascending: false,
      nullsFirst: false,
    });
    expect(data?.map(({ numero }) => numero)).toEqual([2, 1, 3]);
  });

  test('a table that points to itself gives the row it points to', async () => {
    // `substituto_id` links products to products, so the key could be read from either end. Named
    // by column or by table and column, it must lead to the one row that product 2 points to. Read
    // backwards it would give a list of the products that point to 2.
    const { data } = await client
      .from('produtos')
      .select('s:substituto_id(id), p:produtos!substituto_id(id)')
      .eq('id', 2);
    expect(data).toEqual([{ s: { id: 1 }, p: { id: 1 } }]);
  });

  test('an unclear or unknown relation is refused', async () => {
    // Two keys lead from orders to `pessoas`, and choosing one silently could show the seller as
    // the customer. Orders and `linhas` have no key between them; they are linked only by way of
    // items and products. The two situations have different codes, since a hint in the select can
    // settle the first alone.
    expect(await client.from('pedidos').select('pessoas(nome)')).toMatchObject({
      error: { code: 'PGRST201' },
    });
    expect(await client.from('pedidos').select('linhas(nome)')).toMatchObject({
      error: { code: 'PGRST200' },
    });
  });
});

describe('one row', () => {
  // The cases differ for a missing row: `single` reports an error, while `maybeSingle` answers
  // null without one.
  test.each([
    ['none', 99, { data: null, error: { code: 'PGRST116' } }, { data: null, error: null }],
    ['one', 1, { data: { id: 1 }, error: null }, { data: { id: 1 }, error: null }],
  ])('%s', async (_name, id, single, maybeSingle) => {
    // A function, because modifiers such as `single` change the builder they are called on; each
    // expectation needs a fresh one.
    const query = () => client.from('produtos').select('id').eq('id', id);
    expect(await query().single()).toMatchObject(single);
    expect(await query().maybeSingle()).toMatchObject(maybeSingle);
  });

  test('several are an error for both', async () => {
    const query = () => client.from('produtos').select('id');
    // The filter is left out on purpose: four products match, and neither form may quietly pick
    // the first.
    expect(await query().single()).toMatchObject({ status: 406, error: { code: 'PGRST116' } });
    expect(await query().maybeSingle()).toMatchObject({ error: { code: 'PGRST116' } });
  });
});

describe('writes', () => {
  test('an insert fills defaults for what single rows leave out', async () => {
    // The rows have different keys. For a list the client sends the union of them as `columns`, so
    // the server does not insist on equal keys. `defaultToNull: false` asks for defaults: product
    // 10 gets the price 1.5 and an empty `etiquetas`, while the price 3 given for product 11
    // stays. `dados` has no default and remains null.
    const { data, error, status } = await client
      .from('produtos')
      .insert(
        [
          { id: 10, nome: 'A', dados: { a: [1] } },
          { id: 11, nome: 'B', preco: 3, etiquetas: ['x', 'y z'] },
        ],
        {
          defaultToNull: false,
        },
      )
      .select('id, preco, dados, etiquetas');
    expect({ error, status }).toEqual({ error: null, status: 201 });
    expect(data).toEqual([
      { id: 10, preco: 1.5, dados: { a: [1] }, etiquetas: [] },
      { id: 11, preco: 3, dados: null, etiquetas: ['x', 'y z'] },
    ]);
    // Without that wish a missing value is null, and here null is refused.
    const refused = await client.from('produtos').insert([
      { id: 12, nome: 'C' },
      { id: 13, nome: 'D', preco: 3 },
    ]);
    expect(refused).toMatchObject({ status: 400, error: { code: '23502' } });

    // Cleans up and tests a counted delete at once. The count of 2 also proves that the refused
    // insert stored neither 12 nor 13.
    const removed = await client.from('produtos').delete({ count: 'exact' }).gte('id', 10);
    expect(removed).toMatchObject({ status: 204, count: 2, data: null });
  });

  test('returned rows carry embedded ones, and a local time is kept', async () => {
    // The time is sent without a zone and must come back as the same nine o'clock with the local
    // offset, not shifted from UTC. The customer's name is read from another table through the row
    // just written.
    const { data, error } = await client
      .from('pedidos')
      .insert({ cliente_id: 2, data_pedido: '2026-07-01T09:00:00' })
      .select('id, status, data_pedido, cliente:cliente_id(nome)')
      .single();
    expect(error).toBeNull();
    expect(data).toMatchObject({
      status: 'aberto',
      data_pedido: '2026-07-01T09:00:00-03:00',
      cliente: { nome: 'Bruno' },
    });
    // The order's id was made by the database, so it is taken from the answer. Left in place, the
    // order would show up in later tests that read all orders.
    await client.from('pedidos').delete().eq('id', data!.id);
  });

  test('an update changes what the filters name and returns it', async () => {
    // A function, because the same update is sent twice. The first changes order 3 and returns it,
    // although it no longer meets `observacao is null` once changed. The second finds no match and
    // must answer with an empty list, not an error.
    const update = () =>
      client
        .from('pedidos')
        .update({ observacao: 'x' })
        .eq('id', order(3))
        .is('observacao', null)
        .select('numero');
    expect((await update()).data).toEqual([{ numero: 3 }]);
    expect(await update()).toMatchObject({ data: [], error: null });
    // An empty change is accepted and touches nothing, so no row comes back even though the filter
    // names an existing order.
    const nothing = client.from('pedidos').update({}).eq('id', order(3)).select();
    expect(await nothing).toMatchObject({ data: [], error: null });
    // Without `select` the answer has no body and the status is 204. This also sets the field back
    // to null for the tests that follow.
    expect(await client.from('pedidos').update({ observacao: null }).eq('id', order(3))).toMatchObject({
      status: 204,
    });
  });

  test('a write whose answer is an error leaves nothing behind', async () => {
    // No order has the id 9, so the filter matches all of them. The update itself succeeds; the
    // error arises only because `single` finds more than one returned row.
    const { error } = await client
      .from('pedidos')
      .update({ observacao: 'y' })
      .neq('id', order(9))
      .select()
      .single();
    expect(error?.code).toBe('PGRST116');
    // Read in a new request: the `y` must be gone, which shows that the refusal undid the update.
    expect((await client.from('pedidos').select().eq('observacao', 'y')).data).toEqual([]);
  });

  test('an upsert merges or ignores rows that exist', async () => {
    const rows = [
      { id: 1, nome: 'Drinks' },
      { id: 7, nome: 'Novos' },
    ];
    const ignored = await client.from('linhas').upsert(rows, { ignoreDuplicates: true }).select('id');
    expect(ignored.data).toEqual([{ id: 7 }]);
    const merged = await client.from('linhas').upsert(rows, { onConflict: 'id' }).select();
    expect(merged.data).toEqual(rows);
    await db.exec("delete from linhas where id = 7; update linhas set nome = 'Bebidas' where id = 1");

    // Order 1 already has product 1, with quantity 3. The conflict is found on the pair of
    // columns, and the quantity becomes 4. It is not set back, so tests placed after this one
    // cannot count on the 3.
    const item = { pedido_id: order(1), produto_id: 1, quantidade: 4 };
    const { data } = await client
      .from('itens')
      .upsert(item, { onConflict: 'pedido_id,produto_id' })
      .select('quantidade');
    expect(data).toEqual([{ quantidade: 4 }]);
  });
});

describe('procedures', () => {
  // The answer takes the shape of what the procedure returns: one value, null for nothing, a list
  // of plain values, or a list of rows. Arguments go by name: `b` before `a` still gives 3. With
  // `b` left out the result is 11, so its default of 10 was used.
  test.each<[string, Record<string, unknown> | undefined, unknown]>([
    ['somar', { a: 1 }, 11],
    ['somar', { b: 2, a: 1 }, 3],
    ['nada', undefined, null],
    ['ids_da_linha', { p_linhas: [1, 2] }, [1, 2, 3]],
    ['letras', {}, [{ letra: 'A' }, { letra: 'B' }, { letra: 'C' }]],
  ])('%s %o', async (name, args, expected) => {
    // The same call goes by POST with the arguments in the body and then by GET with them in the
    // address, where a list is sent as `{1,2}` and numbers arrive as text.
    expect(await client.rpc(name, args)).toMatchObject({ data: expected, error: null });
    expect(await client.rpc(name, args, { get: true })).toMatchObject({ data: expected, error: null });
  });

  test('returned rows are selected, filtered and ordered like a table', async () => {
    // Of the products that the procedure returns, 2 and 3 cost less than 15. The limit keeps
    // product 3, the higher id, but the count stays 2, because it is taken after the filters and
    // before the limit.
    const { data, count } = await client
      .rpc('produtos_caros', { p_minimo: 5 }, { count: 'exact' })
      .select('id, linhas(nome)')
      .lt('preco', 15)
      .order('id', { ascending: false })
      .limit(1);
    expect({ data, count }).toEqual({ data: [{ id: 3, linhas: { nome: 'Limpeza' } }], count: 2 });
  });

  test('objects and lists arrive whole, and one row comes back as an object', async () => {
    // The items are passed as a list of objects inside one argument and must not be taken for rows
    // or split up. The procedure returns a single row, so `data` is an object without any call of
    // `single`.
    const { data } = await client.rpc('criar_pedido', {
      p_pedido: { cliente_id: 2 },
      p_itens: [{ produto_id: 1, quantidade: 0.5 }],
    });
    expect(data).toMatchObject({ cliente_id: 2, status: 'aberto' });
    // Reading the item back shows that the list reached the procedure and that the fraction 0.5
    // was kept.
    expect((await client.from('itens').select('quantidade').eq('pedido_id', data.id)).data).toEqual([
      { quantidade: 0.5 },
    ]);
    await client.from('pedidos').delete().eq('id', data.id);
  });
});

describe('refusals', () => {
  // Each case is a function, since `client` does not exist yet when this table is built. The codes
  // have two sources: those of five characters are Postgres error states, passed on from the
  // database or used by the server itself, as for the delete without a filter; those with `PGRST`
  // come from the REST layer. `somar` exists, yet a call with `c` is unknown, because procedures
  // are found by the names of their arguments too.
  test.each<[string, () => PromiseLike<unknown>, number, object]>([
    [
      'a key that exists',
      () => client.from('linhas').insert({ id: 1, nome: 'x' }),
      409,
      {
        code: '23505',
        message: expect.stringContaining('duplicate key'),
        details: 'Key (id)=(1) already exists.',
      },
    ],
    [
      'a reference to nothing',
      () => client.from('itens').insert({ pedido_id: order(9), produto_id: 1, quantidade: 1 }),
      409,
      {
        code: '23503',
      },
    ],
    [
      'a value that a check forbids',
      () => client.from('pedidos').update({ status: 'x' }).eq('id', order(1)),
      400,
      {
        code: '23514',
        // The database would tell the whole row, with columns that the caller may not read.
        details: null,
      },
    ],
    ['an id that is none', () => client.from('pedidos').select().eq('id', 'abc'), 400, { code: '22P02' }],
    [
      'what a procedure raises',
      () => client.rpc('recusar'),
      400,
      {
        code: '23514',
        message: 'Desconto acima do limite',
        details: 'máximo 5%',
        hint: 'reduza',
      },
    ],
    ['an unknown table', () => client.from('nenhuma').select(), 404, { code: 'PGRST205' }],
    ['an unknown column', () => client.from('linhas').select('id, "x"').order('cor'), 400, { code: '42703' }],
    ['an unknown column in a row', () => client.from('linhas').insert({ cor: 1 }), 400, { code: 'PGRST204' }],
    ['an unknown procedure', () => client.rpc('somar', { c: 1 }), 404, { code: 'PGRST202' }],
    [
      'a filter that is none',
      () => client.from('linhas').select().filter('id', 'igual', 1),
      400,
      { code: 'PGRST100' },
    ],
    ['deleting without a filter', () => client.from('linhas').delete(), 400, { code: '21000' }],
  ])('%s', async (_name, ask, status, error) => {
    // `toMatchObject` compares the listed fields of the error alone, so a case names just what a
    // caller may rely on.
    expect(await ask()).toMatchObject({ status, data: null, error });
  });
});

test('each login sees its own rows, a visitor none, and a false or missing key opens nothing', async () => {
  const { anonKey, secret } = backend.context;
  // Two user ids that are used only as the `sub` of a token.
  const [ana, bruno] = ['00000000-0000-4000-8000-0000000000aa', '00000000-0000-4000-8000-0000000000bb'];
  // Both logins share the public key and differ in the signed token alone, so whatever they see
  // differently comes from its claims.
  const as = async (sub: string) =>
    clientWith(anonKey, await signToken(secret, { role: 'authenticated', sub }, 60));
  const anaClient = await as(ana);
  // The insert names no `dono`, yet the returned row carries the id from the token.
  expect((await anaClient.from('avisos').insert({ id: 1, texto: 'oi' }).select()).data).toEqual([
    { id: 1, dono: ana, texto: 'oi' },
  ]);
  // The row exists, but for the other login it is an empty list and not an error.
  expect((await (await as(bruno)).from('avisos').select()).data).toEqual([]);
  // A row may not be written in another user's name. The refusal comes from the table's policies
  // and is answered with 403.
  expect(await anaClient.from('avisos').insert({ id: 2, dono: bruno })).toMatchObject({
    status: 403,
    error: { code: '42501', message: expect.stringContaining('row-level security') },
  });

  // Here the public key is also the bearer token, so the requests run as a visitor.
  const visitor = clientWith(anonKey);
  // A visitor may add a notice but not see it. The insert asks for no rows back, which would need
  // the right to read them.
  expect(await visitor.from('avisos').insert({ id: 3, texto: 'visita' })).toMatchObject({
    status: 201,
    error: null,
  });
  expect((await visitor.from('avisos').select()).data).toEqual([]);

  // A negative lifetime gives a token that is correctly signed but already past its end, so the
  // date alone is the cause of the refusal.
  const expired = await signToken(secret, { role: 'authenticated', sub: ana }, -10);
  expect(await clientWith(anonKey, expired).from('avisos').select()).toMatchObject({
    status: 401,
    error: { message: 'JWT expired' },
  });
  // The token claims the strongest role but is signed with a different secret. The signature must
  // be checked before the role is believed.
  const forged = await signToken(new TextEncoder().encode('outro'), { role: 'service_role' });
  expect(await clientWith(forged).from('avisos').select()).toMatchObject({ status: 401 });

  // These requests bypass the client, since it would always add a key of its own.
  const ping = (headers: HeadersInit) =>
    backend.fetch(new Request('http://localhost/rest/v1/', { method: 'HEAD', headers }));
  expect((await ping({ apikey: anonKey })).status).toBe(200);
  expect((await ping({})).status).toBe(401);
});

test('tables made later are found', async () => {
  // By now earlier tests have made the backend read its catalog, which lacks this table. The
  // request passes only if an unknown name makes the server read the catalog again and retry.
  await db.exec('create table depois (id int primary key)');
  expect(await client.from('depois').select()).toMatchObject({ data: [], error: null });
});

test('a thousand rows with their embedded rows answer in under 100 ms', async () => {
  await db.exec(`
    insert into produtos (id, nome, linha_id, dados)
    select n, 'Produto ' || n, 1 + n % 2, '{"peso": 2}' from generate_series(10000, 12000) n`);
  const times: number[] = [];
  for (let round = 0; round < 5; round++) {
    const start = performance.now();
    const { data } = await client.from('produtos').select('*, linhas(nome)').order('nome').order('id');
    times.push(performance.now() - start);
    // Guards the measurement: a round that returned an error or too few rows would look fast.
    expect(data).toHaveLength(1000);
  }
  // Runs before the time is judged, so a slow machine does not leave the rows behind.
  await db.exec('delete from produtos where id >= 10000');
  // The quickest round: the others may have shared the processor with other tests.
  expect(Math.min(...times)).toBeLessThan(100);
});
