/*
 * Holds the sync status an app start begins with and reads the counters that belong in it. The
 * counts come back in the shape of the status, so they can be passed on as a partial change.
 */
import { countQueuedMutations } from '../outbox/mutationQueue';
import { countPendingOutboxOrders } from '../outbox/orderOutbox';
import { countCatalogRows } from '../store/catalogRows';
import { openOfflineDb } from '../store/database';
import type { OfflineSyncStatus } from './offlineSyncContext';

export const INITIAL_STATUS: OfflineSyncStatus = {
  issyncing: false,
  lastSync: null,
  pendingMutations: 0,
  pendingOrders: 0,
  initialSyncDone: false,
  needsBlockingSync: false,
  catalogProgress: null,
  bootPhase: 'idle',
  usingPreviousSnapshot: false,
  backgroundSync: false,
  offlineCounts: { clientes: 0, produtos: 0, pedidos: 0, roteiros: 0 },
};

/**
 * Clears only the signs of activity; counts and `lastSync` aren't named here.
 */
export const NOTHING_RUNS = { issyncing: false, backgroundSync: false, catalogProgress: null };

/**
 * Orders are not counted in a store: their number is the `kept` of the last sync stamp, so 0
 * before any stamp. One failing read rejects the whole result.
 */
export async function readCounts() {
  const db = await openOfflineDb();
  const [clientes, produtos, pedidos, roteiros, pendingMutations, pendingOrders] = await Promise.all([
    countCatalogRows('clientes'),
    countCatalogRows('produtos'),
    db.get('syncMeta', 'pedidos').then((stamp) => stamp?.kept ?? 0),
    db.count('roteiros'),
    countQueuedMutations(),
    countPendingOutboxOrders(),
  ]);
  return { offlineCounts: { clientes, produtos, pedidos, roteiros }, pendingMutations, pendingOrders };
}

export type UpdateStatus = (
  changes: Partial<OfflineSyncStatus> | ((status: OfflineSyncStatus) => Partial<OfflineSyncStatus>),
) => void;
