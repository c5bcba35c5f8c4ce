/*
 * Exercises the webhook against a test backend, from the HTTP request to the rows it leaves
 * behind. It signs in as an administrator, creates a webhook, posts leads to its address and then
 * reads the deals, their tags and the webhook's counters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { dataOrThrow, supabase } from '@/backend/client';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import { newId } from '@/shared/ids';
import { webhookAddress } from './webhooks';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
// The member must exist before the sign-in, and the test's own reads and writes depend on that
// session.
beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
}, 120_000);
afterAll(() => backend.close());

test('a posted lead becomes one deal however often it comes, and an old token posts nothing', async () => {
  const company_id = (await supabase.rpc('preparar_crm')).data as string;
  const row = {
    id: newId(),
    company_id,
    tenant_id: backend.tenantId,
    nome: 'Site',
    default_tags: ['inbound'],
  };
  const hook = await insertRow('crm_rdstation_webhooks', row);
  const post = async (lead: object) =>
    (await fetch(webhookAddress(hook), { method: 'POST', body: JSON.stringify({ leads: [lead] }) })).status;
  const lead = { id: '7', name: 'Rosa', email: 'Rosa@exemplo.com.br', mobile_phone: '(19) 98111-2233' };
  // The posts run one after another, so the second meets the deal made by the first. The third has
  // a name but no email or phone; it is answered with 200 as well, yet leaves no deal.
  expect([await post(lead), await post(lead), await post({ name: 'Sem\0 contato' })]).toEqual([
    200, 200, 200,
  ]);
  // The row gets a new token while hook still holds the old one, so the next post uses an outdated
  // address.
  await updateRow('crm_rdstation_webhooks', hook.id, { secret_token: 'outro' });
  expect(await post(lead)).toBe(401);
  const deals = dataOrThrow(
    await supabase.from('crm_opportunities').select('title, tags:crm_opportunity_tags(tag:crm_tags(name))'),
  );
  expect(deals).toEqual([{ title: 'Rosa', tags: [{ tag: { name: 'inbound' } }] }]);
  const counts = await supabase
    .from('crm_rdstation_webhooks')
    .select('total_recebidos, total_criados, total_duplicados');
  // Of three received, one was created and one was a duplicate; the one without contact counts as
  // neither. The refused post isn't counted at all.
  expect(counts.data).toEqual([{ total_recebidos: 3, total_criados: 1, total_duplicados: 1 }]);
});
