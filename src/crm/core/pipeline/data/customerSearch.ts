/*
 * Finds customers for a picker by typed text and names the one that is already chosen. Both ways
 * build the label with the same function, so a customer reads the same in the list and in the
 * form.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { matchingSearch } from '@/backend/matchingSearch';
import { useQuery } from '@/backend/queries';
import { customerNameOf } from '@/customers/rules/customerNameOf';

type Found = {
  id: string;
  codigo: string | null;
  razao_social: string;
  nome_fantasia: string | null;
  cnpj_cpf: string | null;
};

/**
 * A customer with codigo 12 named Sol reads `12 - Sol`; without a codigo only the name is left.
 */
const labelOf = (customer: Found) =>
  customer.codigo ? `${customer.codigo} - ${customerNameOf(customer)}` : customerNameOf(customer);

export async function searchCustomers(typed: string) {
  const active = supabase
    .from('clientes')
    .select('id, razao_social, nome_fantasia, codigo, cnpj_cpf')
    .eq('status', 'ativo');
  // The id settles the order among equal names, so the cut at 50 doesn't vary between searches.
  const found = dataOrThrow(await matchingSearch(active, typed).order('razao_social').order('id').limit(50));
  return found.map((customer) => ({
    value: customer.id,
    label: labelOf(customer),
    description: customer.cnpj_cpf ?? undefined,
  }));
}

/** Names the customer that a form begins with. */
export const useCustomerLabel = (id: string | null) =>
  useQuery({
    queryKey: ['cliente-edit', id],
    reads: ['clientes'],
    enabled: id !== null,
    // Unlike the search this doesn't ask for active customers only, so a form can still name one
    // that has become inactive. `enabled` keeps the query from running while the id is null, which
    // the cast relies on.
    queryFn: async () =>
      labelOf(
        dataOrThrow(
          await supabase
            .from('clientes')
            .select('id, razao_social, nome_fantasia, codigo, cnpj_cpf')
            .eq('id', id as string)
            .single(),
        ),
      ),
  });
