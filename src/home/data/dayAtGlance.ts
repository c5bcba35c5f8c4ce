import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useAuth } from '@/access/data/AuthProvider';
import { useIsAdmin } from '@/access/data/roles';
import { fetchSellerReader, fetchSellerScopeOrOwn, unlessFailed } from '@/access/data/sellerScope';
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { isOfflineNow } from '@/offline/connection/monitor';
import { readCopy } from '@/offline/queries/savedCopies';
import { getOfflineUserSnapshot, patchOfflineContext } from '@/offline/store/offlineContext';
import { fetchWithin } from '@/shared/chunks';
import { todayKey } from '@/shared/dates';
import type { LoginId, VendedorId } from '@/shared/ids';
import { readRoteirosDia } from '@/visits/data/roteirosDia';
import { isVisitOverdue } from '../rules/salesDay';

const NAMELESS = 'Vendedor';

async function fetchName(userId: LoginId): Promise<string> {
  const profile = dataOrThrow(
    await supabase.from('profiles').select('nome').eq('id', userId).maybeSingle(),
  ) as { nome: string | null } | null;
  return profile?.nome || NAMELESS;
}

/** The name for the greeting. */
export function useUserProfileName() {
  const { effectiveUserId, isSimulating } = useEffectiveUser();
  const signedInId = useAuth().user?.id;
  const queryKey = ['user-profile', effectiveUserId];
  return useQuery({
    queryKey,
    reads: ['profiles'],
    enabled: effectiveUserId !== null,
    staleTime: 30 * 60_000,
    queryFn: async (): Promise<string> => {
      const read = () => fetchName(effectiveUserId as LoginId);
      if (isSimulating) return read();
      if (isOfflineNow()) {
        const snapshot = getOfflineUserSnapshot();
        const saved = await readCopy<string>(queryKey);
        return saved || snapshot?.nome || snapshot?.vendedor?.nome || NAMELESS;
      }
      const nome = await read();
      patchOfflineContext(signedInId, { nome });
      return nome;
    },
  });
}

export type OverdueVisit = {
  id: string;
  cliente_nome: string;
  hora_programada: string | null;
  data_programada: string | null;
};

/** Today's visits whose hour has passed. */
export function useVisitasAtrasadas() {
  const { effectiveUserId } = useEffectiveUser();
  const today = todayKey();
  return useQuery({
    queryKey: ['visitas-atrasadas', today, effectiveUserId],
    reads: ['clientes', 'roteiros_visita'],
    enabled: effectiveUserId !== null,
    refetchInterval: 60_000,
    queryFn: async (): Promise<OverdueVisit[]> => {
      // With what waits on the device: a visit closed without signal is late no more.
      const visits = await readRoteirosDia(today, effectiveUserId as LoginId);
      return visits.filter(
        ({ status, hora_programada }) => status === 'programada' && isVisitOverdue(hora_programada),
      );
    },
  });
}

/** Of any day: the list itself opens on today's. */
export const ORDERS_AWAITING_APPROVAL = '/pedidos?status=pending_approval&periodo=tudo';

type OrderSum = { count: number; total: number };
export type PedidosResumo = { rascunhos: OrderSum; aguardandoAprovacao: OrderSum };

const NOTHING: OrderSum = { count: 0, total: 0 };
const NO_ORDERS: PedidosResumo = { rascunhos: NOTHING, aguardandoAprovacao: NOTHING };

const sumOf = (orders: readonly { valor_total: number | null }[]): OrderSum => ({
  count: orders.length,
  total: orders.reduce((sum, { valor_total }) => sum + (valor_total ?? 0), 0),
});

/** Drafts, and orders that wait for somebody to accept their prices. */
export function useMeusPedidosResumo() {
  const { effectiveUserId } = useEffectiveUser();
  const admin = useIsAdmin();
  const isAdmin = admin.data;
  const summary = useQuery({
    queryKey: ['meus-pedidos-resumo', isAdmin, effectiveUserId],
    reads: ['hierarquia_comercial', 'pedidos', 'vendedores'],
    enabled: effectiveUserId !== null && isAdmin !== undefined,
    staleTime: 60_000,
    queryFn: async (): Promise<PedidosResumo> => {
      if (isOfflineNow()) return NO_ORDERS;
      const reader = await fetchSellerReader(effectiveUserId as LoginId, isAdmin === true);
      const scope = await fetchSellerScopeOrOwn(reader);
      const ordersOf = (sellers: VendedorId[] | null) => {
        const read = supabase.from('pedidos').select('valor_total');
        return sellers ? read.in('vendedor_id', sellers) : read;
      };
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
  return unlessFailed([admin], summary);
}

const MOST_ALERTS = 10;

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
      const vendedor = effectiveUserId && (await fetchActiveVendedorId(effectiveUserId));
      if (!vendedor) return { count: 0, alerts: [] };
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
      return { count: alerts.length, alerts };
    },
  });
}

async function fetchActiveVendedorId(userId: LoginId): Promise<VendedorId | null> {
  const vendedor = dataOrThrow(
    await supabase.from('vendedores').select('id').eq('user_id', userId).eq('ativo', true).maybeSingle(),
  ) as { id: VendedorId } | null;
  return vendedor?.id ?? null;
}
