import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { supabase } from '@/backend/client';
import { onTableChange } from '@/backend/tableChanges';
import { fetchTeamIds } from './hierarchy';
import { type MeuCargo, useIsAdmin, useIsLeader, useMeuCargo } from './roles';

const COUNT_KEY = 'pending-approvals-count';
const REFRESH_MS = 30_000;

async function countPendingApprovals(seesAll: boolean, me: MeuCargo | null | undefined): Promise<number> {
  if (!seesAll && !me) return 0;
  let orders = supabase
    .from('pedidos')
    .select('id', { count: 'exact', head: true })
    .eq('requer_aprovacao_preco', true)
    .is('aprovado_por', null)
    .in('status', ['pending', 'pending_approval']);
  if (!seesAll && me) orders = orders.in('vendedor_id', await fetchTeamIds(me));
  const { count, error } = await orders;
  if (error) throw new Error(error.message, { cause: error });
  return count ?? 0;
}

/** Orders that wait for somebody to approve their prices; asked only for those who may approve. */
export function usePendingApprovalsCount() {
  const queryClient = useQueryClient();
  const seesAll = useIsAdmin().data === true;
  const { isLeader } = useIsLeader();
  const { data: me } = useMeuCargo();
  const enabled = seesAll || isLeader;

  const { data, isLoading } = useQuery({
    queryKey: [COUNT_KEY, seesAll, me?.id],
    queryFn: () => countPendingApprovals(seesAll, me),
    enabled,
    refetchInterval: REFRESH_MS,
  });

  useEffect(() => {
    if (!enabled) return;
    return onTableChange({ channel: 'pending-approvals-realtime', table: 'pedidos' }, () =>
      queryClient.invalidateQueries({ queryKey: [COUNT_KEY] }),
    );
  }, [enabled, queryClient]);

  // Until somebody has counted, a zero would be an all-clear that nobody gave.
  const isKnown = !enabled || data !== undefined;
  return { count: data ?? 0, isKnown, isLoading };
}
