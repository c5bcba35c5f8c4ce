import { parseArgs } from 'node:util';
import { type Browser, chromium, type Page } from '@playwright/test';
import type { Query, QueryClient } from '@tanstack/query-core';
import { prepareCompany, runningApp, startCompany } from '../e2e/company/start.ts';
import { goToStop, nameOfStop, type Visit, visits } from '../e2e/screens.ts';
import { signIn } from '../e2e/signIn.ts';
import { ensureBrowser, PLAIN_DRAWING } from './browser.mjs';

/**
 * `npx tsx scripts/silentReads.ts` opens every screen, and lets each of its reads fail alone. A screen that then looks
 * different has to say that something could not be read: else a zero, an empty list or a missing warning passes for
 * the truth. Words after the command limit it to addresses or people that contain one of them; with PORT set, an app
 * that is already served there is asked. `--noted` also lists what only the note above the page tells.
 */
const { positionals, values } = parseArgs({
  allowPositionals: true,
  options: { noted: { type: 'boolean', default: false } },
});
const isWanted = (text: string) =>
  positionals.length === 0 || positionals.some((word) => text.includes(word));

const SAID =
  /Nem tudo aqui|Não foi possível|Tentar novamente|não pud|puderam ser carregad|não pôde|não foram|Cópia salva|Sem conexão/i;
const NOTED = /^Nem tudo aqui pôde ser carregado/;
/** The first word of its key, with the reason why nobody is misled. */
const known: Record<string, string> = {
  'empresa-marca': "before the sign-in the system's own name stands for the company's",
};
const AT_A_TIME = 4;
const UUID = /[\da-f]{8}-[\da-f-]{27}/g;

type Stop = Visit['stops'][number];

/** Runs in the page, before the app: who is signed in, and how one read is made to fail. */
function prepare(stored: [string, string][]) {
  if (localStorage.length === 0) for (const [name, value] of stored) localStorage.setItem(name, value);
  // As if another window were at it: no page needs the whole catalog, and to download it takes longest of all.
  void navigator.locks?.request('offline:catalogo', () => new Promise(() => {}));

  type Part = { memoizedProps?: { client?: QueryClient }; child: Part | null; sibling: Part | null };
  function findClient(part: Part | null): QueryClient | undefined {
    for (let each = part; each; each = each.sibling) {
      const { client } = each.memoizedProps ?? {};
      const found = client?.getQueryCache ? client : findClient(each.child);
      if (found) return found;
    }
  }
  const readsOnScreen = () => {
    const root = document.getElementById('root') as unknown as Record<string, Part>;
    const key = Object.keys(root).find((name) => name.startsWith('__reactContainer'));
    const isShown = ({ state, observers }: Query) =>
      state.data !== undefined &&
      observers.some(({ options }) => options.enabled !== false && options.meta?.isOnScreen);
    return findClient(root[key!]!)!.getQueryCache().findAll({ predicate: isShown });
  };
  let restore = () => {};
  Object.assign(globalThis, {
    readsOnScreen: () => readsOnScreen().map(({ queryHash }) => queryHash),
    failRead(hash: string) {
      const query = readsOnScreen().find(({ queryHash }) => queryHash === hash);
      if (!query) return false;
      const { state } = query;
      const error = new Error('falha de teste');
      query.fetch = () => Promise.reject(error);
      query.setState({
        data: undefined,
        dataUpdatedAt: 0,
        error,
        errorUpdatedAt: Date.now(),
        status: 'error',
        fetchStatus: 'idle',
      });
      restore = () => {
        Reflect.deleteProperty(query, 'fetch');
        query.setState(state);
      };
      return true;
    },
    restoreRead: () => restore(),
  });
}

declare const readsOnScreen: () => string[];
declare const failRead: (hash: string) => boolean;
declare const restoreRead: () => void;

/** Counters and ages differ by themselves. */
async function linesOf(page: Page): Promise<ReadonlySet<string>> {
  const lines = (await page.locator('body').innerText())
    .split('\n')
    .map((line) => line.trim().replace(/^[\d/]+\+?$|^…$|Atualizado às.*|há \d+.*/, ''));
  return new Set(lines.filter(Boolean));
}

const missing = (from: ReadonlySet<string>, lines: ReadonlySet<string>) =>
  [...from].filter((line) => !lines.has(line));

async function open(page: Page, stop: Stop) {
  await goToStop(page, stop);
  const signs = page
    .locator('main, [role=dialog]')
    .locator('.mantine-Skeleton-root, .mantine-Loader-root')
    .or(page.getByText('Carregando…'))
    // A notice goes by itself.
    .or(page.getByRole('region', { name: 'Avisos' }).getByRole('button', { name: 'Fechar aviso' }));
  await page.waitForTimeout(1_000);
  await signs
    .first()
    .waitFor({ state: 'detached', timeout: 20_000 })
    .catch(() => {});
  await page.waitForTimeout(1_000);
}

let asked = 0;

/** Charts and long lists are drawn anew before anything is said above them. */
const PATIENCE = [500, 500, 1_000, 3_000];

async function changesAfter(page: Page, before: ReadonlySet<string>) {
  let fresh: string[] = [];
  let gone: string[] = [];
  for (const pause of PATIENCE) {
    await page.waitForTimeout(pause);
    const after = await linesOf(page);
    fresh = missing(after, before);
    gone = missing(before, after);
    if (SAID.test(fresh.join()) || fresh.length + gone.length === 0) break;
  }
  return { fresh, gone };
}

/** Answers what the screen shows and no longer shows while one read after the other fails without a word. */
async function silentReadsOf(page: Page, stop: Stop) {
  await open(page, stop);
  const whole = await linesOf(page);
  const found: string[] = [];
  const tell = (read: string, { fresh, gone }: { fresh: string[]; gone: string[] }) => {
    const parts = [fresh, gone].map((lines) => lines.slice(0, 5).join(' / '));
    found.push(`${nameOfStop(stop)} | ${read.replace(UUID, '…')}\n  + ${parts[0]}\n  - ${parts[1]}`);
  };
  const refused = [...whole].filter((line) => NOTED.test(line));
  if (refused.length > 0) tell('a read that always fails', { fresh: refused, gone: [] });
  for (const read of await page.evaluate(() => readsOnScreen())) {
    if (known[JSON.parse(read)[0]]) continue;
    if (missing(whole, await linesOf(page)).length > 0) await open(page, stop);
    const before = await linesOf(page);
    if (!(await page.evaluate((hash) => failRead(hash), read))) continue;
    asked++;
    const changes = await changesAfter(page, before);
    await page.evaluate(() => restoreRead());
    await page.waitForTimeout(150);
    const isNoted = changes.fresh.some((line) => NOTED.test(line));
    if (changes.fresh.length + changes.gone.length === 0) continue;
    if (!SAID.test(changes.fresh.join()) || (isNoted && values.noted)) tell(read, changes);
  }
  return found;
}

async function sessionOf(browser: Browser, baseURL: string, email: string | undefined) {
  if (!email) return [];
  const context = await browser.newContext({ baseURL, serviceWorkers: 'block' });
  await signIn(await context.newPage(), email);
  const { origins } = await context.storageState();
  await context.close();
  return origins.flatMap(({ localStorage }) =>
    localStorage.map(({ name, value }): [string, string] => [name, value]),
  );
}

/** One for each visit: its pages share the downloaded scripts. */
async function contextOf(browser: Browser, baseURL: string, isAtDesk = false) {
  const context = await browser.newContext({
    baseURL,
    viewport: isAtDesk ? { width: 1440, height: 900 } : { width: 390, height: 844 },
    locale: 'pt-BR',
    timezoneId: 'America/Sao_Paulo',
    serviceWorkers: 'block',
  });
  context.setDefaultTimeout(45_000);
  // The names that the compiler keeps for functions are unknown there.
  await context.addInitScript({ content: 'globalThis.__name = (it) => it' });
  return context;
}

const running = await runningApp();
if (!running) await prepareCompany();
const company = running ? null : await startCompany('leituras');
const baseURL = running ?? company!.address;
const browser = await chromium.launch({ executablePath: ensureBrowser() || undefined, args: PLAIN_DRAWING });
let count = 0;
try {
  const sessions = new Map<string | undefined, Awaited<ReturnType<typeof sessionOf>>>();
  // Each visit by itself: what lies in a cart was put there one stop before.
  const waiting: { visit: Visit; stops: readonly Stop[] }[] = [];
  for (const visit of visits) {
    const stops = isWanted(visit.who) ? visit.stops : visit.stops.filter(([address]) => isWanted(address));
    if (visit.isOperator || stops.length === 0) continue;
    if (!sessions.has(visit.email)) sessions.set(visit.email, await sessionOf(browser, baseURL, visit.email));
    waiting.push({ visit, stops });
  }
  const goOn = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const { email, isAtDesk } = next.visit;
      const context = await contextOf(browser, baseURL, isAtDesk);
      await context.addInitScript(prepare, sessions.get(email)!);
      for (const stop of next.stops) {
        const page = await context.newPage();
        const found = await silentReadsOf(page, stop).catch((error: Error) => [
          `${nameOfStop(stop)}: ${error.message.split('\n')[0]}`,
        ]);
        await page.close();
        count += found.length;
        for (const text of found) console.log(text);
      }
      await context.close();
    }
  };
  await Promise.all(Array.from({ length: AT_A_TIME }, goOn));
} finally {
  await browser.close();
  await company?.close();
}
console.log(`${asked} reads, ${count === 0 ? 'each told when it fails' : `${count} silent`}`);
process.exitCode = count > 0 ? 1 : 0;
