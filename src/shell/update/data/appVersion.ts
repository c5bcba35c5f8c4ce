import { listOutboxOrders } from '@/offline/outbox/orderOutbox';
import { saveNewBuild } from '@/offline/sync/appFiles';
import { notice } from '@/shared/notices';
import { tabText } from '@/shared/textStorage';

export const appBuildTime: string = __BUILD_ID__;

export type VersionInfo = { version: string; buildTime: string };

export type UpdateCheck =
  | { status: 'updated'; info: VersionInfo }
  | { status: 'current'; info: VersionInfo }
  | { status: 'unavailable' };

export type UpdateOutcome = 'updated' | 'stale' | 'none';

const EXPECTED_KEY = 'korvalo:update-expected-version';

export async function fetchVersionInfo(): Promise<VersionInfo | null> {
  try {
    const answer = await fetch(`/version.json?t=${Date.now()}`, {
      cache: 'no-store',
      headers: { Pragma: 'no-cache', 'Cache-Control': 'no-cache, no-store, must-revalidate' },
    });
    if (!answer.ok) return null;
    const { version, buildTime } = (await answer.json()) as Partial<VersionInfo>;
    return version && buildTime ? { version, buildTime } : null;
  } catch {
    return null;
  }
}

export async function purgeServiceWorkersAndCaches(): Promise<void> {
  const workers = (await navigator.serviceWorker?.getRegistrations().catch(() => [])) ?? [];
  await Promise.allSettled(workers.map((worker) => worker.unregister()));
  if (!('caches' in window)) return;
  const names = await caches.keys().catch(() => []);
  await Promise.allSettled(names.map((name) => caches.delete(name)));
}

/**
 * Saves the new build, with all its screens, before the old one is left. On a line that carries the version's few
 * letters and then breaks, the app could else not open at all, in the middle of a day without signal.
 */
export async function loadNewBuild(mayLeave = async () => true): Promise<boolean> {
  const isKept = await saveNewBuild().catch(() => null);
  if (isKept === null || !(await mayLeave())) return false;
  // The line has carried it all, and the old build takes its room: it would stay for ever.
  if (!isKept) await purgeServiceWorkersAndCaches();
  return true;
}

/** The forced one always throws away what the device holds: it is for a device on which something is broken. */
export async function checkAppVersion(forced = false): Promise<UpdateCheck> {
  const info = await fetchVersionInfo();
  if (forced) {
    await purgeServiceWorkersAndCaches();
    return { status: 'updated', info: info ?? { version: 'reset', buildTime: String(Date.now()) } };
  }
  if (!info) return { status: 'unavailable' };
  if (info.buildTime === appBuildTime) return { status: 'current', info };
  return (await loadNewBuild()) ? { status: 'updated', info } : { status: 'unavailable' };
}

export function reloadToVersion(info: VersionInfo) {
  tabText.write(EXPECTED_KEY, info.buildTime);
  const query = new URLSearchParams({ _v: info.buildTime, _update: String(Date.now()) });
  window.location.replace(`/?${query}`);
}

/** The build that an update was to open but did not: a cache in between still serves the old one. */
let unreachableBuild: string | null = null;

/** What became of the last update of this tab. Told once. */
export function readUpdateOutcome(): UpdateOutcome {
  const expected = tabText.read(EXPECTED_KEY);
  tabText.remove(EXPECTED_KEY);
  if (!expected) return 'none';
  if (expected === appBuildTime) return 'updated';
  unreachableBuild = expected;
  return 'stale';
}

/** Updating to such a build again by itself would reload the page for ever. */
export const isUnreachableBuild = (info: VersionInfo) => info.buildTime === unreachableBuild;

export const tellUpdateUnavailable = () =>
  notice.error('Não foi possível atualizar', {
    description: 'Verifique a conexão com a internet e tente novamente.',
  });

const LOADING_NOTICE = 'web-baixando-versao';

export async function applyUpdate(info: VersionInfo): Promise<void> {
  notice.loading('Baixando a nova versão...', { id: LOADING_NOTICE });
  const check = await checkAppVersion();
  notice.dismiss(LOADING_NOTICE);
  if (check.status === 'unavailable') tellUpdateUnavailable();
  else reloadToVersion(check.status === 'updated' ? check.info : info);
}

export const isDifferentBuild = (info: VersionInfo | null) =>
  Boolean(info?.buildTime && info.buildTime !== appBuildTime);

export async function hasPendingOutboxOrders(): Promise<boolean> {
  try {
    // A refused one may need the very build that it would hold back.
    return (await listOutboxOrders('pending')).length > 0;
  } catch {
    return false;
  }
}
