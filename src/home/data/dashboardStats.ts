/*
 * Reads the home page's sales figures, month goal and number of active customers, and adds the
 * sales still known just to this device. The hook waits until user and role are known, then
 * fetchStats works out which sellers count and reads everything in parallel. The result keeps the
 * day it was read on, which drives both the refresh after midnight and the adjustment in select.
 */
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useIsAdmin } from '@/access/data/roles';
import { fetchGoalScope, fetchSellerReader, fetchSellerScope, unlessFailed } from '@/access/data/sellerScope';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { type OwnOrder, useWithOwnOrders } from '@/offline/outbox/ownOrders';
import { isDraftOrder, netValueOf, takenAt } from '@/offline/rules/storedRecords';
import { fetchSalesReport } from '@/reports/analytics/data/salesReport';
import { rightNow } from '@/shared/clock';
import { addDays, type DayKey, dateOfDay, dayKeyOf, todayKey } from '@/shared/dates';
import type { LoginId, VendedorId } from '@/shared/ids';
import { figuresOnDay, type SalesFigures, salesFigures } from '../rules/salesDay';

export type DashboardStats = SalesFigures & {
  metaMes: number;
  clientesAtivos: number;
  /** The day on which the figures were read. */
  dia?: DayKey;
};

/** Added up by the backend: a large company sells thousands of times a month. */
async function fetchSales(scope: VendedorId[] | null, now: Date): Promise<SalesFigures> {
  const today = todayKey(now);
  const yesterday = addDays(today, -1);
  const month = `${today.slice(0, 7)}-01`;
  // The period must cover both yesterday and the whole month. On the 1st, yesterday lies in the
  // month before and becomes the start; on the 15th the start is the 1st.
  const { dias } = await fetchSalesReport(
    // An order may be dated a day ahead.
    { start: dateOfDay(yesterday < month ? yesterday : month), end: dateOfDay(addDays(today, 2)) },
    { p_vendedores: scope ?? undefined },
  );
  return salesFigures(dias, today);
}

async function fetchMonthGoal(userId: LoginId, now: Date): Promise<number> {
  const goal = dataOrThrow(
    await supabase
      .from('metas_vendas')
      .select('valor_meta')
      .eq('vendedor_id', userId)
      .eq('mes', now.getMonth() + 1)
      .eq('ano', now.getFullYear())
      .maybeSingle(),
  ) as { valor_meta: number | null } | null;
  // No row for this month and a row without a value both give 0.
  return goal?.valor_meta ?? 0;
}

async function fetchStats(userId: LoginId, isAdmin: boolean): Promise<DashboardStats> {
  // Taken once and passed on, so that sales, goal and dia refer to the same day even if midnight
  // passes during the reads.
  const now = rightNow();
  const scope = await fetchSellerScope(await fetchSellerReader(userId, isAdmin));
  // For an admin the goal may cover other sellers than the daily figures do.
  const goalScope = isAdmin ? await fetchGoalScope(userId) : scope;
  const sold = fetchSales(scope, now);
  // The same scope object shares the one sales request already started. A different one costs a
  // second request, of which just vendasMes is used.
  const [sales, { vendasMes }, clientesAtivos, metaMes] = await Promise.all([
    sold,
    goalScope === scope ? sold : fetchSales(goalScope, now),
    supabase.rpc('contar_clientes_ativos', scope ? { p_vendedores: scope } : {}).then(dataOrThrow),
    fetchMonthGoal(userId, now),
  ]);
  // vendasMes must come after the spread: it replaces the month's sum from sales with the one that
  // fits the goal.
  return { ...sales, vendasMes, clientesAtivos, metaMes, dia: todayKey(now) };
}

/** What this device has sold since the figures were read. */
function withOwnSales(stats: DashboardStats, orders: readonly OwnOrder[]): DashboardStats {
  const own = salesFigures(
    orders
      .filter((order) => !isDraftOrder(order))
      .map((order) => {
        const total = netValueOf(order);
        // An order with no positive net value adds nothing to the count: orders of 120 and 0 on
        // one day make 120 in sales and 1 order.
        return { date: dayKeyOf(takenAt(order)), total, count: total > 0 ? 1 : 0 };
      }),
  );
  // The goal, the customers and the day pass through unchanged.
  return {
    ...stats,
    vendasHoje: stats.vendasHoje + own.vendasHoje,
    pedidosHoje: stats.pedidosHoje + own.pedidosHoje,
    vendasOntem: stats.vendasOntem + own.vendasOntem,
    pedidosOntem: stats.pedidosOntem + own.pedidosOntem,
    vendasMes: stats.vendasMes + own.vendasMes,
  };
}

export function useDashboardStats() {
  const { effectiveUserId, isSimulating } = useEffectiveUser();
  const admin = useIsAdmin();
  const isAdmin = admin.data;
  // The role is part of the key because it changes which sellers are added up.
  const stats = useQuery({
    queryKey: ['dashboard-stats', effectiveUserId, isAdmin],
    reads: [
      'contar_clientes_ativos',
      'get_relatorio_vendas',
      'hierarquia_comercial',
      'metas_vendas',
      'user_roles',
      'vendedores',
    ],
    enabled: effectiveUserId !== null && isAdmin !== undefined,
    staleTime: 15 * 60_000,
    // An app left open over night would say all day that nothing was sold.
    refetchInterval: ({ state }) => (state.data && state.data.dia !== todayKey() ? 60_000 : false),
    // Works on the stored result at each use, while refetchInterval looks at the stored dia
    // itself. Once a result with today's dia arrives, the minute-by-minute reading stops.
    select: (saved: DashboardStats) => figuresOnDay(saved),
    queryFn: () => fetchStats(effectiveUserId as LoginId, isAdmin === true),
  });
  // admin is passed along because the query above stays disabled for as long as the role is
  // unknown. Orders of this device are added just outside a simulation.
  return unlessFailed([admin], useWithOwnOrders(stats, withOwnSales, !isSimulating));
}
