import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { supabase } from '@/backend/client';
import { onTableChange } from '@/backend/tableChanges';
import { useIsAdmin, useIsLeader, useMeuCargo } from './roles';
import { fetchSellerScopeOrOwn, type SellerReader } from './sellerScope';

const COUNT_KEY = 'pending-approvals-count';
const REFRESH_MS = 30_000;

async function countPendingApprovals(reader: SellerReader): Promise<number> {
  const scope = await fetchSellerScopeOrOwn(reader);
  if (scope?.length === 0) return 0;
  let orders = supabase
    .from('pedidos')
    .select('id', { count: 'exact', head: true })
    .eq('requer_aprovacao_preco', true)
    .is('aprovado_por', null)
    .in('status', ['pending', 'pending_approval']);
  if (scope) orders = orders.in('vendedor_id', scope);
  const { count, error } = await orders;
  if (error) throw new Error(error.message, { cause: error });
  return count ?? 0;
}

/** Orders that wait for somebody to approve their prices; asked only for those who may approve. */
export function usePendingApprovalsCount() {
  const queryClient = useQueryClient();
  const isAdmin = useIsAdmin().data === true;
  const leader = useIsLeader();
  const { data: me } = useMeuCargo();
  const mayApprove = isAdmin || leader.isLeader;

  const { data, isLoading } = useQuery({
    queryKey: [COUNT_KEY, isAdmin, me?.id],
    queryFn: () => countPendingApprovals({ isAdmin, me: me ?? null }),
    enabled: mayApprove && (isAdmin || me !== undefined),
    refetchInterval: REFRESH_MS,
  });

  useEffect(() => {
    if (!mayApprove) return;
    return onTableChange({ channel: 'pending-approvals-realtime', table: 'pedidos' }, () =>
      queryClient.invalidateQueries({ queryKey: [COUNT_KEY] }),
    );
  }, [mayApprove, queryClient]);

  // Until somebody has counted, a zero would be an all-clear that nobody gave.
  const isKnown = data !== undefined || !(mayApprove || leader.isLoading);
  return { count: data ?? 0, isKnown, isLoading };
}
