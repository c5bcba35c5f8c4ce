import { expect, type Page } from '@playwright/test';
import { CATALOG_STEPS } from '../src/offline/rules/catalogLoad';

/** Without it, a device that loses its line covers the page and says that it isn't prepared. */
export const waitForCatalog = (page: Page) =>
  expect
    .poll(() => page.evaluate(() => localStorage.getItem('offline:catalogReadiness')), { timeout: 60_000 })
    .not.toBeNull();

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

/** What is read ahead for the road, after the catalog. */
export async function waitUntilSynced(page: Page, names: readonly string[]) {
  const areThere = () =>
    page.evaluate(
      (wanted) =>
        new Promise<boolean>((tell) => {
          const opening = indexedDB.open('vendas-offline-db');
          opening.onsuccess = () => {
            const keys = opening.result.transaction('syncMeta').objectStore('syncMeta').getAllKeys();
            keys.onsuccess = () => {
              opening.result.close();
              tell(wanted.every((name) => keys.result.includes(name)));
            };
          };
        }),
      names,
    );
  await expect.poll(areThere, { timeout: 60_000 }).toBe(true);
}

/** As the salesperson sees it: the counter in the corner has come and gone. */
export async function waitUntilPrepared(page: Page) {
  const counter = page.getByText(new RegExp(`^\\d+/${CATALOG_STEPS.length}$`));
  await expect(counter).toBeAttached({ timeout: 30_000 });
  await expect(counter).toHaveCount(0, { timeout: 60_000 });
}
