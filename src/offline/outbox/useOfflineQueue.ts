/*
 * Counts the queued mutations for a screen, takes new ones and replays the queue. The count is
 * read on mount and after each enqueue or replay, and the subscription sets it in between. Coming
 * online with a count above zero starts a replay.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { getConnectionState } from '../connection/monitor';
import { useOnlineStatus } from '../connection/useOnlineStatus';
import type { NewMutation } from '../rules/storedRecords';
import {
  countQueuedMutations,
  enqueueMutation,
  replayMutationQueue,
  subscribeMutationCount,
} from './mutationQueue';

/** For screens that write single rows while offline. They ask the scheduler for a cycle themselves. */
export function useOfflineQueue() {
  const [pendingCount, setPendingCount] = useState(0);
  const [isSyncing, setIsSyncing] = useState(false);
  // The guard against a second replay: the ref changes at once, whereas `isSyncing` changes only
  // with the next render.
  const syncing = useRef(false);
  const { isEffectivelyOnline } = useOnlineStatus();

  const recount = useCallback(async () => {
    const count = await countQueuedMutations();
    setPendingCount(count);
    return count;
  }, []);

  useEffect(() => {
    recount().catch((error) => console.warn('[offlineSync] contagem da fila falhou:', error));
    return subscribeMutationCount(setPendingCount);
  }, [recount]);

  const queueMutation = useCallback(
    async (mutation: NewMutation) => {
      await enqueueMutation(mutation);
      return recount();
    },
    [recount],
  );

  const syncNow = useCallback(async () => {
    if (syncing.current || !getConnectionState().isEffectivelyOnline) return;
    syncing.current = true;
    setIsSyncing(true);
    try {
      await replayMutationQueue();
      await recount();
    } finally {
      // Also after a failure, or no later call would get past the guard.
      syncing.current = false;
      setIsSyncing(false);
    }
  }, [recount]);

  // In a ref, so that a new count doesn't run the effect below; only a change of the connection
  // does.
  const hasPending = useRef(false);
  hasPending.current = pendingCount > 0;
  useEffect(() => {
    if (!isEffectivelyOnline || !hasPending.current) return;
    syncNow().catch((error) => console.warn('[offlineSync] fila não enviada:', error));
  }, [isEffectivelyOnline, syncNow]);

  return { pendingCount, isSyncing, queueMutation, syncNow };
}
