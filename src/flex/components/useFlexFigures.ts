/*
 * Gathers the figures behind the FLEX tiles, the monthly chart and the ring, for the signed-in
 * seller's account or for the company as filtered. The month is settled first, because the half
 * year of totals and the dashboard are asked for by it. Both modes share the monthly flow. The
 * company takes tiles and ring from the dashboard summary; the own account takes its tiles from
 * the account and its ring from the month's totals. Each result is still a query, so its state
 * reaches the page along with the data.
 */
import { useVendedorAtual } from '@/access/data/roles';
import { useFlexDashboard } from '@/catalog/flex/data/flexAccounts';
import { flexEffect } from '@/catalog/flex/rules/flex';
import type { RingSlice } from '@/kit/charts/chartParts';
import type { VendedorId } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import type { QueryLike } from '@/shared/queryLike';
import { useFlexMonthTotals } from '../data/office';
import { useFlexUserAccountMine } from '../data/ownAccount';
import { type MonthTotal, monthlyFlow, movementOf } from '../rules/figures';
import { halfYearUntil } from '../rules/months';
import { type FlexUserType, mapFlexTransactionUiType } from '../rules/movementView';
import type { FlexFilters } from './FlexFiltersBar';

export type FlexFigures = {
  credits: number;
  /** What counts as earned and spent here. */
  counted: string;
  debits: number;
  net: number;
  accounts: number;
  /**
   * Balance brought over from the month before; the company view gives 0.
   */
  carried: number;
  note?: string;
};

/**
 * Keeps the query's state and changes only the data. Undefined stays undefined, so change never
 * has to deal with data that hasn't arrived.
 */
const mapped = <From, To>(query: QueryLike<From>, change: (data: From) => To): QueryLike<To> => ({
  ...query,
  data: query.data === undefined ? undefined : change(query.data),
});

/**
 * MONTH_RESET has no slice, so a reset doesn't show in the ring. The type only picks the rows and
 * is taken off before the slice is handed on.
 */
const OWN_SLICES: readonly (Omit<RingSlice, 'value'> & { type: FlexUserType })[] = [
  { type: 'CREDIT_SHARE', name: 'Créditos', tone: 'success' },
  { type: 'TRANSFER_IN', name: 'Transferências Recebidas', tone: 'info' },
  { type: 'TRANSFER_OUT', name: 'Transferências Enviadas', tone: 'orange' },
  { type: 'ADJUSTMENT', name: 'Ajustes', tone: 'warning' },
  { type: 'MONTH_CARRYOVER', name: 'Transporte', tone: 'purple' },
];

const sumOfType = (rows: readonly MonthTotal[], type: FlexUserType) =>
  rows.reduce((sum, row) => {
    const { kind, effect } = flexEffect(movementOf(row));
    // Compares the mapped type, not the stored kind, as the slices are defined by what the user
    // sees. Effects of 50 and -20 of one type add up to 30.
    return mapFlexTransactionUiType(kind, effect).type === type ? sum + effect : sum;
  }, 0);

/** The tiles and charts: of the own account, or of the company as the filters narrow it. */
export function useFlexFigures(filters: FlexFilters, { ownAccountMode }: { ownAccountMode: boolean }) {
  const account = useFlexUserAccountMine();
  // After the closing, the own movements count in the next month: so it is for the page and for what is read ahead.
  const month = (ownAccountMode && account.data?.month) || filters.month;
  const own = useVendedorAtual().data?.id;
  // Unset filters become undefined. In the own account the seller comes from the login, whatever
  // the filter says.
  const narrowed = {
    vendedorId: (ownAccountMode ? own : (filters.vendedorId as VendedorId)) || undefined,
    produtoId: filters.produtoId || undefined,
    linhaId: filters.linhaId || undefined,
    grupoId: filters.grupoId || undefined,
  };
  const months = halfYearUntil(month);
  const totals: QueryLike<MonthTotal[]> = useFlexMonthTotals(months, narrowed);
  // Hooks can't be called conditionally, so the own account switches this query off instead of
  // skipping it.
  const overview = useFlexDashboard(month, narrowed, { enabled: !ownAccountMode });
  const monthly = mapped(totals, (rows) => monthlyFlow(rows, months, ownAccountMode));

  if (!ownAccountMode) {
    return {
      monthly,
      totals: mapped(
        overview,
        ({ summary, totalAccounts }): FlexFigures => ({
          credits: summary.totalCredits,
          counted: 'Conta só o que os pedidos geraram e consumiram.',
          debits: summary.totalDebits,
          net: summary.netBalance,
          accounts: totalAccounts,
          carried: 0,
          note: `Só deste mês, com ${formatMoney(summary.totalAdjustments)} de ajustes`,
        }),
      ),
      byType: mapped(overview, ({ summary }): RingSlice[] => [
        { name: 'Créditos', value: summary.totalCredits, tone: 'success' },
        { name: 'Débitos', value: summary.totalDebits, tone: 'danger' },
        { name: 'Estornos', value: summary.totalReversals, tone: 'warning' },
        { name: 'Ajustes', value: Math.abs(summary.totalAdjustments), tone: 'info' },
      ]),
    };
  }
  // An account that was looked for and not found gives zeros and a count of 0, while one still
  // loading gives no data. The ring takes absolute values after summing, since a slice has a size
  // but no sign.
  return {
    monthly,
    totals: mapped(
      account,
      (found): FlexFigures => ({
        credits: found?.came_in ?? 0,
        counted: 'Conta pedidos, verbas e transferências.',
        debits: found?.went_out ?? 0,
        net: found?.current_balance ?? 0,
        accounts: found ? 1 : 0,
        carried: found?.carried_over ?? 0,
      }),
    ),
    byType: mapped(totals, (rows): RingSlice[] =>
      OWN_SLICES.map(({ type, ...slice }) => ({
        ...slice,
        value: Math.abs(
          sumOfType(
            rows.filter((row) => row.mes === month),
            type,
          ),
        ),
      })),
    ),
  };
}
