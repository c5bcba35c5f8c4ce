/*
 * Holds the refused mutations in state and reads them again whenever the mutation count is
 * announced or some have been revived.
 */
import { useCallback, useEffect, useState } from 'react';
import type { QueuedMutation } from '../rules/storedRecords';
import { listRefusedMutations, reviveRefusedMutations, subscribeMutationCount } from './mutationQueue';

/** The user's changes that the backend did not take. */
export function useRefusedWrites() {
  const [refused, setRefused] = useState<QueuedMutation[]>([]);
  const refresh = useCallback(
    () =>
      listRefusedMutations().then(setRefused, (error) =>
        console.warn('[offlineSync] Leitura das alterações recusadas falhou:', error),
      ),
    [],
  );
  useEffect(() => {
    void refresh();
    return subscribeMutationCount(() => void refresh());
  }, [refresh]);
  const revive = useCallback(async () => {
    await reviveRefusedMutations();
    // Awaited, so the list has been read again when the caller's promise settles; a failed reading
    // is only logged.
    await refresh();
  }, [refresh]);
  return { refused, revive };
}
