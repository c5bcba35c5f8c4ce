import type { Query } from '@tanstack/react-query';
import { type ReactNode, useEffect } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { getConnectionState, subscribeConnectionState } from '../connection/monitor';
import { queryClient } from '../queries/queryClient';
import { OfflineSyncContext } from '../sync/offlineSyncContext';
import { useOfflineSyncState } from '../sync/useOfflineSyncState';
import { OfflinePreparationOverlay } from './OfflinePreparationOverlay';

/** What still waits for an answer on the lost line, or went without one, can have the device's. */
async function askDeviceInstead() {
  const lacksAnswer = ({ state }: Query) => state.fetchStatus !== 'idle' || state.status === 'error';
  const waiting = queryClient.getQueryCache().findAll({ type: 'active', predicate: lacksAnswer });
  const isWaiting = { predicate: (query: Query) => waiting.includes(query) };
  await queryClient.cancelQueries(isWaiting);
  await queryClient.refetchQueries(isWaiting);
}

/** Each change of the line asks again. It may come without any event of the device, as when a weak signal recovers. */
function useRefetchOnLineChange() {
  useEffect(() => {
    let wasOnline = getConnectionState().isEffectivelyOnline;
    return subscribeConnectionState(({ isEffectivelyOnline }) => {
      if (isEffectivelyOnline && !wasOnline) {
        console.info('[OfflineSync] Servidor alcançável de novo — reconsultando tudo');
        void queryClient.invalidateQueries();
      }
      if (!isEffectivelyOnline && wasOnline) void askDeviceInstead();
      wasOnline = isEffectivelyOnline;
    });
  }, []);
}

export function OfflineSyncProvider({ children }: { children: ReactNode }) {
  const value = useOfflineSyncState();
  const { user, loading } = useAuth();
  useRefetchOnLineChange();
  const { syncStatus } = value;
  return (
    <OfflineSyncContext value={value}>
      {!loading && user && syncStatus.needsBlockingSync && (
        <OfflinePreparationOverlay
          progress={syncStatus.catalogProgress}
          issyncing={syncStatus.issyncing}
          phase={syncStatus.bootPhase}
          isOnline={value.isOnline}
          onRetry={value.retryInitialSync}
          onContinueOnline={value.dismissOfflinePreparation}
        />
      )}
      {children}
    </OfflineSyncContext>
  );
}
