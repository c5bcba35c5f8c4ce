import { dataOrThrow, supabase } from '@/backend/client';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import type { RepeatableIds } from '@/shared/repeatableIds';
import { NO_PHONE, normalizeCrmPhone } from '../../rules/fields';

type Customer = Row<'clientes'>;

export const fetchCustomer = async (id: string): Promise<Customer> =>
  dataOrThrow(await supabase.from('clientes').select('*').eq('id', id).single());

const contactColumns = (customer: Customer) => ({
  name: customerNameOf(customer),
  phone: customer.telefone || NO_PHONE,
  email: customer.email,
  company_name: customer.razao_social,
});

/**
 * The person of the CRM who stands for a customer, made when there is none. All customers without a phone share one
 * placeholder, so it never finds anybody: these are known by their company's name.
 */
export async function contactForCustomer(company_id: string, customer: Customer, ids: RepeatableIds) {
  const columns = contactColumns(customer);
  const phone = normalizeCrmPhone(columns.phone);
  const known = supabase.from('crm_contacts').select('id, company_name').eq('company_id', company_id);
  const found = dataOrThrow(
    await (phone && phone !== NO_PHONE
      ? known.eq('phone_normalized', phone)
      : known.eq('phone', NO_PHONE).eq('company_name', customer.razao_social)
    )
      .order('created_at')
      .order('id'),
  );
  // Two shops of one owner share his number: whoever names the other shop would bring its orders and visits here.
  const own =
    found.find(({ company_name }) => company_name === customer.razao_social) ??
    found.find(({ company_name }) => !company_name || company_name === customer.nome_fantasia);
  return own?.id ?? (await insertRow('crm_contacts', { ...columns, id: ids('contato'), company_id })).id;
}

/** The account of a customer and the person to speak with there. The deal's own contact stays when he belongs to it. */
export async function resolveCrmAccountForCliente(
  company_id: string,
  customer: Customer,
  currentContactId: string | null,
  ids: RepeatableIds,
  origem?: 'lead_inteligente',
) {
  const { razao_social, nome_fantasia, telefone, email, endereco, numero, bairro, cidade, uf, cep } =
    customer;
  const [known] = dataOrThrow(
    await supabase
      .from('crm_accounts')
      .select('id')
      .eq('company_id', company_id)
      .eq('cliente_id', customer.id)
      .order('created_at')
      .order('id')
      .limit(1),
  );
  const account =
    known ??
    (await insertRow('crm_accounts', {
      ...{ razao_social, nome_fantasia, telefone, email, endereco, numero, bairro, cidade, uf, cep },
      id: ids('conta'),
      company_id,
      cliente_id: customer.id,
      cnpj: customer.cnpj_cpf,
      status: 'ativo',
      ...(origem && { origem, complemento: customer.complemento }),
    }));
  const people = dataOrThrow(
    await supabase
      .from('crm_contacts')
      .select('id')
      .eq('company_id', company_id)
      .eq('account_id', account.id)
      .order('is_principal', { ascending: false })
      .order('created_at')
      .order('id'),
  );
  const person = people.find(({ id }) => id === currentContactId) ?? people[0];
  if (person) return { account_id: account.id, contact_id: person.id };
  // Whoever wrote from the customer's number is known already.
  const contact_id = await contactForCustomer(company_id, customer, ids);
  await updateRow('crm_contacts', contact_id, { account_id: account.id, is_principal: true });
  return { account_id: account.id, contact_id };
}
