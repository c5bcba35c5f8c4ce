import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import { tenantOrThrow } from '../../data/unitCosts';
import { acceptanceWithin, BASELINE_DAYS, churnRule, daysBefore } from '../rules/mlBaseline';

export type ModelKind = 'aceite' | 'churn';

export function useMlModels() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['ml-models', tenantId],
    reads: ['ml_models'],
    enabled: Boolean(tenantId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('ml_models')
          .select('*')
          .eq('tenant_id', tenantId as string),
      ),
  });
}

const LATEST_RUNS = 20;

export function useMlTrainingRuns(tipo?: ModelKind) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['ml-training-runs', tenantId, tipo],
    reads: ['ml_training_runs'],
    enabled: Boolean(tenantId),
    queryFn: async () => {
      const read = supabase
        .from('ml_training_runs')
        .select('*')
        .eq('tenant_id', tenantId as string)
        .order('iniciado_em', { ascending: false })
        .order('id')
        .limit(LATEST_RUNS);
      return dataOrThrow(await (tipo ? read.eq('tipo', tipo) : read));
    },
  });
}

/** Exact counts come without rows. */
async function countOf(answer: PromiseLike<{ count: number | null; error: { message: string } | null }>) {
  const { count, error } = await answer;
  if (error) throw new Error(error.message, { cause: error });
  return count ?? 0;
}

async function fetchBaseline(tenantId: string) {
  const now = new Date();
  const [lines, rotulados_total, clientes_ativos, orders] = await Promise.all([
    fetchAllPages((first, last) =>
      supabase
        .from('itens_pedido')
        .select('aceitou_sugestao, created_at')
        .eq('tenant_id', tenantId)
        .not('suggestion_run_id', 'is', null)
        .gte('created_at', daysBefore(90, now))
        .order('id')
        .range(first, last),
    ),
    countOf(
      supabase
        .from('itens_pedido')
        .select('id', { count: 'exact', head: true })
        .eq('tenant_id', tenantId)
        .not('suggestion_run_id', 'is', null)
        .not('aceitou_sugestao', 'is', null),
    ),
    countOf(
      supabase
        .from('clientes')
        .select('id', { count: 'exact', head: true })
        .eq('tenant_id', tenantId)
        .eq('status', 'ativo'),
    ),
    fetchAllPages(
      (first, last) =>
        supabase
          .from('pedidos')
          .select('cliente_id, data_pedido')
          .eq('tenant_id', tenantId)
          .gte('data_pedido', daysBefore(BASELINE_DAYS, now))
          .order('data_pedido', { ascending: false })
          .order('id')
          .range(first, last),
      { parallel: true },
    ),
  ]);
  return {
    windows: [30, 60, 90].map((days) => ({ days, ...acceptanceWithin(lines, days, now) })),
    rotulados_total,
    clientes_ativos,
    churn: churnRule(orders, now),
  };
}

/** How the suggestions and the churn rule do today, without any model. */
export function useMlBaseline() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['ml-baseline', tenantId],
    reads: ['itens_pedido', 'clientes', 'pedidos'],
    enabled: Boolean(tenantId),
    staleTime: 5 * 60_000,
    queryFn: () => fetchBaseline(tenantId as string),
  });
}

type ModelSettings = { tipo: ModelKind; modo?: string; threshold: number; peso_ml: number };

export function useSaveMlModel() {
  const tenantId = useTenantId();
  return useWrite({
    write: async (model: ModelSettings) =>
      dataOrThrow(
        await supabase
          .from('ml_models')
          .upsert({ tenant_id: tenantOrThrow(tenantId), ...model }, { onConflict: 'tenant_id,tipo' })
          .select()
          .single(),
      ),
    success: 'Configuração salva',
    failure: 'Erro ao salvar',
    changes: ['ml_models'],
  });
}
