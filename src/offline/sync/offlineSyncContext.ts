/*
 * Hands the sync status and its actions down the React tree. The context starts as null, which the
 * hook turns into an error, so its callers need no null check.
 */
import { createContext, useContext } from 'react';
import type { CatalogProgress } from '../rules/catalogLoad';
import type { BootPhase } from './bootstrap';

export type OfflineCounts = { clientes: number; produtos: number; pedidos: number; roteiros: number };

export type OfflineSyncStatus = {
  issyncing: boolean;
  lastSync: Date | null;
  /**
   * Counted separately from `pendingOrders`, which is read from the order outbox.
   */
  pendingMutations: number;
  pendingOrders: number;
  initialSyncDone: boolean;
  /** Only a start without network and without a catalog may block the app. */
  needsBlockingSync: boolean;
  /**
   * Null at the start, and again once `NOTHING_RUNS` is applied.
   */
  catalogProgress: CatalogProgress | null;
  bootPhase: BootPhase;
  /** The last preparation kept the catalog of an earlier one. */
  usingPreviousSnapshot: boolean;
  backgroundSync: boolean;
  offlineCounts: OfflineCounts;
};

export type OfflineSyncContextValue = {
  syncStatus: OfflineSyncStatus;
  forceSync: () => Promise<void>;
  retryInitialSync: () => void;
  dismissOfflinePreparation: () => void;
  isOnline: boolean;
  syncToOffline: (force?: boolean) => Promise<void>;
  syncPendingMutations: () => Promise<void>;
};

export const OfflineSyncContext = createContext<OfflineSyncContextValue | null>(null);

/**
 * Throws during render when no provider with a value is above the calling component.
 */
export function useOfflineSyncContext(): OfflineSyncContextValue {
  const value = useContext(OfflineSyncContext);
  if (!value) throw new Error('useOfflineSyncContext must be used within OfflineSyncProvider');
  return value;
}
