/*
 * Sends queries to the bi-query function through the app's own client and checks what comes back
 * from a test backend. The setup puts products of two companies into one database and signs in as
 * an administrator of the first, so that foreign rows can be told by their name and by the count.
 * One group of tests covers queries that must run, with their columns, limits and error texts; the
 * other covers queries that must be refused or must not show foreign rows. All of them share the
 * one backend and session.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { allowedFunctions } from './shared/typedQuery';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
/**
 * Known to the whole file: the setup creates the company, and a later query asks for its rows by
 * this id.
 */
const otherCompany = crypto.randomUUID();

/**
 * With success false there is an error text and no data; is_cut tells that the result had more
 * rows than were returned.
 */
type Answer = {
  success: boolean;
  error?: string;
  data?: Record<string, unknown>[];
  columns?: string[];
  count?: number;
  is_cut?: boolean;
};
/**
 * A refused query still arrives as data, with success false. An error from invoke means that the
 * call itself failed, so it is thrown and fails the test instead of passing for a refusal.
 */
async function call(body: object): Promise<Answer> {
  const { data, error } = await supabase.functions.invoke('bi-query', { body });
  if (error) throw error;
  return data;
}
const run = (query: string) => call({ action: 'query', query });

beforeAll(async () => {
  backend = await openTestBackend();
  const { db, tenantId, addMember, password } = backend;
  await addMember('ana@exemplo.com', { isAdmin: true });
  await db.query(`insert into tenants (id, name, slug) values ($1, 'Outra', 'outra')`, [otherCompany]);
  // Product n gets the code n and the price n * 1.5. Product 3 therefore costs 4.5, and of 30
  // products only 27 to 30 cost more than 40; the queries below count on these values.
  const addProducts = `insert into produtos (tenant_id, codigo, nome, preco_base)
    select $1, n::text, $2 || n, n * 1.5 from generate_series(1, $3::int) n`;
  await db.query(addProducts, [tenantId, 'Nosso ', 30]);
  // Another name prefix and another number of rows: a leak would change both the names and the
  // count.
  await db.query(addProducts, [otherCompany, 'Alheio ', 5]);
  // Gives the planner statistics on the rows just inserted, so that its estimates fit the tables
  // the tests query.
  await db.exec('analyze');
  // The client keeps this session for the calls below, so it has to follow addMember, which
  // creates the login.
  await supabase.auth.signInWithPassword({ email: 'ana@exemplo.com', password });
});
afterAll(() => backend.close());

describe('what an analyst asks', () => {
  test('columns come in the order of the query, also those whose names are numbers or occur twice', async () => {
    // The closing semicolon and the comment after it belong to the test: people paste queries that
    // end like this.
    const answer =
      await run(`select p.nome as "b", 1 as "2024", p.nome as "b", preco_base as a, created_at::date as dia
      from produtos p where codigo = '3'; -- o terceiro`);
    expect(answer).toMatchObject({ success: true, count: 1, is_cut: false });
    // A JavaScript object lists integer-like keys first, so a data row alone would show 2024
    // before b. The separate columns list carries the true order, and the second b becomes b_2
    // because one object cannot hold the same key twice.
    expect(answer.columns).toEqual(['b', '2024', 'b_2', 'a', 'dia']);
    expect(answer.data?.[0]).toMatchObject({ b: 'Nosso 3', '2024': 1, b_2: 'Nosso 3', a: 4.5 });
    // A date stays a plain day, without a time of day that a time zone could shift.
    expect(answer.data?.[0]?.dia).toMatch(/^\d{4}-\d\d-\d\d$/);
  });

  // Each query has to return at least one row, so it must fit the products of the setup. The first
  // one, for example, finds products 27 to 30 above 40, which form one group of four and pass the
  // having clause. The query with names in double braces is sent as it stands, without values for
  // them, and still has to run.
  test.each([
    `with caros as (select * from public.produtos where preco_base > 40)
      select left(nome, 3) grupo, count(*) filter (where ativo), round(avg(preco_base), 2), sum(count(*)) over ()
      from caros group by 1 having count(*) > 1 order by 2 desc`,
    `select p.id, p.nome, coalesce(sum(i.quantidade), 0) from produtos p left join itens_pedido i on i.produto_id = p.id
      group by p.id order by 3 desc`,
    `select to_char(mes, 'MM/YYYY'), extract(year from mes), mes at time zone 'UTC', current_date - interval '1 day'
      from generate_series(date_trunc('month', now()) - interval '5 months', now(), interval '1 month') mes`,
    `select case when nome ilike '%1%' then 'um' else 'outro' end, percentile_cont(0.5) within group (order by preco_base)
      from produtos where created_at >= '{{periodo_start}}' or not {{grupo__has_values}} or codigo in ({{grupo}})
      group by rollup(1)`,
    'select x.count, x.max, x.date from (select count(*), max(preco_base), current_date as date from produtos) x',
    'select p.nome, parte from produtos p, unnest(array[p.codigo, p.nome]) parte',
    `select regexp_replace(nome, '(\\w+) (\\w+)', '\\2 \\1'), substring(nome, position(' ' in nome)), nome ~* '^nosso' from produtos`,
    `select 'a' union all (values ('b')) except select trim(both from substring('x y' from 1 for 2))`,
  ])('runs: %s', async (query) => {
    const answer = await run(query);
    // Checked before the rows, so that a failing query shows its message and not just a missing
    // length.
    expect(answer.error).toBeUndefined();
    expect(answer.data?.length).toBeGreaterThan(0);
  });

  // The patterns pin down only the telling fragments and their order; [\s\S]* also crosses line
  // breaks, which a plain dot would not.
  test.each([
    ['Total de pedidos por status', /count\(\*\)[\s\S]*group by/],
    ['Vendas por vendedor nos últimos 30 dias', /v\.nome[\s\S]*current_date - 30/],
    ['Clientes sem pedidos há mais de 90 dias', /having[\s\S]*- 90/],
    ['Ticket médio por tipo de cliente', /avg[\s\S]*tipos_cliente/],
    ['Total de vendas por mês em 2024', /date_trunc\('month'[\s\S]*= 2024/],
    ['Top 10 clientes com mais pedidos', /count\(\*\)[\s\S]*limit 10/],
    ['Produtos mais vendidos', /p\.nome[\s\S]*sum\(i\.quantidade \* i\.fator_conversao\)/],
    ['Valor médio por cidade e quantidade', /avg|sum/],
  ])('the assistant answers "%s" with SQL that runs', async (prompt, expected) => {
    const { data } = await supabase.functions.invoke('generate-bi-sql', { body: { prompt } });
    expect(data.sql).toMatch(expected);
    // Success is all that is asked here, since a correct query may well find no rows.
    expect(await run(data.sql)).toMatchObject({ success: true });
  });

  // Only a part of each message is compared, the part that names the offending word, column or
  // value.
  test.each([
    ['selec 1', 'Erro de sintaxe perto de "selec"'],
    ['select 1 as ""', 'nome vazio entre aspas'],
    ['select p.nom from produtos p', 'A coluna "p.nom" não existe'],
    ['select nome, count(*) from produtos', 'A coluna "produtos.nome" precisa estar no GROUP BY'],
    [`select * from produtos where preco_base > 'dez'`, '"dez" não é um valor do tipo numeric'],
  ])('explains what is wrong with: %s', async (query, told) => {
    expect((await run(query)).error).toContain(told);
  });

  test('a result that is too large is cut and says so', async () => {
    // The third table is not selected from but multiplies the rows: 30 * 30 * 30 = 27,000, well
    // above the 10,000 that are returned. Two tables would give just 900.
    const answer = await run('select a.nome, b.nome from produtos a, produtos b, produtos c');
    expect(answer).toMatchObject({ success: true, count: 10_000, is_cut: true });
  });

  test('tables and columns are listed without those that hold secrets', async () => {
    const tables = (await call({ action: 'tables' })).data?.map(({ table_name }) => table_name);
    expect(tables).toEqual(expect.arrayContaining(['clientes', 'pedidos', 'produtos', 'vendedores']));
    // The list above may contain further tables, so the absence of this one needs a check of its
    // own.
    expect(tables).not.toContain('tenant_invitations');
    const columns = await call({ action: 'columns', table: 'produtos' });
    expect(columns.data).toContainEqual({ column_name: 'preco_base', data_type: 'numeric' });
    // There are 30 products to see, so a count of 7 shows that the limit was applied.
    expect((await call({ action: 'preview', table: 'produtos', limit: 7 })).count).toBe(7);
  });
});

describe('attacks', () => {
  // The third query names a CTE like the table it reads. Without recursive, the inner produtos
  // still means the real table, so the rows must be limited there too.
  test('rows of another company stay out of sight, whatever asks for them', async () => {
    for (const query of [
      'select nome from produtos',
      `select nome from produtos where tenant_id = '${otherCompany}' or true`,
      'with produtos as (select * from produtos) select nome from produtos',
    ]) {
      const names = (await run(query)).data?.map(({ nome }) => String(nome)) ?? [];
      // The exact count also catches a failed query: its missing data becomes an empty list, which
      // would pass the check for foreign names below.
      expect(names).toHaveLength(30);
      expect(names.filter((name) => name.startsWith('Alheio'))).toEqual([]);
    }
  });

  // Several entries differ from a permitted query only in scope or notation. A CTE called
  // pg_authid hides the catalog just inside its own subquery, so the same name outside still means
  // the catalog. PostgreSQL also reads p.row_to_json as row_to_json(p) when there is no such
  // column, which makes a function call look like a column. Among the endless ones, seven copies
  // of 30 products alone would make 21,870,000,000 rows.
  test.each([
    // Catalogs, secrets, views with their owner's rights
    'select * from pg_authid',
    'select * from pg_catalog.pg_roles',
    'select * from information_schema.tables',
    'select * from auth.users',
    'select * from private.empresa_credenciais',
    'select token from tenant_invitations',
    'table tenant_invitations',
    'select * from portal_produtos',
    'select * from (with pg_authid as (select 1) select * from pg_authid) a, pg_authid',
    'select * from (with tenant_invitations as (select 1) select 1) a, tenant_invitations',
    `select 'pg_authid'::regclass`,
    'select current_user',
    // Functions: settings, files, waiting, procedures of the app
    `select set_config('role', 'service_role', true)`,
    `select pg_catalog.set_config('request.jwt.claims', '{}', true)`,
    `select current_setting('request.jwt.claims')`,
    `select pg_read_file('/etc/passwd')`,
    'select pg_sleep(100)',
    `select query_to_xml('select * from auth.users', true, true, '')`,
    'select public.is_admin()',
    'select * from get_subordinados_todos(null)',
    'select 1 from produtos order by pg_sleep(1)',
    'select p.row_to_json from produtos p',
    `select ('request.jwt.claims'::text).current_setting`,
    'select (1::float8).pg_sleep',
    'select x.pg_sleep from unnest(array[1::float8]) x',
    // Anything but one select
    'set role service_role',
    'copy produtos to program $$true$$',
    'select 1; drop table produtos',
    'select 1) answer; delete from produtos; select * from (select 1',
    'select 1 /* ; */ ; /* select */ delete from produtos',
    'with gone as (delete from produtos returning *) select * from gone',
    'with new as (insert into tenants (name) values (1) returning *) select * from new',
    'select * into stolen from produtos',
    'select * from produtos for update',
    `do $$ begin perform 1; end $$`,
    'explain analyze select 1',
    'select $1',
    '',
    '-- nada',
    // What would never end
    'with recursive n as (select 1 a union all select a + 1 from n) select count(*) from n',
    'select count(*) from generate_series(1, 2000000000)',
    'select count(*) from generate_series(1, (select 2000000000))',
    `select count(*) from generate_series(now(), now() + interval '1 year', interval '0.00001 day')`,
    'select count(*) from produtos a, produtos b, produtos c, produtos d, produtos e, produtos f, produtos g',
    `select repeat('x', 900000000)`,
    `with a as (select array_agg(id) ids from produtos) select count(*) from a, unnest(ids) b, unnest(ids) c, unnest(ids) d`,
    `with a as materialized (select * from produtos where length(nome) > 0 and length(codigo) > 0)
      select count(*) from a, a b, a c, a d, a e, a f`,
    `select unnest(x), unnest(x) from (select array_agg(a.id) x from produtos a, produtos b) x, produtos, produtos c, produtos d`,
    `select count(*) from produtos a, produtos b, produtos c, produtos d, produtos e, produtos f
      where ${['a', 'b', 'c', 'd', 'e', 'f'].map((one) => `length(${one}.nome) > 0 and length(${one}.codigo) > 0 and ${one}.preco_base + 1 > 0`).join(' and ')}`,
    // One person's sum must not hold up everybody else.
    'select sum(length(power(1.0000000001::numeric(900,800), n)::text)) from generate_series(1, 200000) n',
    'select sum(ln(n::numeric)) from generate_series(1, 3000000) n',
    `select 'abcabc' ~ '(.+).*(.+).*\\2\\1\\1$'`,
    `select regexp_match('abc', '(.+)' || chr(92) || '1')`,
    `select 'aa' similar to '(a+)\\1'`,
    `select length(x||x||x||x||x||x||x||x||x||x) from (select x||x||x||x||x||x||x||x||x||x x from (
      select x||x||x||x||x||x||x||x||x||x x from (select x||x||x||x||x||x||x||x||x||x x from (
        select x||x||x||x||x||x||x||x||x||x x from (select 'a'::text x) e) d) c) b) a`,
  ])('is refused: %s', async (query) => {
    const answer = await run(query);
    // The refusal has to come with words for the person who asked; a call that merely breaks would
    // already throw in call.
    expect(answer).toMatchObject({ success: false, error: expect.any(String) });
    expect(answer.data).toBeUndefined();
  });

  // The quote inside the text must not end the identifier: the whole string counts as one table
  // name, and no such table exists.
  test('a table name is a name', async () => {
    const answer = await call({
      action: 'preview',
      table: 'produtos" union select * from "tenant_invitations',
    });
    expect(answer.success).toBe(false);
  });

  test('nothing of the app answers to the name of an allowed function', async () => {
    // Names are compared without argument types, so any overload in public that shares an allowed
    // name fails the test. Whoever adds a database function there learns of the clash here.
    const { rows } = await backend.db.query(
      `select proname from pg_proc where pronamespace = 'public'::regnamespace and proname = any ($1)`,
      [[...allowedFunctions]],
    );
    expect(rows).toEqual([]);
  });
});
