import { useTenantId } from '@/access/data/TenantProvider';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { fetchInChunks } from '@/shared/chunks';
import { todayKey } from '@/shared/dates';
import { tenantOrThrow } from '../../data/unitCosts';

export type IntelligenceConfigForm = Omit<Row<'intelligence_config'>, 'id' | 'tenant_id'>;

/** The company's limits and switches; null where nobody has saved any. */
export function useIntelligenceConfig() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['intelligence-config', tenantId],
    reads: ['intelligence_config'],
    enabled: Boolean(tenantId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('intelligence_config')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .maybeSingle(),
      ),
  });
}

export function useSaveIntelligenceConfig() {
  const tenantId = useTenantId();
  return useWrite({
    write: async (form: Partial<IntelligenceConfigForm>, ids) => {
      const tenant_id = tenantOrThrow(tenantId);
      const stored = dataOrThrow(
        await supabase.from('intelligence_config').select('id').eq('tenant_id', tenant_id).maybeSingle(),
      );
      if (stored) await updateRow('intelligence_config', stored.id, form);
      else await insertRow('intelligence_config', { id: ids(), tenant_id, ...form });
    },
    success: 'Configuração salva',
    failure: 'Erro ao salvar configuração',
    changes: ['intelligence_config'],
  });
}

export function useCustomerClusters() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['customer-clusters', tenantId],
    reads: ['customer_clusters'],
    enabled: Boolean(tenantId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('customer_clusters')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .order('total_clientes', { ascending: false })
          .order('id'),
      ),
  });
}

async function fetchMembers(tenantId: string, clusterId: string) {
  const members = await fetchAllPages((first, last) =>
    supabase
      .from('cluster_membership')
      .select('*')
      .eq('tenant_id', tenantId)
      .eq('cluster_id', clusterId)
      .eq('ativo', true)
      .order('ticket_medio', { ascending: false })
      .order('id')
      .range(first, last),
  );
  const customers = await fetchInChunks(
    [...new Set(members.map(({ cliente_id }) => cliente_id))],
    async (ids) =>
      dataOrThrow(
        await supabase
          .from('clientes')
          .select('id, codigo, razao_social, nome_fantasia')
          .eq('tenant_id', tenantId)
          .in('id', ids),
      ),
  );
  const byId = new Map(customers.map((customer) => [customer.id, customer]));
  return members.map((member) => {
    const customer = byId.get(member.cliente_id);
    return {
      ...member,
      cliente: customer && { codigo: customer.codigo, nome: customerNameOf(customer) },
    };
  });
}

export function useClusterMembers(clusterId: string | null) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['cluster-members', tenantId, clusterId],
    reads: ['cluster_membership', 'clientes'],
    enabled: Boolean(tenantId && clusterId),
    queryFn: () => fetchMembers(tenantId as string, clusterId as string),
  });
}

export const MOST_EVENTS = 100;

export function useSalesEvents(status: string) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['sales-events', tenantId, status],
    reads: ['sales_events', 'clientes', 'vendedores'],
    enabled: Boolean(tenantId),
    queryFn: async () => {
      const events = dataOrThrow(
        await supabase
          .from('sales_events')
          .select('*, cliente:clientes(codigo, razao_social, nome_fantasia), vendedor:vendedores(nome)')
          .eq('tenant_id', tenantId as string)
          .eq('status', status)
          .order('created_at', { ascending: false })
          .order('id')
          .limit(MOST_EVENTS),
      );
      return events.map(({ cliente, ...event }) => ({
        ...event,
        cliente: cliente ? { codigo: cliente.codigo, nome: customerNameOf(cliente) } : undefined,
      }));
    },
  });
}

/** The company's own forecast; `scope` only names the copy. */
export function useForecasts(scope: string) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['forecasts', tenantId, scope],
    reads: ['forecast_results'],
    enabled: Boolean(tenantId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('forecast_results')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .is('cliente_id', null)
          .is('vendedor_id', null)
          .order('periodo_referencia')
          .order('id'),
      ),
  });
}

export function useExecutiveSnapshot() {
  const tenantId = useTenantId();
  const month = todayKey().slice(0, 7);
  return useQuery({
    queryKey: ['executive-snapshot', tenantId, month],
    reads: ['executive_snapshots'],
    enabled: Boolean(tenantId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('executive_snapshots')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .eq('periodo_referencia', month)
          .maybeSingle(),
      ),
  });
}

const engines = {
  cluster: { run: 'cluster-customers', name: 'Clusterização' },
  events: { run: 'detect-sales-events', name: 'Detecção de eventos' },
  forecast: { run: 'generate-forecast', name: 'Forecast' },
  actions: { run: 'generate-recommend-actions', name: 'Geração de ações' },
  learning: { run: 'apply-learning', name: 'Aprendizado' },
  snapshot: { run: 'generate-executive-snapshot', name: 'Snapshot executivo' },
};
export type IntelligenceEngineKey = keyof typeof engines;

export const useRunIntelligenceEngine = () =>
  useWrite({
    write: (key: IntelligenceEngineKey) => callFunction(engines[key].run, {}),
    success: (_, key) => `${engines[key].name} executado com sucesso`,
    failure: 'Erro ao executar motor',
    changes: [
      'customer_clusters',
      'cluster_membership',
      'sales_events',
      'forecast_results',
      'recommend_actions',
      'executive_snapshots',
    ],
  });
