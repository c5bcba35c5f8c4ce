import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAdminSimulation } from '@/access/data/AdminSimulationProvider';
import { useAuth } from '@/access/data/AuthProvider';
import { useIsAdmin, useMeuCargo } from '@/access/data/roles';
import { useTenant } from '@/access/data/TenantProvider';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { getConnectionState } from '../connection/monitor';
import { useOnlineStatus } from '../connection/useOnlineStatus';
import { countQueuedMutations, replayMutationQueue } from '../outbox/mutationQueue';
import { countPendingOutboxOrders, flushOrderOutbox } from '../outbox/orderOutbox';
import { queryClient } from '../queries/queryClient';
import { type CatalogIdentity, canLoadCatalog, decideBootPath, seesEveryCustomer } from '../rules/bootPath';
import { failedStepsOf, type SyncReport } from '../rules/catalogLoad';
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
import { countCatalogRows } from '../store/catalogRows';
import { clearCatalogCaches } from '../store/cleaning';
import { openOfflineDb } from '../store/database';
import { runOfflineBootstrap } from './bootstrap';
import { startCatalogDownload } from './catalogDownload';
import { refreshComplementaryCaches } from './complementarySync';
import type { OfflineSyncContextValue, OfflineSyncStatus } from './offlineSyncContext';
import { registerSyncTask, requestSync } from './scheduler';

const CATALOG_AGE_MS = 3 * 60 * 60_000;

const INITIAL_STATUS: OfflineSyncStatus = {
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

/** A run that was overtaken no longer says that it has ended; the next one does. */
const NOTHING_RUNS = { issyncing: false, backgroundSync: false, catalogProgress: null };

const refresh = (...heads: string[]) => {
  for (const head of heads) void queryClient.invalidateQueries({ queryKey: [head] });
};

async function readCounts() {
  const db = await openOfflineDb();
  const [clientes, produtos, pedidos, roteiros, pendingMutations, pendingOrders] = await Promise.all([
    countCatalogRows('clientes'),
    countCatalogRows('produtos'),
    db.count('pedidos'),
    db.count('roteiros'),
    countQueuedMutations(),
    countPendingOutboxOrders(),
  ]);
  return { offlineCounts: { clientes, produtos, pedidos, roteiros }, pendingMutations, pendingOrders };
}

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

/** The salesperson's record as the role queries know it; null while either is still on its way. */
function useCatalogIdentity(): CatalogIdentity | null {
  const cargo = useMeuCargo();
  const admin = useIsAdmin();
  const isLoaded = (query: { isFetched: boolean; data: unknown }) =>
    query.isFetched || query.data !== undefined;
  if (!isLoaded(cargo) || !isLoaded(admin)) return null;
  return {
    vendedorId: cargo.data?.id ?? null,
    cargo: cargo.data?.cargo ?? null,
    isAdmin: Boolean(admin.data),
  };
}

/** A second look before the user is told that their salesperson record is missing. */
async function askIdentityAgain(userId: string): Promise<CatalogIdentity> {
  await Promise.allSettled([
    queryClient.refetchQueries({ queryKey: ['meu-cargo', userId] }),
    queryClient.refetchQueries({ queryKey: ['is-admin', userId] }),
  ]);
  const seller = queryClient.getQueryData<{ id: string; cargo: string | null } | null>([
    'meu-cargo',
    userId,
    null,
  ]);
  return {
    vendedorId: seller?.id ?? null,
    cargo: seller?.cargo ?? null,
    isAdmin: Boolean(queryClient.getQueryData(['is-admin', userId])),
  };
}

export function useOfflineSyncState(): OfflineSyncContextValue {
  const [syncStatus, setSyncStatus] = useState(INITIAL_STATUS);
  const [retries, setRetries] = useState(0);
  const { isOnline, wasOffline } = useOnlineStatus();
  const userId = useAuth().user?.id ?? null;
  const { tenantId } = useTenant();
  const identity = useCatalogIdentity();
  const isSimulating = useAdminSimulation().simulation.active;
  const cleanedScopes = useRef(new Set<string>());
  const isForcing = useRef(false);

  const update = (changes: Partial<OfflineSyncStatus>) =>
    setSyncStatus((status) => ({ ...status, ...changes }));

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
    return startCatalogDownload({
      userId,
      tenantId,
      vendedorId: who.vendedorId,
      podeVerTodos: seesEveryCustomer(who),
      onProgress: (catalogProgress) => update({ catalogProgress }),
    });
  };

  const syncComplementaryData = async (force = false) => {
    if (isSimulating || !getConnectionState().isEffectivelyOnline || !userId) return;
    update({ issyncing: true });
    await refreshComplementaryCaches(force);
    update({ issyncing: false, lastSync: new Date() });
    await refreshOfflineCounts();
  };

  const syncToOffline = async (force = false) => {
    if (!getConnectionState().isEffectivelyOnline || !userId) return;
    try {
      if (force) await runCriticalSync();
      await syncComplementaryData(force);
    } catch (error) {
      console.error('[OfflineSync] Erro na sincronização:', error);
      update({ issyncing: false });
    }
  };

  const syncPendingMutations = async () => {
    if (!getConnectionState().isEffectivelyOnline) return;
    try {
      if ((await countQueuedMutations()) + (await countPendingOutboxOrders()) === 0) return;
      update({ issyncing: true });
      const orders = await flushOrderOutbox();
      if (orders.sent > 0) {
        notice.success(`${orders.sent} pedido(s) enviado(s) ao servidor`);
        refresh('pedidos');
      }
      if (orders.failed > 0) notice.error(`${orders.failed} pedido(s) falharam — tentaremos novamente`);

      const writes = await replayMutationQueue();
      if (writes.synced > 0) {
        notice.success(`${writes.synced} operação(ões) sincronizada(s)`);
        refresh('pedidos', 'clientes', 'roteiros');
      }
      if (writes.failed > 0) notice.error(`${writes.failed} operação(ões) falharam na sincronização`);
      await refreshOfflineCounts();
    } catch (error) {
      console.error('[OfflineSync] Erro ao sincronizar mutações:', error);
    } finally {
      update({ issyncing: false });
    }
  };

  const reloadAgedCatalog = async (user: string, tenant: string) => {
    const completedAt = getUsableCatalogReadiness(user, tenant)?.completedAt ?? 0;
    if (Date.now() - completedAt < CATALOG_AGE_MS) return;
    await runCriticalSync();
    if (isCatalogReady(user, tenant)) rememberCatalogScope(user, tenant);
    await refreshOfflineCounts();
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
        update({ ...NOTHING_RUNS, initialSyncDone: true, needsBlockingSync: false, bootPhase: 'ready' });
        await refreshOfflineCounts();
        if (path === 'fast-path-ready' && isOnline) await syncComplementaryData();
        return;
      case 'offline-no-catalog':
        update({ ...NOTHING_RUNS, initialSyncDone: true, needsBlockingSync: true, bootPhase: 'failed' });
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
    const { phase, usingPreviousSnapshot } = await runOfflineBootstrap({
      userId: user,
      tenantId: tenant,
      runCriticalSync: () => runCriticalSync(),
      isCatalogUsable: isCatalogReady,
      getReadinessStamp: () => readCatalogReadiness()?.completedAt ?? null,
      runComplementary: () => syncComplementaryData(true),
      onPhase: (bootPhase) => {
        if (isCurrent()) update({ bootPhase });
      },
    });
    if (!isCurrent()) return;
    if (phase !== 'failed' && isCatalogReady(user, tenant)) rememberCatalogScope(user, tenant);
    update({ ...NOTHING_RUNS, bootPhase: phase, usingPreviousSnapshot });
    await refreshOfflineCounts();
    if (usingPreviousSnapshot) {
      notice.warning('Não foi possível atualizar os dados offline; usando a última carga válida.');
    }
  };

  const onMount = useEffectEvent(refreshOfflineCounts);
  const onBoot = useEffectEvent(boot);
  const onTaskDue = useEffectEvent((task: 'caches' | 'catalog', user: string, tenant: string) =>
    task === 'caches' ? syncComplementaryData() : reloadAgedCatalog(user, tenant),
  );

  useEffect(() => void onMount(), []);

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
      for (const remove of removers) remove();
    };
  }, [isOnline, userId, tenantId, isIdentityKnown, canLoad, identityKey, isSimulating, retries]);

  const onReconnect = useEffectEvent(() => {
    console.info('[OfflineSync] Voltou online, sincronizando...');
    requestSync('voltou online');
    void syncToOffline();
  });
  const isBack = wasOffline && isOnline;
  useEffect(() => {
    if (isBack) onReconnect();
  }, [isBack]);

  const forceSync = async () => {
    if (isSimulating) return notice.error('Carga offline indisponível durante a simulação de usuário');
    if (!getConnectionState().isEffectivelyOnline) return notice.error('Sem conexão com a internet');
    if (!userId || !tenantId) return notice.error('Sessão não carregada — tente novamente em instantes');
    if (isForcing.current) return notice.info('Sincronização já em andamento');
    if (!identity) return notice.info('Carregando perfil do usuário — tente novamente em instantes');

    isForcing.current = true;
    try {
      let override: CatalogIdentity | undefined;
      if (!canLoadCatalog(identity)) {
        notice.info('Confirmando seu cadastro antes de sincronizar...');
        override = await askIdentityAgain(userId);
        if (!canLoadCatalog(override)) {
          return notice.error(
            'Não identificamos seu cadastro de vendedor. Verifique sua conexão e tente de novo; se persistir, peça ao administrador para vincular seu usuário a um vendedor.',
          );
        }
      }
      await syncEverything(userId, tenantId, override);
    } finally {
      isForcing.current = false;
    }
  };

  const syncEverything = async (user: string, tenant: string, override?: CatalogIdentity) => {
    notice.info('Sincronizando dados...');
    update({ issyncing: true, backgroundSync: true, bootPhase: 'running', catalogProgress: null });
    try {
      await syncPendingMutations();
      // Each step before this one ends by showing that nothing runs.
      update({ issyncing: true });
      const report = await runCriticalSync(override);
      const isUsable = isCatalogReady(user, tenant);
      if (isUsable) rememberCatalogScope(user, tenant);
      await syncComplementaryData(true);
      await queryClient.invalidateQueries();
      update({ ...NOTHING_RUNS, bootPhase: isUsable ? 'ready' : 'failed', lastSync: new Date() });
      tellForcedSync(report);
    } catch (error) {
      console.error('[OfflineSync] Falha ao forçar sincronização:', error);
      update({ ...NOTHING_RUNS, bootPhase: 'failed' });
      notice.error(error instanceof Error && error.message ? errorMessageOf(error) : 'Erro na sincronização');
    }
  };

  return {
    syncStatus,
    forceSync,
    retryInitialSync: () => {
      update({ bootPhase: 'idle', catalogProgress: null });
      setRetries((count) => count + 1);
    },
    dismissOfflinePreparation: () =>
      update({ initialSyncDone: true, needsBlockingSync: false, issyncing: false }),
    isOnline,
    syncToOffline,
    syncPendingMutations,
  };
}

function tellForcedSync(report: SyncReport | undefined) {
  if (!report) return notice.error('Não foi possível iniciar a carga de catálogos');
  const failed = failedStepsOf(report);
  const steps = failed.slice(0, 3).join(', ');
  // A download that lost a table which orders need leaves the earlier catalog in place.
  if (readCatalogReadiness()?.completedAt !== report.finishedAt) {
    return notice.error(`Os catálogos não foram atualizados. Etapas com falha: ${steps}`);
  }
  if (failed.length === 0) return notice.success('Sincronização completa');
  notice.warning(`Sincronização concluída com ${failed.length} etapa(s) com falha: ${steps}`);
}
