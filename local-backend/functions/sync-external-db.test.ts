/*
 * Runs the import functions from end to end, against a test backend and a sample ERP database that
 * is served beside it. One admin, one saved connection and one set of mappings serve the whole
 * file, and the tests share the backend's tables, so they run in order and clear or seed the rows
 * they count. Requests go through the client as the signed-in admin, while results are read
 * straight from the backend's database.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { backendUrl } from '@/backend/env';
import { openTestBackend } from '@/backend/testBackend';
import { addErpConnection, moveErp, serveErp } from '../sample/erp';
import { inOrderOfLookups } from './shared/syncDatabase';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
let erp: Awaited<ReturnType<typeof serveErp>>;
type Reply = {
  success: boolean;
  error?: string;
  data?: Record<string, unknown>[];
  results?: { table: string; inserted: number; updated: number; deactivated?: number; errors: string[] }[];
};
/**
 * A rejected call is turned into the same shape as a reply with success false, so a test can check
 * a refusal without caring which way it came.
 */
const ask = (body: object) =>
  callFunction<Reply>('external-db', body).catch(
    (error: Error) => ({ success: false, error: error.message }) as Reply,
  );
const read = async (sql: string) => (await backend.db.query<Record<string, unknown>>(sql)).rows;

beforeAll(async () => {
  backend = await openTestBackend();
  erp = await serveErp();
  await backend.addMember('ana@exemplo.com', { isAdmin: true });
  // The saved connection has to exist before moveErp points it to the port that serveErp was
  // given, and the sign-in needs the member added above.
  await addErpConnection(backend.db, backend.tenantId);
  await moveErp(backend.db, erp.port);
  await supabase.auth.signInWithPassword({ email: 'ana@exemplo.com', password: backend.password });
  // The first connection makes it, which a busy machine may not do in time.
  await ask({ action: 'test' });
});
// If the setup fails halfway, one or both of these are still undefined; the optional calls keep
// that first error from being buried under a second.
afterAll(async () => {
  await erp?.close();
  await backend?.close();
});

const byCode = (lookup_table: string) => ({ lookup_table, match_column: 'codigo', return_column: 'id' });
/**
 * Whatever is in more comes last and wins, so a test can replace a default such as the empty
 * upsertKey.
 */
const mapping = (targetTable: string, sourceTable: string, fields: object, more = {}) => ({
  targetTable,
  sourceTable,
  fields,
  upsertKey: '',
  dedupStrategy: 'upsert',
  softDeleteEnabled: false,
  ...more,
});
/**
 * The source holds a type's code where clientes needs the id of a row in tipos_cliente. The lookup
 * finds that row by codigo, so the types have to be imported before the customers.
 */
const mappings = {
  clientes: mapping(
    'clientes',
    'CAD_CLIENTES',
    { codigo: 'codigo', razao_social: 'razao_social', tipo_cliente_id: 'cod_tipo' },
    { lookupConfig: { tipo_cliente_id: byCode('tipos_cliente') }, upsertKey: 'codigo' },
  ),
  tipos_cliente: mapping('tipos_cliente', 'cad_tipos_cliente', { codigo: 'codigo', descricao: 'descricao' }),
};

test('the outside database is looked into, and never changed', async () => {
  expect((await ask({ action: 'test' })).data).toMatchObject([{ database: 'postgres' }]);
  expect((await ask({ action: 'tables' })).data).toContainEqual({
    table_name: 'vw_estoque',
    table_type: 'VIEW',
  });
  expect((await ask({ action: 'select', table: 'cad_grupos', limit: 2 })).data).toHaveLength(2);
  // Each query tries another way round a read-only rule: a plain write, a write behind a harmless
  // select, a write inside a CTE, a function with a side effect, and an end to the surrounding
  // transaction.
  for (const query of [
    'delete from fin_titulos',
    'select 1; delete from fin_titulos',
    'with gone as (delete from fin_titulos returning 1) select * from gone',
    "select nextval('x')",
    'commit',
  ])
    expect(await ask({ action: 'query', query }), query).toMatchObject({ success: false });
  // A single closing semicolon is accepted, and the count of 300 shows that none of the deletes
  // above got through.
  expect((await ask({ action: 'query', query: 'select count(*)::int as n from fin_titulos;' })).data).toEqual(
    [{ n: 300 }],
  );
  const wrong = {
    host: '127.0.0.1',
    port: 1,
    database_name: 'x',
    username: 'x',
    password: 'x',
    ssl_mode: 'disable',
  };
  // The override brings its own password, so this failure comes from the connection itself and not
  // from a missing password.
  expect((await ask({ action: 'test', connectionOverride: wrong })).error).toContain('não aceita conexões');
});

test('the saved password goes only to the server that it was saved for', async () => {
  const [saved] = await read('select * from external_db_config_safe');
  const test = (changes: object) => ask({ action: 'test', connectionOverride: { ...saved, ...changes } });
  expect((await test({})).success).toBe(true);
  // Changing the host or the port alone is enough to be asked for the password, even though
  // localhost normally names the same machine as 127.0.0.1.
  for (const elsewhere of [{ host: 'localhost' }, { port: 1 }])
    expect((await test(elsewhere)).error).toMatch('Digite a senha');

  const { error } = await supabase
    .from('external_db_config')
    .update({ host: 'localhost' })
    .eq('id', saved!.id as string);
  expect(error).toBeNull();
  // The update of the host went through, yet the connection now counts as having no password. The
  // next two lines must restore a working one, because the later tests import through it.
  expect((await ask({ action: 'test' })).error).toMatch('sem senha');
  await backend.db.exec(`update external_db_config set host = '127.0.0.1'`);
  await moveErp(backend.db, erp.port);
  expect((await ask({ action: 'test' })).success).toBe(true);
});

test('an import brings what others refer to first, and a second one changes nothing', async () => {
  const tables = ['clientes', 'tipos_cliente', 'boletos'];
  // The tables are asked for in the wrong order on purpose: the reply lists tipos_cliente first.
  // There is no mapping for boletos, and it gets no result.
  const first = await callFunction<Reply>('sync-external-db', { tables, mappings });
  expect(first.results).toMatchObject([
    { table: 'tipos_cliente', inserted: 3, errors: [] },
    { table: 'clientes', inserted: 240, errors: [] },
  ]);
  const again = await callFunction<Reply>('sync-external-db', { tables, mappings });
  // With codigo as the upsert key, the same 240 records are found again: they count as updated,
  // and none is inserted twice.
  expect(again.results?.[1]).toMatchObject({ inserted: 0, updated: 240 });
  expect(
    await read(`select t.codigo, count(*)::int from clientes c join tipos_cliente t on t.id = c.tipo_cliente_id
    group by 1 order by 1`),
  ).toEqual([
    { codigo: 'ATAC', count: 80 },
    { codigo: 'FARM', count: 80 },
    { codigo: 'MERC', count: 80 },
  ]);
  expect(await read(`select status, records_total from sync_logs where target_table = 'clientes'`)).toEqual([
    { status: 'success', records_total: 240 },
    { status: 'success', records_total: 240 },
  ]);
});

test.each(['upsert', 'ignore'])(
  'an import (%s) of which every record is refused switches nothing off',
  async (dedupStrategy) => {
    await backend.db.exec(`delete from sync_logs; delete from produtos;
    insert into produtos (tenant_id, codigo, nome) values ('${backend.tenantId}', 'X', 'Fica')`);
    // Products need a name.
    const produtos = mapping(
      'produtos',
      'cad_produtos',
      { codigo: 'codigo' },
      { upsertKey: 'codigo', dedupStrategy, softDeleteEnabled: true },
    );
    // No record brings a nome, so none can be written. Product X is then missing from what was
    // imported, and must stay active all the same, since a failed import says nothing about what
    // the source lacks.
    await callFunction('sync-external-db', { tables: ['produtos'], mappings: { produtos } });
    expect(await read('select ativo from produtos')).toEqual([{ ativo: true }]);
    if (dedupStrategy === 'upsert')
      expect(await read('select status from sync_logs')).toEqual([{ status: 'error' }]);
  },
);

test('it goes on where it stopped, and deactivates what the whole source lacks', async () => {
  // Sets up a run that stopped after 200 customers: the log tells of 200 inserted, and X is a
  // customer that the source doesn't have.
  await backend.db.exec(`delete from clientes;
    insert into clientes (tenant_id, codigo, razao_social) values ('${backend.tenantId}', 'X', 'Sumiu do ERP');
    insert into sync_logs (tenant_id, source_type, source_id, source_name, target_table, records_inserted)
      select tenant_id, 'database', id, nome, 'clientes', 200 from external_db_config`);
  const { results } = await callFunction<Reply>('sync-external-db', {
    tables: ['clientes', 'tipos_cliente'],
    mappings: { ...mappings, clientes: { ...mappings.clientes, softDeleteEnabled: true } },
    resumeOffsets: { clientes: 200 },
  });
  // Of the 240 customers, 240 - 200 = 40 are left to insert. The run goes on at clientes, so
  // tipos_cliente has no result although it was asked for, and only X is deactivated.
  expect(results).toMatchObject([{ table: 'clientes', inserted: 40, deactivated: 1 }]);
  expect(await read(`select codigo from clientes where status = 'inativo'`)).toEqual([{ codigo: 'X' }]);
});

test('a due schedule runs once and moves on to its hour here, also on a server elsewhere', async () => {
  vi.stubEnv('TZ', 'UTC');
  // The two tables fall due in different ways: tipos_cliente by its own schedule, and clientes,
  // whose own schedule is off, by the company's. The extra microsecond is finer than a JavaScript
  // Date can hold.
  await backend.db.exec(`delete from clientes; delete from sync_logs;
    insert into sync_field_mappings (tenant_id, table_name, source_table, field_mappings, schedule_enabled) values
      ('${backend.tenantId}', 'tipos_cliente', 'cad_tipos_cliente', '{"codigo":"codigo","descricao":"descricao"}', true),
      ('${backend.tenantId}', 'clientes', 'cad_clientes', '{"codigo":"codigo","razao_social":"razao_social"}', false);
    update sync_field_mappings set schedule_next_run_at = now() - interval '60.000001 seconds' where schedule_enabled;
    insert into sync_schedule_config (tenant_id, enabled, next_sync_at)
      values ('${backend.tenantId}', true, now() - interval '1 minute')`);
  const runDue = () =>
    fetch(`${backendUrl}/functions/v1/run-due-syncs`, {
      method: 'POST',
      headers: { authorization: `Bearer ${backend.serviceRoleKey}`, apikey: backend.serviceRoleKey },
    });
  // Two runs start at once and both answer 200, but the logs below must show each table once, so
  // only one of them may take up a due table.
  expect((await Promise.all([runDue(), runDue()])).map(({ status }) => status)).toEqual([200, 200]);
  // The log rows may come later than the answers, so they are polled for.
  await vi.waitFor(async () =>
    expect(await read('select target_table, status from sync_logs order by 1')).toEqual([
      { target_table: 'clientes', status: 'success' },
      { target_table: 'tipos_cliente', status: 'success' },
    ]),
  );
  // The hour is read in São Paulo's time: 06:00 there is 09:00 in UTC, the zone set for the server
  // above.
  expect(
    await read(
      `select schedule_next_run_at > now() as later, to_char(schedule_next_run_at at time zone 'America/Sao_Paulo', 'HH24:MI') as hour
       from sync_field_mappings where schedule_enabled`,
    ),
  ).toEqual([{ later: true, hour: '06:00' }]);
  vi.unstubAllEnvs();
  // This call carries the admin's session in place of the service role key, and is refused.
  await expect(callFunction('run-due-syncs')).rejects.toThrow('Não autorizado');
});

// Starting from a, its lookup puts b first; b points back to a, which is already being placed, so
// the circle ends there. Without any mapping, produtos still comes before estoque.
test('two tables that look each other up are taken as they stand', () =>
  expect(
    inOrderOfLookups(['a', 'b', 'estoque', 'produtos'], {
      a: { lookupConfig: { b_id: byCode('b') } },
      b: { lookupConfig: { a_id: byCode('a') } },
    } as never),
  ).toEqual(['b', 'a', 'produtos', 'estoque']));
