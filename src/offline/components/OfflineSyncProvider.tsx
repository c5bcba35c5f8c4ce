/*
 * Creates the offline sync state once and shares it with the app through context. The preparation
 * overlay is added only when sign-in has settled, a user exists and a blocking sync is needed. The
 * children stay mounted beneath it.
 */
import { type ReactNode, useEffect } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { followLine } from '../queries/followLine';
import { OfflineSyncContext } from '../sync/offlineSyncContext';
import { useOfflineSyncState } from '../sync/useOfflineSyncState';
import { OfflinePreparationOverlay } from './OfflinePreparationOverlay';

export function OfflineSyncProvider({ children }: { children: ReactNode }) {
  const value = useOfflineSyncState();
  const { user, loading } = useAuth();
  // The empty list makes this run on mount only; a function returned by followLine would be its
  // cleanup.
  useEffect(followLine, []);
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
