import type { QueryKey } from '@tanstack/react-query';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useIsAdmin } from '@/access/data/roles';
import { fetchSellerReader, fetchSellerScope, unlessFailed } from '@/access/data/sellerScope';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { isOfflineNow } from '@/offline/connection/monitor';
import { readCopy } from '@/offline/queries/savedCopies';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { fetchInChunks, fetchWithin } from '@/shared/chunks';
import { type DayKey, todayKey } from '@/shared/dates';
import type { LoginId, VendedorId } from '@/shared/ids';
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

const NOT_SOLD = '(cancelled,draft,rascunho)';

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

async function countActiveCustomers(scope: VendedorId[] | null): Promise<number> {
  if (!scope) {
    const { count, error } = await supabase
      .from('clientes')
      .select('id', { count: 'exact', head: true })
      .eq('status', 'ativo');
    if (error) throw new Error(error.message, { cause: error });
    return count ?? 0;
  }
  const [linked, owned] = await Promise.all([
    fetchInChunks(scope, async (sellers) =>
      dataOrThrow(
        await supabase
          .from('clientes_vendedores')
          .select('cliente_id, clientes!inner(status)')
          .in('vendedor_id', sellers)
          .eq('ativo', true)
          .eq('clientes.status', 'ativo')
          .order('id'),
      ),
    ),
    fetchInChunks(scope, async (sellers) =>
      dataOrThrow(
        await supabase
          .from('clientes')
          .select('id')
          .in('vendedor_id', sellers)
          .eq('status', 'ativo')
          .order('id'),
      ),
    ),
  ]);
  return new Set([...linked.map(({ cliente_id }) => cliente_id), ...owned.map(({ id }) => id)]).size;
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

/** What the device can tell by itself: only the size of the portfolio. */
async function statsFromDevice(queryKey: QueryKey): Promise<DashboardStats> {
  const saved = await readCopy<DashboardStats>(queryKey);
  if (saved) return saved;
  const vendedorId = getOfflineUserSnapshot()?.vendedor?.id;
  let clientesAtivos = 0;
  if (vendedorId) {
    const [clientes, links] = await Promise.all([
      readCatalogTable<{ id: string; status: string | null }>('clientes'),
      readCatalogTable<{ cliente_id: string; vendedor_id: VendedorId; ativo: boolean | null }>(
        'clientes_vendedores',
      ),
    ]);
    const portfolio = new Set(
      links
        .filter((link) => link.vendedor_id === vendedorId && link.ativo !== false)
        .map(({ cliente_id }) => cliente_id),
    );
    clientesAtivos = clientes.filter(
      ({ id, status }) => portfolio.has(id) && (!status || status === 'ativo'),
    ).length;
  }
  return { ...salesFigures([]), metaMes: 0, clientesAtivos };
}

async function fetchStats(userId: LoginId, isAdmin: boolean): Promise<DashboardStats> {
  const now = new Date();
  const scope = await fetchSellerScope(await fetchSellerReader(userId, isAdmin));
  const [orders, clientesAtivos, metaMes] = await Promise.all([
    fetchSoldOrders(scope, now),
    countActiveCustomers(scope),
    fetchMonthGoal(userId, now),
  ]);
  return { ...salesFigures(orders, now), clientesAtivos, metaMes, dia: todayKey(now) };
}

export function useDashboardStats() {
  const { effectiveUserId, isSimulating } = useEffectiveUser();
  const admin = useIsAdmin();
  const isAdmin = admin.data;
  const queryKey = ['dashboard-stats', effectiveUserId, isAdmin];
  const stats = useQuery({
    queryKey,
    reads: [
      'clientes',
      'clientes_vendedores',
      'hierarquia_comercial',
      'metas_vendas',
      'pedidos',
      'vendedores',
    ],
    enabled: effectiveUserId !== null && isAdmin !== undefined,
    staleTime: 15 * 60_000,
    // An app left open over night would say all day that nothing was sold.
    refetchInterval: ({ state }) => (state.data && state.data.dia !== todayKey() ? 60_000 : false),
    select: (saved: DashboardStats) => figuresOnDay(saved),
    queryFn: async (): Promise<DashboardStats> => {
      const read = () => fetchStats(effectiveUserId as LoginId, isAdmin === true);
      // The device's own portfolio is the administrator's: neither is ever shown as the other's.
      return isOfflineNow() && !isSimulating ? statsFromDevice(queryKey) : read();
    },
  });
  return unlessFailed([admin], stats);
}
