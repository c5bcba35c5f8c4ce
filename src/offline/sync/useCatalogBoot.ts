import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { notice } from '@/shared/notices';
import { type CatalogIdentity, canLoadCatalog, decideBootPath } from '../rules/bootPath';
import { getSyncedUserId, setSyncedUserId } from '../store/cachedRows';
import {
  getUsableCatalogReadiness,
  isCatalogReady,
  isStoredScopeDifferent,
  readCatalogReadiness,
  readLastCatalogScope,
  rememberCatalogScope,
  resolveStoredCatalogScope,
  wholeCatalogCompletedAt,
} from '../store/catalogReadiness';
import { clearCatalogCaches } from '../store/cleaning';
import { lacksAppFiles, saveAppFiles } from './appFiles';
import { type BootPhase, runBootstrapAnew } from './bootstrap';
import { NOTHING_RUNS, type UpdateStatus } from './offlineStatus';
import { registerSyncTask } from './scheduler';

/** Only what has changed is read; a price of this morning is wrong by noon. */
const CATALOG_AGE_MS = 15 * 60_000;

/** Everything this device holds for another user or company goes, except what waits to be sent. */
async function clearForeignCatalog(userId: string, tenantId: string) {
  const stored = resolveStoredCatalogScope(
    readLastCatalogScope(),
    readCatalogReadiness(),
    await getSyncedUserId(),
  );
  if (!isStoredScopeDifferent(stored, userId, tenantId)) return false;
  console.info('[OfflineSync] Troca de escopo (usuário/tenant) — limpando cache offline anterior');
  await clearCatalogCaches();
  return true;
}

type CatalogBoot = {
  userId: string | null;
  tenantId: string | null;
  /** Null while it is still being read. */
  identity: CatalogIdentity | null;
  isSimulating: boolean;
  isOnline: boolean;
  update: UpdateStatus;
  refreshOfflineCounts: () => Promise<void>;
  runCriticalSync: () => Promise<unknown>;
  syncComplementaryData: (force?: boolean) => Promise<unknown>;
};

/** Decides for each user, company and change of the network whether the catalog must be loaded, and keeps it fresh. */
export function useCatalogBoot({
  userId,
  tenantId,
  identity,
  isSimulating,
  isOnline,
  update,
  refreshOfflineCounts,
  runCriticalSync,
  syncComplementaryData,
}: CatalogBoot) {
  const [retries, setRetries] = useState(0);
  const cleanedScopes = useRef(new Set<string>());

  /** The first load may have failed hours ago, or gone on to its end after the network was lost. */
  const acceptArrived = async (user: string, tenant: string) => {
    if (!isCatalogReady(user, tenant) || (await getSyncedUserId()) !== user) return;
    rememberCatalogScope(user, tenant);
    update(({ bootPhase }) =>
      bootPhase === 'failed' ? { bootPhase: 'ready', needsBlockingSync: false } : {},
    );
  };

  const reloadAgedCatalog = async (user: string, tenant: string) => {
    const completedAt = getUsableCatalogReadiness(user, tenant)?.completedAt ?? 0;
    if (Date.now() - completedAt < CATALOG_AGE_MS) return;
    await runCriticalSync();
    if (await saveAppFiles()) await acceptArrived(user, tenant);
    await refreshOfflineCounts();
  };

  /** The catalog may have come just before the signal went or the app was closed, and the screens not. */
  const saveMissingScreens = async (isCurrent: () => boolean) => {
    if (!(await lacksAppFiles().catch(() => false)) || !isCurrent()) return;
    update({ backgroundSync: true });
    const hasScreens = await saveAppFiles();
    if (isCurrent()) update({ ...NOTHING_RUNS, bootPhase: hasScreens ? 'ready' : 'failed' });
  };

  /** `isCurrent` turns false when the user, the company or the connection changed meanwhile. */
  const boot = async (user: string, tenant: string, isCurrent: () => boolean) => {
    const scope = `${user}:${tenant}`;
    if (!cleanedScopes.current.has(scope) && (await clearForeignCatalog(user, tenant))) {
      cleanedScopes.current.add(scope);
    }
    if (!isCurrent()) return;
    await setSyncedUserId(user);
    if (!isCurrent()) return;

    const path = decideBootPath({
      isOnline,
      catalogUsable: isCatalogReady(user, tenant),
      readinessCompletedAt: wholeCatalogCompletedAt(user, tenant),
    });
    switch (path) {
      case 'fast-path-ready':
      case 'offline-snapshot':
        if (path === 'offline-snapshot') {
          console.info('[OfflineSync] Offline com cache existente — usando dados em cache');
        }
        rememberCatalogScope(user, tenant);
        update({ initialSyncDone: true, needsBlockingSync: false, bootPhase: 'ready' });
        await refreshOfflineCounts();
        if (path === 'fast-path-ready' && isOnline) {
          await Promise.all([syncComplementaryData(), saveMissingScreens(isCurrent)]);
        }
        return;
      case 'offline-no-catalog':
        update({ initialSyncDone: true, needsBlockingSync: true, bootPhase: 'failed' });
        await refreshOfflineCounts();
        return;
      case 'run-critical-sync':
        await loadInBackground(user, tenant, isCurrent);
    }
  };

  const loadInBackground = async (user: string, tenant: string, isCurrent: () => boolean) => {
    update({
      needsBlockingSync: false,
      initialSyncDone: true,
      issyncing: true,
      backgroundSync: true,
      bootPhase: 'running',
      usingPreviousSnapshot: false,
    });
    await refreshOfflineCounts();
    const preparation = {
      userId: user,
      tenantId: tenant,
      runCriticalSync,
      isCatalogUsable: isCatalogReady,
      getReadinessStamp: () => readCatalogReadiness()?.completedAt ?? null,
      runComplementary: () => syncComplementaryData(true),
      onPhase: (bootPhase: BootPhase) => {
        if (isCurrent()) update({ bootPhase });
      },
    };
    const { phase, usingPreviousSnapshot } = await runBootstrapAnew(preparation, isCurrent);
    // Without its screens the device is not ready, though nothing that is loaded depends on them.
    const hasScreens = await saveAppFiles();
    if (!isCurrent()) return acceptArrived(user, tenant);
    if (phase !== 'failed' && isCatalogReady(user, tenant)) rememberCatalogScope(user, tenant);
    update({ ...NOTHING_RUNS, bootPhase: hasScreens ? phase : 'failed', usingPreviousSnapshot });
    await refreshOfflineCounts();
    if (usingPreviousSnapshot) {
      notice.warning('Não foi possível atualizar os dados offline; usando a última carga válida.');
    }
  };

  const onBoot = useEffectEvent(boot);
  const onTaskDue = useEffectEvent((task: 'caches' | 'catalog', user: string, tenant: string) =>
    task === 'caches' ? syncComplementaryData() : reloadAgedCatalog(user, tenant),
  );

  const isIdentityKnown = identity !== null;
  const canLoad = identity !== null && canLoadCatalog(identity);
  const identityKey = JSON.stringify(identity);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the decision is taken again when any of these changes
  useEffect(() => {
    if (isSimulating || !userId || !tenantId || !isIdentityKnown) return;
    if (!canLoad) {
      console.info('[OfflineSync] Aguardando identidade do vendedor para decidir a carga offline');
      return;
    }
    let isCurrent = true;
    const removers = [
      registerSyncTask('catalogo-complementar', () => onTaskDue('caches', userId, tenantId)),
      registerSyncTask('catalogo-critico', () => onTaskDue('catalog', userId, tenantId)),
    ];
    onBoot(userId, tenantId, () => isCurrent).catch((error) => {
      console.error('[OfflineSync] Preparação offline interrompida:', error);
      if (isCurrent) update({ issyncing: false, backgroundSync: false, bootPhase: 'failed' });
    });
    return () => {
      isCurrent = false;
      // The overtaken run no longer says that it has ended.
      update(NOTHING_RUNS);
      for (const remove of removers) remove();
    };
  }, [isOnline, userId, tenantId, isIdentityKnown, canLoad, identityKey, isSimulating, retries]);

  return { retryBoot: () => setRetries((count) => count + 1) };
}
