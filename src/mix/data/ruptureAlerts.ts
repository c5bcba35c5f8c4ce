/*
 * Lists a tenant's rupture alerts, worst level first, with totals per level, and lets one be
 * marked as resolved. An alert is open while resolvido_em is null; resolving fills in the time and
 * keeps the row, so it can still be listed with resolvidos.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import type { VendedorId } from '@/shared/ids';

export type RuptureFilters = {
  nivel_risco?: 'critico' | 'medio' | 'baixo' | 'todos';
  vendedor_id?: VendedorId;
  /** Also those that are already resolved. */
  resolvidos?: boolean;
};

const ALERT_COLUMNS =
  '*, cliente:clientes(razao_social, nome_fantasia), produto:produtos(codigo, nome), vendedor:vendedores(nome, codigo)' as const;

/**
 * The position is the rank: critico 0, medio 1, baixo 2. The sort is stable, so within a level the
 * database's order by days of coverage survives. A level missing here would get -1 and come first.
 */
const LEVELS = ['critico', 'medio', 'baixo'];

async function fetchRuptureAlerts(tenantId: string, filters: RuptureFilters) {
  let read = supabase
    .from('rupture_alerts')
    .select(ALERT_COLUMNS)
    .eq('tenant_id', tenantId)
    .order('nivel_risco')
    .order('dias_cobertura_atual')
    .order('id');
  if (filters.nivel_risco && filters.nivel_risco !== 'todos')
    read = read.eq('nivel_risco', filters.nivel_risco);
  if (filters.vendedor_id) read = read.eq('vendedor_id', filters.vendedor_id);
  if (!filters.resolvidos) read = read.is('resolvido_em', null);
  // As texts the levels would stand in the order of the alphabet.
  const alerts = dataOrThrow(await read).sort(
    (a, b) => LEVELS.indexOf(a.nivel_risco) - LEVELS.indexOf(b.nivel_risco),
  );
  // One row is enough to know that something was counted. The filters do not apply, so this speaks
  // for the whole tenant.
  const counted = dataOrThrow(
    await supabase.from('stock_checks').select('id').eq('tenant_id', tenantId).limit(1),
  );
  // Counts what the filters left over: with nivel_risco 'medio', total_criticos is 0 even if
  // critical alerts exist.
  const countOf = (level: string) => alerts.filter(({ nivel_risco }) => nivel_risco === level).length;
  return {
    alerts,
    /** Without a count on a shelf nothing is known, and nothing can be said to be well. */
    isCounted: counted.length > 0,
    summary: {
      total_criticos: countOf('critico'),
      total_medios: countOf('medio'),
      total_baixos: countOf('baixo'),
      total_geral: alerts.length,
    },
  };
}

/** Products that customers are about to run out of. */
export function useRuptureAlerts(filters: RuptureFilters = {}) {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['rupture-alerts', tenantId, filters],
    reads: ['rupture_alerts', 'clientes', 'produtos', 'stock_checks', 'vendedores'],
    enabled: Boolean(tenantId),
    staleTime: 2 * 60_000,
    // The cast relies on enabled, which holds the query back until there is a tenant.
    queryFn: () => fetchRuptureAlerts(tenantId as string, filters),
  });
}

export const useResolveRuptureAlert = () =>
  useWrite({
    write: (id: string) => updateRow('rupture_alerts', id, { resolvido_em: new Date().toISOString() }),
    failure: null,
    changes: ['rupture_alerts'],
  });
