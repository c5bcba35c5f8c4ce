/*
 * Reads recommended actions from the database and writes their status changes. One hook lists the
 * actions within the user's seller scope, the other the pending ones of a single customer, and
 * both wait for a tenant id. The write declares 'recommend_actions' as changed, the table that
 * both queries declare as read.
 */
import { fetchActionScope } from '@/access/data/sellerScope';
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { fetchWithin } from '@/shared/chunks';
import { convertedActionStatuses } from '../rules/recommendedActions';

/**
 * Limits each single read and, once more, the joined result.
 */
const MOST_ACTIONS = 1000;

/**
 * Supabase derives the row type from this literal, which is how the aliases cliente and evento
 * become typed properties.
 */
const ACTION_COLUMNS =
  '*, cliente:clientes(codigo, razao_social, nome_fantasia), evento:sales_events(id, tipo_evento, subtipo, titulo, descricao, valor_referencia, valor_detectado, variacao_percentual, created_at)' as const;

async function fetchActions(tenantId: string, status?: string) {
  const scope = await fetchActionScope();
  const actions = await fetchWithin(scope, async (sellers) => {
    // The order by id settles equal creation times, so the cut at the limit does not fall at
    // random among them.
    let read = supabase
      .from('recommend_actions')
      .select(ACTION_COLUMNS)
      .eq('tenant_id', tenantId)
      .order('created_at', { ascending: false })
      .order('id')
      .limit(MOST_ACTIONS);
    // A visit makes an action "convertida": it is as finished as any other.
    if (status === 'concluida') read = read.in('status', convertedActionStatuses);
    else if (status && status !== 'todos') read = read.eq('status', status);
    // Without a list of sellers the tenant is the only boundary left.
    if (sellers) read = read.in('vendedor_id', sellers);
    return dataOrThrow(await read);
  });
  // Each read is sorted only within itself, so joined rows need one more sort and cut: two reads
  // of 1000 rows would give 2000, of which the newest 1000 remain.
  const newest = actions.sort((a, b) => Date.parse(b.created_at) - Date.parse(a.created_at));
  return newest.slice(0, MOST_ACTIONS).map(({ cliente, ...action }) => ({
    ...action,
    cliente: cliente ? { codigo: cliente.codigo, nome: customerNameOf(cliente) } : undefined,
  }));
}

/** What the company's analysis suggests to do next, for the user's own scope. */
export function useUnifiedActions(status?: string) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['unified-actions', tenantId, status],
    reads: [
      'hierarquia_comercial',
      'recommend_actions',
      'user_roles',
      'vendedores',
      'clientes',
      'sales_events',
    ],
    enabled: Boolean(tenantId),
    // The cast relies on enabled, which holds the query back until there is a tenant id.
    queryFn: () => fetchActions(tenantId as string, status),
  });
}

/** What the company's analysis proposes for one customer and nobody has finished yet, newest first. */
export function useClienteActions(clienteId: string) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['cliente-actions', clienteId],
    reads: ['recommend_actions'],
    enabled: Boolean(tenantId && clienteId),
    // Selects the table's own columns only, so these rows carry neither cliente nor evento.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('recommend_actions')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .eq('cliente_id', clienteId)
          .in('status', ['sugerida', 'aceita', 'em_execucao'])
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

type StatusChange = { actionId: string; status: string; resultado?: string; valorRealizado?: number };

/**
 * Both words count as finished, so either one stamps the time and stores the outcome.
 */
const isDone = (status: string) => status === 'concluida' || status === 'convertida';

export const useUpdateRecommendActionStatus = () =>
  useWrite({
    // Spreading false adds nothing: 'dispensada' writes the status alone, 'aceita' adds aceita_em,
    // and a finished status adds concluida_em, the result and the value.
    write: ({ actionId, status, resultado, valorRealizado }: StatusChange) => {
      const now = new Date().toISOString();
      const outcome = { concluida_em: now, resultado, valor_realizado: valorRealizado };
      return updateRow('recommend_actions', actionId, {
        status,
        ...(status === 'aceita' && { aceita_em: now }),
        ...(isDone(status) && outcome),
      });
    },
    success: 'Ação atualizada',
    changes: ['recommend_actions'],
  });
