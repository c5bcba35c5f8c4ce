/*
 * Tries the webhooks from end to end against a test backend: rows are written through the app's
 * own helpers, records are posted over HTTP, and the answers, target tables, counters and logs are
 * compared. Posts are built from the documented command, so that sample is tested along with the
 * receiver. Within a test the order of the posts matters, because the counters and logs at the end
 * add up what came before.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { supabase } from '@/backend/client';
import { functionsUrl } from '@/backend/env';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import { newId } from '@/shared/ids';
import { newWebhookToken, type Webhook, webhookColumns, webhookForm, webhookSample } from '../rules/webhook';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
// The order is needed: the member is added to an open backend, and can sign in once it exists.
// Later reads and writes through `supabase` run in that session.
beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
}, 120_000);
afterAll(() => backend.close());

/** Sends what the documented command would, with other records. */
async function send(webhook: Webhook, body: unknown) {
  // Address and headers are picked out of the command's text, so a change to the quoting in
  // `webhookSample` breaks these patterns too.
  const sample = webhookSample(functionsUrl, webhook);
  const headers = [...sample.matchAll(/-H "([^:]+): ([^"]+)"/g)].map(([, name, value]) => [name!, value!]);
  const url = /"(http[^"]+)"/.exec(sample)![1]!;
  const answer = await fetch(url, {
    method: 'POST',
    headers: Object.fromEntries(headers),
    body: JSON.stringify(body),
  });
  // The status is merged with the fields of the answer, so refusals have to answer in JSON as
  // well.
  return { status: answer.status, ...(await answer.json()) };
}

test('records posted to a webhook reach their table, are counted, and an old token posts nothing', async () => {
  const pair = (source: string, target: string) => ({ key: newId(), source, target });
  // Covers the rules for pairs: ' cod ' is trimmed to 'cod' and, coming later, replaces the first
  // target with 'codigo'. The last two pairs lack a source or a target and are dropped, so six
  // pairs leave three mappings.
  const columns = webhookColumns({
    ...webhookForm(null),
    nome: ' ERP ',
    target_table: 'clientes',
    pairs: [
      pair('cod', 'razao_social'),
      pair(' cod ', 'codigo'),
      pair('nome', 'razao_social'),
      pair('vend', 'vendedor_id'),
      pair('', 'cidade'),
      pair('uf', ' '),
    ],
  });
  expect(columns).toMatchObject({
    nome: 'ERP',
    description: null,
    field_mappings: { cod: 'codigo', nome: 'razao_social', vend: 'vendedor_id' },
  });
  const hook = await insertRow('webhook_data_sources', {
    ...columns,
    id: newId(),
    tenant_id: backend.tenantId,
  });
  // Must exist before the post: the record's `vend: 7` is matched to this seller's code '7', and
  // the customer is then read back with Rita as seller.
  await backend.db.query(`insert into vendedores (tenant_id, codigo, nome) values ($1, '7', 'Rita')`, [
    backend.tenantId,
  ]);
  // The second record has no `cod`, so nothing fills the customer's `codigo`. It counts as
  // received and as an error, but is not written.
  const records = [{ cod: 'W1', nome: 'Padaria', vend: 7 }, { nome: 'Sem código' }];
  expect(await send(hook, records)).toMatchObject({ status: 200, received: 2, written: 1 });
  expect(await send(hook, 'nada')).toMatchObject({ status: 422 });
  const { data: customers } = await supabase.from('clientes').select('codigo, vendedores(nome)');
  expect(customers).toEqual([{ codigo: 'W1', vendedores: { nome: 'Rita' } }]);

  // `hook` still holds the old token after this, which is why it is refused below while `renewed`
  // gets through.
  const renewed = await updateRow('webhook_data_sources', hook.id, { secret_token: newWebhookToken() });
  expect(renewed.secret_token).toMatch(/^[0-9a-f]{64}$/);
  expect(await send(hook, records)).toMatchObject({ status: 401 });
  // A single record is accepted without a list around it. W1 is already there by now and still
  // counts as written.
  expect(await send(renewed, records[0])).toMatchObject({ status: 200, written: 1 });
  const { data: counted } = await supabase
    .from('webhook_data_sources')
    .select('total_records_received, last_received_status');
  // Two records from the first post, none from the refused text and one from the last make 3. The
  // total counts records received, not those written.
  expect(counted).toEqual([{ total_records_received: 3, last_received_status: 'success' }]);
  const { data: logs } = await supabase
    .from('webhook_received_logs')
    .select('status, records_received, records_inserted, records_errors')
    .order('received_at');
  // Four posts, three logs: the one with the old token leaves none, while the one with unusable
  // content is logged as an error with zero counts.
  expect(logs).toEqual([
    { status: 'success', records_received: 2, records_inserted: 1, records_errors: 1 },
    { status: 'error', records_received: 0, records_inserted: 0, records_errors: 0 },
    { status: 'success', records_received: 1, records_inserted: 1, records_errors: 0 },
  ]);
});

test('a post that is refused switches nothing off, and one that does tells how many', async () => {
  const hook = await insertRow('webhook_data_sources', {
    id: newId(),
    tenant_id: backend.tenantId,
    nome: 'Produtos',
    target_table: 'produtos',
    field_mappings: { codigo: 'codigo', nome: 'nome', preco: 'preco_base' },
    soft_delete_enabled: true,
  });
  // Without a price, so that the price sent in the next post is the one thing that can be refused.
  const products = ['1', '2', '3'].map((codigo) => ({ codigo, nome: 'Sal' }));
  await send(hook, products);
  // This post also lacks products 2 and 3, which a good one would switch off. As its price is no
  // number it is refused, and both stay as they were.
  expect(await send(hook, [{ ...products[0], preco: 'caro' }])).toMatchObject({
    status: 422,
    deactivated: 0,
  });
  // Product 1 alone arrives, so the two that are absent are deactivated.
  expect(await send(hook, [products[0]])).toMatchObject({ status: 200, deactivated: 2 });
  const { data: logs } = await supabase
    .from('webhook_received_logs')
    .select('records_deactivated')
    .eq('webhook_source_id', hook.id)
    .order('received_at');
  expect(logs?.map(({ records_deactivated }) => records_deactivated)).toEqual([0, 0, 2]);
});
