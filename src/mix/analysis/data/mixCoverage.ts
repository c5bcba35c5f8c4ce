/*
 * Asks the backend for purchase counts by customer since a given day and passes them through
 * mixCoverage, so what the query holds already has the percentages and the summary.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { addDays, dateOfDay, todayKey } from '@/shared/dates';
import { type CustomerCount, mixCoverage } from '../rules/coverage';

/** How much of their ideal mix the customers bought in the last days. */
export function useMixCoverageReport(dias = 90) {
  // Part of the key, so two tenants never share a cached report; until it is known the query stays
  // disabled.
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['mix-coverage-report', 'v5', tenantId, dias],
    reads: [
      'clientes',
      'clientes_vendedores',
      'itens_pedido',
      'linhas_produto',
      'mix_ideal_produtos',
      'mix_ideal_tipo_cliente',
      'pedidos',
      'produtos',
      'tipos_cliente',
      'vendedores',
    ],
    enabled: Boolean(tenantId),
    staleTime: 10 * 60_000,
    queryFn: async () => {
      // With dias 90 the count starts 90 days before today.
      const since = dateOfDay(addDays(todayKey(), -dias)).toISOString();
      const counts = dataOrThrow(await supabase.rpc('get_mix_cobertura', { p_desde: since }));
      return mixCoverage(counts as unknown as CustomerCount[]);
    },
  });
}
