/*
 * Provides two counts of waiting work: one query asks the server for unfinished actions, and one
 * hook follows the orders held on the device. The first is refreshed by the query settings, the
 * second by a subscription.
 */
import { useEffect, useState } from 'react';
import { fetchActionScope } from '@/access/data/sellerScope';
import { useTenantId } from '@/access/data/TenantProvider';
import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { countPendingOutboxOrders, subscribePendingOrderCount } from '@/offline/outbox/orderOutbox';
import { fetchWithin } from '@/shared/chunks';

/** The unfinished actions that the user's own page lists. */
export function usePendingActionsCount() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['acoes-pendentes-count', tenantId],
    reads: ['recommend_actions', 'hierarquia_comercial', 'user_roles', 'vendedores'],
    enabled: Boolean(tenantId),
    staleTime: 60_000,
    refetchInterval: 120_000,
    queryFn: async () => {
      // The scope may be read in several parts, each giving an array with one number; parts that
      // count 40 and 3 add up to 43 below.
      const counts = await fetchWithin(await fetchActionScope(), async (sellers) => {
        let read = supabase
          .from('recommend_actions')
          .select('id', { count: 'exact', head: true })
          .eq('tenant_id', tenantId as string)
          .in('status', ['sugerida', 'aceita', 'em_execucao']);
        // Without a list of sellers only the tenant and the status narrow the count.
        if (sellers) read = read.in('vendedor_id', sellers);
        const { count, error } = await read;
        if (error) throw new Error(error.message, { cause: error });
        return [count ?? 0];
      });
      return counts.reduce((sum, count) => sum + count, 0);
    },
  });
}

/** Orders of this user that wait on the device. */
export function usePendingOutboxCount(): number {
  const [count, setCount] = useState(0);
  useEffect(() => {
    // The first count can arrive after the component is gone; the flag makes `take` ignore it.
    let gone = false;
    const take = (fresh: number) => {
      if (!gone) setCount(fresh);
    };
    // A failed read is swallowed and leaves the count as it stands, 0 if nothing else has set it.
    void countPendingOutboxOrders().then(take, () => {});
    const stop = subscribePendingOrderCount(take);
    return () => {
      gone = true;
      stop();
    };
  }, []);
  return count;
}
