import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { upsertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { tenantOrThrow } from '../../data/unitCosts';
import type { MlBaseline } from '../rules/mlBaseline';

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

/** How the suggestions and the churn rule do today, without any model. */
export function useMlBaseline() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['ml-baseline', tenantId],
    reads: ['itens_pedido', 'clientes', 'pedidos'],
    enabled: Boolean(tenantId),
    staleTime: 5 * 60_000,
    queryFn: async () => dataOrThrow(await supabase.rpc('get_ml_baseline')) as unknown as MlBaseline,
  });
}

type ModelSettings = { tipo: ModelKind; modo?: string; threshold?: number; peso_ml?: number };

export function useSaveMlModel() {
  const tenantId = useTenantId();
  return useWrite({
    write: async (model: ModelSettings) =>
      upsertRow('ml_models', { tenant_id: tenantOrThrow(tenantId), ...model }, 'tenant_id,tipo'),
    success: 'Configuração salva',
    failure: 'Erro ao salvar',
    changes: ['ml_models'],
  });
}
