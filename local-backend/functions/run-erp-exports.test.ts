import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { backendUrl } from '@/backend/env';
import { openTestBackend } from '@/backend/testBackend';
import { fetchExportableOrders } from '@/orders/backoffice/erp/data/exportableOrders';
import { rowsAs } from '../server/database';
import { openImport } from './shared/importRecords';

let company: Awaited<ReturnType<typeof openTestBackend>>;
let clienteId: string;
const rows = async (sql: string, values: unknown[] = []) =>
  (await company.db.query<Record<string, unknown>>(sql, values)).rows;

/** What the ERP was sent, and whether it takes it. */
const erp = { url: `${backendUrl}/functions/v1/erp`, status: 200, received: [] as string[] };

beforeAll(async () => {
  company = await openTestBackend();
  const backendFetch = globalThis.fetch;
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    if (!String(input).startsWith(erp.url)) return backendFetch(input, init);
    const { id } = JSON.parse(String(init?.body)) as { id: string };
    erp.received.push(`${String(input).slice(erp.url.length)} ${id}`);
    return new Response('{}', { status: erp.status });
  });
  await company.addMember('ana@x.com', { isAdmin: true });
  const [customer] = await rows(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, '1', 'Mercearia') returning id`,
    [company.tenantId],
  );
  clienteId = customer!.id as string;
});
afterAll(() => company.close());

beforeEach(async () => {
  erp.received = [];
  erp.status = 200;
  await company.db.exec('delete from pedidos; delete from erp_export_log; delete from private.envios_erp');
});

const setUp = (settings: Record<string, unknown>) =>
  rows(
    `insert into empresa_configuracoes as c (tenant_id, erp_api_url, erp_envio_automatico, erp_envio_intervalo_min, erp_envio_horarios)
     values ($1, $2, true, $3, $4)
     on conflict (tenant_id) do update set (erp_api_url, erp_envio_automatico, erp_envio_intervalo_min, erp_envio_horarios)
       = (excluded.erp_api_url, excluded.erp_envio_automatico, excluded.erp_envio_intervalo_min, excluded.erp_envio_horarios)`,
    [company.tenantId, erp.url, settings.delay ?? 0, JSON.stringify(settings.times ?? [])],
  );

async function takeOrder(minutesAgo: number): Promise<string> {
  const [order] = await rows(
    `insert into pedidos (tenant_id, cliente_id, status, data_entrega, created_at, data_pedido)
     select $1, $2, 'pending', current_date, at, at from (select now() - $3 * interval '1 minute' as at) typed returning id`,
    [company.tenantId, clienteId, minutesAgo],
  );
  await rows(
    'insert into itens_pedido (tenant_id, pedido_id, quantidade, preco_unitario, valor_total) values ($1, $2, 1, 9, 9)',
    [company.tenantId, order!.id],
  );
  return order!.id as string;
}

const run = () =>
  fetch(`${backendUrl}/functions/v1/run-erp-exports`, {
    method: 'POST',
    headers: { apikey: company.serviceRoleKey, authorization: `Bearer ${company.serviceRoleKey}` },
  }).then((answer) => answer.json());

const signIn = (email: string) => supabase.auth.signInWithPassword({ email, password: company.password });
const listed = async () => (await fetchExportableOrders('2020-01-01', '2099-12-31')).map(({ id }) => id);

const statusOf = async (id: string) =>
  (await rows('select status from pedidos where id = $1', [id]))[0]!.status;

test('an order that is old enough is sent once, though two processes see it', async () => {
  await setUp({ delay: 30 });
  const [old, young] = [await takeOrder(31), await takeOrder(5)];
  await Promise.all([run(), run()]);
  await expect.poll(() => statusOf(old)).toBe('sent_to_erp');
  await run();
  expect(await statusOf(young)).toBe('pending');
  expect(erp.received).toHaveLength(2);
  expect(erp.received[0]).toBe(`/pedido ${old}`);
  expect(await rows('select success, executed_mode from erp_export_log')).toEqual([
    { success: true, executed_mode: 'automatico' },
  ]);
});

test('with times of day it waits for the next one, and makes up for one that was missed', async () => {
  await setUp({ times: ['00:00'] });
  const order = await takeOrder(5);
  expect(await run()).toEqual({ companies: 0 });
  await rows(`update private.envios_erp set ultimo = now() - interval '25 hours'`);
  expect(await run()).toEqual({ companies: 1 });
  await expect.poll(() => statusOf(order)).toBe('sent_to_erp');
});

test('a refusal is logged, told to the administrators, and not repeated at every run', async () => {
  await setUp({});
  const order = await takeOrder(5);
  erp.status = 500;
  await run();
  const told = () => rows(`select titulo, mensagem from notificacoes`);
  await expect.poll(told).toEqual([
    {
      titulo: '1 pedido não chegou ao ERP',
      mensagem: 'O ERP recusou o pedido. Veja o histórico em Exportação ERP.',
    },
  ]);
  expect(await run()).toEqual({ companies: 0 });
  erp.status = 200;
  await rows(`update erp_export_log set executed_at = now() - interval '2 hours'`);
  await run();
  await expect.poll(() => statusOf(order)).toBe('sent_to_erp');
});

test('what came from the ERP goes back neither by itself nor by the list', async () => {
  await setUp({});
  const [typed, numbered, invoiced] = [await takeOrder(5), await takeOrder(5), await takeOrder(5)];
  await rows(`update pedidos set numero_pedido_erp = '', situacao_codigo = 0 where id = $1`, [typed]);
  await rows(`update pedidos set numero_pedido_erp = '70001' where id = $1`, [numbered]);
  await rows('update pedidos set situacao_codigo = 272 where id = $1', [invoiced]);
  const asService = rowsAs(company.db, {}, 'service_role');
  const asPerson = (sub: string) => rowsAs(company.db, { sub }, 'authenticated');
  const importer = await openImport(
    { asService, asPerson },
    {
      tenantId: company.tenantId,
      table: 'pedidos',
      fields: [{ source: 'n', target: 'numero' }],
      keys: ['numero'],
    },
  );
  expect(await importer.write([{ n: '70002' }])).toMatchObject({ inserted: 1 });
  await signIn('ana@x.com');
  expect(await listed()).toEqual([typed]);
  expect(await rows(`select pedidos::text[] from private.begin_erp_exports('{}')`)).toEqual([
    { pedidos: [typed] },
  ]);
});
