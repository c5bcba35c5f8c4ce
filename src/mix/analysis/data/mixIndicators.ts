/*
 * Asks the backend for the sums of one month and turns them into indicators on this side. The
 * query keeps the plain sums; lines, bands and weights come in through select, so changing a band
 * or a weight needs no new request.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { type GoalMonth, monthBounds } from '@/reports/goals/rules/goalMonth';
import { basicLineOf, type IqvWeights, type MixSums, mixIndicators } from '../rules/indicators';

type Settings = {
  linhasProduto: Parameters<typeof mixIndicators>[1];
  configMix: Parameters<typeof mixIndicators>[2];
};

/** The figures of one month about what is sold, and by whom. */
export const useMixKpis = (
  { mes, ano }: GoalMonth,
  { linhasProduto, configMix }: Settings,
  weights: IqvWeights | null,
) => {
  // Belongs in the key because the backend counts against it: another basic line gives other sums.
  const basicLine = basicLineOf(linhasProduto)?.id;
  return useQuery({
    queryKey: ['kpis-mix', mes, ano, basicLine],
    reads: ['clientes', 'itens_pedido', 'linhas_produto', 'pedidos', 'produtos', 'vendedores'],
    queryFn: async () =>
      dataOrThrow(
        await supabase.rpc('get_mix_indicadores', {
          ...monthBounds({ mes, ano }),
          p_inicio_anterior: monthBounds({ mes: mes - 1, ano }).p_inicio,
          p_linha_basica: basicLine,
        }),
      ) as unknown as MixSums,
    select: (sums) => mixIndicators(sums, linhasProduto, configMix, weights),
  });
};
