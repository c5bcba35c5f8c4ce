import { saveAppFiles } from '@/offline/sync/appFiles';
import { runWhenIdle } from '@/shared/runWhenIdle';
import { deviceText } from '@/shared/textStorage';

/** Hosts on which a page is only previewed: a worker there would keep serving an old draft. */
const previewHosts = (import.meta.env.VITE_PREVIEW_HOSTS ?? '').split(',').filter(Boolean);

/** An entry that ends in `*` is the beginning of a host's name; any other a domain with all below it. */
export const isPreviewHost = (host: string, entries: readonly string[] = previewHosts) =>
  entries.some((entry) =>
    entry.endsWith('*') ? host.startsWith(entry.slice(0, -1)) : host === entry || host.endsWith(`.${entry}`),
  );

export function isServiceWorkerDisabled(): boolean {
  if (typeof window === 'undefined' || window.top !== window.self) return true;
  if (isPreviewHost(window.location.hostname)) return true;
  return new URLSearchParams(window.location.search).get('sw') === 'off';
}

export async function unregisterAllServiceWorkers(): Promise<void> {
  const registrations = await navigator.serviceWorker.getRegistrations().catch(() => []);
  await Promise.allSettled(registrations.map((registration) => registration.unregister()));
}

/** Only for support, who can read a device by them. */
const stamp = (key: string) => deviceText.write(key, new Date().toISOString());

/** For a new build on a device that is ready already; the first screen comes first on a weak line. */
const APP_FILES_AFTER_MS = 10_000;

/** The app works without the worker, too, as long as there is a network: every failure is silent. */
export async function registerServiceWorker(): Promise<void> {
  if (typeof window === 'undefined' || !('serviceWorker' in navigator)) return;
  // The development server serves no worker: its files change under the page.
  if (import.meta.env.DEV || isServiceWorkerDisabled()) return unregisterAllServiceWorkers();
  try {
    const registration = await navigator.serviceWorker.register('/sw.js', { scope: '/' });
    if (deviceText.read('pwa.sw_installed_at') === null) stamp('pwa.sw_installed_at');
    registration.waiting?.postMessage({ type: 'SKIP_WAITING' });
    registration.update().catch(() => {});
    await navigator.serviceWorker.ready;
    stamp('pwa.shell_cached_at');
    setTimeout(() => runWhenIdle(() => void saveAppFiles()), APP_FILES_AFTER_MS);
  } catch {
    // Nothing to tell: the next start tries again.
  }
}
