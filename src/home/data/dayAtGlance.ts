/*
 * Supplies the smaller readings of the home page: the greeting name, overdue visits, sums of open
 * orders and critical rupture alerts. Each hook reads for the effective user, who may be a
 * simulated one, and returns a query result. The order sums follow the seller scope and are
 * completed with orders from this device, and the overdue visits are filtered out of the day's
 * route. The name is also kept in the offline context, so that it can be shown without a
 * connection.
 */
import type { UseQueryResult } from '@tanstack/react-query';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useAuth } from '@/access/data/AuthProvider';
import { useIsAdmin } from '@/access/data/roles';
import { fetchSellerReader, fetchSellerScope, unlessFailed } from '@/access/data/sellerScope';
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { type OwnOrder, useWithOwnOrders } from '@/offline/outbox/ownOrders';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { isDraftOrder, netValueOf } from '@/offline/rules/storedRecords';
import { getOfflineUserSnapshot, patchOfflineContext } from '@/offline/store/offlineContext';
import { fetchWithin } from '@/shared/chunks';
import { todayKey } from '@/shared/dates';
import type { LoginId, VendedorId } from '@/shared/ids';
import { orderNetValue } from '@/shared/orderFigures';
import { useRoteirosDia } from '@/visits/data/roteirosDia';
import { isVisitOverdue } from '../rules/salesDay';

const NAMELESS = 'Vendedor';

async function fetchName(userId: LoginId): Promise<string> {
  const profile = dataOrThrow(
    await supabase.from('profiles').select('nome').eq('id', userId).maybeSingle(),
  ) as { nome: string | null } | null;
  // An empty name falls back too, not just a missing one.
  return profile?.nome || NAMELESS;
}

/** The name for the greeting. */
export function useUserProfileName() {
  const { effectiveUserId, isSimulating } = useEffectiveUser();
  const signedInId = useAuth().user?.id;
  return useQuery({
    queryKey: ['user-profile', effectiveUserId],
    reads: ['profiles'],
    enabled: effectiveUserId !== null,
    staleTime: 30 * 60_000,
    queryFn: async (): Promise<string> => {
      const read = () => fetchName(effectiveUserId as LoginId);
      // The snapshot belongs to the signed-in user, so a simulation neither reads a name from it
      // nor writes one to it.
      if (isSimulating) return read();
      const snapshot = getOfflineUserSnapshot();
      // The profile's name comes first, then the seller's.
      const saved = snapshot?.nome || snapshot?.vendedor?.nome;
      return fetchOrReadSaved(
        async () => {
          const nome = await read();
          // Saves each name that was read, for a later start without a connection.
          patchOfflineContext(signedInId, { nome });
          return nome;
        },
        () => saved || NAMELESS,
        () => Boolean(saved),
      );
    },
  });
}

export type OverdueVisit = {
  id: string;
  cliente_nome: string;
  hora_programada: string | null;
  data_programada: string | null;
};

/** Today's visits whose hour has passed. Each reading of the day, minute by minute, looks at the clock again. */
export function useVisitasAtrasadas(): UseQueryResult<OverdueVisit[]> {
  const route = useRoteirosDia(todayKey(), { refetchInterval: 60_000 });
  // Stays undefined while the route is unread, so that callers can tell a failed read from a day
  // without overdue visits. A visit with any status other than programada is left out, however
  // late it is.
  const overdue = route.data?.filter(
    ({ status, hora_programada }) => status === 'programada' && isVisitOverdue(hora_programada),
  );
  // The other fields are those of the route query, so a refetch from here reads the whole route
  // again.
  return { ...route, data: overdue } as UseQueryResult<OverdueVisit[]>;
}

/** Of any day: the list itself opens on today's. */
export const ORDERS_AWAITING_APPROVAL = '/pedidos?status=pending_approval&periodo=tudo';

type OrderSum = { count: number; total: number };
export type PedidosResumo = { rascunhos: OrderSum; aguardandoAprovacao: OrderSum };

/**
 * Sums net values, not the stored totals.
 */
const sumOf = (orders: readonly Parameters<typeof orderNetValue>[0][]): OrderSum => ({
  count: orders.length,
  total: orders.reduce((sum, order) => sum + orderNetValue(order), 0),
});

/**
 * Goes on from the known sum: 2 orders worth 300, plus own orders of 50 and 70, give 4 orders
 * worth 420. Nothing is checked for duplicates here, so an order must not be in both.
 */
const plus = (sum: OrderSum, orders: readonly OwnOrder[]): OrderSum => ({
  count: sum.count + orders.length,
  total: orders.reduce((total, order) => total + netValueOf(order), sum.total),
});

/**
 * If an order has an arrived version, its status decides whether it waits for approval; otherwise
 * the status in pedido does.
 */
const withOwnOrders = (known: PedidosResumo, orders: readonly OwnOrder[]): PedidosResumo => ({
  rascunhos: plus(known.rascunhos, orders.filter(isDraftOrder)),
  aguardandoAprovacao: plus(
    known.aguardandoAprovacao,
    orders.filter(({ pedido, arrived }) => (arrived ?? pedido).status === 'pending_approval'),
  ),
});

/** Drafts, and orders that wait for somebody to accept their prices. */
export function useMeusPedidosResumo() {
  const { effectiveUserId, isSimulating } = useEffectiveUser();
  const admin = useIsAdmin();
  const isAdmin = admin.data;
  // Disabled until both user and role are known, since the two decide whose orders are summed.
  const summary = useQuery({
    queryKey: ['meus-pedidos-resumo', isAdmin, effectiveUserId],
    reads: ['hierarquia_comercial', 'pedidos', 'vendedores'],
    enabled: effectiveUserId !== null && isAdmin !== undefined,
    staleTime: 60_000,
    queryFn: async (): Promise<PedidosResumo> => {
      const reader = await fetchSellerReader(effectiveUserId as LoginId, isAdmin === true);
      const scope = await fetchSellerScope(reader);
      // A null scope sets no seller filter at all, so it must mean every seller and never none.
      const ordersOf = (sellers: VendedorId[] | null) => {
        const read = supabase.from('pedidos').select('valor_total, valor_bonificacao');
        return sellers ? read.in('vendedor_id', sellers) : read;
      };
      // The two reads do not overlap: the second excludes both draft statuses, so a draft that
      // needs price approval is counted as a draft alone. Waiting is judged by the approval
      // fields, with the status used just to leave out orders that are drafts, cancelled,
      // delivered or already sent on.
      const [drafts, waiting] = await Promise.all([
        fetchWithin(scope, async (sellers) =>
          dataOrThrow(await ordersOf(sellers).in('status', ['draft', 'rascunho']).order('id')),
        ),
        fetchWithin(scope, async (sellers) =>
          dataOrThrow(
            await ordersOf(sellers)
              .eq('requer_aprovacao_preco', true)
              .is('aprovado_por', null)
              .not('status', 'in', '(cancelled,delivered,sent_to_erp,draft,rascunho)')
              .order('id'),
          ),
        ),
      ]);
      return { rascunhos: sumOf(drafts), aguardandoAprovacao: sumOf(waiting) };
    },
  });
  // During a simulation the device's orders are not added, as they are not those of the user being
  // simulated.
  return unlessFailed([admin], useWithOwnOrders(summary, withOwnOrders, !isSimulating));
}

/**
 * Both the limit of the read below and the number at which the banner says "Pelo menos". Sharing
 * it keeps that wording right when the limit changes.
 */
export const MOST_ALERTS = 10;

/** Products that customers of the own portfolio are about to run out of. */
export function useCriticalRuptureAlerts() {
  const tenantId = useTenantId();
  const { effectiveUserId } = useEffectiveUser();
  return useQuery({
    queryKey: ['critical-alerts-current-user', tenantId, effectiveUserId],
    reads: ['clientes', 'produtos', 'rupture_alerts', 'vendedores'],
    enabled: Boolean(tenantId),
    staleTime: 5 * 60_000,
    queryFn: async () => {
      // Alerts are stored by seller and not by login, so the seller's id has to be found first.
      const vendedor = effectiveUserId && (await fetchActiveVendedorId(effectiveUserId));
      // A user who is no active seller has no portfolio, which is a plain zero and not an error.
      if (!vendedor) return { count: 0, alerts: [] };
      // The smallest cover in days comes first, so the limit keeps the most pressing alerts. The
      // id settles ties, which keeps the choice the same from one read to the next.
      const alerts = dataOrThrow(
        await supabase
          .from('rupture_alerts')
          .select(
            'id, nivel_risco, dias_cobertura_atual, data_estimada_ruptura, cliente:clientes(razao_social), produto:produtos(nome)',
          )
          .eq('tenant_id', tenantId as string)
          .eq('vendedor_id', vendedor)
          .eq('nivel_risco', 'critico')
          .is('resolvido_em', null)
          .order('dias_cobertura_atual')
          .order('id')
          .limit(MOST_ALERTS),
      );
      // Counts the rows that were read, so it never exceeds MOST_ALERTS: 25 open alerts still give
      // 10.
      return { count: alerts.length, alerts };
    },
  });
}

/**
 * maybeSingle gives null for no row but an error for several, so this relies on one active seller
 * per login.
 */
async function fetchActiveVendedorId(userId: LoginId): Promise<VendedorId | null> {
  const vendedor = dataOrThrow(
    await supabase.from('vendedores').select('id').eq('user_id', userId).eq('ativo', true).maybeSingle(),
  ) as { id: VendedorId } | null;
  return vendedor?.id ?? null;
}
