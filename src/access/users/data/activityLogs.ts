/*
 * Reads the newest log entries of one login, up to a fixed limit, and offers them as a query kept
 * per user id.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';

/**
 * Older entries are not read at all, so lists and counts built on this query end at 100.
 */
const NEWEST = 100;

async function fetchActivityLogs(userId: string) {
  // Entries with the same created_at are ordered by id, so the cut at the limit falls in the same
  // place on each read.
  return dataOrThrow(
    await supabase
      .from('user_activity_logs')
      .select('*')
      .eq('user_id', userId)
      .order('created_at', { ascending: false })
      .order('id')
      .limit(NEWEST),
  );
}

/**
 * Derived from the query itself, so the type follows the select.
 */
export type UserActivityLog = Awaited<ReturnType<typeof fetchActivityLogs>>[number];

export const useUserActivityLogs = (userId: string | undefined) =>
  useQuery({
    queryKey: ['user-activity-logs', userId],
    meta: { keptOnDevice: false },
    reads: ['user_activity_logs'],
    enabled: Boolean(userId),
    // The cast holds because enabled keeps the query from running on its own without an id.
    queryFn: () => fetchActivityLogs(userId as string),
  });
