/*
 * Tests how an open app moves to a new build while its user types, the cache is stale, the line
 * breaks or the storage is full. Each test has a site of its own, on which deploy puts up the next
 * build, in some tests a faulty one. The app must be open, and mostly its service worker ready,
 * before that happens. Then comeBack, a reload or a new navigation makes the page meet the new
 * build, and the test looks at what stays on screen.
 */
import { expect, type Page } from '@playwright/test';
import { type Site, test } from './ownSite';
import { waitUntilPrepared } from './ready';
import { fillSignIn } from './signIn';

/**
 * The ready promise resolves once a worker is active, which does not yet mean that it controls
 * this page.
 */
async function openSignUp(page: Page, { address }: Site) {
  await page.goto(`${address}/auth`);
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.getByRole('button', { name: 'Vendedor' }).click();
}

/** The app looks for a new build every minute, and whenever somebody comes back to it. */
const comeBack = (page: Page) =>
  page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')));

test('a new build waits for typed work, then takes over by itself', async ({ page, site }) => {
  await openSignUp(page, site);
  const name = page.getByLabel('Nome Completo');
  await name.fill('Nova Vendedora');
  site.deploy();
  await comeBack(page);
  await expect(page.getByText('Uma operação está em andamento.')).toBeVisible();
  await expect(name).toHaveValue('Nova Vendedora');

  // Emptying the field removes the typed work that held the update back, so the next check may go
  // ahead.
  await name.fill('');
  await comeBack(page);
  // With all its files.
  await expect(page.getByText('Aplicativo atualizado')).toBeVisible({ timeout: 40_000 });
});

test('a new build that does not open is offered, and never reloads the page again by itself', async ({
  page,
  site,
}) => {
  await openSignUp(page, site);
  site.deploy('behindAnOldCache');
  await comeBack(page);
  await expect(page.getByText('A versão nova ainda não abriu')).toBeVisible();
  // Until its first check has ended, the page passes over any other.
  await expect(page.getByRole('button', { name: 'Atualizar' })).toBeVisible();

  // Gone with the next load of the page.
  await page.evaluate(() => {
    document.title = 'ainda a mesma página';
  });
  const nextCheck = page.waitForResponse(/version\.json/);
  await comeBack(page);
  // The check's answer has to be complete before the page is looked at, or a reload that it sets
  // off could come after the assertions.
  await (await nextCheck).finished();
  await expect(page.getByRole('button', { name: 'Atualizar' })).toBeVisible();
  await expect(page).toHaveTitle('ainda a mesma página');
});

test('a new build that the line does not carry leaves the old one in its place', async ({ page, site }) => {
  await openSignUp(page, site);
  // Reloading tests the saved build only if a worker answers for the page, and an active worker
  // may not have taken control yet.
  await expect.poll(() => page.evaluate(() => navigator.serviceWorker.controller !== null)).toBe(true);
  site.deploy('onABreakingLine');
  // The failed request proves that fetching the new build had begun and broken off before the page
  // is reloaded.
  const attempt = page.waitForEvent('requestfailed');
  await comeBack(page);
  await attempt;
  await page.reload();
  await expect(page.getByRole('button', { name: 'Entrar' }).first()).toBeVisible();
});

test('a new build takes over on a device that has no room for two', async ({ page, context, site }) => {
  test.setTimeout(120_000);
  await page.goto(`${site.address}/auth`);
  await fillSignIn(page, 'vendedor@exemplo.com.br');
  await waitUntilPrepared(page);
  const browser = await context.newCDPSession(page);
  const origin = site.address;
  const { usage } = await browser.send('Storage.getUsageAndQuota', { origin });
  // The quota leaves 2,000,000 bytes beyond what is in use: with 12,000,000 used, the limit
  // becomes 14,000,000.
  await browser.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: usage + 2_000_000 });
  site.deploy();
  site.slowDown(30);
  await comeBack(page);
  // Waiting for the commit alone returns before the new page has loaded, so that the limit is
  // lifted early.
  await page.waitForURL(/_v=/, { waitUntil: 'commit', timeout: 40_000 });
  // With room again, for the rest of this walk.
  await browser.send('Storage.overrideQuotaForOrigin', { origin });
  await expect(page.getByText('Aplicativo atualizado')).toBeVisible();

  // The screens are saved anew, and that comes to an end.
  await page.getByRole('button', { name: 'Conectado' }).click();
  await expect(page.getByText('Preparando dados offline')).toBeVisible();
  // The notice was seen first, because a count of 0 would also hold before the saving had begun.
  await expect(page.getByText('Preparando dados offline')).toHaveCount(0, { timeout: 60_000 });
  await expect(page.getByText('Modo offline não preparado')).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'Forçar Sincronização' })).toBeEnabled();
});

test('a prepared device keeps its screens, wherever in an update the signal goes', async ({ page, site }) => {
  test.setTimeout(120_000);
  // The name must match the cache the app writes to: opening an unknown name creates an empty
  // cache, so a mismatch gives an empty list and no error.
  const savedFiles = () =>
    page.evaluate(async () => (await (await caches.open('app-assets-v6')).keys()).map(({ url }) => url));
  async function opensOrdersWithoutSignal() {
    site.hang();
    await page.goto(`${site.address}/pedidos`);
    await expect(page.getByRole('button', { name: 'Novo Pedido' }).first()).toBeVisible();
  }
  await page.goto(`${site.address}/auth`);
  await fillSignIn(page, 'vendedor@exemplo.com.br');
  await waitUntilPrepared(page);

  site.deploy('withoutOrders');
  await page.reload();
  await opensOrdersWithoutSignal();

  site.deploy('lackingOrders');
  await page.reload();
  await opensOrdersWithoutSignal();

  site.deploy();
  // One check may come too early, so the return is repeated in rounds of two seconds. toPass has
  // no time limit of its own by default; the test's 120 seconds bound it.
  await expect(async () => {
    await comeBack(page);
    await expect(page.getByText('Aplicativo atualizado')).toBeVisible({ timeout: 2_000 });
  }).toPass();
  // Exactly one script may remain, and from the new build: an old copy beside it would make two
  // entries and keep the poll waiting.
  await expect
    .poll(async () =>
      (await savedFiles()).filter((url) => url.includes('/PedidosPage-') && url.endsWith('.js')),
    )
    .toEqual([expect.stringContaining('/next/')]);
  await opensOrdersWithoutSignal();
});

test('a device that has only a part of a build opens the screens of the next one', async ({ page, site }) => {
  test.setTimeout(120_000);
  site.slowDown(300);
  await page.goto(`${site.address}/auth`);
  await fillSignIn(page, 'vendedor@exemplo.com.br');
  await expect(page.getByText('Vendas Hoje')).toBeVisible({ timeout: 40_000 });
  // Only the worker is awaited here, not the full preparation, so the next build arrives while the
  // saved files may still be incomplete.
  await page.evaluate(() => navigator.serviceWorker.ready);
  site.deploy();
  await page.goto(`${site.address}/clientes`);
  await expect(page.getByRole('button', { name: 'Novo Cliente' })).toBeVisible({ timeout: 30_000 });
});
