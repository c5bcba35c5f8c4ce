import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useLiveTable } from '@/backend/useLiveTable';
import { fetchWithin } from '@/shared/chunks';
import { useIsAdmin, useIsLeader, useMeuCargo } from './roles';
import { fetchSellerScope, type SellerReader } from './sellerScope';

const REFRESH_MS = 30_000;

async function countPendingApprovals(reader: SellerReader): Promise<number> {
  const scope = await fetchSellerScope(reader);
  const counts = await fetchWithin(scope, async (sellers) => {
    let orders = supabase
      .from('pedidos')
      .select('id', { count: 'exact', head: true })
      .eq('requer_aprovacao_preco', true)
      .is('aprovado_por', null)
      .in('status', ['pending', 'pending_approval']);
    if (sellers) orders = orders.in('vendedor_id', sellers);
    const { count, error } = await orders;
    if (error) throw new Error(error.message, { cause: error });
    return [count ?? 0];
  });
  return counts.reduce((sum, count) => sum + count, 0);
}

/** Orders that wait for somebody to approve their prices; asked only for those who may approve. */
export function usePendingApprovalsCount() {
  const isAdmin = useIsAdmin().data === true;
  const leader = useIsLeader();
  const { data: me } = useMeuCargo();
  const mayApprove = isAdmin || leader.isLeader;

  const { data, isLoading, isError, error, refetch } = useQuery({
    queryKey: ['pending-approvals-count', isAdmin, me?.id],
    reads: ['hierarquia_comercial', 'pedidos'],
    queryFn: () => countPendingApprovals({ isAdmin, me: me ?? null }),
    enabled: mayApprove && (isAdmin || me !== undefined),
    refetchInterval: REFRESH_MS,
  });

  useLiveTable({ table: 'pedidos', enabled: mayApprove });

  // Until somebody has counted, a zero would be an all-clear that nobody gave.
  const isKnown = data !== undefined || !(mayApprove || leader.isLoading);
  return { count: data ?? 0, isKnown, isLoading, mayApprove, read: { data, isError, error, refetch } };
}
