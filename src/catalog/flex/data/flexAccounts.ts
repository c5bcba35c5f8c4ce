/*
 * Reads accounts, bookings and the month's dashboard for a tenant, and writes manual adjustments.
 * A product filter is first turned into order line ids by `resolveFlexItemIds`; `fetchWithin` then
 * runs the booking query for those ids, or without them when no product was asked for.
 * `accountsOf` builds the account query for both the full list and the dashboard's short one. The
 * list of bookings is cut to a fixed length, whereas the dashboard reads all pages, since its
 * summary needs each booking of the month.
 */
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { fetchWithin } from '@/shared/chunks';
import type { VendedorId } from '@/shared/ids';
import { brazilianToday } from '@/shared/validity';
import { type FlexTransactionType, summarizeFlex } from '../rules/flex';
import { ACCOUNT_COLUMNS, type FlexAccount } from './flex';
import { type FlexProductFilter, resolveFlexItemIds } from './flexItems';

/** The budgets of all salespeople as the office sees them: accounts, bookings and the month's summary. */

export type FlexTransaction = Row<'flex_transaction'> & {
  pedido: Pick<Row<'pedidos'>, 'numero' | 'status'> | null;
};

type Options = { enabled?: boolean };

/**
 * Returns the query itself and is not `async`: awaiting would send it, and the dashboard still has
 * to add its `limit`.
 */
const accountsOf = (tenantId: string, sellerId?: VendedorId | null) => {
  const rows = supabase
    .from('flex_account')
    .select(ACCOUNT_COLUMNS, { count: 'exact' })
    .eq('tenant_id', tenantId);
  // The highest balance goes first; `id` settles equal balances, so the order stays the same
  // between requests.
  return (sellerId ? rows.eq('vendedor_id', sellerId) : rows)
    .order('current_balance', { ascending: false })
    .order('id');
};

export function useFlexAccounts(
  { vendedorId }: { vendedorId?: VendedorId } = {},
  { enabled = true }: Options = {},
) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-accounts', tenantId, vendedorId],
    reads: ['flex_account', 'vendedores'],
    // The `!` rests on `enabled` below, which needs a tenant.
    queryFn: async () => dataOrThrow(await accountsOf(tenantId!, vendedorId)),
    enabled: !!tenantId && enabled,
  });
}

/**
 * All fields narrow the result together; one left out does not restrict it. `month` is compared
 * with `reference_month` as it stands, so it needs the same form, such as 2026-03.
 */
export type FlexTransactionFilters = FlexProductFilter & {
  clienteId?: string;
  vendedorId?: VendedorId;
  month?: string;
  type?: FlexTransactionType;
  pedidoId?: string;
};

const LONGEST_TRANSACTION_LIST = 500;

async function fetchTransactions(
  tenantId: string,
  filters: FlexTransactionFilters,
): Promise<FlexTransaction[]> {
  // This has to come first, because bookings know their order line but are not filtered by product
  // directly.
  const itemIds = await resolveFlexItemIds(tenantId, filters);
  const rows = await fetchWithin(itemIds, async (ids) => {
    let query = supabase
      .from('flex_transaction')
      .select('*, pedido:pedidos(numero, status)')
      .eq('tenant_id', tenantId);
    if (filters.clienteId) query = query.eq('cliente_id', filters.clienteId);
    if (filters.vendedorId) query = query.eq('vendedor_id', filters.vendedorId);
    if (filters.month) query = query.eq('reference_month', filters.month);
    if (filters.type) query = query.eq('transaction_type', filters.type);
    if (filters.pedidoId) query = query.eq('pedido_id', filters.pedidoId);
    // Without a product filter there are no ids, and bookings that belong to no order line, such
    // as adjustments, stay in the list.
    if (ids) query = query.in('item_pedido_id', ids);
    // The limit holds for each request. Any booking among the newest 500 overall is also among the
    // newest 500 of its own request, so cutting here loses none that the final list needs.
    return dataOrThrow(
      await query.order('effective_at', { ascending: false }).order('id').limit(LONGEST_TRANSACTION_LIST),
    );
  });
  // Several requests give several sorted lists one after the other, so they are sorted again as a
  // whole. Two full ones make 1000 rows, of which the newest 500 remain.
  return rows
    .sort((a, b) => Date.parse(b.effective_at) - Date.parse(a.effective_at))
    .slice(0, LONGEST_TRANSACTION_LIST);
}

export function useFlexTransactions(filters: FlexTransactionFilters = {}, { enabled = true }: Options = {}) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-transactions', tenantId, filters],
    reads: ['flex_transaction', 'itens_pedido', 'pedidos', 'produtos'],
    queryFn: () => fetchTransactions(tenantId!, filters),
    enabled: !!tenantId && enabled,
  });
}

/** For the salesperson named, or the one of the customer; a negative amount takes from the balance. */
type Adjustment = { amount: number; description: string } & (
  | { clienteId: string; vendedorId?: undefined }
  | { vendedorId: VendedorId; clienteId?: undefined }
);

export function useCreateFlexAdjustment() {
  const { tenantId } = useTenant();
  return useWrite({
    write: async ({ clienteId, vendedorId, amount, description }: Adjustment, ids) => {
      if (!tenantId) throw new Error('Tenant não encontrado');
      // An adjustment has no order and no prices: order and line are `null`, the prices and margin
      // are 0, the quantity is 1, and `p_amount` alone carries the value. `Adjustment` lets the
      // caller give either a customer or a seller, and the other one is sent as `null`.
      const { data, error } = await supabase.rpc('process_flex_transaction', {
        p_tenant_id: tenantId,
        p_cliente_id: clienteId ?? null,
        p_vendedor_id: vendedorId ?? null,
        p_pedido_id: null,
        p_item_pedido_id: null,
        p_transaction_type: 'ADJUSTMENT',
        p_base_price: 0,
        p_applied_price: 0,
        p_margin_percent: 0,
        p_quantity: 1,
        p_amount: amount,
        p_description: description,
        p_id: ids(),
      });
      if (error) throw error;
      return data;
    },
    success: 'Ajuste FLEX realizado',
    failure: 'Erro ao criar ajuste',
    changes: ['process_flex_transaction'],
  });
}

type DashboardFilters = FlexProductFilter & { vendedorId?: VendedorId };
const TOP_ACCOUNTS = 10;

async function fetchDashboard(tenantId: string, month: string, filters: DashboardFilters) {
  const itemIds = await resolveFlexItemIds(tenantId, filters);
  // An empty list means that a product filter was set and no order line fits it; `null` means no
  // filter and goes on. The answer keeps the same shape, with a summary of no bookings.
  if (itemIds?.length === 0) {
    return { month, summary: summarizeFlex([]), topAccounts: [] as FlexAccount[], totalAccounts: 0 };
  }
  // The product filter narrows the bookings only. Accounts follow the seller alone, as a balance
  // is not split by product.
  const [bookings, accounts] = await Promise.all([
    fetchWithin(itemIds, (ids) =>
      fetchAllPages((first, last) => {
        let rows = supabase
          .from('flex_transaction')
          .select('transaction_type, amount, pedido_id')
          .eq('tenant_id', tenantId)
          .eq('reference_month', month);
        if (filters.vendedorId) rows = rows.eq('vendedor_id', filters.vendedorId);
        if (ids) rows = rows.in('item_pedido_id', ids);
        // Pages are cut by position, so they need a fixed order; without it a booking could be
        // counted twice or missed between two pages.
        return rows.order('id').range(first, last);
      }),
    ),
    accountsOf(tenantId, filters.vendedorId).limit(TOP_ACCOUNTS),
  ]);
  // The exact count ignores the limit: with 37 accounts, `topAccounts` holds 10 and
  // `totalAccounts` is 37.
  return {
    month,
    summary: summarizeFlex(bookings),
    topAccounts: dataOrThrow(accounts),
    totalAccounts: accounts.count ?? 0,
  };
}

/**
 * The default month is worked out anew at each call, so a screen that renders after the turn of
 * the month asks under a new key.
 */
export function useFlexDashboard(
  month = brazilianToday().slice(0, 7),
  filters: DashboardFilters = {},
  { enabled = true }: Options = {},
) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-dashboard', tenantId, month, filters],
    reads: ['flex_account', 'flex_transaction', 'itens_pedido', 'produtos', 'vendedores'],
    queryFn: () => fetchDashboard(tenantId!, month, filters),
    enabled: !!tenantId && enabled,
  });
}
