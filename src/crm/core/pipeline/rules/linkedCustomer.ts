/*
 * Finds the customer behind each deal when its account doesn't name one. `namesToLookUp` collects
 * the contacts' names to ask the database for, and `linkedCustomers` matches the customers that
 * come back, ignoring case and outer spaces.
 */
import type { Deal } from './deals';

export type NamedCustomer = { id: string; razao_social: string; nome_fantasia: string | null };
type Linked = Pick<Deal, 'id' | 'account' | 'contact'>;

const normalized = (text: string | null | undefined) => (text ?? '').trim().toLowerCase();

/** What deals without a linked account may be found by. */
export const namesToLookUp = (deals: readonly Linked[]): string[] => [
  ...new Set(
    deals
      .filter(({ account }) => !account?.cliente_id)
      .flatMap(({ contact }) => [contact?.company_name?.trim(), contact?.name?.trim()])
      .filter((name): name is string => Boolean(name)),
  ),
];

/** The sales-force customer of each deal: its account's, or else the one that its contact's names point to. */
export function linkedCustomers(deals: readonly Linked[], customers: readonly NamedCustomer[]) {
  const named = new Map<string, NamedCustomer[]>();
  for (const customer of customers) {
    for (const name of [normalized(customer.razao_social), normalized(customer.nome_fantasia)]) {
      // A customer whose two names are alike stands twice under that name, so he isn't a single
      // match below; `knownAs` still finds him.
      if (name) named.set(name, [...(named.get(name) ?? []), customer]);
    }
  }
  const found = new Map<string, string>();
  for (const { id, account, contact } of deals) {
    const person = normalized(contact?.name);
    const company = normalized(contact?.company_name);
    // Without a person's name nobody is picked, or else an empty name would match customers
    // without a nome_fantasia.
    const knownAs = (list: readonly NamedCustomer[]) =>
      person ? list.find(({ nome_fantasia }) => normalized(nome_fantasia) === person) : undefined;
    const byPerson = named.get(person) ?? [];
    const byCompany = named.get(company) ?? [];
    // The person's name goes before the company's. If several customers bear it and none as
    // nome_fantasia, the company's name decides, and there the first one is taken as a last
    // resort.
    const customer =
      account?.cliente_id ??
      (byPerson.length === 1 ? byPerson[0] : knownAs(byPerson))?.id ??
      (byCompany.length === 1 ? byCompany[0] : (knownAs(byCompany) ?? byCompany[0]))?.id;
    if (customer) found.set(id, customer);
  }
  return found;
}
