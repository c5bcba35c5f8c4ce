import { expect, type Page } from '@playwright/test';

/** Everything that the device needs for a day without signal: the salesperson's data and the app's own files. */
export async function waitUntilReadyForTheRoad(page: Page) {
  await expect
    .poll(
      () =>
        page.evaluate(async () => {
          const hasCatalog = localStorage.getItem('offline:catalogReadiness') !== null;
          const hasShell = await caches.match('/index.html', { cacheName: 'app-shell-v6' });
          return hasCatalog && hasShell !== undefined && navigator.serviceWorker.controller !== null;
        }),
      { timeout: 45_000 },
    )
    .toBe(true);
}
