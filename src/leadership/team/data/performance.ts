/*
 * Fetches the month's sales figures through one database function and shapes them for the team and
 * for a single seller. Both hooks share the same fetch and differ in whom they ask for and in what
 * they select from the answer. The raw months are what gets fetched; statistics and projection are
 * derived from them in the select step.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { type DayKey, todayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { deviceZone, useTeamFigures } from '../../frame/data/teamFigures';
import { dayAfter, monthAround } from '../../frame/rules/month';
import { BILLED_STATUSES, leadershipStats, performanceOf, type SellerMonth } from '../rules/performance';
import { monthCloseProjection } from '../rules/projection';

/**
 * The call names only a database function, so the tables behind the figures are declared here for
 * both queries.
 */
const reads = [
  'clientes',
  'clientes_vendedores',
  'metas_vendas',
  'pedidos',
  'roteiros_visita',
  'vendedores',
] as const;

/**
 * The day travels with the rows, so the projection is computed for the day they were fetched for,
 * even if midnight has passed since.
 */
type TeamMonth = { today: DayKey; sellers: SellerMonth[] };

async function fetchTeamMonth(vendedorIds: VendedorId[], today: DayKey): Promise<TeamMonth> {
  const month = monthAround(today);
  // On 2025-03-10 the bounds are the first of February, 2025-03-01, 2025-03-11 and 2025-04-01: the
  // two upper ones are the day after the last day meant.
  const answer = await supabase.rpc('get_lideranca_desempenho', {
    p_vendedores: vendedorIds,
    p_anterior: monthAround(today, -1).primeiro,
    p_inicio: month.primeiro,
    p_ate: dayAfter(today),
    p_antes: dayAfter(month.ultimo),
    p_status: BILLED_STATUSES,
    p_fuso: deviceZone(),
  });
  // The cast checks nothing at run time, so SellerMonth has to be kept in step with what the
  // function returns.
  return { today, sellers: dataOrThrow(answer) as unknown as SellerMonth[] };
}

/** One read for all that is shown of the team's month. */
const figuresOf = ({ today, sellers }: TeamMonth) => ({
  stats: leadershipStats(sellers),
  projection: monthCloseProjection(sellers, monthAround(today), today),
  bySeller: Object.fromEntries(sellers.map((seller) => [seller.id, performanceOf(seller)])),
});

export function useTeamMonth() {
  // The day is part of the key, so figures of yesterday are not taken for today's.
  const today = todayKey();
  return useTeamFigures({
    queryKey: ['leadership-stats', today],
    reads,
    read: (vendedorIds) => fetchTeamMonth(vendedorIds, today),
    select: figuresOf,
    none: { today, sellers: [] },
    withFormer: true,
  });
}

/**
 * One id was asked for, so the first entry is that seller; an empty answer gives null, not zeros.
 */
const ownFigures = ({ sellers }: TeamMonth) => (sellers[0] ? performanceOf(sellers[0]) : null);

/** The month of one salesperson, whoever leads him. */
export function useVendedorPerformance(vendedorId: VendedorId) {
  const today = todayKey();
  return useQuery({
    queryKey: ['vendedor-performance', vendedorId, today],
    reads,
    queryFn: () => fetchTeamMonth([vendedorId], today),
    select: ownFigures,
  });
}
