/*
 * Reads one month of smart order figures, narrowed to the sellers the viewer leads. Team and role
 * must both be known before the read starts, because together they decide between a filtered and
 * an unfiltered read.
 */
import { useIsAdmin } from '@/access/data/roles';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { fetchWithin } from '@/shared/chunks';
import { useLeadershipTeam } from '../../frame/data/leader';
import type { KpiRow } from '../rules/smartOrderKpis';

export type NamedKpiRow = KpiRow & { vendedores: { nome: string | null } | null };

/** The month of the team's smart orders; an administrator without a team sees the whole company's. */
export function useSmartOrderKpis(month: string) {
  const team = useLeadershipTeam();
  const isAdmin = useIsAdmin();
  const isWhole = isAdmin.data === true && team.totalSubordinados === 0;
  // Null means no filter at all, while an empty list still means a team of nobody.
  const sellers = isWhole ? null : team.vendedorIds;
  const rows = useQuery({
    queryKey: ['smart-order-kpis-leadership', month, sellers],
    reads: ['smart_order_kpis', 'vendedores'],
    enabled: team.query.data !== undefined && isAdmin.data !== undefined,
    queryFn: () =>
      fetchWithin(sellers, async (ids) => {
        const read = supabase
          .from('smart_order_kpis')
          .select('*, vendedores (nome)')
          .eq('periodo_referencia', month);
        return dataOrThrow(await (ids ? read.in('vendedor_id', ids) : read).order('id')) as NamedKpiRow[];
      }),
  });
  // The main read stays disabled until both answers exist, so the state of the one still missing
  // is handed on in its place.
  const missing = [team.query, isAdmin].find(({ data }) => data === undefined);
  return { isWhole, query: missing ? { ...missing, data: undefined } : rows };
}
