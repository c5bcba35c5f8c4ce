/*
 * Keeps an open app up to date and shows when the connection mode is forced. A check runs at the
 * start, at a fixed interval, when the page becomes visible and when the native app resumes. In
 * the browser a different build is loaded and opened by itself, unless a reason to wait turns the
 * reload into a notice with a button; the native app only offers its new package for download. The
 * outcome of the previous update is read before the first check, because that reading notes a
 * build which did not open.
 */
import { useEffect } from 'react';
import {
  type getConnectionState,
  setConnectionOverride,
  subscribeConnectionState,
} from '@/offline/connection/monitor';
import { dropOldBuilds } from '@/offline/sync/appFiles';
import { isNativeApp, onNativeResume } from '@/shared/device';
import { isLongOperationRunning } from '@/shared/longOperation';
import { notice } from '@/shared/notices';
import {
  downloadApk,
  fetchApkInfo,
  fetchWebApkInfo,
  isApkDifferent,
} from '@/shell/install/data/androidPackage';
import {
  applyUpdate,
  fetchVersionInfo,
  hasPendingOutboxOrders,
  isDifferentBuild,
  isUnreachableBuild,
  loadNewBuild,
  readUpdateOutcome,
  reloadToVersion,
  type VersionInfo,
} from './appVersion';

const WEB_CHECK_MS = 60_000;
const NATIVE_CHECK_MS = 5 * 60_000;

/**
 * Reading the outcome also clears it, so a second call in the same tab stays silent.
 */
function tellUpdateOutcome() {
  const outcome = readUpdateOutcome();
  if (outcome === 'updated') {
    notice.success('Aplicativo atualizado');
    // They only take room; the next update tries again.
    dropOldBuilds().catch(() => {});
  }
  if (outcome === 'stale') {
    notice.error('A versão nova ainda não abriu', {
      description: 'Feche completamente o aplicativo, abra novamente e tente atualizar.',
      duration: Number.POSITIVE_INFINITY,
    });
  }
}

/** Why a new build must not reload the page by itself now; `null` when it may. */
async function reasonToWait(info: VersionInfo): Promise<string | null> {
  // The first reason that applies is the one shown. With a long operation running and orders
  // pending, the user reads only about the operation.
  if (isLongOperationRunning()) return 'Uma operação está em andamento. Atualize quando terminar.';
  if (await hasPendingOutboxOrders()) return 'Há pedidos aguardando envio. Envie-os e toque em Atualizar.';
  // Relies on `tellUpdateOutcome` having run since the page was loaded; without its note the page
  // could reload again and again onto a build that does not open.
  if (isUnreachableBuild(info)) return 'Feche completamente o aplicativo, abra novamente e tente atualizar.';
  return null;
}

/** Brings the open page onto a new build as soon as nothing is lost by it. */
export function useAppUpdateWatcher() {
  useEffect(() => {
    // The build or package last offered. It keeps a notice that the user has closed from coming
    // back at each check, until a different one turns up.
    let lastOffered: string | null = null;
    // Loading a build can outlast the interval. A check that falls into a running one is skipped,
    // not queued.
    let checking = false;

    async function checkWeb() {
      const info = await fetchVersionInfo();
      if (!info || !isDifferentBuild(info)) return;
      const reason = await reasonToWait(info);
      if (!reason) {
        // Loading takes its time on a weak line: somebody may have begun to type meanwhile.
        if (await loadNewBuild(async () => !(await reasonToWait(info)))) reloadToVersion(info);
        // Also reached when loading failed or a reason arose meanwhile. Nothing is noted as
        // offered, so the next check starts afresh.
        return;
      }
      if (lastOffered === info.buildTime) return;
      lastOffered = info.buildTime;
      // The button goes straight to `applyUpdate`, which does not ask for reasons to wait: the
      // user's tap overrides them.
      notice.info('Nova versão pronta', {
        id: 'web-nova-versao',
        description: reason,
        duration: Number.POSITIVE_INFINITY,
        icon: 'refresh',
        action: { label: 'Atualizar', onClick: () => void applyUpdate(info) },
      });
    }

    async function checkPackage() {
      const [latest, installed] = await Promise.all([fetchApkInfo(), fetchWebApkInfo()]);
      if (!isApkDifferent(latest, installed)) return;
      // Without a build time the key is empty, which still differs from the initial null, so the
      // package is offered once.
      const key = latest?.geradoEm ?? '';
      if (lastOffered === key) return;
      lastOffered = key;
      notice.info('Nova versão do app disponível', {
        id: 'apk-nova-versao',
        description:
          'Este aparelho está com uma versão antiga. Baixe e instale o app novo para receber as correções.',
        duration: Number.POSITIVE_INFINITY,
        icon: 'download',
        action: { label: 'Baixar', onClick: () => void downloadApk(latest) },
      });
    }

    async function check() {
      if (checking) return;
      checking = true;
      try {
        await (isNativeApp() ? checkPackage() : checkWeb());
      } catch (error) {
        // A failed check does not disturb the user; the next one tries again.
        console.debug('Version check failed:', error);
      } finally {
        // Must also happen after a failure, or no further check would ever run.
        checking = false;
      }
    }

    const checkWhenVisible = () => {
      if (document.visibilityState === 'visible') void check();
    };

    tellUpdateOutcome();
    void check();
    const timer = setInterval(check, isNativeApp() ? NATIVE_CHECK_MS : WEB_CHECK_MS);
    document.addEventListener('visibilitychange', checkWhenVisible);
    const stopResume = onNativeResume(() => void check());
    // Without this cleanup, a remounted component would check twice as often.
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', checkWhenVisible);
      stopResume();
    };
  }, []);
}

const OVERRIDE_NOTICE = 'conexao-override-manual';

/**
 * The keys are the possible values of `manualOverride`, which picks its title and description from
 * here.
 */
const overrideTexts = {
  offline: ['Modo offline forçado', 'O app está ignorando a internet porque o modo de teste está ligado.'],
  online: [
    'Modo online forçado',
    'O app está ignorando a detecção de sinal fraco porque o modo de teste está ligado.',
  ],
} as const;

/** A forgotten test mode would keep orders on the device: it stays in sight while it lasts. */
export function useForcedModeToast() {
  useEffect(() => {
    // Ending the override, by the notice's button or elsewhere, arrives here as a state without
    // one and takes the notice away.
    const apply = ({ manualOverride }: ReturnType<typeof getConnectionState>) => {
      if (!manualOverride) return notice.dismiss(OVERRIDE_NOTICE);
      const [title, description] = overrideTexts[manualOverride];
      notice.warning(title, {
        id: OVERRIDE_NOTICE,
        description,
        duration: Number.POSITIVE_INFINITY,
        action: { label: 'Desligar', onClick: () => setConnectionOverride(null) },
      });
    };
    // The returned function ends the subscription when the component goes.
    return subscribeConnectionState(apply);
  }, []);
}
