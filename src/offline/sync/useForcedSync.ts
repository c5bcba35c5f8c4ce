/*
 * Carries out the full sync a user asks for and reports its outcome as notices. Preconditions are
 * checked first, and an identity that does not allow a load is asked for once more. Then waiting
 * work is sent, the catalog and the complementary copies are loaded, the app files are saved and
 * the queries are invalidated, in that order. The names of failed steps are gathered on the way
 * for the closing notice.
 */
import { useRef } from 'react';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { getConnectionState } from '../connection/monitor';
import { queryClient } from '../queries/queryClient';
import { type CatalogIdentity, canLoadCatalog } from '../rules/bootPath';
import { failedStepsOf, type SyncReport } from '../rules/catalogLoad';
import { isCatalogReady, readCatalogReadiness, rememberCatalogScope } from '../store/catalogReadiness';
import { saveAppFiles } from './appFiles';
import { NOTHING_RUNS, type UpdateStatus } from './offlineStatus';
import { askIdentityAgain } from './useCatalogIdentity';

type ForcedSync = {
  userId: string | null;
  tenantId: string | null;
  /** Null while it is still being read. */
  identity: CatalogIdentity | null;
  isSimulating: boolean;
  update: UpdateStatus;
  syncPendingMutations: () => Promise<void>;
  /**
   * An identity passed here replaces the one the caller holds; no report means that the load did
   * not start.
   */
  runCriticalSync: (identity?: CatalogIdentity) => Promise<SyncReport | undefined>;
  syncComplementaryData: (force: boolean) => Promise<string[]>;
};

/** The button's full sync: sends everything, loads everything, and tells each outcome. */
export function useForcedSync({
  userId,
  tenantId,
  identity,
  isSimulating,
  update,
  syncPendingMutations,
  runCriticalSync,
  syncComplementaryData,
}: ForcedSync): () => Promise<void> {
  // A ref changes at once, so a second tap before the next render already sees it.
  const isForcing = useRef(false);

  const forceSync = async () => {
    if (isSimulating) return notice.error('Carga offline indisponível durante a simulação de usuário');
    if (!getConnectionState().isEffectivelyOnline) return notice.error('Sem conexão com a internet');
    if (!userId || !tenantId) return notice.error('Sessão não carregada — tente novamente em instantes');
    if (isForcing.current) return notice.info('Sincronização já em andamento');
    if (!identity) return notice.info('Carregando perfil do usuário — tente novamente em instantes');

    // No await stands between the check above and this line, so two calls cannot both get past it.
    isForcing.current = true;
    try {
      let override: CatalogIdentity | undefined;
      if (!canLoadCatalog(identity)) {
        notice.info('Confirmando seu cadastro antes de sincronizar...');
        // The identity in this closure stays that of its render, so the fresh answer has to be
        // handed on as an override.
        override = await askIdentityAgain(userId);
        if (!canLoadCatalog(override)) {
          return notice.error(
            'Não identificamos seu cadastro de vendedor. Verifique sua conexão e tente de novo; se persistir, peça ao administrador para vincular seu usuário a um vendedor.',
          );
        }
      }
      await syncEverything(userId, tenantId, override);
    } finally {
      // Runs after the early return for a missing seller record too, so the button can be tried
      // again.
      isForcing.current = false;
    }
  };

  const syncEverything = async (user: string, tenant: string, override?: CatalogIdentity) => {
    notice.info('Sincronizando dados...');
    update({ issyncing: true, backgroundSync: true, bootPhase: 'running', catalogProgress: null });
    try {
      // Goes first so that what is loaded next can already contain the user's own changes.
      await syncPendingMutations();
      const report = await runCriticalSync(override);
      // Asks about the stored catalog, not this run: after a failed load an earlier usable one
      // still gives 'ready'.
      const isUsable = isCatalogReady(user, tenant);
      if (isUsable) rememberCatalogScope(user, tenant);
      const failedCopies = await syncComplementaryData(true);
      // Missing screens join the failed copies and lead to a warning, but do not change the boot
      // phase.
      if (!(await saveAppFiles())) failedCopies.push('telas');
      await queryClient.invalidateQueries();
      update({ ...NOTHING_RUNS, bootPhase: isUsable ? 'ready' : 'failed', lastSync: new Date() });
      tellForcedSync(report, failedCopies);
    } catch (error) {
      console.error('[OfflineSync] Falha ao forçar sincronização:', error);
      update({ ...NOTHING_RUNS, bootPhase: 'failed' });
      notice.error(error instanceof Error && error.message ? errorMessageOf(error) : 'Erro na sincronização');
    }
  };

  return forceSync;
}

function tellForcedSync(report: SyncReport | undefined, failedCopies: readonly string[]) {
  if (!report) return notice.error('Não foi possível iniciar a carga de catálogos');
  // The notices name three steps at most, while the warning counts all: with five failures it says
  // 5 and lists the first three.
  const failed = [...failedStepsOf(report), ...failedCopies];
  const steps = failed.slice(0, 3).join(', ');
  // A download that lost a table which orders need leaves the earlier catalog in place.
  if (readCatalogReadiness()?.completedAt !== report.finishedAt) {
    return notice.error(`Os catálogos não foram atualizados. Etapas com falha: ${steps}`);
  }
  if (failed.length === 0) return notice.success('Sincronização completa');
  notice.warning(`Sincronização concluída com ${failed.length} etapa(s) com falha: ${steps}`);
}
