import { storedUserId, supabase } from '@/backend/client';
import { getOfflineScope } from '../store/offlineContext';

export type OutboxIdentity = { userId: string | null; tenantId: string | null };

/** In whose name a write goes out. */
export type Sender = { userId: string; authorization: string };

async function signedInSession() {
  try {
    return (await supabase.auth.getSession()).data.session;
  } catch {
    return null;
  }
}

/** Whose entries are shown and counted: the signed-in user's, without a session the last user's of this device. */
export function resolveOutboxIdentity(): OutboxIdentity {
  const scope = getOfflineScope();
  const userId = storedUserId();
  if (!userId) return scope;
  return { userId, tenantId: scope.userId === userId ? scope.tenantId : null };
}

/** Who makes a write now. */
export function currentAuthor(): OutboxIdentity {
  const scope = getOfflineScope();
  return scope.userId ? scope : resolveOutboxIdentity();
}

/**
 * Null while nobody is signed in, or somebody else than asked for. Without a session the backend would refuse
 * the entry for good; with another one it would be written in the wrong name. The token is put into the
 * request itself, because the user may change while it is on its way out.
 */
export async function findSender(userId?: string | null): Promise<Sender | null> {
  const session = await signedInSession();
  if (!session || (userId && session.user.id !== userId)) return null;
  return { userId: session.user.id, authorization: `Bearer ${session.access_token}` };
}

/** Entries of earlier versions carry no user: they belong to whoever is there. */
export const belongsTo = (
  entry: { userId?: string | null; tenantId?: string | null },
  identity: OutboxIdentity,
) =>
  (!entry.userId || entry.userId === identity.userId) &&
  (!entry.tenantId || !identity.tenantId || entry.tenantId === identity.tenantId);
