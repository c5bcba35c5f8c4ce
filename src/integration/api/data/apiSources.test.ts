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

vi.mock('@/access/data/TenantProvider', () => ({ useTenantId: () => null }));

let backend: Awaited<ReturnType<typeof openTestBackend>>;
beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  await backend.addMember('vendedor@exemplo.com.br');
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
}, 120_000);
afterAll(() => backend.close());

const api = `${functionsUrl}/sample-api`;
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
const tryAddress = async (test_config: object) =>
  (await ask<{ data: ApiTestResult }>({ action: 'test', test_config })).data;

test('a test signs in, finds the records and their fields, and never reaches into the server', async () => {
  expect(await tryAddress(address)).toMatchObject({
    status: 200,
    total_records: 20,
    auto_detected_path: 'data.items',
    fields: expect.arrayContaining(['id', 'endereco.cidade', 'vendedor']),
  });
  expect(await tryAddress({ url: address.url })).toMatchObject({ status: 401, total_records: 0 });
  await expect(tryAddress({ url: 'http://127.0.0.1:5432/' })).rejects.toThrow('rede interna');
  await expect(
    tryAddress({ ...address, auth_config: { ...address.auth_config, token_path: 'x' } }),
  ).rejects.toThrow('não tem o token');
});

test('a run takes every page, shows first what it would write, and deactivates only after a whole reply', async () => {
  await backend.db.query(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, 'ANTIGO', 'Não vem mais')`,
    [backend.tenantId],
  );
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
  const customers = async () =>
    (await supabase.from('clientes').select('codigo, cidade, status, vendedores(codigo)').order('codigo'))
      .data!;

  const { results } = await ask<{ results: DryRunResult }>({ action: 'dry_run', api_source_id: source.id });
  expect([results.total, results.preview.length]).toEqual([45, 20]);
  expect(await customers()).toHaveLength(1);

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
    return outcomes
      .map((outcome) => (outcome.status === 'rejected' ? outcome.reason.message : 'feito'))
      .sort();
  };
  expect(await run()).toEqual(['Este job não está mais na fila', 'feito']);
  const after = await customers();
  expect(after).toHaveLength(46);
  expect(after[0]).toMatchObject({ codigo: 'ANTIGO', status: 'inativo' });
  expect(after[1]).toMatchObject({ codigo: 'API-001', vendedores: { codigo: '2' } });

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
  expect(runs).toEqual([
    { status: 'success', records_inserted: 45, records_deactivated: 1 },
    { status: 'error', records_inserted: 0, records_deactivated: 0 },
  ]);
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
  await backend.db.query(`update api_data_sources set nome = 'Tabela' where id = $1`, [source.id]);
  const seen = apiSourceForm(source);
  const form = { ...seen, method: 'POST', schedule_interval_minutes: 30 };
  const { mutateAsync } = await openHooks().use(useSaveApiSource);
  const saved = await mutateAsync({ id: source.id, form, seen });
  stop();
  expect(saved).toMatchObject({ nome: 'Tabela', method: 'POST', schedule_interval_minutes: 30 });
  expect(Date.parse(saved.schedule_next_run_at!)).toBeGreaterThan(Date.now());
  expect(asked).not.toHaveBeenCalled();
});

test('only administrators ask addresses through the server', async () => {
  await supabase.auth.signInWithPassword({ email: 'vendedor@exemplo.com.br', password: backend.password });
  await expect(tryAddress(address)).rejects.toThrow('administradores');
});
