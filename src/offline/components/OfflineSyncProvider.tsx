import { type ReactNode, useEffect } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { getConnectionState, subscribeConnectionState } from '../connection/monitor';
import { queryClient } from '../queries/queryClient';
import { OfflineSyncContext } from '../sync/offlineSyncContext';
import { useOfflineSyncState } from '../sync/useOfflineSyncState';
import { OfflinePreparationOverlay } from './OfflinePreparationOverlay';

/** The backend may become reachable again without any event of the device, as when a weak signal recovers. */
function useRefetchOnReconnect() {
  useEffect(() => {
    let wasOnline = getConnectionState().isEffectivelyOnline;
    return subscribeConnectionState(({ isEffectivelyOnline }) => {
      if (isEffectivelyOnline && !wasOnline) {
        console.info('[OfflineSync] Servidor alcançável de novo — reconsultando tudo');
        void queryClient.invalidateQueries();
      }
      wasOnline = isEffectivelyOnline;
    });
  }, []);
}

export function OfflineSyncProvider({ children }: { children: ReactNode }) {
  const value = useOfflineSyncState();
  const { user, loading } = useAuth();
  useRefetchOnReconnect();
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
