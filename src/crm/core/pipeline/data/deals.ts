/*
 * Reads what the deal board shows: the open deals with their contact, account, lead status and
 * tags, the state of their unfinished activities, and the customers behind them. Each query names
 * the tables it reads and the company-wide ones wait until the company is known. The customers
 * come in a chain: the deals give names, the names give customers, and the customers' ids give the
 * order counts.
 */
import { useMemo } from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useCrmCompanyId } from '../../data/catalogs';
import { type Deal, pendingActivityStatuses } from '../rules/deals';
import { linkedCustomers, namesToLookUp } from '../rules/linkedCustomer';

/**
 * Moving a deal patches the cached list under this key, so the query and that write must both
 * build it here.
 */
export const dealsKey = (companyId: string) => ['crm-opportunities', companyId];

/** The open ones, the newest first. */
export function useCrmDeals() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: dealsKey(companyId),
    reads: [
      'crm_opportunities',
      'crm_contacts',
      'crm_accounts',
      'crm_lead_statuses',
      'crm_opportunity_tags',
      'crm_tags',
    ],
    enabled: companyId !== '',
    // Colleagues work on the same board: the copy on the device is only what is seen first.
    refetchOnMount: 'always',
    // The tags arrive nested in their link rows. They are flattened to a plain list, and a link
    // that comes without its tag is dropped.
    queryFn: async (): Promise<Deal[]> =>
      dataOrThrow(
        await supabase
          .from('crm_opportunities')
          .select(
            '*, contact:crm_contacts(name, phone, email, cargo, company_name), account:crm_accounts(id, razao_social, nome_fantasia, cliente_id), leadStatus:crm_lead_statuses(id, nome, cor), links:crm_opportunity_tags(tag:crm_tags(id, name, color))',
          )
          .eq('company_id', companyId)
          .eq('status', 'open')
          .order('created_at', { ascending: false })
          .order('id'),
      ).map(({ links, ...deal }) => ({ ...deal, tags: links.flatMap(({ tag }) => tag ?? []) })),
  });
}

export function usePendingActivityStatuses() {
  const companyId = useCrmCompanyId();
  const query = useQuery({
    queryKey: ['crm-pending-activities', companyId],
    reads: ['crm_activities'],
    enabled: companyId !== '',
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_activities')
          .select('id, opportunity_id, due_date')
          .eq('company_id', companyId)
          .is('completed_at', null)
          .not('opportunity_id', 'is', null)
          .order('id'),
      ),
  });
  const { data } = query;
  // Whether an activity is late is judged when the data changes, not at each render.
  const statuses = useMemo(() => pendingActivityStatuses(data ?? []), [data]);
  return { statuses, query };
}

/**
 * One shared array, because a literal `[]` as the default would be new at each render and make the
 * memos below run again.
 */
const NONE: readonly Deal[] = [];

/** The sales-force customer behind each deal, and how many orders each of them has. */
export function useDealCustomers(deals: readonly Deal[] = NONE) {
  const names = useMemo(() => namesToLookUp(deals), [deals]);
  const { data: named } = useQuery({
    queryKey: ['crm-clientes-by-company-name', names],
    reads: ['clientes'],
    enabled: names.length > 0,
    queryFn: async () => dataOrThrow(await supabase.rpc('get_clientes_por_nome', { p_nomes: names })),
  });
  // Deals whose account is linked have their customer at once; the others join when the lookup by
  // name has answered.
  const customers = useMemo(() => linkedCustomers(deals, named ?? []), [deals, named]);
  // Distinct and sorted, so the same customers give the same query key in whatever order the deals
  // stand.
  const ids = useMemo(() => [...new Set(customers.values())].sort(), [customers]);
  const { data: counted } = useQuery({
    queryKey: ['crm-pedidos-count', ids],
    reads: ['pedidos'],
    enabled: ids.length > 0,
    queryFn: async () => dataOrThrow(await supabase.rpc('get_pedidos_por_cliente', { p_cliente_ids: ids })),
  });
  // Stays undefined until the counts have come, which lets a caller tell "not known yet" from a
  // customer without an entry.
  const orderCounts = useMemo(
    () => counted && new Map(counted.map(({ cliente_id, pedidos }) => [cliente_id, pedidos])),
    [counted],
  );
  return { customers, orderCounts };
}
