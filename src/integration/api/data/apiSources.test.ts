/*
 * Runs API sources end to end against a test backend, through the functions `sync-api-data` and
 * `process-sync-queue` down to the rows they write. The backend and the signed-in session are
 * shared, so the order of the tests matters: the first full run expects to find only its own
 * entries in sync_logs, and the last test swaps the administrator for an ordinary member. The
 * early tests ask the sample API; those built on runAgainst replace fetch and decide themselves
 * which pages the API delivers.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { functionsUrl } from '@/backend/env';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import { openHooks } from '@/backend/testHooks';
import { answerBothChanged } from '@/shared/bothChanged';
import { newId } from '@/shared/ids';
import { apiSourceColumns, apiSourceForm } from '../rules/apiSource';
import { type ApiTestResult, type DryRunResult, useSaveApiSource } from './apiSources';

// No provider is rendered here. A null tenant is enough, because the only hook under test updates
// a stored row, and useSaveApiSource asks for a tenant only when it inserts.
vi.mock('@/access/data/TenantProvider', () => ({ useTenantId: () => null }));

let backend: Awaited<ReturnType<typeof openTestBackend>>;
// Opening the backend can take far longer than a usual hook may, hence the limit of two minutes.
// The session stays in the shared client, so the tests act as the administrator until one signs in
// as somebody else.
beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  await backend.addMember('vendedor@exemplo.com.br');
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
}, 120_000);
afterAll(() => backend.close());

const api = `${functionsUrl}/sample-api`;
/**
 * This address needs a login first: the token is read from the login's reply at `token_path`. The
 * first test shows what happens without the login and with a wrong path.
 */
const address = {
  url: `${api}/clientes`,
  auth_type: 'login',
  auth_config: {
    login_url: `${api}/login`,
    login_body: '{"usuario": "integracao", "senha": "exemplo123"}',
    token_path: 'data.token',
  },
};

const ask = <Answer>(body: object) => callFunction<Answer>('sync-api-data', body);
/**
 * Goes past useTestApi, so that a test can send settings with parts left out.
 */
const tryAddress = async (test_config: object) =>
  (await ask<{ data: ApiTestResult }>({ action: 'test', test_config })).data;

test('a test signs in, finds the records and their fields, and never reaches into the server', async () => {
  expect(await tryAddress(address)).toMatchObject({
    status: 200,
    total_records: 20,
    auto_detected_path: 'data.items',
    fields: expect.arrayContaining(['id', 'endereco.cidade', 'vendedor']),
  });
  // Without the login the API refuses. That is still a result with its status, whereas an internal
  // address or a missing token makes the call itself fail.
  expect(await tryAddress({ url: address.url })).toMatchObject({ status: 401, total_records: 0 });
  await expect(tryAddress({ url: 'http://127.0.0.1:5432/' })).rejects.toThrow('rede interna');
  await expect(
    tryAddress({ ...address, auth_config: { ...address.auth_config, token_path: 'x' } }),
  ).rejects.toThrow('não tem o token');
});

test('a run takes every page, shows first what it would write, and deactivates only after a whole reply', async () => {
  // A customer the API doesn't deliver, for the soft delete to find.
  await backend.db.query(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, 'ANTIGO', 'Não vem mais')`,
    [backend.tenantId],
  );
  // Mappings come in two shapes here, a plain column name and an object. The one for `vendedor`
  // looks up the id of the row whose codigo matches, and 'create' allows for sellers who don't
  // exist yet.
  const source = await insertRow('api_data_sources', {
    ...apiSourceColumns({
      ...apiSourceForm(null),
      ...address,
      nome: 'Clientes',
      target_table: 'clientes',
      field_mappings: {
        id: 'codigo',
        razao_social: 'razao_social',
        'endereco.cidade': { target_kind: 'base_column', target_ref: 'cidade', active: true },
        vendedor: {
          target_kind: 'base_column',
          target_ref: 'vendedor_id',
          transform: { lookup: { lookup_table: 'vendedores', match_column: 'codigo', return_column: 'id' } },
        },
      },
      on_missing_lookup: 'create',
      soft_delete_enabled: true,
    }),
    id: newId(),
    tenant_id: backend.tenantId,
  });
  // As on the screen.
  expect(Object.keys(source.field_mappings as object)).toEqual([
    'id',
    'razao_social',
    'endereco.cidade',
    'vendedor',
  ]);
  // Sorted by codigo, so 'ANTIGO' comes before 'API-001' and stands first in the checks below.
  const customers = async () =>
    (await supabase.from('clientes').select('codigo, cidade, status, vendedores(codigo)').order('codigo'))
      .data!;

  // The simulation goes through all pages: 45 records, where the single request of the first test
  // saw 20. It writes none of them, so the old customer is still alone.
  const { results } = await ask<{ results: DryRunResult }>({ action: 'dry_run', api_source_id: source.id });
  expect([results.total, results.preview.length]).toEqual([45, 20]);
  expect(await customers()).toHaveLength(1);

  // Queues one job and lets two calls compete for it; exactly one may carry it out. allSettled
  // keeps the loser's refusal as a message instead of ending the test.
  const run = async () => {
    const { id } = await insertRow('sync_queue', {
      id: newId(),
      tenant_id: backend.tenantId,
      source_type: 'api',
      source_id: source.id,
      source_name: source.nome,
    });
    // Two at once, as the server and a person in a hurry.
    const outcomes = await Promise.allSettled(
      [0, 1].map(() => callFunction('process-sync-queue', { job_id: id })),
    );
    // Sorting makes the outcome independent of which call won: capital letters come before small
    // ones, so a refusal stands before 'feito'.
    return outcomes
      .map((outcome) => (outcome.status === 'rejected' ? outcome.reason.message : 'feito'))
      .sort();
  };
  expect(await run()).toEqual(['Este job não está mais na fila', 'feito']);
  const after = await customers();
  // The 45 delivered customers and the old one, which is deactivated and not deleted.
  expect(after).toHaveLength(46);
  expect(after[0]).toMatchObject({ codigo: 'ANTIGO', status: 'inativo' });
  expect(after[1]).toMatchObject({ codigo: 'API-001', vendedores: { codigo: '2' } });

  // Now the API answers 401 and the source is set to empty its table. The 46 customers must
  // survive, so nothing may be removed before a usable reply is there.
  await updateRow('api_data_sources', source.id, {
    auth_type: 'none',
    truncate_before_insert: true,
  });
  expect(await run()).toContain('A API respondeu com o status 401');
  expect(await customers()).toHaveLength(46);
  const { data: runs } = await supabase
    .from('sync_logs')
    .select('status, records_inserted, records_deactivated')
    .order('started_at');
  // Four calls leave two entries: those that were refused the job write none.
  expect(runs).toEqual([
    { status: 'success', records_inserted: 45, records_deactivated: 1 },
    { status: 'error', records_inserted: 0, records_deactivated: 0 },
  ]);
});

/** Runs a source of payment forms, of which the company has A, B and C, against these pages. */
async function runAgainst(pages: object[], settings: object, whileAsked = async () => {}) {
  // Gives each case the same start. The description of each row equals its code, so `active` reads
  // 'ABC' as long as nothing was written or deactivated.
  await backend.db.exec(`delete from sync_logs; delete from formas_pagamento;
    insert into formas_pagamento (tenant_id, codigo, descricao)
    select '${backend.tenantId}', code, code from unnest('{A,B,C}'::text[]) code`);
  // The settings are spread last, so a case can replace any of these values, the mappings
  // included.
  const { id: source_id } = await insertRow('api_data_sources', {
    id: newId(),
    tenant_id: backend.tenantId,
    nome: 'Formas',
    url: `${api}/formas`,
    target_table: 'formas_pagamento',
    field_mappings: { codigo: 'codigo', descricao: 'descricao' },
    ...settings,
  });
  const job = { id: newId(), tenant_id: backend.tenantId, source_type: 'api', source_name: 'Formas' };
  await insertRow('sync_queue', { ...job, source_id });
  const usual = fetch;
  // Answers only requests for this source's address; all others go on to the real fetch.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    if (!String(request[0]).startsWith(`${api}/formas`)) return usual(...request);
    // Runs while the import is waiting for its page, which lets a case change the database in the
    // middle of a run.
    await whileAsked();
    // Pages count from 1 and the array from 0: `?page=2` gives pages[1], and an address without
    // the parameter gives the first.
    return Response.json(pages[Number(new URL(String(request[0])).searchParams.get('page') ?? 1) - 1]);
  });
  // The history tells how it ended.
  await callFunction('process-sync-queue', { job_id: job.id }).catch(() => undefined);
  vi.stubGlobal('fetch', usual);
  // The log was emptied above, so its one row belongs to this run. `active` joins the descriptions
  // in order of codigo: 'a' means A was updated and B and C are gone, 'aBC' that those two stayed.
  const { rows } = await backend.db.query(
    `select status, error_details ->> 0 as told,
       (select string_agg(descricao, '' order by codigo) from formas_pagamento where ativo) as active
     from sync_logs`,
  );
  return rows[0];
}
/**
 * Changes the description of A from 'A' to 'a', which makes a write visible. Its valor of 150
 * returns below as a misleading total.
 */
const data = [{ codigo: 'A', descricao: 'a', valor: 150 }];

// One record arrives, but the reply speaks of more: by a total (3 told, 1 came, 2 missing), by a
// number of pages or by a sign that more follows. Deactivating after such a reply would take B and
// C for deleted, so the run must fail and leave even A as it was.
test.each([
  [[{ data, total: 3, offset: 0 }], 'faltam 2'],
  [[{ data: { items: data, totalElements: 3 } }], 'faltam 2'],
  [[{ data, meta: { pagination: { total: 3 } } }], 'faltam 2'],
  [[{ data, pagina: 1, total_de_paginas: 3 }], '3 páginas'],
  [[{ data, page: 1, total_pages: 3 }, { data: [] }], '3 páginas e entregou 1 (faltam 2)'],
  [[{ data, has_more: true }], 'há mais registros'],
  [[{ data, next: 'eyJpZCI6MjB9' }], 'há mais registros'],
  [[{ data, count: 1, next: 'eyJpZCI6MjB9' }], 'há mais registros'],
  [[{ data, count: 3 }], 'faltam 2'],
])('%j is not the whole list', async (pages, told) =>
  expect(await runAgainst(pages, { soft_delete_enabled: true })).toEqual({
    status: 'error',
    told: expect.stringContaining(told),
    active: 'ABC',
  }),
);

// Replies that only seem to promise more. A total of 1 is met by the one record, whatever `next`
// says. A total of 150 or 1500 equals the record's valor and must not be taken for a number of
// records. The last of its pages, or has_more set to false, outweighs a next page or cursor, and
// an empty page ends a chain of links. So B and C may be deactivated.
test.each([
  [[{ data, total: 1, next: 'eyJpZCI6MjB9' }]],
  [[{ data, total: 150 }]],
  [[{ data: [{ ...data[0], valor: '1.500,00' }], total: 1500 }]],
  [[1, 2].map((page) => ({ data, page, total_pages: 2, total: 150 }))],
  [[{ data, page: 1, total_pages: 1, next_page: 2 }]],
  [[{ data, has_more: false, next_cursor: 'abc' }]],
  [
    [
      { data, next: '?page=2' },
      { data: [], next: '?page=3' },
    ],
  ],
])('%j is the whole list', async (pages) =>
  expect(await runAgainst(pages, { soft_delete_enabled: true })).toEqual({
    status: 'success',
    told: null,
    active: 'a',
  }),
);

// Nothing is removed here, so a partial list can do no harm: A is updated, B and C stay, and the
// status still tells that 2 of 3 are missing.
test('a source that takes nothing away writes what came, and tells what is missing', async () =>
  expect(await runAgainst([{ data, total: 3 }], {})).toEqual({
    status: 'error',
    told: 'A API informa 3 registros e entregou 1 (faltam 2): só o que veio foi importado',
    active: 'aBC',
  }));

test.each(['soft_delete_enabled', 'truncate_before_insert'])(
  'with %s a run that writes nothing, or was cancelled, takes nothing away',
  async (setting) => {
    // Sends the number 150 to `ativo`, which the query in runAgainst uses as a truth value, so the
    // only record can't be written although the list is whole.
    const refused = {
      [setting]: true,
      field_mappings: { codigo: 'codigo', descricao: 'descricao', valor: 'ativo' },
    };
    expect(await runAgainst([{ data }], refused)).toMatchObject({ status: 'error', active: 'ABC' });
    // Ends the log entry while the API is still being asked; the run has to notice this before it
    // removes anything.
    const cancel = async () => void (await backend.db.exec(`update sync_logs set status = 'error'`));
    expect(await runAgainst([{ data }], { [setting]: true }, cancel)).toMatchObject({ active: 'ABC' });
  },
);

test('an emptied table holds the good records, whatever bad ones came before them', async () => {
  // B has no descricao and C has null, so only A can be written. The two bad records come first,
  // to show that they don't stop the emptying or the good one after them.
  const records = [{ codigo: 'B' }, { codigo: 'C', descricao: null }, ...data];
  expect(await runAgainst([{ data: records }], { truncate_before_insert: true })).toEqual({
    status: 'success',
    told: 'codigo B: falta descricao',
    active: 'a',
  });
});

test('a saved source keeps what a colleague has changed meanwhile, and its next run is no question', async () => {
  const asked = vi.fn(async () => true);
  const stop = answerBothChanged(asked);
  const interval = { schedule_enabled: true, schedule_frequency: 'interval' as const };
  const source = await insertRow('api_data_sources', {
    ...apiSourceColumns({ ...apiSourceForm(null), ...address, ...interval, nome: 'Preços' }),
    schedule_next_run_at: '2026-01-05T12:00:00Z',
    id: newId(),
    tenant_id: backend.tenantId,
  });
  // The colleague's change comes after `source` was read, so `seen` still has the old name.
  await backend.db.query(`update api_data_sources set nome = 'Tabela' where id = $1`, [source.id]);
  const seen = apiSourceForm(source);
  // Differs from `seen` in the method and the interval only. The name isn't among the changed
  // columns, so saving leaves 'Tabela' in place.
  const form = { ...seen, method: 'POST', schedule_interval_minutes: 30 };
  const { mutateAsync } = await openHooks().use(useSaveApiSource);
  const saved = await mutateAsync({ id: source.id, form, seen });
  stop();
  expect(saved).toMatchObject({ nome: 'Tabela', method: 'POST', schedule_interval_minutes: 30 });
  // The new interval has the next run computed again, and the time stored above gives way to one
  // in the future.
  expect(Date.parse(saved.schedule_next_run_at!)).toBeGreaterThan(Date.now());
  // The two people changed different columns, and the recomputed time must not count as a conflict
  // either.
  expect(asked).not.toHaveBeenCalled();
});

test('only administrators ask addresses through the server', async () => {
  // Replaces the administrator's session in the shared client, which is why this test stands last.
  await supabase.auth.signInWithPassword({ email: 'vendedor@exemplo.com.br', password: backend.password });
  await expect(tryAddress(address)).rejects.toThrow('administradores');
});
