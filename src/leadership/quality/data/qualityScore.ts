/*
 * Reads the sales sums of the team's members for the current calendar month and turns them into
 * scores with `qualityScore`. `useTeamFigures` supplies the ids, the caching and the answer for a
 * team without anybody.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { todayKey } from '@/shared/dates';
import { deviceZone, useTeamFigures } from '../../frame/data/teamFigures';
import { dayAfter, monthAround } from '../../frame/rules/month';
import { BILLED_STATUSES } from '../../team/rules/performance';
import { type QualitySums, qualityScore } from '../rules/qualityScore';

const nobody: QualitySums[] = [];

/** How the team has sold in this month. */
export function useQualityScore() {
  // In a month of 30 days these are the 1st and the 30th; `dayAfter` then moves the end to the 1st
  // of the next month. The key needs only `primeiro`, since `ultimo` follows from it.
  const { primeiro, ultimo } = monthAround(todayKey());
  return useTeamFigures({
    queryKey: ['score-qualidade', primeiro],
    reads: ['itens_pedido', 'linhas_produto', 'pedidos', 'precos_produto', 'produtos', 'vendedores'],
    read: async (vendedorIds) =>
      dataOrThrow(
        await supabase.rpc('get_qualidade_vendas', {
          p_vendedores: vendedorIds,
          p_inicio: primeiro,
          p_antes: dayAfter(ultimo),
          p_status: BILLED_STATUSES,
          p_fuso: deviceZone(),
        }),
      ) as unknown as QualitySums[],
    select: qualityScore,
    none: nobody,
  });
}
