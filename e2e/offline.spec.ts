import { expect, type Page } from '@playwright/test';
import { test } from './ownSite';
import { signIn } from './signIn';

/** Everything that the device needs for a day without signal: the salesperson's data and the app's own files. */
async function waitUntilReadyForTheRoad(page: Page) {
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

test('the app opens from cold without a network, with the day in it', async ({ page, context }) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await expect(page.getByText(/visitas programadas/)).toBeVisible();
  await waitUntilReadyForTheRoad(page);
  const sales = await page.getByText(/^R\$/).first().textContent();

  await context.setOffline(true);
  await page.close();
  const coldStart = await context.newPage();
  await coldStart.goto('/');
  await expect(coldStart.getByRole('heading', { name: /^Olá, João/ })).toBeVisible();
  await expect(coldStart.getByText(sales as string).first()).toBeVisible();
  await expect(coldStart.getByRole('link', { name: 'Novo Pedido' })).toBeVisible();
  await expect(coldStart.getByText('Offline').first()).toBeAttached();

  await context.setOffline(false);
  await expect(coldStart.locator('html.offline')).toHaveCount(0, { timeout: 30_000 });
});

test('the app opens on a line that never answers', async ({ page, site }) => {
  await page.goto(`${site.address}/auth`);
  await page.evaluate(() => navigator.serviceWorker.ready);
  await expect.poll(() => page.evaluate(() => navigator.serviceWorker.controller !== null)).toBe(true);
  site.hang();
  await page.reload();
  await expect(page.getByLabel('Email')).toBeVisible();
});
