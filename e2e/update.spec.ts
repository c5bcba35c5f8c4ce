import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { test as base, expect, type Page } from '@playwright/test';

type Site = {
  address: string;
  /** From now on the site serves the next build, or only announces it while a cache still gives out the old one. */
  deploy: (how?: 'behindAnOldCache') => void;
};

/** The app under an address of its own, where a later build can take its place: the same one with a later date. */
const test = base.extend<{ site: Site }>({
  site: async ({ baseURL }, use) => {
    const { buildTime } = await (await fetch(`${baseURL}/version.json`)).json();
    const nextBuildTime = new Date(Date.parse(buildTime) + 60_000).toISOString();
    let renewed = /^never$/;
    const server = createServer(async (request, response) => {
      const answer = await fetch(`${baseURL}${request.url}`);
      const type = answer.headers.get('content-type') ?? '';
      const body = Buffer.from(await answer.arrayBuffer());
      response.writeHead(answer.status, { 'content-type': type, 'cache-control': 'no-store' });
      response.end(renewed.test(type) ? body.toString().replaceAll(buildTime, nextBuildTime) : body);
    });
    await once(server.listen(0, 'localhost'), 'listening');
    await use({
      address: `http://localhost:${(server.address() as AddressInfo).port}`,
      deploy: (how) => {
        renewed = how === 'behindAnOldCache' ? /json/ : /json|javascript/;
      },
    });
    server.closeAllConnections();
    server.close();
  },
});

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

  await name.fill('');
  await comeBack(page);
  await expect(page.getByText('Aplicativo atualizado')).toBeVisible();
});

test('a new build that does not open is offered, and never reloads the page again by itself', async ({
  page,
  site,
}) => {
  await openSignUp(page, site);
  site.deploy('behindAnOldCache');
  await comeBack(page);
  await expect(page.getByText('A versão nova ainda não abriu')).toBeVisible();

  // Gone with the next load of the page.
  await page.evaluate(() => {
    document.title = 'ainda a mesma página';
  });
  const nextCheck = page.waitForResponse(/version\.json/);
  await comeBack(page);
  await (await nextCheck).finished();
  await expect(page.getByRole('button', { name: 'Atualizar' })).toBeVisible();
  await expect(page).toHaveTitle('ainda a mesma página');
});
