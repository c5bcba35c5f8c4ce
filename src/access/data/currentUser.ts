import type { User as BackendUser } from '@supabase/supabase-js';
import { supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { isOfflineNow } from '@/offline/connection/monitor';
import type { LoginId } from '@/shared/ids';

export type User = BackendUser & { id: LoginId };

let asked: Promise<User | null> | null = null;

// An answer about the person who has just left is none for the next one.
supabase.auth.onAuthStateChange(() => {
  asked = null;
});

/**
 * Asks the server, so that a session which has ended there is noticed. Whoever asks meanwhile gets the same
 * answer: the client lets one such call wait for the other, and the start would wait for all of them.
 */
export function fetchCurrentUser(): Promise<User | null> {
  if (asked) return asked;
  if (isOfflineNow()) return Promise.reject(new Error('Failed to fetch: offline'));
  const asking = withNetworkTimeout(supabase.auth.getUser())
    .then(({ data, error }) => {
      if (error) throw error;
      return data.user as User;
    })
    .finally(() => {
      if (asked === asking) asked = null;
    });
  asked = asking;
  return asking;
}

export async function fetchCurrentUserId(): Promise<LoginId> {
  const user = await fetchCurrentUser();
  if (!user) throw new Error('Sessão ainda não disponível');
  return user.id;
}
