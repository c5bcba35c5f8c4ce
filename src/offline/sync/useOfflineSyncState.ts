import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAdminSimulation } from '@/access/data/AdminSimulationProvider';
import { useAuth } from '@/access/data/AuthProvider';
import { useTenant } from '@/access/data/TenantProvider';
import { getConnectionState } from '../connection/monitor';
import { useOnlineStatus } from '../connection/useOnlineStatus';
import { sendOrdersFirst } from '../outbox/orderOutbox';
import { type CatalogIdentity, canLoadCatalog, seesEveryCustomer } from '../rules/bootPath';
import type { SyncReport } from '../rules/catalogLoad';
import { readCatalogReadiness } from '../store/catalogReadiness';
import { startCatalogDownload } from './catalogDownload';
import { refreshComplementaryCaches } from './complementarySync';
import { INITIAL_STATUS, readCounts, type UpdateStatus } from './offlineStatus';
import type { OfflineSyncContextValue, OfflineSyncStatus } from './offlineSyncContext';
import { requestSync } from './scheduler';
import { hasWaitingWork, sendWaitingWork } from './sendWaitingWork';
import { useCatalogBoot } from './useCatalogBoot';
import { useCatalogIdentity } from './useCatalogIdentity';
import { useForcedSync } from './useForcedSync';

/** A line that comes and goes would be busy with nothing else. */
const FLICKER_MS = 60_000;

/** What the device holds and sends, for every screen; the steps themselves stand in the files beside this one. */
export function useOfflineSyncState(): OfflineSyncContextValue {
  const [syncStatus, setSyncStatus] = useState(INITIAL_STATUS);
  const { isOnline } = useOnlineStatus();
  const userId = useAuth().user?.id ?? null;
  const { tenantId } = useTenant();
  const identity = useCatalogIdentity();
  const isSimulating = useAdminSimulation().simulation.active;

  const update: UpdateStatus = (changes) =>
    setSyncStatus((status) => ({
      ...status,
      ...(typeof changes === 'function' ? changes(status) : changes),
    }));

  /** Smaller steps end while a catalog is still being loaded: that one says itself when it is done. */
  const endStep = (changes: Partial<OfflineSyncStatus> = {}) =>
    update(({ backgroundSync }) => ({ issyncing: backgroundSync, ...changes }));

  const refreshOfflineCounts = async () => {
    try {
      update(await readCounts());
    } catch (error) {
      console.warn('[OfflineSync] Contagem dos dados locais falhou:', error);
    }
  };

  const runCriticalSync = async (override?: CatalogIdentity): Promise<SyncReport | undefined> => {
    const who = override ?? identity;
    if (isSimulating || !getConnectionState().isEffectivelyOnline || !userId || !tenantId || !who) return;
    if (!canLoadCatalog(who)) {
      console.warn('[OfflineSync] Identidade não resolvida — carga crítica adiada');
      return;
    }
    await sendOrdersFirst();
    return startCatalogDownload({
      userId,
      tenantId,
      vendedorId: who.vendedorId,
      podeVerTodos: seesEveryCustomer(who),
      onProgress: (catalogProgress) => update({ catalogProgress }),
    });
  };

  /** Answers what could not be renewed. */
  const syncComplementaryData = async (force = false): Promise<string[]> => {
    if (isSimulating || !getConnectionState().isEffectivelyOnline || !userId) return [];
    update({ issyncing: true });
    // Sums read while an order arrives would lack it, and nobody could tell.
    await sendOrdersFirst();
    const failed = await refreshComplementaryCaches(force);
    endStep({ lastSync: new Date() });
    await refreshOfflineCounts();
    return failed;
  };

  const syncToOffline = async (force = false) => {
    if (!getConnectionState().isEffectivelyOnline || !userId) return;
    try {
      if (force) await runCriticalSync();
      await syncComplementaryData(force);
    } catch (error) {
      console.error('[OfflineSync] Erro na sincronização:', error);
      endStep();
    }
  };

  const syncPendingMutations = async () => {
    if (!getConnectionState().isEffectivelyOnline) return;
    try {
      if (!(await hasWaitingWork())) return;
      update({ issyncing: true });
      await sendWaitingWork();
      await refreshOfflineCounts();
    } catch (error) {
      console.error('[OfflineSync] Erro ao sincronizar mutações:', error);
    } finally {
      endStep();
    }
  };

  /** What the device holds and how its preparation went is nobody else's. */
  const onUserChange = useEffectEvent(() => {
    setSyncStatus(INITIAL_STATUS);
    void refreshOfflineCounts();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: begins anew with each user
  useEffect(() => onUserChange(), [userId]);

  const { retryBoot } = useCatalogBoot({
    userId,
    tenantId,
    identity,
    isSimulating,
    isOnline,
    update,
    refreshOfflineCounts,
    runCriticalSync,
    syncComplementaryData,
  });

  // The signal may last for a minute only: what the office has changed meanwhile is read at once, whatever its age.
  const onReconnect = useEffectEvent(() => {
    console.info('[OfflineSync] Voltou online, sincronizando...');
    requestSync('voltou online');
    const catalogAge = Date.now() - (readCatalogReadiness()?.completedAt ?? 0);
    void syncToOffline(catalogAge > FLICKER_MS);
  });
  const wasOnline = useRef(isOnline);
  useEffect(() => {
    if (isOnline && !wasOnline.current) onReconnect();
    wasOnline.current = isOnline;
  }, [isOnline]);

  const forceSync = useForcedSync({
    userId,
    tenantId,
    identity,
    isSimulating,
    update,
    syncPendingMutations,
    runCriticalSync,
    syncComplementaryData,
  });

  return {
    syncStatus,
    forceSync,
    retryInitialSync: () => {
      update({ bootPhase: 'idle', catalogProgress: null });
      retryBoot();
    },
    dismissOfflinePreparation: () =>
      update({ initialSyncDone: true, needsBlockingSync: false, issyncing: false }),
    isOnline,
    syncToOffline,
    syncPendingMutations,
  };
}
