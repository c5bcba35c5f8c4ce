/*
 * Finds the CRM account and contact that stand for a customer, and makes them where they are
 * missing. Accounts come first, then a person within each account; only customers whose account
 * has nobody go on to the search by phone or company name, and whoever is found or made there is
 * joined to the account. New rows take their ids from the customer's id through `ids` and are
 * upserted, so a repeated attempt with the same ids writes the same rows again instead of doubles.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import type { Row } from '@/backend/types';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import type { RepeatableIds } from '@/shared/repeatableIds';
import { NO_PHONE, normalizeCrmPhone } from '../../rules/fields';

type Customer = Row<'clientes'>;

/**
 * `single()` accepts exactly one row, so an unknown id is an error here and not an empty customer.
 */
export const fetchCustomer = async (id: string): Promise<Customer> =>
  dataOrThrow(await supabase.from('clientes').select('*').eq('id', id).single());

const contactColumns = (customer: Customer) => ({
  name: customerNameOf(customer),
  phone: customer.telefone || NO_PHONE,
  email: customer.email,
  company_name: customer.razao_social,
});

type Parties = { account_id: string; contact_id: string };

/**
 * The persons of the CRM who stand for customers, by the customer's id, made where there is none. All customers
 * without a phone share one placeholder, so it never finds anybody: these are known by their company's name.
 */
export async function contactsForCustomers(
  company_id: string,
  customers: readonly Customer[],
  ids: RepeatableIds,
) {
  // Gives an empty text for the placeholder, so that the code below can tell customers with a
  // number from those without by truthiness alone.
  const phoneOf = (customer: Customer) => {
    const phone = normalizeCrmPhone(contactColumns(customer).phone);
    return phone === NO_PHONE ? '' : phone;
  };
  const phones = [...new Set(customers.map(phoneOf).filter(Boolean))];
  const names = customers.filter((customer) => !phoneOf(customer)).map(({ razao_social }) => razao_social);
  const read = () =>
    supabase
      .from('crm_contacts')
      .select('id, phone, phone_normalized, company_name')
      .eq('company_id', company_id)
      .order('created_at')
      .order('id');
  // Each query runs only when there is something to look for. Both return the oldest contacts
  // first, so the `find` calls below settle on the oldest match.
  const found = [
    ...(phones.length > 0 ? dataOrThrow(await read().in('phone_normalized', phones)) : []),
    ...(names.length > 0 ? dataOrThrow(await read().eq('phone', NO_PHONE).in('company_name', names)) : []),
  ];
  const contacts = new Map<string, { id: string; phone: string }>();
  const missing = [];
  for (const customer of customers) {
    const phone = phoneOf(customer);
    // The number or the placeholder only narrows the choice. A contact with exactly this
    // razao_social wins, then one without a company name or with the nome_fantasia. If all
    // candidates name other companies, the customer gets a contact of his own.
    const candidates = found.filter((contact) =>
      phone ? contact.phone_normalized === phone : contact.phone === NO_PHONE,
    );
    // Two shops of one owner share his number: whoever names the other shop would bring its orders and visits here.
    const own =
      candidates.find(({ company_name }) => company_name === customer.razao_social) ??
      candidates.find(({ company_name }) => !company_name || company_name === customer.nome_fantasia);
    // Deriving the id from the customer, not the phone, keeps two new customers with one number
    // apart within the same call.
    const row = { ...contactColumns(customer), id: ids(`contato ${customer.id}`), company_id };
    if (!own) missing.push(row);
    contacts.set(customer.id, own ?? row);
  }
  if (missing.length > 0) dataOrThrow(await supabase.from('crm_contacts').upsert(missing).select('id'));
  return contacts;
}

/** The accounts of customers and the persons to speak with there, by the customer's id, in a few requests for all. */
export async function resolveCrmAccounts(
  company_id: string,
  customers: readonly Customer[],
  ids: RepeatableIds,
  { origem, currentContactId }: { origem?: 'lead_inteligente'; currentContactId?: string | null } = {},
): Promise<Map<string, Parties>> {
  const known = dataOrThrow(
    await supabase
      .from('crm_accounts')
      .select('id, cliente_id')
      .eq('company_id', company_id)
      .in(
        'cliente_id',
        customers.map(({ id }) => id),
      )
      .order('created_at')
      .order('id'),
  );
  // A Map keeps the last value set for a key. The rows come oldest first, so reversing them lets
  // the oldest account win when a customer has several.
  const accounts = new Map(known.reverse().map(({ id, cliente_id }) => [cliente_id, id]));
  const missing = customers
    .filter(({ id }) => !accounts.has(id))
    .map((customer) => {
      const { razao_social, nome_fantasia, telefone, email, endereco, numero, bairro, cidade, uf, cep } =
        customer;
      // The origem and the complemento are written only when the caller names an origem.
      return {
        ...{ razao_social, nome_fantasia, telefone, email, endereco, numero, bairro, cidade, uf, cep },
        id: ids(`conta ${customer.id}`),
        company_id,
        cliente_id: customer.id,
        cnpj: customer.cnpj_cpf,
        status: 'ativo',
        ...(origem && { origem, complemento: customer.complemento }),
      };
    });
  if (missing.length > 0) dataOrThrow(await supabase.from('crm_accounts').upsert(missing).select('id'));
  // From here on every customer has an entry in `accounts`, which the `!` on the lookups below
  // relies on.
  for (const { id, cliente_id } of missing) accounts.set(cliente_id, id);

  const people = dataOrThrow(
    await supabase
      .from('crm_contacts')
      .select('id, account_id')
      .eq('company_id', company_id)
      .in('account_id', [...accounts.values()])
      .order('is_principal', { ascending: false })
      .order('created_at')
      .order('id'),
  );
  const parties = new Map<string, Parties>();
  for (const { id } of customers) {
    const account_id = accounts.get(id)!;
    const there = people.filter((person) => person.account_id === account_id);
    // The current contact counts only if he is among this account's people; otherwise the first in
    // the order of the query is taken, principal ones ahead of the rest and then the oldest.
    const person = there.find((one) => one.id === currentContactId) ?? there[0];
    if (person) parties.set(id, { account_id, contact_id: person.id });
  }
  const alone = customers.filter(({ id }) => !parties.has(id));
  if (alone.length === 0) return parties;
  // Whoever wrote from the customer's number is known already.
  const contacts = await contactsForCustomers(company_id, alone, ids);
  // Keyed by contact, because two customers can be matched to the same contact that has no company
  // name, and Postgres refuses an upsert that holds the same id twice.
  const joined = new Map<string, { id: string; phone: string; account_id: string }>();
  for (const { id } of alone) {
    const contact = contacts.get(id)!;
    const account_id = accounts.get(id)!;
    parties.set(id, { account_id, contact_id: contact.id });
    joined.set(contact.id, { id: contact.id, phone: contact.phone, account_id });
  }
  // Found and new contacts alike become the principal person of the account, so the next call
  // meets them in the `people` query and needs no search by phone or name.
  const rows = [...joined.values()].map((contact) => ({ ...contact, company_id, is_principal: true }));
  dataOrThrow(await supabase.from('crm_contacts').upsert(rows).select('id'));
  return parties;
}

/** The same for one customer. The deal's own contact stays when he belongs to the account. */
export const resolveCrmAccountForCliente = async (
  company_id: string,
  customer: Customer,
  currentContactId: string | null,
  ids: RepeatableIds,
  origem?: 'lead_inteligente',
): Promise<Parties> =>
  (await resolveCrmAccounts(company_id, [customer], ids, { origem, currentContactId })).get(customer.id)!;
