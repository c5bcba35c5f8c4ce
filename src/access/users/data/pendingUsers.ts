/*
 * Counts the profiles that are stored as not approved and asks again every 30 seconds, so new
 * sign-ups show up without a reload.
 */
import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';

const REFRESH_MS = 30_000;

/** People who have signed up and wait for the company's approval. */
export const usePendingUsersCount = () =>
  useQuery({
    queryKey: ['pending-users-count'],
    reads: ['profiles'],
    refetchInterval: REFRESH_MS,
    // With head set, the answer carries the count but no rows. Profiles whose aprovado is null are
    // not counted, since the filter matches a stored false.
    queryFn: async () => {
      const { count, error } = await supabase
        .from('profiles')
        .select('id', { count: 'exact', head: true })
        .eq('aprovado', false);
      if (error) throw new Error(error.message, { cause: error });
      return count ?? 0;
    },
  });
