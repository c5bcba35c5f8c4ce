import { useVendedorAtual } from '@/access/data/roles';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { monthBalance } from '@/catalog/flex/rules/flex';
import { type FlexTotals, summarizeFlexTransactions } from '@/catalog/flex/rules/flexTotals';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { todayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { roundToCents } from '@/shared/money';

type Account = Pick<
  Row<'flex_account'>,
  'id' | 'tenant_id' | 'vendedor_id' | 'current_balance' | 'created_at' | 'updated_at'
>;
export type FlexMonthAccount = Account &
  FlexTotals & {
    /** What the month before left over. */
    carried_over: number;
    /** Everything else that came in and went out. */
    came_in: number;
    went_out: number;
    vendedor?: { id: VendedorId; nome: string; codigo: string | null } | null;
  };

const balanceOf = (movements: Parameters<typeof monthBalance>[0]) => roundToCents(monthBalance(movements));

const withMonth = <Found extends Account>(
  account: Found,
  movements: readonly Pick<Row<'flex_transaction'>, 'transaction_type' | 'amount'>[],
) => {
  const isCarried = (movement: (typeof movements)[number]) => movement.transaction_type === 'MONTH_CARRYOVER';
  const own = movements.filter((movement) => !isCarried(movement));
  return {
    ...account,
    current_balance: balanceOf(movements),
    ...summarizeFlexTransactions(movements),
    carried_over: balanceOf(movements.filter(isCarried)),
    came_in: balanceOf(own.filter((movement) => monthBalance([movement]) > 0)),
    went_out: -balanceOf(own.filter((movement) => monthBalance([movement]) < 0)) || 0,
  };
};

async function fetchMonthAccount(sellerId: VendedorId, month: string): Promise<FlexMonthAccount | null> {
  // A new month begins when somebody first asks for its balance: before that nothing has been carried over.
  if (month === todayKey().slice(0, 7)) {
    dataOrThrow(await supabase.rpc('flex_saldo_mes', { p_vendedor_id: sellerId }));
  }
  const account = dataOrThrow(
    await supabase
      .from('flex_account')
      .select(
        'id, tenant_id, vendedor_id, current_balance, created_at, updated_at, vendedor:vendedores(id, nome, codigo)',
      )
      .eq('vendedor_id', sellerId)
      .maybeSingle(),
  );
  if (!account) return null;
  const movements = await fetchAllPages((first, last) =>
    supabase
      .from('flex_transaction')
      .select('transaction_type, amount')
      .eq('vendedor_id', sellerId)
      .eq('reference_month', month)
      .order('id')
      .range(first, last),
  );
  return withMonth(account, movements);
}

/** The device holds the own account and the month in which it was last prepared. */
async function savedMonthAccount(sellerId: VendedorId, month: string): Promise<FlexMonthAccount | null> {
  const accounts = await readCatalogTable<Row<'flex_account'>>('flex_account');
  const account = accounts.find(({ vendedor_id }) => vendedor_id === sellerId);
  if (!account) return null;
  const movements = await readCatalogTable<Row<'flex_transaction'>>('flex_transaction');
  return withMonth(
    account,
    movements.filter((row) => row.vendedor_id === sellerId && row.reference_month === month),
  );
}

export function useFlexUserAccountMine(month = todayKey().slice(0, 7)) {
  const own = useVendedorAtual().data;
  const sellerId = own?.id;
  return useQuery({
    queryKey: ['flex-user-account-mine', sellerId, month],
    reads: ['flex_account', 'flex_transaction', 'vendedores', 'flex_saldo_mes'],
    queryFn: async () =>
      sellerId
        ? fetchOrReadSaved(
            () => fetchMonthAccount(sellerId, month),
            () => savedMonthAccount(sellerId, month),
          )
        : null,
    // Whoever sells nothing has no account; that is an answer, too.
    enabled: own !== undefined,
  });
}

export type TransferInput = {
  fromVendedorId: VendedorId;
  toVendedorId: VendedorId;
  amount: number;
  description?: string;
};

export function useTransferFlexBalance() {
  const { tenantId } = useTenant();
  return useWrite({
    write: async ({ fromVendedorId, toVendedorId, amount, description }: TransferInput) => {
      if (!tenantId) throw new Error('Tenant não encontrado');
      const reply = dataOrThrow(
        await supabase.rpc('transfer_flex_user_balance', {
          p_from_vendedor_id: fromVendedorId,
          p_to_vendedor_id: toVendedorId,
          p_amount: amount,
          p_description: description || null,
        }),
      ) as { success: boolean; error: string | null };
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
    queryFn: async () =>
      Number(dataOrThrow(await supabase.rpc('flex_creditos_pendentes', { p_vendedor_id: vendedorId }))),
  });
