/*
 * Exercises the pipeline's customer, tag, deal and lead status writes against one test backend,
 * opened once, signed in as an admin member and closed at the end. The tests share that backend
 * and a single company row, so each adds the customers, deals or tags it needs. Results are
 * checked on returned or stored rows, which also covers what happens to an account's total or a
 * deal's activities when only the deal itself is written.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { supabase } from '@/backend/client';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import { newId } from '@/shared/ids';
import { repeatableIds } from '@/shared/repeatableIds';
import { createLeadStatus } from '../../data/leadStatuses';
import { contactsForCustomers, fetchCustomer, resolveCrmAccountForCliente } from './customerContact';
import { saveTags } from './dealWrites';

const companyId = newId();
const idsFor = repeatableIds();
let backend: Awaited<ReturnType<typeof openTestBackend>>;

async function addCustomer(codigo: string, telefone: string | null) {
  const id = newId();
  await backend.db.query(
    'insert into clientes (id, tenant_id, codigo, razao_social, telefone) values ($1, $2, $3, $4, $5)',
    [id, backend.tenantId, codigo, `Loja ${codigo}`, telefone],
  );
  return fetchCustomer(id);
}
const addDeal = () =>
  insertRow('crm_opportunities', { id: newId(), company_id: companyId, title: 'Bebidas' });

beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('admin@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'admin@exemplo.com.br', password: backend.password });
  await backend.db.query(`insert into crm_companies (id, tenant_id, name) values ($1, $2, 'CRM')`, [
    companyId,
    backend.tenantId,
  ]);
});
afterAll(() => backend.close());

test.each([
  ['without a phone', null],
  ['that share one', '(19) 3232-2020'],
])('customers %s never become one person, and each stays one', async (_what, phone) => {
  // The phone is part of the codigo so that the two runs don't reuse one: the first run makes
  // `1null` and `2null`, the second `1(19) 3232-2020` and so on.
  const [one, other] = [await addCustomer(`1${phone}`, phone), await addCustomer(`2${phone}`, phone)];
  const find = async (attempt: string) => {
    const contacts = await contactsForCustomers(companyId, [one, other], idsFor(`${attempt}${phone}`));
    return [contacts.get(one.id)!.id, contacts.get(other.id)!.id];
  };
  // The first attempt makes both contacts; the second comes with other ids, so equal results mean
  // that the stored contacts were found again.
  const first = await find('1');
  expect(new Set(first).size).toBe(2);
  expect(await find('2')).toEqual(first);
});

test('an account with several people keeps them, and the deal keeps its own', async () => {
  const customer = await addCustomer('3', '(19) 3232-1010');
  // Nobody is in the account yet, so this makes the account and a principal contact for it.
  const made = await resolveCrmAccountForCliente(companyId, customer, null, idsFor(4));
  const second = await insertRow('crm_contacts', {
    id: newId(),
    company_id: companyId,
    account_id: made.account_id,
    phone: '5519999990000',
  });
  // The second person belongs to the account, so he is kept although he isn't the principal one.
  expect(await resolveCrmAccountForCliente(companyId, customer, second.id, idsFor(5))).toEqual({
    ...made,
    contact_id: second.id,
  });
  // An id that is nobody's in the account falls back to the first person, the principal.
  expect(await resolveCrmAccountForCliente(companyId, customer, newId(), idsFor(6))).toEqual(made);
});

test('refused tags are told, and the deal keeps those it had', async () => {
  const deal = await addDeal();
  const tag = await insertRow('crm_tags', { id: newId(), company_id: companyId, name: 'Frio' });
  await saveTags(deal.id, [tag.id]);
  // The unknown tag fails while the new links are inserted, before the old link would be deleted.
  await expect(saveTags(deal.id, [newId()])).rejects.toThrow();
  const { data } = await supabase.from('crm_opportunity_tags').select('tag_id').eq('opportunity_id', deal.id);
  expect(data).toEqual([{ tag_id: tag.id }]);
});

test('a deleted deal takes what belongs to it along; a won one counts for its account', async () => {
  const account = await insertRow('crm_accounts', {
    id: newId(),
    company_id: companyId,
    razao_social: 'Sol',
  });
  const deal = await addDeal();
  await insertRow('crm_activities', {
    id: newId(),
    company_id: companyId,
    opportunity_id: deal.id,
    title: 'Ligar',
  });
  // Only the deal is written here, yet the account's total has to follow: 700 once it is won, 0
  // after it is deleted.
  await updateRow('crm_opportunities', deal.id, { account_id: account.id, value: 700, status: 'won' });
  const total = async () =>
    (await supabase.from('crm_accounts').select('valor_total_negocios').eq('id', account.id).single()).data;
  expect(await total()).toEqual({ valor_total_negocios: 700 });
  await deleteRow('crm_opportunities', deal.id);
  expect(await total()).toEqual({ valor_total_negocios: 0 });
  const left = await supabase.from('crm_activities').select('id').eq('opportunity_id', deal.id);
  expect(left.data).toEqual([]);
});

test('a removed lead status keeps its place', async () => {
  const add = (nome: string) =>
    createLeadStatus({ id: newId(), company_id: companyId, nome, cor: '#6366f1' });
  await add('Frio');
  const removed = await add('Morno');
  await updateRow('crm_lead_statuses', removed.id, { ativo: false });
  // Quente is the third one added and is expected at 2, so the inactive Morno still takes up a
  // place.
  expect((await add('Quente')).ordem).toBe(2);
});
