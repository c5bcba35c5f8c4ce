/*
 * Works out the own account for a month, sends transfers and asks for pending credits.
 * `useFlexUserAccountMine` goes through `fetchOrReadSaved`, with a reader for the server and one
 * for the device; both end in `withMonth`, which derives the figures from the month's movements.
 * What the seller's own orders on the device have spent is then taken off by `lessOwnOrders`.
 * Transfers are written separately and name what they change.
 */
import { useVendedorAtual, type VendedorAtual } from '@/access/data/roles';
import { unlessFailed } from '@/access/data/sellerScope';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { monthBalance, openMonthOf } from '@/catalog/flex/rules/flex';
import { type FlexTotals, summarizeFlexTransactions } from '@/catalog/flex/rules/flexTotals';
import { type OwnOrder, useWithOwnOrders } from '@/offline/outbox/ownOrders';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { soldSince } from '@/offline/rules/storedRecords';
import { tableAnsweredAt } from '@/offline/store/catalogReadiness';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { dateOfDay, todayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { roundToCents } from '@/shared/money';
import { flowOf, OWN_KINDS } from '../rules/figures';

type Account = Pick<
  Row<'flex_account'>,
  'id' | 'tenant_id' | 'vendedor_id' | 'current_balance' | 'reference_month' | 'created_at' | 'updated_at'
>;
export type FlexMonthAccount = Account &
  FlexTotals & {
    /** Whose figures these are: the month asked for or, once the office has closed it, the one that is open. */
    month: string;
    /** What the month before left over. */
    carried_over: number;
    /** Everything else that came in and went out. */
    came_in: number;
    /**
     * A positive amount: a discount of 30 is 30 here, not -30. That is why spending is added to it
     * while the balance goes down.
     */
    went_out: number;
    vendedor?: { id: VendedorId; nome: string; codigo: string | null } | null;
  };

const balanceOf = (movements: Parameters<typeof monthBalance>[0]) => roundToCents(monthBalance(movements));

/**
 * `pedido_id` is needed by `flowOf`: what an order gives back lowers what orders took instead of
 * counting as money that came in.
 */
type Movement = Pick<Row<'flex_transaction'>, 'transaction_type' | 'amount' | 'pedido_id'>;

/**
 * The stored balance is overwritten by the sum of the movements, so the caller must pass all those
 * of one seller and one month. A CREDIT of 20 and a DEBIT of 5 give a balance of 15, with 20 in
 * `came_in` and 5 in `went_out`.
 */
const withMonth = <Found extends Account>(account: Found, month: string, movements: readonly Movement[]) => {
  const { credits, debits } = flowOf(movements, OWN_KINDS);
  return {
    ...account,
    month,
    current_balance: balanceOf(movements),
    ...summarizeFlexTransactions(movements),
    carried_over: balanceOf(
      movements.filter(({ transaction_type }) => transaction_type === 'MONTH_CARRYOVER'),
    ),
    came_in: credits,
    went_out: debits,
  };
};

async function fetchMonthAccount(sellerId: VendedorId, month: string): Promise<FlexMonthAccount | null> {
  // A new month begins when somebody first asks for its balance: before that nothing has been carried over.
  if (month === todayKey().slice(0, 7)) {
    dataOrThrow(await supabase.rpc('flex_saldo_mes', { p_vendedor_id: sellerId }));
  }
  // Must follow the call above, so that the account and its movements are read as that call leaves
  // them.
  const account = dataOrThrow(
    await supabase
      .from('flex_account')
      .select(
        'id, tenant_id, vendedor_id, current_balance, reference_month, created_at, updated_at, vendedor:vendedores(id, nome, codigo)',
      )
      .eq('vendedor_id', sellerId)
      .maybeSingle(),
  );
  if (!account) return null;
  // From here on `open` counts, not the month asked for. It selects the movements and is handed
  // back as `month`, so the figures and their label agree.
  const open = openMonthOf(account, month);
  const movements = await fetchAllPages((first, last) =>
    supabase
      .from('flex_transaction')
      .select('transaction_type, amount, pedido_id')
      .eq('vendedor_id', sellerId)
      .eq('reference_month', open)
      .order('id')
      .range(first, last),
  );
  return withMonth(account, open, movements);
}

/** The device holds the own account and the month in which it was last prepared. */
async function savedMonthAccount(own: VendedorAtual, month: string): Promise<FlexMonthAccount | null> {
  const accounts = await readCatalogTable<Row<'flex_account'>>('flex_account');
  const account = accounts.find(({ vendedor_id }) => vendedor_id === own.id);
  if (!account) return null;
  const open = openMonthOf(account, month);
  // The saved table is read whole, so seller and month are filtered below, as the server does for
  // `fetchMonthAccount`.
  const movements = await readCatalogTable<Row<'flex_transaction'>>('flex_transaction');
  return withMonth(
    { ...account, vendedor: own },
    open,
    movements.filter((row) => row.vendedor_id === own.id && row.reference_month === open),
  );
}

/** Credits count once an order is invoiced; what it spends is gone when it is taken. */
const lessOwnOrders = (account: FlexMonthAccount | null, orders: readonly OwnOrder[]) => {
  // An order that names no seller is taken to belong to this account.
  const isOurs = ({ pedido }: Pick<OwnOrder, 'pedido'>) =>
    !pedido.vendedor_id || pedido.vendedor_id === account?.vendedor_id;
  // Starts at the first day of today's month, "2026-12-01" for any day in December 2026, whatever
  // month the account shows. The caller must therefore apply this to the running month only.
  const sold = soldSince(orders, dateOfDay(`${todayKey().slice(0, 7)}-01`)).filter(isOurs);
  const spent = sold.reduce((sum, { flexConsumido = 0 }) => sum + flexConsumido, 0);
  // With nothing spent the same object goes back, and without an account null stays null.
  // Otherwise, 12.50 spent turns a balance of 100 into 87.50 and a `went_out` of 30 into 42.50;
  // `came_in` stays as it is.
  if (!account || spent === 0) return account;
  return {
    ...account,
    current_balance: roundToCents(account.current_balance - spent),
    went_out: roundToCents(account.went_out + spent),
    total_transferred_out: roundToCents(account.total_transferred_out + spent),
  };
};

export function useFlexUserAccountMine(month = todayKey().slice(0, 7)) {
  const seller = useVendedorAtual();
  const own = seller.data;
  const sellerId = own?.id;
  const account = useQuery({
    queryKey: ['flex-user-account-mine', sellerId, month],
    reads: ['flex_account', 'flex_transaction', 'vendedores', 'flex_saldo_mes'],
    // `own` has three states: undefined is not known yet and holds the query back, null answers
    // null, and a seller has the account fetched.
    queryFn: async () =>
      own
        ? fetchOrReadSaved(
            () => fetchMonthAccount(own.id, month),
            (tellAge) => {
              tellAge(tableAnsweredAt('flex_account'));
              return savedMonthAccount(own, month);
            },
          )
        : null,
    // Whoever sells nothing has no account; that is an answer, too.
    enabled: own !== undefined,
  });
  // The last argument is true for the running month alone, since `lessOwnOrders` picks orders by
  // today's month and would take them off an earlier one wrongly.
  return useWithOwnOrders(unlessFailed([seller], account), lessOwnOrders, month === todayKey().slice(0, 7));
}

export type TransferInput = {
  /**
   * Supplied by the caller and sent as `p_id`, where the database function takes one.
   */
  id: string;
  fromVendedorId: VendedorId;
  toVendedorId: VendedorId;
  amount: number;
  description?: string;
};

export function useTransferFlexBalance() {
  const { tenantId } = useTenant();
  return useWrite({
    write: async ({ id, fromVendedorId, toVendedorId, amount, description }: TransferInput) => {
      if (!tenantId) throw new Error('Tenant não encontrado');
      const request = {
        p_from_vendedor_id: fromVendedorId,
        p_to_vendedor_id: toVendedorId,
        p_amount: amount,
        p_description: description || null,
      };
      // Not unwrapped at once: one error code is expected here and leads to a second attempt
      // instead of a failure.
      const answer = await supabase.rpc('transfer_flex_user_balance', { ...request, p_id: id });
      // A hosted project whose tables are older takes no id.
      const isOlder = answer.error?.code === 'PGRST202';
      // PGRST202 means that no function matched the arguments, so the first call moved nothing and
      // repeating it without the id can't transfer twice. Any other error is left in `answer` and
      // thrown here.
      const reply = dataOrThrow(
        isOlder ? await supabase.rpc('transfer_flex_user_balance', request) : answer,
      ) as { success: boolean; error: string | null };
      // The call itself can succeed and still refuse the transfer. Without this check a refusal
      // would be reported as a success.
      if (!reply.success) throw new Error(reply.error || 'Erro na transferência');
    },
    success: 'Transferência realizada com sucesso!',
    changes: ['transfer_flex_user_balance'],
  });
}

export const usePendingCredits = (vendedorId: VendedorId) =>
  useQuery({
    queryKey: ['flex-creditos-pendentes', vendedorId],
    reads: ['pedidos', 'itens_pedido', 'flex_distribution_config', 'flex_creditos_pendentes'],
    // Converted so that callers can calculate with it even if the sum arrives as text; null would
    // become 0.
    queryFn: async () =>
      Number(dataOrThrow(await supabase.rpc('flex_creditos_pendentes', { p_vendedor_id: vendedorId }))),
  });
