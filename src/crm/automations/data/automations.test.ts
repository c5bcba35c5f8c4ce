/*
 * Runs automation rules from end to end against a test backend: a test stores a rule, causes an
 * occasion for it, calls the worker and reads the logs or the changed rows. All tests share one
 * backend, one company and one signed-in owner, and rows and active rules outlast the test that
 * made them. The order therefore matters, and tests that count broadly first switch the earlier
 * rules off. Time is never waited for; it is simulated by moving stored timestamps back through
 * direct SQL.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { dataOrThrow, supabase } from '@/backend/client';
import { backendUrl } from '@/backend/env';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import { newId } from '@/shared/ids';
import { signToken } from '../../../../local-backend/server/tokens';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
let company_id: string;

/**
 * Makes one pass of the worker, called over HTTP with a service-role token instead of the
 * signed-in user's session. Nothing in these tests runs a rule by itself, so each pass has to be
 * asked for. An error of the pass as a whole fails the test here; the error of a single rule is
 * found in its log.
 */
async function work() {
  const key = await signToken(new TextEncoder().encode('s'.repeat(32)), { role: 'service_role' });
  const answer = await fetch(`${backendUrl}/functions/v1/run-automations`, {
    method: 'POST',
    headers: { apikey: key, authorization: `Bearer ${key}` },
  });
  expect(await answer.json()).not.toHaveProperty('error');
}

/**
 * Stores a rule with one action and leaves it switched off. The test switches it on when it is
 * ready, which decides the occasions that count.
 */
async function addRule(
  trigger_type: string,
  action_type: string,
  action_config: object,
  trigger_config = {},
) {
  const id = newId();
  await insertRow('crm_automations', { id, company_id, name: 'Regra', trigger_type, trigger_config });
  const action = { id: newId(), automation_id: id, action_type, action_config: action_config as never };
  await insertRow('crm_automation_actions', action);
  return id;
}
const logsOf = async (id: string) =>
  dataOrThrow(
    await supabase
      .from('crm_automation_logs')
      .select('status, entity_id, error_message')
      .eq('automation_id', id),
  );
const addDeal = async (title: string) =>
  (await insertRow('crm_opportunities', { id: newId(), company_id, title })).id;

// The steps build on each other: the member must exist before the sign-in, and the call that
// prepares the company's CRM needs that session. Its answer is the company id used by every later
// insert. Opening the backend can be slow, hence the limit of two minutes.
beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
  company_id = (await supabase.rpc('preparar_crm')).data as string;
}, 120_000);
afterAll(() => backend.close());

// "Antes" is created while the rule is still off and must leave no log. The second pass finds
// nothing new, so there is one log and one activity, its title filled in from the deal.
test('a rule acts once for each occasion, and for none from before it was switched on', async () => {
  const rule = await addRule('new_opportunity', 'create_activity', {
    title: 'Ligar sobre {{oportunidade.titulo}}',
  });
  await addDeal('Antes');
  await updateRow('crm_automations', rule, { is_active: true });
  const deal = await addDeal('Depois');
  await work();
  await work();
  expect(await logsOf(rule)).toEqual([{ status: 'success', entity_id: deal, error_message: null }]);
  expect(dataOrThrow(await supabase.from('crm_activities').select('title'))).toEqual([
    { title: 'Ligar sobre Depois' },
  ]);
});

// Changing the value is an occasion for both rules. The first then sets the probability, which is
// a field change too: it must not start the first rule again, but it does start the second. That
// makes one success for the first and two errors for the second, whose message needs a contact
// that the deal lacks. Three passes leave room for such follow-ups to show.
test('a rule is not set off by its own change, nor a customer written to with data missing', async () => {
  const deal = await addDeal('Contrato');
  const loop = await addRule('field_update', 'update_field', { field: 'probability', value: '80' });
  const letter = await addRule('field_update', 'send_whatsapp', { message: 'Oi, {{contato.nome}}' });
  for (const id of [loop, letter]) await updateRow('crm_automations', id, { is_active: true });
  await updateRow('crm_opportunities', deal, { value: 10 });
  for (let round = 0; round < 3; round++) await work();
  expect(await logsOf(loop)).toEqual([{ status: 'success', entity_id: deal, error_message: null }]);
  // The first rule's change is an occasion for the second one.
  expect((await logsOf(letter)).map(({ status }) => status)).toEqual(['error', 'error']);
});

// The rule says "quente" and the company's status is "Quente", so the match must ignore capitals.
test('a rule sets the temperature that the company has named so', async () => {
  const status = await insertRow('crm_lead_statuses', { id: newId(), company_id, nome: 'Quente' });
  const rule = await addRule('new_opportunity', 'update_field', { field: 'temperature', value: 'quente' });
  await updateRow('crm_automations', rule, { is_active: true });
  const deal = await addDeal('Morno até agora');
  await work();
  const found = await supabase.from('crm_opportunities').select('lead_status_id').eq('id', deal);
  expect(dataOrThrow(found)).toEqual([{ lead_status_id: status.id }]);
});

test('leads go round among those who sell, whatever became of the earlier ones', async () => {
  const rule = await addRule('new_lead', 'assign', {});
  // The second action waits an hour, so each run is still unfinished when the next lead comes. The
  // turn must pass on all the same.
  const later = { id: newId(), automation_id: rule, action_type: 'notify', delay_minutes: 60, position: 1 };
  await insertRow('crm_automation_actions', later);
  await updateRow('crm_automations', rule, { is_active: true });
  // Each seller needs both a login that belongs to the company and a seller record tied to that
  // login.
  for (const codigo of ['A', 'B', 'C']) {
    const user_id = await backend.addMember(`${codigo}@exemplo.com.br`);
    await insertRow('vendedores', { id: newId(), codigo, nome: codigo, user_id } as never);
    await insertRow('crm_company_members', { id: newId(), company_id, user_id, role: 'user' });
  }
  const customer = { id: newId(), codigo: '1', razao_social: 'Bar' };
  await insertRow('clientes', customer as never);
  const given = [];
  for (let count = 0; count < 6; count++) {
    const lead = { id: newId(), company_id, cliente_id: customer.id, motivo: 'Sem compra', score: 70 };
    await insertRow('crm_leads', lead);
    await work();
    const { data } = await supabase.from('crm_leads').select('vendedor:vendedores(codigo)').eq('id', lead.id);
    given.push(data?.[0]?.vendedor?.codigo);
    // Every other lead is deleted once it is assigned, so the turn can't be worked out from the
    // leads that remain.
    if (count % 2 === 0) await deleteRow('crm_leads', lead.id);
  }
  // Who comes first is left open. The first three leads must reach three different sellers, and
  // the next three must repeat that same order.
  expect([...given.slice(0, 3)].sort()).toEqual(['A', 'B', 'C']);
  expect(given.slice(3)).toEqual(given.slice(0, 3));
});

test('a notice that reaches nobody is an error', async () => {
  const rule = await addRule('new_opportunity', 'notify', { message: 'Novo negócio' });
  await updateRow('crm_automations', rule, { is_active: true });
  const mine = await addDeal('Meu');
  await work();
  // With the owner's role changed, a deal assigned to nobody has no one left to be told. The role
  // is put back after the pass, because later tests share this company.
  await backend.db.exec(`update crm_company_members set role = 'admin' where role = 'owner'`);
  const { id: nobodys } = await insertRow('crm_opportunities', {
    ...{ id: newId(), company_id },
    ...{ title: 'De ninguém', assigned_to: null },
  });
  await work();
  await backend.db.exec(`update crm_company_members set role = 'owner' where role = 'admin'`);
  const errors = (await logsOf(rule)).map(({ entity_id, error_message }) => [entity_id, error_message]);
  expect(Object.fromEntries(errors)).toEqual({ [mine]: null, [nobodys]: 'Não há a quem avisar' });
});

// A deal just created hasn't rested for five days, so the first pass logs nothing. Moved back, it
// has rested for six days under a rule active for nine, and two passes must still give a single
// log.
test('a deal that rests is noticed once for each rest', async () => {
  const deal = await addDeal('Parado');
  const rule = await addRule(
    'inactivity',
    'update_field',
    { field: 'probability', value: '10' },
    { days: 5 },
  );
  await updateRow('crm_automations', rule, { is_active: true });
  await work();
  expect(await logsOf(rule)).toEqual([]);
  // The triggers are off during these updates so that they can't overwrite the backdated times.
  await backend.db.exec(`
    alter table crm_automations disable trigger note_activation;
    update crm_automations set active_since = now() - interval '9 days' where id = '${rule}';
    alter table crm_opportunities disable trigger touch;
    update crm_opportunities set updated_at = now() - interval '6 days' where id = '${deal}';
    alter table crm_opportunities enable trigger touch;`);
  await work();
  await work();
  expect(await logsOf(rule)).toMatchObject([{ status: 'success', entity_id: deal }]);
});

test('stages chosen for an earlier trigger hold up no rule, and idle deals are reached a few at a time', async () => {
  // Rules of earlier tests would react to the fifty new deals as well.
  await backend.db.exec('update crm_automations set is_active = false');
  const { id } = await insertRow('crm_pipeline_stages', { id: newId(), company_id, name: 'Outra' });
  // The origin stage means nothing to a rule for new deals. It imitates a setting left over from
  // another trigger type and must not keep the rule from running.
  const greeting = await addRule(
    'new_opportunity',
    'create_activity',
    { title: 'Olá' },
    { from_stage_id: id },
  );
  const idle = await addRule('inactivity', 'create_activity', { title: 'Ligar' }, { days: 2 });
  for (const rule of [greeting, idle]) await updateRow('crm_automations', rule, { is_active: true });
  // Those that somebody works on hold the others up in no way.
  for (let count = 0; count < 25; count++) for (const title of ['Parada', 'Viva']) await addDeal(title);
  // Only the 25 deals named "Parada" are made to look idle; the 25 named "Viva" keep their fresh
  // times. Disabling the user triggers keeps the database from correcting the dates.
  await backend.db.exec(`
    alter table crm_automations disable trigger user;
    update crm_automations set active_since = now() - interval '2 days 1 hour' where id = '${idle}';
    alter table crm_opportunities disable trigger user;
    update crm_opportunities set updated_at = now() - interval '30 days' where title = 'Parada';
    alter table crm_opportunities enable trigger user`);
  for (let round = 0; round < 4; round++) await work();
  // All 50 new deals are greeted, but only 20 of the 25 idle ones are reached on the first day,
  // however many passes follow.
  expect(await logsOf(greeting)).toHaveLength(50);
  expect(await logsOf(idle)).toHaveLength(20);
  // Moving the runs back a day makes room for more: the 5 idle deals that were left bring the
  // total to 25.
  await backend.db.exec(`update private.automation_runs set started_at = started_at - interval '1 day'`);
  for (let round = 0; round < 3; round++) await work();
  expect(await logsOf(idle)).toHaveLength(25);
});

/** A new one each time: the gateway's echo of an earlier test's message may still be on its way. */
let contact = { id: '', phone: 19981110000 };

/** The only rule that is on writes these messages, each after so many days, to the contact of a new deal. */
async function beginMessages(daysOf: { [message: string]: number }) {
  // Clears the stage so that only this rule can write and only the new contact can be written to.
  // The deal is inserted last, as its creation is the occasion and the rule, its actions and the
  // contact must be there by then.
  await backend.db.exec('update crm_automations set is_active = false; delete from crm_contacts');
  const [rule, contact_id] = [newId(), newId()];
  contact = { id: contact_id, phone: contact.phone + 1 };
  const columns = { company_id, name: 'Conversa', trigger_type: 'new_opportunity', is_active: true };
  await insertRow('crm_automations', { id: rule, ...columns });
  // The order of the keys becomes the order of the actions, and days become minutes: 1 day is
  // 1440.
  const actions = Object.entries(daysOf).map(([message, days], position) => ({
    id: newId(),
    automation_id: rule,
    action_type: 'send_whatsapp',
    action_config: { message },
    delay_minutes: days * 24 * 60,
    position,
  }));
  for (const action of actions) await insertRow('crm_automation_actions', action);
  await insertRow('crm_contacts', { id: contact_id, company_id, name: 'Ana', phone: String(contact.phone) });
  await insertRow('crm_opportunities', { id: newId(), company_id, title: 'Mix', contact_id });
  return { rule, actions };
}
/**
 * Ages every run by three days, enough to make waits of one or two days due at once. The start of
 * work moves along, so a run that was broken off looks long abandoned.
 */
const passDays = () =>
  backend.db.exec(`update private.automation_runs set started_at = started_at - interval '3 days',
    due_at = due_at - interval '3 days', working_since = working_since - interval '3 days'`);
/**
 * Reads only the talks of the current contact, so messages from earlier tests don't count.
 */
const written = async () =>
  dataOrThrow(
    await supabase
      .from('crm_messages')
      .select('content, crm_conversations!inner(contact_id)')
      .eq('crm_conversations.contact_id', contact.id)
      .order('created_at'),
  ).map(({ content }) => content);
/**
 * Boils each log down to its status, the number of actions done and the error.
 */
const outcomesOf = async (rule: string) =>
  dataOrThrow(await supabase.from('crm_automation_logs').select('*').eq('automation_id', rule)).map(
    ({ status, actions_executed, error_message }) => [status, (actions_executed as []).length, error_message],
  );

// Must come before the group below, which gives the company its gateway.
test('without a gateway a message is an error, and no talk keeps it as sent', async () => {
  const { rule } = await beginMessages({ Olá: 0 });
  await work();
  expect(await outcomesOf(rule)).toEqual([['error', 0, 'O WhatsApp da empresa ainda não está configurado.']]);
  expect(await written()).toEqual([]);
});

describe('with a gateway', () => {
  // The gateway's address is a function of the same test backend, so no message leaves it.
  beforeAll(async () => {
    const api_url = `${backendUrl}/functions/v1/whatsapp-gateway`;
    const gateway = { company_id, instance_name: 'nova', api_url, api_key: 'chave-do-gateway-nova' };
    dataOrThrow(await supabase.from('crm_evolution_instances').insert(gateway));
  });

  // The first message goes out at once and is counted; the second is due only after the rule was
  // switched off, so the run ends as skipped with 1 action done.
  test('what waits is not sent once its rule is switched off', async () => {
    const { rule } = await beginMessages({ Primeira: 0, Segunda: 1 });
    await work();
    await updateRow('crm_automations', rule, { is_active: false });
    await passDays();
    await work();
    expect(await written()).toEqual(['Primeira']);
    expect(await outcomesOf(rule)).toEqual([['skipped', 1, 'A automação foi desativada']]);
  });

  // With the first action gone, the second moves up to its place. Skipping one action by count
  // alone would pass over "Segunda"; all three must be written, and the removed one still counts
  // as done.
  test('an action that is removed after it was done takes no later one along', async () => {
    const { rule, actions } = await beginMessages({ Primeira: 0, Segunda: 1, Terceira: 2 });
    await work();
    await deleteRow('crm_automation_actions', actions[0]!.id);
    await passDays();
    await work();
    expect(await written()).toEqual(['Primeira', 'Segunda', 'Terceira']);
    expect(await outcomesOf(rule)).toEqual([['success', 3, null]]);
  });

  test('a run that has only counted its actions repeats none of them', async () => {
    await beginMessages({ Primeira: 0, Segunda: 1 });
    await work();
    // Leaves the run with nothing but its count of finished actions. From that alone it must go on
    // with the second message and not repeat the first.
    await backend.db.exec('update private.automation_runs set completed = null');
    await passDays();
    await work();
    expect(await written()).toEqual(['Primeira', 'Segunda']);
  });

  test('an action that a stop of the server broke off is an error, and is not done again', async () => {
    const { rule } = await beginMessages({ Primeira: 0, Segunda: 0, Terceira: 0 });
    // Lets every request through until the one that carries "Segunda", which never gets an answer,
    // as if the server had stopped in the middle of it. The real fetch is put back first, so the
    // later pass works normally.
    await new Promise<void>((stopped) => {
      const pass = fetch;
      vi.stubGlobal('fetch', (address: string, init?: RequestInit) => {
        if (!String(init?.body).includes('"text":"Segunda"')) return pass(address, init);
        vi.stubGlobal('fetch', pass);
        stopped();
        return new Promise(() => undefined);
      });
      // Not awaited, because this pass hangs on the unanswered request and doesn't finish.
      void work();
    });
    await passDays();
    await work();
    // Whether "Segunda" went out can't be known, so it isn't tried again, and "Terceira" isn't
    // sent either. One action counts as done.
    expect(await outcomesOf(rule)).toEqual([['error', 1, expect.stringContaining('interrompida')]]);
    expect(await written()).toEqual(['Primeira']);
  });
});
