/*
 * Reads the stored analyses of a tenant, one row for each kind and salesperson, and asks the
 * backend for customer boards that are not stored. `useAnalysis` is the common path: it settles
 * whose figures are meant, builds the query key and waits for what the fetch depends on, while the
 * hooks on top of it only supply a name and a fetch function. A refresh runs apart from these
 * reads: `useRefreshAnalytics` starts it, and `useAnalyticsMoment` can poll for the time of the
 * newest result.
 */
import { useMeuCargo } from '@/access/data/roles';
import { unlessFailed } from '@/access/data/sellerScope';
import { useTenant } from '@/access/data/TenantProvider';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import type { VendedorId } from '@/shared/ids';
import type { QueryLike } from '@/shared/queryLike';
import type { AbcPayload } from '../rules/abc';
import {
  type BattleshipPayload,
  type BattleshipPeriod,
  battleshipPeriodOptions,
  boardOf,
  countByStatus,
  type Granularity,
  isStored,
  type SentBoard,
  type StatusCounts,
} from '../rules/battleship';
import type { CustomerMetricsPayload } from '../rules/customerMetrics';
import type { RfmPayload } from '../rules/rfm';
import type { SellerFilter } from './salesReport';

/**
 * Ties each `kind` stored in the table to the shape of its payload, so that asking for a kind also
 * settles the type of the answer.
 */
type Payloads = {
  rfm: RfmPayload;
  abc_produtos: AbcPayload;
  abc_clientes: AbcPayload;
  customer_metrics: CustomerMetricsPayload;
  battleship: BattleshipPayload;
};

/**
 * The company's row is the one without a salesperson. It needs `is`, since in SQL a comparison
 * with `= null` matches no row. `maybeSingle` gives null when there is no row and an error when
 * there are several.
 */
const snapshotOf = (tenantId: string, kind: keyof Payloads, seller: VendedorId | null, columns: string) => {
  const read = supabase.from('analytics_snapshot').select(columns).eq('tenant_id', tenantId).eq('kind', kind);
  return (seller ? read.eq('vendedor_id', seller) : read.is('vendedor_id', null)).maybeSingle();
};

/** A query over what was analysed for a salesperson, the company, or whoever reads. */
function useAnalysis<Payload>(
  name: readonly string[],
  filter: SellerFilter,
  fetchFor: (tenantId: string, seller: VendedorId | null) => Promise<Payload>,
  isWanted = true,
) {
  const { tenantId } = useTenant();
  const me = useMeuCargo();
  const isOwn = filter === undefined;
  // Null means the company's row, but it is also what stands here while the reader's own record is
  // still loading. `enabled` below therefore holds the query back until `me.data` is there;
  // without it the company's figures would be fetched for a single reader.
  const seller = isOwn ? (me.data?.id ?? null) : filter;
  const query = useQuery({
    queryKey: ['analytics-snapshot', tenantId, ...name, seller],
    // Large, and of no use at a customer's door.
    meta: { keptOnDevice: false },
    reads: ['analytics_snapshot', 'vendedores'],
    enabled: isWanted && tenantId !== null && (!isOwn || me.data !== undefined),
    staleTime: 5 * 60_000,
    gcTime: 30 * 60_000,
    // `tenantId` can be asserted because `enabled` keeps the query from running while it is null.
    queryFn: () => fetchFor(tenantId!, seller),
  });
  // Only the reader's own case depends on `me`, so only there is that query joined to the result.
  return isOwn ? unlessFailed([me], query) : query;
}

/** The latest analysis of a kind; null until the first one was made. */
export const useAnalyticsSnapshot = <Kind extends keyof Payloads>(kind: Kind, filter: SellerFilter) =>
  useAnalysis([kind], filter, (tenantId, seller) => fetchPayload(tenantId, kind, seller));

async function fetchPayload<Kind extends keyof Payloads>(
  tenantId: string,
  kind: Kind,
  seller: VendedorId | null,
): Promise<Payloads[Kind] | null> {
  // The columns are passed as a plain string, which leaves the client unable to infer the row,
  // hence the cast. A missing row becomes null, never undefined, and `emptyAnalysis` relies on
  // exactly that null to say that nothing was calculated yet.
  const row = dataOrThrow(await snapshotOf(tenantId, kind, seller, 'payload'));
  return (row as unknown as { payload: Payloads[Kind] } | null)?.payload ?? null;
}

/** Of the nightly board, which has a row for each customer; null until the first one was made. */
const useStoredCounts = (filter: SellerFilter, isWanted: boolean) =>
  useAnalysis(
    ['battleship', 'contagem'],
    filter,
    async (_tenantId, seller) =>
      dataOrThrow(
        await supabase.rpc('contar_positivacao', { p_vendedor_id: seller }),
      ) as unknown as StatusCounts | null,
    isWanted,
  );

/** The usual grid is made each night, any other when somebody asks for it. */
const useBoard = (
  filter: SellerFilter,
  period: BattleshipPeriod,
  granularity: Granularity,
  isWanted: boolean,
) =>
  useAnalysis(
    ['battleship', period, granularity],
    filter,
    async (tenantId, seller) => {
      // Eight weeks by week come from the stored snapshot; everything else is computed on request.
      if (isStored(period, granularity)) return fetchPayload(tenantId, 'battleship', seller);
      // The granularity names the field to read: `3_meses` gives 13 periods by `semana` and 3 by
      // `mes`. The search finds an option each time, because `BattleshipPeriod` is derived from
      // this same list.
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
    },
    isWanted,
  );

/** How many customers stand in each state, and their board once somebody looks into one. */
export function useBattleship(
  filter: SellerFilter,
  period: BattleshipPeriod,
  granularity: Granularity,
  isLookedInto: boolean,
) {
  // Both queries below are set up on each render, as hooks must be, and this flag decides which of
  // them may fetch.
  const isKnown = isStored(period, granularity);
  const stored = useStoredCounts(filter, isKnown);
  // For a stored grid the large board waits until somebody looks into it, since the counts have
  // their own cheap query. For any other grid the counts can only come from the board, so it is
  // fetched at once.
  const board = useBoard(filter, period, granularity, isLookedInto || !isKnown);
  // `board.data &&` lets an absent board through as it is, so that loading is not mistaken for a
  // board without customers.
  const counts: QueryLike<StatusCounts | null> = isKnown
    ? stored
    : { ...board, data: board.data && countByStatus(board.data) };
  return { counts, board };
}

/** When the company's analyses were made last; asked again and again while new ones are on their way. */
export function useAnalyticsMoment(isAwaited: boolean) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['analytics-snapshot', tenantId, 'computed-at'],
    reads: ['analytics_snapshot'],
    enabled: tenantId !== null,
    refetchInterval: isAwaited && 2_000,
    queryFn: async () => {
      // The company's `rfm` row alone stands for the whole set; the times of the other kinds are
      // not looked at.
      const row = dataOrThrow(await snapshotOf(tenantId!, 'rfm', null, 'computed_at'));
      return (row as unknown as { computed_at: string } | null)?.computed_at ?? null;
    },
  });
}

/**
 * Success here means that the call went through, not that new figures are ready; the message says
 * as much.
 */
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
