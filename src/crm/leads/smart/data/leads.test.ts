/*
 * Checks lead generation, the turning of leads into deals, and campaigns to leads against a
 * running test backend with its own database. All tests share that backend, one company and the
 * four customers made in beforeAll, and add more customers as they go. Their order therefore
 * matters: the first two name exactly which customers are found, and the third reads all deals and
 * leads of the database, so others must not have left any before it.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { backendUrl } from '@/backend/env';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import { newId } from '@/shared/ids';
import { repeatableIds } from '@/shared/repeatableIds';
import { signToken } from '../../../../../local-backend/server/tokens';
import type { GeneratedLead } from '../rules/generation';
import { dealsFromLeads } from './leadDeeds';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
let companyId: string;

/** Each order is so many days old and worth 100 reais. */
async function addCustomer(codigo: string, orderDays: number[], columns = {}) {
  const id = newId();
  // The extra columns come last, so they can also override the defaults.
  const row = { id, tenant_id: backend.tenantId, codigo, razao_social: `Loja ${codigo}`, ...columns };
  await insertRow('clientes', row);
  for (const days of orderDays) {
    // Orders go straight into the database and are dated back from its own clock, so their age in
    // days is the same whenever the tests run.
    await backend.db.query(
      `insert into pedidos (tenant_id, numero, cliente_id, status, valor_total, data_pedido)
       values ($1, gen_random_uuid(), $2, 'delivered', 100, now() - make_interval(days => $3))`,
      [backend.tenantId, id, days],
    );
  }
  return id;
}
const generate = (request: object) => callFunction<{ leads: GeneratedLead[] }>('generate-leads', request);
/**
 * Keeps code and reason in the order of the answer, so that toEqual also checks the ranking.
 */
const found = async (request: object) =>
  (await generate(request)).leads.map(({ cliente_codigo, motivo }) => [cliente_codigo, motivo]);

beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  // The member must exist before the sign-in, and the sign-in must come before preparar_crm, whose
  // answer is the company that the later rows belong to.
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
  companyId = (await supabase.rpc('preparar_crm')).data as string;
  // Customers 1 and 2 both buy every 10 days, but the last order of 1 is 100 days old and that of
  // 2 only 3. Customer 3 is blocked, and 4 has no orders but is the only one with a place.
  await addCustomer('1', [100, 110, 120]);
  await addCustomer('2', [3, 13, 23]);
  await addCustomer('3', [95], { status: 'bloqueado', limite_credito: 500 });
  await addCustomer('4', [], { cidade: 'Sorocaba', uf: 'SP' });
}, 120_000);
afterAll(() => backend.close());

test('who stopped buying is found with the reason, and blocked customers only where they are asked for', async () => {
  const away = [
    ['1', 'Sem compra há 100 dias, antes comprava a cada 10 dias'],
    ['4', 'Ainda não fez o primeiro pedido'],
  ];
  expect(await found({ modo: 'inativos' })).toEqual(away);
  const blocked = { incluir_bloqueados: true };
  // The reason given is the block, although the last order of customer 3 is also 95 days old.
  expect(await found({ modo: 'inativos', regras_credito: blocked })).toContainEqual([
    '3',
    'Crédito bloqueado',
  ]);
  // Two customers would match, so the limit of 1 is what cuts the list.
  const { leads } = await generate({ modo: 'inativos', limite_resultados: 1 });
  expect(leads).toHaveLength(1);
  const { score, score_explicacao } = leads[0]!;
  // The parts of the explanation must add up to the score exactly.
  expect(Object.values(score_explicacao).reduce((sum, part) => sum + part, 0)).toBe(score);
});

test('a sentence narrows by place and time, and one without any is not answered by all customers', async () => {
  const ask = async (prompt: string) => {
    const { leads } = await callFunction<{ leads: GeneratedLead[] }>('generate-leads-ai', { prompt });
    return leads.map(({ cliente_codigo }) => cliente_codigo);
  };
  expect(await ask('Clientes de Sorocaba sem pedidos')).toEqual(['4']);
  // Customer 4 never ordered and counts as not buying for any length of time; 3 is past 60 days
  // too, but blocked customers stay out here as well.
  expect(await ask('Quem não compra há mais de 60 dias?')).toEqual(['1', '4']);
  expect(await ask('Clientes que não compram há 30 dias em Sorocaba')).toEqual(['4']);
  // The negation belongs to the place alone. Customer 1 has no city at all and still counts as not
  // being from Sorocaba; the same holds for the state in the next sentence.
  expect(await ask('Clientes que não são de Sorocaba e não compram há 30 dias')).toEqual(['1']);
  expect(await ask('Clientes inativos fora de SP')).toEqual(['1']);
  // A denied condition is refused with an error instead of being answered with the inactive
  // customers.
  await expect(ask('Clientes que não estão inativos')).rejects.toThrow(/Não entendi/);
  await expect(ask('Bom dia')).rejects.toThrow(/Não entendi/);
});

test('leads become deals together, without the one that is refused; again, they find them as people left them', async () => {
  const columns = { telefone: '(19) 3232-1010' };
  // Both customers have the same phone number, yet two accounts are expected at the end: the
  // number must not merge them.
  const customers = [await addCustomer('5', [], columns), await addCustomer('15', [], columns)];
  // Four leads for two customers: the first and third belong to one, the second and fourth to the
  // other.
  const rows = [...customers, customers[0]!, customers[1]!].map((cliente_id) => ({
    ...{ id: newId(), company_id: companyId, cliente_id },
    ...{ motivo: 'Sem compra', score: 70 },
  }));
  const ids = rows.map(({ id }) => id);
  const refused = ids[2]!;
  const convert = async () => {
    // The first run deletes the leads it converts, so the upsert puts them back under the same ids
    // for the second run.
    dataOrThrow(await supabase.from('crm_leads').upsert(rows).select('id'));
    const leads = dataOrThrow(
      await supabase.from('crm_leads').select('*, cliente:clientes(*), vendedor:vendedores(*)').in('id', ids),
    );
    // The seller's user_id becomes assigned_to of the deal, and this one is no valid user, so the
    // backend refuses the whole request of four. Halving then isolates it: taken in order, 1 and 2
    // pass together, 3 and 4 fail together, then 3 fails alone and 4 passes.
    const chosen = leads.map((lead) => ({
      lead: { ...lead, ...(lead.id === refused && { vendedor: { user_id: 'ninguém' } }) } as never,
    }));
    const target = { company_id: companyId, stage_id: null, assigned_to: null };
    const failed = await dealsFromLeads(chosen, target, repeatableIds()(newId()));
    expect(failed.map(({ lead }) => lead.id)).toEqual([refused]);
  };
  await convert();
  // Stands for a person's edit between the runs; the second run must find this deal and leave the
  // 900 alone.
  await updateRow('crm_opportunities', ids[0]!, { title: 'Reposição', value: 900 });
  await convert();
  const deals = dataOrThrow(await supabase.from('crm_opportunities').select('id, value, account_id'));
  expect(new Map(deals.map(({ id, value }) => [id, value]))).toEqual(
    new Map([ids[0], ids[1], ids[3]].map((id) => [id, id === ids[0] ? 900 : 0])),
  );
  // One account for each customer, whatever number of leads he has.
  expect(new Set(deals.map(({ account_id }) => account_id)).size).toBe(2);
  // Converted leads are gone after both runs; the refused one is still there to be tried again.
  expect(dataOrThrow(await supabase.from('crm_leads').select('id'))).toEqual([{ id: refused }]);
  await supabase.from('crm_leads').delete().eq('id', refused);
});

test('what was said about a lead goes on at its deal', async () => {
  const id = newId();
  const cliente_id = await addCustomer('25', []);
  await insertRow('crm_leads', {
    ...{ id, company_id: companyId, cliente_id, motivo: 'Sem compra', score: 70 },
    observacoes: 'Só recebe de manhã',
  });
  await insertRow('crm_lead_comments', { id: newId(), lead_id: id, content: 'Voltar dia 5' });
  const [lead] = dataOrThrow(
    await supabase.from('crm_leads').select('*, cliente:clientes(*), vendedor:vendedores(*)').eq('id', id),
  );
  const target = { company_id: companyId, stage_id: null, assigned_to: null };
  expect(await dealsFromLeads([{ lead: lead as never }], target, repeatableIds()(newId()))).toEqual([]);
  // The deal has the id of its lead, so the comment is looked up under that id. Nothing in
  // dealsFromLeads copies comments; the backend has to carry them over.
  const kept = await supabase.from('crm_opportunity_comments').select('content').eq('opportunity_id', id);
  expect(dataOrThrow(kept)).toEqual([{ content: 'Voltar dia 5' }]);
  const deal = await supabase.from('crm_opportunities').select('notes').eq('id', id).single();
  // No observations were passed with the lead, so the stored ones go into the notes.
  expect(dataOrThrow(deal).notes).toContain('Só recebe de manhã');
});

test('a campaign reaches everybody chosen once, also a lead that is a deal by now, and nobody reads braces', async () => {
  // A function, because the gateway is removed further down and then added again.
  const addGateway = () =>
    supabase.from('crm_evolution_instances').insert({
      company_id: companyId,
      instance_name: 'nova',
      api_url: `${backendUrl}/functions/v1/whatsapp-gateway`,
      api_key: 'chave-do-gateway-nova',
    });
  await addGateway();
  const target_ids = [newId(), newId(), newId()];
  const [first, second] = [
    await addCustomer('6', [], { telefone: '(19) 98111-0001', cidade: 'Campinas' }),
    await addCustomer('7', [], { telefone: '(19) 98111-0002' }),
  ];
  // The first two targets are leads of the same customer, the third is a lead of the second
  // customer, who has no city yet.
  for (const [place, cliente_id] of [first, first, second].entries()) {
    await insertRow('crm_leads', { id: target_ids[place]!, company_id: companyId, cliente_id });
  }
  // The first target turns into a deal with the same id, while the campaign goes on naming that
  // id.
  await insertRow('crm_opportunities', { id: target_ids[0]!, company_id: companyId, title: 'Reposição' });
  await deleteRow('crm_leads', target_ids[0]!);
  const template = {
    id: newId(),
    company_id: companyId,
    name: 'Oi',
    content: 'Oi, {{lead.cliente_cidade}}!',
  };
  await insertRow('crm_campaign_templates', template);
  const id = newId();
  const { error } = await supabase.from('crm_campaign_sends').insert({
    id,
    company_id: companyId,
    template_id: template.id,
    name: 'Volta',
    target_type: 'leads',
    target_ids,
    total_recipients: 3,
    // Only the backend tells how it goes on.
    status: 'completed',
    sent_count: 9,
  });
  expect(error).toBeNull();
  const start = () => callFunction('send-campaign', { campaign_send_id: id });
  // Two starts at once must not send anything twice.
  await Promise.all([start(), start()]);
  const figures = async () =>
    dataOrThrow(await supabase.from('crm_campaign_sends').select('status, sent_count, error_count'));
  // Both targets of the first customer count as sent, though he gets a single message. The third
  // is the error: without a city the placeholder cannot be filled, so no message goes out.
  await vi.waitFor(
    async () => expect(await figures()).toEqual([{ status: 'completed', sent_count: 2, error_count: 1 }]),
    { timeout: 15_000, interval: 200 },
  );
  const messages = dataOrThrow(
    await supabase.from('crm_messages').select('content').eq('is_from_contact', false),
  );
  expect(messages).toEqual([{ content: 'Oi, Campinas!' }]);

  // Interrupted by a stop of the server, it goes on with whoever is left.
  await updateRow('clientes', second, { cidade: 'Santos' });
  const key = await signToken(new TextEncoder().encode('s'.repeat(32)), { role: 'service_role' });
  const headers = { apikey: key, authorization: `Bearer ${key}` };
  const expectResumed = async (counts: { sent_count: number; error_count: number }) => {
    // Back to 'sending', with the last sign of work an hour ago, it looks like a run that broke
    // off. This also keeps the wait below from passing on the earlier 'completed'.
    await backend.db.exec(
      "update crm_campaign_sends set status = 'sending', working_since = now() - interval '1 hour'",
    );
    await fetch(`${backendUrl}/functions/v1/run-automations`, { method: 'POST', headers });
    await vi.waitFor(async () => expect(await figures()).toEqual([{ status: 'completed', ...counts }]), {
      timeout: 15_000,
      interval: 200,
    });
  };
  // Not while the company has no gateway any more.
  const gateways = dataOrThrow(await supabase.from('crm_evolution_instances').select('id'));
  await deleteRow('crm_evolution_instances', gateways[0]!.id);
  // The second customer has a city by now, but without a gateway the figures stay as they were.
  await expectResumed({ sent_count: 2, error_count: 1 });
  await addGateway();
  await expectResumed({ sent_count: 3, error_count: 0 });
  const all = dataOrThrow(
    await supabase.from('crm_messages').select('content').eq('is_from_contact', false).order('content'),
  );
  // The resumed run reached only the second customer; the first got no second message.
  expect(all).toEqual([{ content: 'Oi, Campinas!' }, { content: 'Oi, Santos!' }]);
}, 45_000);
