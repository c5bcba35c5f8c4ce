/*
 * Opens screens of the app one after the other, waits until each has its data, and saves it as a
 * PNG under `public/apresentacao`. A table of scenes holds, for each picture, the person to sign
 * in, the address, the steps to take there and the text that proves the screen is filled. The
 * chosen names are grouped by person, so that one sign-in serves all of that person's pictures.
 * The sizes travel back up and are compared with a limit at the end.
 */
import { fileURLToPath } from 'node:url';
import { type Browser, chromium, expect, type Page } from '@playwright/test';
import { prepareCompany, runningApp, startCompany } from '../e2e/company/start.ts';
import { signIn } from '../e2e/signIn.ts';
import { PICTURE_SIZE, type PictureName } from '../src/help/salesMaterial/rules/presentationModules.ts';
import { ensureBrowser } from './browser.mjs';

/**
 * `npm run pictures` takes the pictures of the commercial presentation anew, from the sample company. With PORT set,
 * an app that is already served there is photographed; names after the command limit it to some of them.
 */
type Scene = {
  who: 'vendedor' | 'lider' | 'admin';
  path: string;
  /** Seen once the screen has its data. */
  shows: string | RegExp;
  /**
   * Runs after the page is opened but before `shows` is awaited, so `shows` may name a text that
   * these steps bring up.
   */
  prepare?: (page: Page) => Promise<unknown>;
};

const MOST_BYTES = 3_000_000;

/**
 * `Record<PictureName, …>` makes the type check ask for a scene for each picture name. The key is
 * also the name of the saved file.
 */
const scenes: Record<PictureName, Scene> = {
  'lideranca-dashboard': { who: 'lider', path: '/lideranca', shows: 'Projeção de Fechamento' },
  'roteirizacao-lista': { who: 'admin', path: '/roteirizacao', shows: /^Roteiro João/ },
  'roteirizacao-mapa': {
    who: 'admin',
    path: '/roteirizacao',
    shows: /^\d+ com GPS/,
    prepare: async (page) => {
      await page.getByRole('row', { name: /^Roteiro João/ }).click();
      await page.getByText('Mapa', { exact: true }).click();
      const map = page.getByRole('application', { name: 'Mapa do roteiro' });
      // The screenshot holds just the visible part of the page, so a map further down has to be
      // scrolled into it first.
      await map.evaluate((element) => element.scrollIntoView({ block: 'center' }));
    },
  },
  playbooks: {
    who: 'admin',
    path: '/crm/playbooks',
    shows: 'Etapas do Roteiro',
    prepare: (page) => page.getByText(/^Reativação de/).click(),
  },
  pedidos: { who: 'lider', path: '/pedidos', shows: /^PED-/ },
  'exportacao-erp-historico': {
    who: 'admin',
    path: '/exportacao-erp?aba=historico',
    shows: 'HTTP 200',
    prepare: async (page) => {
      const sent = page.getByText('HTTP 200').first();
      const none = page.getByText('Nenhum envio registrado ainda.');
      // Waits for either outcome, because `isVisible` below answers at once: while the history is
      // still loading it would say no, and orders would be sent again.
      await expect(sent.or(none)).toBeVisible({ timeout: 30_000 });
      if (await sent.isVisible()) return;
      // In a new sample nobody has sent anything yet.
      await page.getByRole('tab', { name: 'Enviar pedidos' }).click();
      await page.getByRole('button', { name: 'Selecionar Todos' }).click();
      await page.getByRole('button', { name: /^Enviar ao ERP/ }).click();
      await expect(page.getByText(/^Envio concluído/)).toBeVisible({ timeout: 30_000 });
      // The sending took place on another tab. Back on the history, `take` waits for the "HTTP
      // 200" of what was just sent.
      await page.goto('/exportacao-erp?aba=historico');
    },
  },
  'home-dashboard': { who: 'vendedor', path: '/', shows: 'Meta do Mês' },
  flex: { who: 'admin', path: '/flex', shows: 'Top Saldos Positivos' },
  estoque: { who: 'vendedor', path: '/estoque', shows: /^Cód: / },
  'crm-dashboard': { who: 'admin', path: '/crm', shows: 'Forecast de Vendas' },
  'crm-pipeline': { who: 'admin', path: '/crm/pipeline', shows: /^Atualizado em/ },
  'crm-campanhas': { who: 'admin', path: '/crm/campaigns', shows: 'Promoção da semana' },
  bi: {
    who: 'admin',
    path: '/bi',
    shows: 'Vendas por dia',
    prepare: (page) => page.getByRole('button', { name: /^Vendas da distribuidora/ }).click(),
  },
  'sales-intelligence': { who: 'admin', path: '/sales-intelligence', shows: 'Eventos Pendentes' },
  pricing: { who: 'admin', path: '/pricing', shows: 'SKUs com Menor Margem' },
};

async function take(page: Page, name: PictureName): Promise<number> {
  const { path, shows, prepare } = scenes[name];
  await page.goto(path);
  await prepare?.(page);
  // The same text may also stand in a hidden element, so only visible matches count, and the first
  // of them is enough.
  await expect(page.getByText(shows).filter({ visible: true }).first()).toBeVisible({ timeout: 30_000 });
  await expect(page.locator('.mantine-Skeleton-root, main .mantine-Loader-root')).toHaveCount(0, {
    timeout: 30_000,
  });
  // Maps and charts draw a moment later than the page.
  await page.waitForTimeout(1_500);
  // A button that offers another try means that a read failed. Asked last, after the pause, it
  // stops the run before such a screen is saved as a picture.
  await expect(page.getByRole('button', { name: 'Tentar novamente' })).toHaveCount(0);
  const picture = await page.screenshot({
    path: fileURLToPath(new URL(`../public/apresentacao/${name}.png`, import.meta.url)),
    animations: 'disabled',
    style: '[aria-label="Conectado"] { visibility: hidden }',
  });
  console.log(`${name}: ${Math.round(picture.length / 1000)} kB`);
  return picture.length;
}

async function takeAll(browser: Browser, baseURL: string, names: readonly PictureName[]) {
  let bytes = 0;
  for (const who of ['vendedor', 'lider', 'admin'] as const) {
    const own = names.filter((name) => scenes[name].who === who);
    if (own.length === 0) continue;
    // A context of its own keeps each person's session apart from that of the one before.
    const context = await browser.newContext({
      baseURL,
      viewport: PICTURE_SIZE,
      // Sharp in print, too.
      deviceScaleFactor: 1.5,
      locale: 'pt-BR',
      timezoneId: 'America/Sao_Paulo',
    });
    // The browser without a window refuses them all, whatever it is told.
    await context.addInitScript({
      content: "Object.defineProperty(Notification, 'permission', { get: () => 'granted' })",
    });
    const page = await context.newPage();
    await signIn(page, `${who}@exemplo.com.br`);
    // One picture at a time: `bytes +=` takes the old sum before it waits, so pictures taken at
    // once would overwrite each other's additions.
    for (const name of own) bytes += await take(page, name);
    await context.close();
  }
  return bytes;
}

const wanted = process.argv.slice(2);
const names = (Object.keys(scenes) as PictureName[]).filter(
  (name) => wanted.length === 0 || wanted.includes(name),
);
const running = await runningApp();
if (!running) await prepareCompany();
const company = running ? null : await startCompany('retratos');
/**
 * An empty answer becomes `undefined`, which leaves the choice of the browser to Playwright.
 */
const browser = await chromium.launch({ executablePath: ensureBrowser() || undefined });
try {
  const bytes = await takeAll(browser, running ?? company!.address, names);
  // By now the files are already written: the error makes the command fail, but the pictures stay
  // on the disk.
  if (bytes > MOST_BYTES) throw new Error(`The pictures weigh ${bytes} bytes: a visitor downloads them all.`);
} finally {
  await browser.close();
  // `company` is `null` when the app was already running, and that app is left open.
  await company?.close();
}
