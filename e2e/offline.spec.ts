/*
 * Proves that the app works without a network once it has prepared itself. The tests sign in
 * online, wait for the preparation, cut the connection and then open screens or take an order.
 * Waiting comes first each time, as going offline too early would test an unfinished device. Some
 * tests use a site of their own whose answers can be slowed, lost or left hanging, because a line
 * that hangs differs from one that is reported as down.
 */
import { expect } from '@playwright/test';
import { addProduct, openOrderFor, showTab, total } from './orderForm';
import { test } from './ownSite';
import { waitUntilPrepared, waitUntilReadyForTheRoad, waitUntilSynced } from './ready';
import { fillSignIn, signIn } from './signIn';

test('the app opens from cold without a network, with the day in it', async ({ page, context }) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await expect(page.getByText(/visitas programadas/)).toBeVisible();
  await waitUntilReadyForTheRoad(page);
  // Kept to compare with the cold start, which has to show the same amount from the device.
  const sales = await page.getByText(/^R\$/).first().textContent();
  // Also the areas that are scripts of their own, and what is loaded on first use, such as the order's document.
  await expect
    .poll(
      () =>
        page.evaluate(async () => {
          // Opening a cache by a name that does not exist creates an empty one, so after a change
          // of this name the poll runs out of time instead of reporting an error.
          const saved = (await (await caches.open('app-assets-v6')).keys()).map(
            ({ url }) => new URL(url).pathname,
          );
          const parts: string[] = await (await fetch('/later-parts.json')).json();
          // An empty list would satisfy every(), hence the check of its length.
          return parts.length > 0 && parts.every((part) => saved.includes(part));
        }),
      { timeout: 30_000 },
    )
    .toBe(true);

  await context.setOffline(true);
  await page.close();
  // A new page in the same context still has the stored data, caches and service worker, but
  // nothing of the old page's memory.
  const coldStart = await context.newPage();
  await coldStart.goto('/');
  await expect(coldStart.getByRole('heading', { name: /^Olá, João/ })).toBeVisible();
  await expect(coldStart.getByText(sales as string).first()).toBeVisible();
  await expect(coldStart.getByRole('link', { name: 'Novo Pedido' })).toBeVisible();
  await expect(coldStart.getByText('Offline').first()).toBeAttached();

  await context.setOffline(false);
  await expect(coldStart.locator('html.offline')).toHaveCount(0, { timeout: 30_000 });
});

test('orders, goals and FLEX movements are there without a network, though never opened before', async ({
  page,
  context,
}) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await waitUntilPrepared(page);
  // The three sets of data must have arrived before the connection goes, as none of their screens
  // is opened online here.
  await waitUntilSynced(page, ['pedidos', 'metas', 'flex']);
  await context.setOffline(true);
  await page.goto('/pedidos');
  await expect(page.getByText(/^PED-/).first()).toBeVisible();
  await page.goto('/metas');
  await expect(page.getByText('da meta')).toBeVisible();
  await page.goto('/flex');
  await expect(page.getByText(/PED-\d+/).first()).toBeVisible();
});

test('a device that never opened the order form online takes an order as soon as it is ready', async ({
  page,
  context,
}) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await waitUntilReadyForTheRoad(page);
  await context.setOffline(true);
  await openOrderFor(page, '2097');
  await addProduct(page, '1263', '48');
  await expect(page.getByText(/^Sem conexão para conferir/)).toHaveCount(0);
  await showTab(page, 'Combos');
  await expect(page.getByText('Cervejas: compre e ganhe')).toBeVisible();
  await page.getByRole('button', { name: 'Adicionar Combo' }).click();
  await expect(page.getByText('Kit Churrasco')).toBeVisible();
  await page.getByRole('button', { name: 'Cancelar' }).click();
  await showTab(page, 'Capa');
  // The time makes the note unique, so that the order can be recognised among others after it was
  // sent.
  const note = `Sem sinal ${Date.now()}`;
  await page.getByLabel('Observações').fill(note);
  await showTab(page, 'Itens');
  const value = await total(page).locator('b').textContent();
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(page.getByText('Pedido salvo localmente')).toBeVisible();

  await context.setOffline(false);
  const card = page.getByRole('article').filter({ hasText: note });
  await expect(card).toContainText(value!, { timeout: 45_000 });
  // One card only: the order saved on the device and the one on the server must not stand side by
  // side.
  await expect(card).toHaveCount(1);
});

test('on a slow line the preparation ends only when the screens are on the device', async ({
  page,
  context,
  site,
}) => {
  test.setTimeout(120_000);
  // The delay is set before the first page is loaded, so that it also slows the preparation.
  site.slowDown(150);
  await page.goto(`${site.address}/auth`);
  await fillSignIn(page, 'vendedor@exemplo.com.br');
  await waitUntilPrepared(page);
  // The site stops answering as well, so whatever appears next has to come from the device.
  site.hang();
  await context.setOffline(true);
  await page.goto(`${site.address}/pedidos`);
  await expect(page.getByRole('button', { name: 'Novo Pedido' }).first()).toBeVisible();
});

for (const [line, lost] of [
  ['never answers', ''],
  ['has lost a file before', '/offline.html'],
] as const) {
  test(`the app opens on a line that ${line}`, async ({ page, site }) => {
    // Set before the first visit, so the loss already affects what is saved during it.
    site.lose(lost);
    await page.goto(`${site.address}/auth`);
    await expect(page.getByLabel('Email')).toBeVisible();
    const isSaved = () =>
      page.evaluate(async () => {
        const loaded = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js'));
        // The start page and the scripts that this visit loaded are what a reload needs. They are
        // looked up in whichever cache holds them.
        const files = ['/index.html', ...loaded.map(({ name }) => name)];
        const saved = await Promise.all(files.map((file) => caches.match(file)));
        // Saved files alone are not enough: without a service worker in control of the page, the
        // reload would go to the network and hang.
        return navigator.serviceWorker.controller !== null && saved.every(Boolean);
      });
    await expect.poll(isSaved, { timeout: 40_000 }).toBe(true);
    site.hang();
    await page.reload();
    await expect(page.getByLabel('Email')).toBeVisible();
  });
}
