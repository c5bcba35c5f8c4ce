import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useIsAdmin } from '@/access/data/roles';
import { fetchSellerReader, fetchSellerScope, unlessFailed } from '@/access/data/sellerScope';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { type OwnOrder, useWithOwnOrders } from '@/offline/outbox/ownOrders';
import { netValueOf, soldSince, takenAt } from '@/offline/rules/storedRecords';
import { fetchWithin } from '@/shared/chunks';
import { rightNow } from '@/shared/clock';
import { type DayKey, todayKey } from '@/shared/dates';
import type { LoginId, VendedorId } from '@/shared/ids';
import { NOT_SOLD } from '@/shared/orderFigures';
import {
  figuresOnDay,
  type SalesFigures,
  type SoldOrder,
  salesBounds,
  salesFigures,
} from '../rules/salesDay';

export type DashboardStats = SalesFigures & {
  metaMes: number;
  clientesAtivos: number;
  /** The day on which the figures were read. */
  dia?: DayKey;
};

function fetchSoldOrders(scope: VendedorId[] | null, now: Date): Promise<SoldOrder[]> {
  const { month, yesterday } = salesBounds(now);
  const since = new Date(Math.min(month.getTime(), yesterday.getTime()));
  return fetchWithin(scope, async (sellers) => {
    let read = supabase
      .from('pedidos')
      .select('data_pedido, valor_total, valor_bonificacao')
      .not('status', 'in', NOT_SOLD)
      .gte('data_pedido', since.toISOString());
    if (sellers) read = read.in('vendedor_id', sellers);
    return dataOrThrow(await read.order('id')) as SoldOrder[];
  });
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
  return goal?.valor_meta ?? 0;
}

async function fetchStats(userId: LoginId, isAdmin: boolean): Promise<DashboardStats> {
  const now = rightNow();
  const scope = await fetchSellerScope(await fetchSellerReader(userId, isAdmin));
  const [orders, clientesAtivos, metaMes] = await Promise.all([
    fetchSoldOrders(scope, now),
    supabase.rpc('contar_clientes_ativos', scope ? { p_vendedores: scope } : {}).then(dataOrThrow),
    fetchMonthGoal(userId, now),
  ]);
  return { ...salesFigures(orders, now), clientesAtivos, metaMes, dia: todayKey(now) };
}

/** What this device has sold since the figures were read. */
function withOwnSales(stats: DashboardStats, orders: readonly OwnOrder[]): DashboardStats {
  const own = salesFigures(
    soldSince(orders, salesBounds().month).map((order) => ({
      data_pedido: takenAt(order).toISOString(),
      valor_total: netValueOf(order),
      valor_bonificacao: 0,
    })),
  );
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
  const stats = useQuery({
    queryKey: ['dashboard-stats', effectiveUserId, isAdmin],
    reads: ['contar_clientes_ativos', 'hierarquia_comercial', 'metas_vendas', 'pedidos', 'vendedores'],
    enabled: effectiveUserId !== null && isAdmin !== undefined,
    staleTime: 15 * 60_000,
    // An app left open over night would say all day that nothing was sold.
    refetchInterval: ({ state }) => (state.data && state.data.dia !== todayKey() ? 60_000 : false),
    select: (saved: DashboardStats) => figuresOnDay(saved),
    queryFn: () => fetchStats(effectiveUserId as LoginId, isAdmin === true),
  });
  return unlessFailed([admin], useWithOwnOrders(stats, withOwnSales, !isSimulating));
}
