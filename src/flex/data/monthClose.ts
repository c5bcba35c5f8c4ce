/*
 * Reads the monthly closings of the FLEX accounts and their summary, and closes, reprocesses or
 * reopens a month. The closing itself happens in database functions; the hooks here call them and
 * word the result. The closings come from their own table, while the summary is added up from the
 * single movements, so it has figures for a month that isn't closed yet.
 */
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import { roundToCents } from '@/shared/money';
import { toNumber } from '@/shared/toNumber';
import { monthNameOf } from '../rules/months';

/**
 * Highest balance first, with the id settling ties so that equal balances keep their order between
 * reads. The PDF relies on this when it cuts the list.
 */
async function fetchCloses(tenantId: string, month: string) {
  return dataOrThrow(
    await supabase
      .from('flex_user_month_close')
      .select('*, vendedor:vendedores(nome, codigo)')
      .eq('tenant_id', tenantId)
      .eq('reference_month', month)
      .order('closing_balance', { ascending: false })
      .order('id'),
  );
}
/**
 * Taken from the query itself, so the type follows the selected columns and the joined person.
 */
export type FlexClose = Awaited<ReturnType<typeof fetchCloses>>[number];

/** What the other columns don't tell: without it they would not add up to the last one. */
export const adjustmentsOf = (row: FlexClose) =>
  roundToCents(
    row.closing_balance -
      row.opening_balance -
      row.total_credits -
      row.total_transfers_in +
      row.total_transfers_out,
  );

/**
 * Lists vendedores among its reads because names and codes are joined in from there.
 */
export function useFlexMonthCloses(month: string) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-user-month-closes', tenantId, month],
    reads: ['flex_user_month_close', 'vendedores'],
    queryFn: () => fetchCloses(tenantId!, month),
    enabled: !!tenantId,
  });
}

const namedMonth = (month: string) => `${monthNameOf(month)}/${month.slice(0, 4)}`;

export const useCloseFlexMonth = () =>
  useWrite({
    // Blank notes are sent as null.
    write: async ({ month, notes }: { month: string; notes?: string }) =>
      dataOrThrow(
        await supabase.rpc('close_flex_month', { p_reference_month: month, p_observacoes: notes || null }),
      ),
    success: (_closed, { month }) => `Fechamento de ${namedMonth(month)} realizado com sucesso`,
    failure: 'Erro ao realizar fechamento',
    changes: ['close_flex_month'],
  });

/** The figures are taken anew over the old ones: the month is never without its closing. */
export const useReprocessFlexMonth = () =>
  useWrite({
    // The same function as for closing, called without notes.
    write: async (month: string) =>
      dataOrThrow(await supabase.rpc('close_flex_month', { p_reference_month: month, p_observacoes: null })),
    success: (_closed, month) => `Mês ${namedMonth(month)} reprocessado`,
    failure: 'Erro ao reprocessar',
    changes: ['close_flex_month'],
  });

export const useReopenFlexMonth = () =>
  useWrite({
    // Only the month is passed on; its closings are dealt with in the database.
    write: async (month: string) =>
      dataOrThrow(await supabase.rpc('reopen_flex_month', { p_reference_month: month })),
    success: (_count, month) => `Mês ${namedMonth(month)} reaberto`,
    failure: 'Erro ao reabrir mês',
    changes: ['reopen_flex_month'],
  });

type Summary = {
  totalCredits: number;
  totalTransfersIn: number;
  totalTransfersOut: number;
  totalAdjustments: number;
  netBalance: number;
  transactionCount: number;
};

/**
 * Adds the movements up here, which takes the complete set: fetchAllPages asks page by page, and
 * the order by id keeps rows from being repeated or missed between pages.
 */
async function fetchSummary(tenantId: string, month: string): Promise<Summary> {
  const rows = await fetchAllPages((first, last) =>
    supabase
      .from('flex_user_transaction')
      .select('transaction_type, amount')
      .eq('tenant_id', tenantId)
      .eq('reference_month', month)
      // An account that begins the month with nothing is noted, but nothing moved.
      .neq('amount', 0)
      .order('id')
      .range(first, last),
  );
  // Rounded to cents because adding decimals as floating-point numbers leaves traces such as
  // 0.30000000000000004.
  const total = (type: string) =>
    roundToCents(
      rows.reduce((sum, row) => (row.transaction_type === type ? sum + toNumber(row.amount) : sum), 0),
    );
  const totalCredits = total('CREDIT_SHARE');
  const totalTransfersIn = total('TRANSFER_IN');
  const totalTransfersOut = total('TRANSFER_OUT');
  const totalAdjustments = total('ADJUSTMENT');
  // Transfers out are subtracted, so their rows are expected to hold positive amounts: 200 + 50 -
  // 30 + 10 gives 230. Other types, such as a carryover, count as transactions but stay out of the
  // net balance.
  return {
    totalCredits,
    totalTransfersIn,
    totalTransfersOut,
    totalAdjustments,
    netBalance: roundToCents(totalCredits + totalTransfersIn - totalTransfersOut + totalAdjustments),
    transactionCount: rows.length,
  };
}
export type FlexMonthSummary = Summary;

export function useFlexMonthSummary(month: string) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-user-month-summary', tenantId, month],
    reads: ['flex_user_transaction'],
    queryFn: () => fetchSummary(tenantId!, month),
    enabled: !!tenantId,
  });
}
