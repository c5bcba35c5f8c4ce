import { useQueryClient } from '@tanstack/react-query';
import { lazy, Suspense, useEffect, useState } from 'react';
import { isOfflineNow } from '@/offline/connection/monitor';
import { getLastSync, stampSyncMeta } from '@/offline/store/cachedRows';
import { useOfflineSyncContext } from '@/offline/sync/offlineSyncContext';

const loadDayAhead = () => import('./DayAhead');
const DayAhead = lazy(loadDayAhead);

const STAMP = 'telas';
const LOOK_EVERY_MS = 3_000;

/** Each start and each cycle looks at the device's copies, and renews them seldom: goals stand for all of them. */
async function isDue(): Promise<boolean> {
  const [renewedAt, readAt] = await Promise.all([getLastSync('metas'), getLastSync(STAMP)]);
  return (renewedAt ?? 0) > (readAt ?? 0);
}

/** Behind each renewal of the device's copies, and behind all that the open screen waits for. */
export function ReadAhead() {
  const queryClient = useQueryClient();
  const { lastSync } = useOfflineSyncContext().syncStatus;
  const [isReading, setIsReading] = useState(false);
  useEffect(() => {
    if (!lastSync) return;
    let isCurrent = true;
    const rest = async () => {
      do await new Promise((done) => setTimeout(done, LOOK_EVERY_MS));
      while (isCurrent && queryClient.isFetching() > 0);
    };
    const read = async () => {
      if (!(await isDue())) return;
      await rest();
      // Still on its way, it would seem to have read all.
      await loadDayAhead();
      if (!isCurrent) return;
      setIsReading(true);
      await rest();
      if (!isCurrent) return;
      setIsReading(false);
      if (!isOfflineNow()) await stampSyncMeta(STAMP);
    };
    read().catch((error) => console.warn('Leitura antecipada falhou:', error));
    return () => {
      isCurrent = false;
    };
  }, [lastSync, queryClient]);
  return (
    isReading && (
      <Suspense fallback={null}>
        <DayAhead />
      </Suspense>
    )
  );
}
