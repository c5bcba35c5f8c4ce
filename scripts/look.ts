import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { AxeBuilder } from '@axe-core/playwright';
import { type Browser, type BrowserContext, chromium, type Page } from '@playwright/test';
import { prepareCompany, runningApp, startCompany } from '../e2e/company/start.ts';
import { openConsole } from '../e2e/openConsole.ts';
import { goToStop, nameOfStop, type Visit, visits } from '../e2e/screens.ts';
import { signIn } from '../e2e/signIn.ts';
import { ensureBrowser, PLAIN_DRAWING } from './browser.mjs';
import { findFaults } from './look/findFaults.ts';

/**
 * `npm run look` goes through every screen on a phone and at a desk, light and dark, puts the pictures together on
 * sheets, and writes down what can be seen without eyes. With PORT set, an app that is already served there is
 * looked at. Words after the command limit it to addresses or people that contain one of them.
 *
 *   --state full | empty | failed   the sample, a company without data, or one whose reads all fail
 *   --out FOLDER                    where sheets and `faults.md` go
 */
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    state: { type: 'string', default: 'full' },
    out: { type: 'string', default: join(tmpdir(), 'look') },
  },
});
const { state } = values;
const folder = join(values.out, state);
const shots = join(folder, 'screens');

const SIZES = { phone: { width: 360, height: 780 }, desk: { width: 1440, height: 900 } } as const;
type Size = keyof typeof SIZES;
const TALLEST_PICTURE = 2000;
const EMPTY_COMPANY = 'admin@nova.com.br';
const AT_A_TIME = 4;

type Shot = { name: string; place: string; size: Size; theme: 'light' | 'dark' };
const taken: Shot[] = [];
const seen = new Set<string>();
const faults = new Map<string, Set<string>>();

function note(fault: string, place: string) {
  const places = faults.get(fault) ?? new Set();
  faults.set(fault, places.add(place));
}

async function settle(page: Page) {
  await page.locator('main').first().waitFor({ state: 'attached', timeout: 20_000 });
  await page
    .locator('.mantine-Skeleton-root, main .mantine-Loader-root')
    .first()
    .waitFor({ state: 'detached', timeout: state === 'failed' ? 25_000 : 15_000 })
    .catch(() => {});
  // Charts and maps draw a moment later than the page.
  await page.waitForTimeout(600);
}

async function findBarriers(page: Page, where: string, theme: Shot['theme']) {
  const axe = new AxeBuilder({ page }).setLegacyMode();
  if (theme === 'dark') axe.withRules('color-contrast');
  else axe.disableRules('meta-viewport');
  const { violations } = await axe.analyze();
  for (const { help, nodes, impact } of violations) {
    if (impact !== 'serious' && impact !== 'critical') continue;
    for (const { target } of nodes.slice(0, 3)) note(`${help}: ${target.join(' ')} [${theme}]`, where);
  }
}

/** A picture down to the end of what scrolls, be it the page or a dialog: faults stand below the first view, too. */
async function photographWhole(page: Page, size: Size, path: string) {
  const hidden = await page.evaluate(() => {
    const scrolling = [...document.querySelectorAll('*')].filter((element) =>
      element === document.documentElement
        ? getComputedStyle(document.body).overflowY !== 'hidden'
        : /auto|scroll/.test(getComputedStyle(element).overflowY),
    );
    return Math.max(0, ...scrolling.map(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight));
  });
  const { width, height } = SIZES[size];
  if (hidden > 0) {
    await page.setViewportSize({ width, height: Math.min(height + hidden, TALLEST_PICTURE) });
    await page.waitForTimeout(300);
  }
  await page.screenshot({ path, animations: 'disabled' });
  if (hidden > 0) await page.setViewportSize(SIZES[size]);
}

async function look(page: Page, place: string, size: Size, withAxe: boolean) {
  await settle(page);
  const where = `${place} (${size})`;
  seen.add(new URL(page.url()).pathname);
  const loading = page.locator('.mantine-Skeleton-root, main .mantine-Loader-root');
  if ((await loading.count()) > 0) {
    const part = await loading
      .first()
      .evaluate((sign) => sign.closest('section, article, aside, dialog, [role=dialog], main')?.textContent);
    note(`still loading: "${part?.trim().slice(0, 60)}"`, where);
  }
  for (const fault of await page.evaluate(findFaults, size === 'phone')) note(fault, where);
  for (const theme of ['light', 'dark'] as const) {
    await page.evaluate(
      (value) => document.documentElement.setAttribute('data-mantine-color-scheme', value),
      theme,
    );
    if (withAxe) await findBarriers(page, where, theme);
    const name = `${size}-${theme}-${String(taken.length).padStart(4, '0')}${place.replace(/[^\p{L}\d]+/gu, '-')}.png`;
    taken.push({ name, place, size, theme });
    if (theme === 'light') await photographWhole(page, size, join(shots, name));
    else await page.screenshot({ path: join(shots, name), animations: 'disabled' });
  }
  await page.evaluate(() => document.documentElement.setAttribute('data-mantine-color-scheme', 'light'));
}

async function openPage(context: BrowserContext, email: string | undefined) {
  const page = await context.newPage();
  page.setDefaultTimeout(30_000);
  if (email) await signIn(page, email);
  if (state === 'failed') {
    const refuse = { status: 500, json: { message: 'O servidor não respondeu' } };
    // Who is signed in and what he may do is still known: the screens themselves are what is looked at.
    const rights = /\/(profiles|user_roles|tenants|tenant_|vendedores|current_|configuracoes)/;
    await context.route(/\/rest\/v1\//, (route) =>
      rights.test(route.request().url()) ? route.continue() : route.fulfill(refuse),
    );
  }
  page.on('console', (message) => {
    // An address that leads nowhere is on the list, and reports itself.
    if (message.type() === 'error' && state !== 'failed' && !message.text().startsWith('404 Error'))
      note(`console: ${message.text().slice(0, 200)}`, page.url());
  });
  page.on('pageerror', (error) => note(`thrown: ${error.message.slice(0, 200)}`, page.url()));
  return page;
}

/** Each section of the administration has its link in the menu. */
async function sectionsOf(page: Page) {
  await page.goto('/admin');
  const links = page.locator('a[href*="/admin?section="]');
  await links.first().waitFor({ state: 'attached' });
  const addresses = await links.evaluateAll((all) => all.map((link) => link.getAttribute('href')!));
  return [...new Set(addresses)].map((address) => [address] as const);
}

async function walk(browser: Browser, baseURL: string, visit: Visit, size: Size) {
  const { who, email, stops, isAtDesk = false, isOperator } = visit;
  // The test of accessibility sees every screen in the other size.
  const withAxe = state !== 'full' || isAtDesk === (size === 'phone');
  const context = await browser.newContext({
    baseURL,
    viewport: SIZES[size],
    hasTouch: size === 'phone',
    isMobile: size === 'phone',
    locale: 'pt-BR',
    timezoneId: 'America/Sao_Paulo',
    reducedMotion: 'reduce',
    serviceWorkers: 'block',
  });
  // The loader of this script names functions by a helper that the page lacks.
  await context.addInitScript({ content: 'globalThis.__name = (named) => named' });
  const isStaff = email !== undefined && !/^(cliente|loja)@/.test(email);
  try {
    const page = await openPage(context, state === 'empty' && isStaff ? EMPTY_COMPANY : email);
    if (isOperator) await openConsole(page);
    for (const stop of who === SECTIONS ? await sectionsOf(page) : stops) {
      // Without data, what would be pressed is mostly not there.
      if (stop.length > 1 && state !== 'full') continue;
      try {
        await look(page, await goToStop(page, stop), size, withAxe);
      } catch (error) {
        note(`not reached: ${(error as Error).message.split('\n')[0]}`, `${nameOfStop(stop)} (${size})`);
      }
    }
  } catch (error) {
    note(`visit broken off: ${(error as Error).message.split('\n')[0]}`, `${who} (${size})`);
  } finally {
    // Requests may still be on their way.
    await context.unrouteAll({ behavior: 'ignoreErrors' });
    await context.close();
  }
}

async function drawSheets(browser: Browser) {
  const page = await browser.newPage({ viewport: { width: 1900, height: 1000 } });
  for (const size of ['phone', 'desk'] as const)
    for (const theme of ['light', 'dark'] as const) {
      const all = taken.filter((shot) => shot.size === size && shot.theme === theme);
      const perSheet = size === 'phone' ? 10 : 4;
      for (let from = 0; from < all.length; from += perSheet) {
        const figures = all.slice(from, from + perSheet).map(({ name, place }) => {
          const picture = readFileSync(join(shots, name)).toString('base64');
          return `<figure><figcaption>${place.replaceAll('<', '&lt;')}</figcaption><img src="data:image/png;base64,${picture}"></figure>`;
        });
        await page.setContent(`<style>
          body { display: grid; grid-template-columns: repeat(${size === 'phone' ? 5 : 2}, 1fr); gap: 12px; margin: 8px; background: #888 }
          figure { margin: 0; font: 13px sans-serif } figcaption { white-space: nowrap; overflow: hidden } img { width: 100% }
        </style>${figures.join('')}`);
        const place = String(from / perSheet + 1).padStart(2, '0');
        await page.screenshot({ path: join(folder, `${size}-${theme}-${place}.png`), fullPage: true });
      }
    }
  await page.close();
}

/** The addresses of the route tables that no visit comes to. */
function unseenAddresses() {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) =>
    /(^|\/)routes\.ts$/.test(file),
  );
  const addresses = files.flatMap((file) =>
    [...readFileSync(join('src', file), 'utf8').matchAll(/\bpath: '([^'*]+)'/g)].map(([, path]) => path!),
  );
  return addresses.filter((path) => {
    const shape = new RegExp(`^${path.replace(/:\w+/g, '[^/]+')}$`);
    return ![...seen].some((address) => shape.test(address));
  });
}

/** After every visit, so that a look which is broken off tells what it saw. */
function writeFaults() {
  const lines = [...faults]
    .sort(([, a], [, b]) => b.size - a.size)
    .map(
      ([fault, places]) =>
        `- ${fault}\n${[...places]
          .slice(0, 6)
          .map((place) => `  - ${place}`)
          .join('\n')}`,
    );
  writeFileSync(join(folder, 'faults.md'), [...lines, ''].join('\n'));
}

const SECTIONS = 'sections of the administration';
const everyVisit: Visit[] = [{ who: SECTIONS, email: 'admin@exemplo.com.br', stops: [] }, ...visits];
const isWanted = (text: string) =>
  positionals.length === 0 || positionals.some((word) => text.includes(word));
const chosen = everyVisit
  .map((visit) => ({
    ...visit,
    stops: isWanted(visit.who) ? visit.stops : visit.stops.filter(([address]) => isWanted(address)),
  }))
  .filter(({ who, stops }) => stops.length > 0 || (who === SECTIONS && isWanted(who)));

// Pictures of an earlier look would stand among the new ones.
rmSync(folder, { recursive: true, force: true });
mkdirSync(shots, { recursive: true });
const running = await runningApp();
if (!running) await prepareCompany();
const company = running ? null : await startCompany('olhar');
const browser = await chromium.launch({ executablePath: ensureBrowser() || undefined, args: PLAIN_DRAWING });
try {
  const address = running ?? company!.address;
  const waiting = chosen.flatMap((visit) => [[visit, 'phone'] as const, [visit, 'desk'] as const]);
  const goOn = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      await walk(browser, address, next[0], next[1]);
      writeFaults();
      console.log(`${next[0].who} (${next[1]}), ${waiting.length} to go`);
    }
  };
  await Promise.all(Array.from({ length: AT_A_TIME }, goOn));
  await drawSheets(browser);
} finally {
  await browser.close();
  await company?.close();
}
if (positionals.length === 0 && state === 'full')
  for (const path of unseenAddresses()) note(`never visited: ${path}`, path);
writeFaults();
console.log(`${taken.length} pictures, ${faults.size} kinds of findings: ${folder}`);
