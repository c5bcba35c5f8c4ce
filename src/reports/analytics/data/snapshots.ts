import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { fetchCargoOf } from '@/access/data/roles';
import { useTenant } from '@/access/data/TenantProvider';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import type { VendedorId } from '@/shared/ids';
import type { AbcPayload } from '../rules/abc';
import {
  type BattleshipPayload,
  type BattleshipPeriod,
  battleshipPeriodOptions,
  boardOf,
  type Granularity,
  type SentBoard,
  STORED_PERIOD,
} from '../rules/battleship';
import type { CustomerMetricsPayload } from '../rules/customerMetrics';
import type { RfmPayload } from '../rules/rfm';
import type { SellerFilter } from './salesReport';

type Payloads = {
  rfm: RfmPayload;
  abc_produtos: AbcPayload;
  abc_clientes: AbcPayload;
  customer_metrics: CustomerMetricsPayload;
  battleship: BattleshipPayload;
};

const snapshotOf = (tenantId: string, kind: keyof Payloads, seller: VendedorId | null, columns: string) => {
  const read = supabase.from('analytics_snapshot').select(columns).eq('tenant_id', tenantId).eq('kind', kind);
  return (seller ? read.eq('vendedor_id', seller) : read.is('vendedor_id', null)).maybeSingle();
};

/** A query over what was analysed for a salesperson, the company, or whoever reads. */
function useAnalysis<Payload>(
  name: readonly string[],
  filter: SellerFilter,
  fetchFor: (tenantId: string, seller: VendedorId | null) => Promise<Payload>,
) {
  const { tenantId } = useTenant();
  const { effectiveUserId } = useEffectiveUser();
  return useQuery({
    queryKey: ['analytics-snapshot', tenantId, ...name, filter === undefined ? effectiveUserId : filter],
    // Large, and of no use at a customer's door.
    meta: { keptOnDevice: false },
    reads: ['analytics_snapshot', 'vendedores'],
    enabled: tenantId !== null && effectiveUserId !== null,
    staleTime: 5 * 60_000,
    gcTime: 30 * 60_000,
    queryFn: async () =>
      fetchFor(
        tenantId!,
        filter === undefined ? ((await fetchCargoOf(effectiveUserId!))?.id ?? null) : filter,
      ),
  });
}

/** The latest analysis of a kind; null until the first one was made. */
export const useAnalyticsSnapshot = <Kind extends keyof Payloads>(kind: Kind, filter: SellerFilter) =>
  useAnalysis([kind], filter, (tenantId, seller) => fetchPayload(tenantId, kind, seller));

async function fetchPayload<Kind extends keyof Payloads>(
  tenantId: string,
  kind: Kind,
  seller: VendedorId | null,
): Promise<Payloads[Kind] | null> {
  const row = dataOrThrow(await snapshotOf(tenantId, kind, seller, 'payload'));
  return (row as unknown as { payload: Payloads[Kind] } | null)?.payload ?? null;
}

/** The usual grid is made each night, any other when somebody asks for it. */
export const useBattleship = (filter: SellerFilter, period: BattleshipPeriod, granularity: Granularity) =>
  useAnalysis(['battleship', period, granularity], filter, async (tenantId, seller) => {
    if (period === STORED_PERIOD && granularity === 'semana') {
      return fetchPayload(tenantId, 'battleship', seller);
    }
    const { [granularity]: count } = battleshipPeriodOptions.find(({ value }) => value === period)!;
    return boardOf(
      dataOrThrow(
        await supabase.rpc('get_positivacao', {
          p_vendedor_id: seller as VendedorId,
          p_granularidade: granularity,
          p_periodos: count,
        }),
      ) as unknown as SentBoard,
    );
  });

/** When the company's analyses were made last; asked again and again while new ones are on their way. */
export function useAnalyticsMoment(isAwaited: boolean) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['analytics-snapshot', tenantId, 'computed-at'],
    reads: ['analytics_snapshot'],
    enabled: tenantId !== null,
    refetchInterval: isAwaited && 2_000,
    queryFn: async () => {
      const row = dataOrThrow(await snapshotOf(tenantId!, 'rfm', null, 'computed_at'));
      return (row as unknown as { computed_at: string } | null)?.computed_at ?? null;
    },
  });
}

export const useRefreshAnalytics = () =>
  useWrite({
    write: () => callFunction('refresh-analytics', {}),
    success: {
      title: 'Atualização iniciada',
      description: 'Os dados serão consolidados em segundo plano.',
    },
    failureTitle: 'Erro ao atualizar',
    changes: ['analytics_snapshot'],
  });
