import { supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { queryOptions } from '@/backend/queries';
import { isOfflineNow } from '@/offline/connection/monitor';
import { queryClient } from '@/offline/queries/queryClient';
import { loadOfflineContext, saveOfflineContext } from '@/offline/store/offlineContext';
import type { ProfileApproval } from '../rules/guardDecision';

const readProfile = (userId: string) =>
  supabase.from('profiles').select('aprovado, ativo').eq('id', userId).single();

function saveApproval(userId: string, { aprovado, ativo }: ProfileApproval) {
  saveOfflineContext(userId, { profile: { aprovado: aprovado !== false, ativo: ativo !== false } });
}

async function fetchApproval(userId: string): Promise<ProfileApproval | null> {
  const saved = () => loadOfflineContext(userId)?.profile ?? null;
  if (isOfflineNow()) return saved();
  const { data } = await withNetworkTimeout(readProfile(userId));
  if (!data) return saved();
  saveApproval(userId, data);
  return data;
}

/** What the guard goes by; kept for some minutes, so that moving between screens asks nobody. */
export const profileApprovalQuery = (userId: string | undefined) =>
  queryOptions({
    queryKey: ['profile-approval', userId],
    reads: ['profiles'],
    queryFn: () => fetchApproval(userId!),
    enabled: userId !== undefined,
    retry: false,
  });

const POLL_MS = 10_000;

/** What the waiting page looks at, again and again. */
export const profileWatchQuery = (userId: string | undefined) =>
  queryOptions({
    queryKey: ['profile-aprovado', userId],
    reads: ['profiles'],
    queryFn: async (): Promise<ProfileApproval | null> => (await readProfile(userId!)).data,
    enabled: userId !== undefined,
    retry: false,
    staleTime: 0,
    refetchInterval: POLL_MS,
  });

/** Tells the guard at once: its own, older answer would send the person straight back to waiting. */
export function admitApproved(userId: string, approval: ProfileApproval) {
  saveApproval(userId, approval);
  // Whoever waits may read nothing: those empty answers would pass for his customers and his own record.
  void queryClient.invalidateQueries({ refetchType: 'none' });
  queryClient.setQueryData(profileApprovalQuery(userId).queryKey, approval);
}
