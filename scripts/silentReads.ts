import { parseArgs } from 'node:util';
import { type Browser, type BrowserContext, chromium } from '@playwright/test';
import { prepareCompany, runningApp, startCompany } from '../e2e/company/start.ts';
import { goToStop, nameOfStop, type Visit, visits } from '../e2e/screens.ts';
import { signIn } from '../e2e/signIn.ts';
import { ensureBrowser, PLAIN_DRAWING } from './browser.mjs';

/**
 * `npx tsx scripts/silentReads.ts` opens every screen once for each of its reads and lets that one fail. A screen that
 * then looks different has to say that something could not be read: else a zero, an empty list or a missing warning
 * passes for the truth. Words after the command limit it to addresses or people that contain one of them; with PORT
 * set, an app that is already served there is asked. All screens take about half an hour: for the evening before a
 * release.
 */
const { positionals } = parseArgs({ allowPositionals: true });
const isWanted = (text: string) =>
  positionals.length === 0 || positionals.some((word) => text.includes(word));

/** "screen | read", with the reason why nobody is misled. */
const known: Record<string, string> = {
  '/pedidos | itens_pedido': 'an order whose pieces are not known names no number',
  '/clientes | get_clientes_sem_vinculo': 'fewer buttons are offered, and none that is wrong',
  '/lideranca/radar-excecoes | get_radar_mix': 'the tab says it when it is opened',
};

/** What the app reads behind every page: for the road, the menus and the bell. */
const BEHIND =
  /^(profiles|user_roles|tenants|tenant_members|notificacoes|offline_sync_reports|log_user_activity|resumo_do_catalogo|custom_fields|precos_produto|faixas_desconto|condicao_\w+|unidades_medida|produtos_unidades|filiais|operacoes|desconto_\w+|impostos_produto|politicas_desconto|campanhas_comerciais|combo\w*|crm_company\w*|crm_companies)$/;
const SAID =
  /Não foi possível|falha de teste|Tentar novamente|não pud|puderam ser carregad|não pôde|não foram|Cópia salva|Sem conexão/i;
const AT_A_TIME = 4;

type Stop = Visit['stops'][number];
type Look = { isThere: boolean; reads: ReadonlySet<string>; lines: ReadonlySet<string> };

async function sessionOf(browser: Browser, baseURL: string, email: string) {
  const context = await browser.newContext({ baseURL, serviceWorkers: 'block' });
  await signIn(await context.newPage(), email);
  const state = await context.storageState();
  await context.close();
  return state;
}

type Site = { baseURL: string; session: Awaited<ReturnType<typeof sessionOf>>; context: BrowserContext };

/** One for each person and kind of screen: its pages share the downloaded scripts. */
const contextOf = (browser: Browser, baseURL: string, isAtDesk = false) =>
  browser.newContext({
    baseURL,
    viewport: isAtDesk ? { width: 1440, height: 900 } : { width: 390, height: 844 },
    locale: 'pt-BR',
    timezoneId: 'America/Sao_Paulo',
    serviceWorkers: 'block',
  });

const READ = /\/(?:rest|functions)\/v1\/(rpc\/)?([\w-]+)/;

/** Runs in the page, before the app: who is signed in, and which read fails. */
function prepare({ stored, failing, read }: { stored: [string, string][]; failing?: string; read: string }) {
  if (localStorage.length === 0) for (const [name, value] of stored) localStorage.setItem(name, value);
  // As if another window were at it: no page needs the whole catalog, and to download it takes longest of all.
  void navigator.locks?.request('offline:catalogo', () => new Promise(() => {}));
  // A read is tried again after 1, 2 and 4 seconds; here it fails at once.
  const later = globalThis.setTimeout;
  globalThis.setTimeout = ((work: () => void, ms: number, ...rest: unknown[]) =>
    later(work, [1000, 2000, 4000].includes(ms) ? 0 : ms, ...rest)) as typeof setTimeout;
  const ask = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    const isFailing =
      new RegExp(read).exec(input instanceof Request ? input.url : String(input))?.[2] === failing;
    const method = init?.method ?? (input instanceof Request ? input.method : 'GET');
    const isWrite = /^(POST|PATCH|PUT|DELETE)$/.test(method) && /\/rest\/v1\/(?!rpc)/.test(String(input));
    if (!failing || !isFailing || isWrite) return ask(input, init);
    const answer = { message: 'falha de teste', error: 'falha de teste' };
    return Promise.resolve(Response.json(answer, { status: 400 }));
  };
}

async function look({ baseURL, session, context }: Site, stop: Stop, failing?: string, patienceMs = 1_500) {
  const page = await context.newPage();
  page.setDefaultTimeout(45_000);
  // Copies kept on the device would stand in for the read that fails.
  const devtools = await context.newCDPSession(page);
  await devtools.send('Storage.clearDataForOrigin', { origin: baseURL, storageTypes: 'all' });
  const stored = session.origins.flatMap(({ localStorage }) =>
    localStorage.map(({ name, value }): [string, string] => [name, value]),
  );
  // The names that the compiler keeps for functions are unknown there.
  await page.addInitScript({ content: 'globalThis.__name = (it) => it' });
  await page.addInitScript(prepare, { stored, failing, read: READ.source });
  const reads = new Set<string>();
  page.on('request', (request) => {
    const [, kind, read] = READ.exec(request.url()) ?? [];
    const isWrite = !kind && !/functions/.test(request.url()) && !/GET|HEAD/.test(request.method());
    if (read && request.method() !== 'OPTIONS' && !isWrite) reads.add(read);
  });
  try {
    const isThere = await goToStop(page, stop).then(
      () => true,
      () => false,
    );
    // Once without any sign of loading; what loads for ever is told as a difference.
    const signs = page
      .locator('main, [role=dialog]')
      .locator('.mantine-Skeleton-root, .mantine-Loader-root')
      .or(page.getByText('Carregando…'));
    await page.waitForTimeout(500);
    await signs
      .first()
      .waitFor({ state: 'detached', timeout: 20_000 })
      .catch(() => {});
    await page.waitForTimeout(patienceMs);
    // Counters and ages differ by themselves.
    const lines = (await page.locator('body').innerText())
      .split('\n')
      .map((line) => line.trim().replace(/^[\d/]+\+?$|^…$|Atualizado às.*|há \d+.*/, ''));
    return { isThere, reads, lines: new Set(lines.filter(Boolean)) } satisfies Look;
  } finally {
    await page.close();
  }
}

/** Answers what the screen shows and no longer shows while one read after the other fails without a word. */
async function silentReadsOf(site: Site, stop: Stop) {
  // Twice: what differs between two whole looks says nothing.
  const whole = [await look(site, stop), await look(site, stop)] as const;
  const found: string[] = [];
  if (!whole[0].isThere) return [`${nameOfStop(stop)}: not reached`];
  for (const read of whole[0].reads) {
    const place = `${nameOfStop(stop)} | ${read}`;
    if (BEHIND.test(read) || known[place]) continue;
    const differenceAfter = async (patienceMs?: number) => {
      const { isThere, lines } = await look(site, stop, read, patienceMs);
      const fresh = [...lines].filter((line) => whole.every((one) => !one.lines.has(line)));
      const gone = [...whole[0].lines].filter((line) => whole[1].lines.has(line) && !lines.has(line));
      if (!isThere || SAID.test(fresh.join()) || fresh.length + gone.length === 0) return null;
      return `${place}\n  + ${fresh.slice(0, 5).join(' / ')}\n  - ${gone.slice(0, 5).join(' / ')}`;
    };
    // Where several parts ask for the same, each tries again before one of them gives up.
    const silent = (await differenceAfter()) && (await differenceAfter(10_000));
    if (silent) found.push(silent);
  }
  return found;
}

const running = await runningApp();
if (!running) await prepareCompany();
const company = running ? null : await startCompany('leituras');
const baseURL = running ?? company!.address;
const browser = await chromium.launch({ executablePath: ensureBrowser() || undefined, args: PLAIN_DRAWING });
let count = 0;
try {
  const sessions = new Map<string, Site['session']>();
  const waiting: [Visit, Stop][] = [];
  for (const visit of visits) {
    const stops = isWanted(visit.who) ? visit.stops : visit.stops.filter(([address]) => isWanted(address));
    if (!visit.email || stops.length === 0) continue;
    if (!sessions.has(visit.email)) sessions.set(visit.email, await sessionOf(browser, baseURL, visit.email));
    waiting.push(...stops.map((stop): [Visit, Stop] => [visit, stop]));
  }
  // Pages before what opens over them.
  waiting.sort(([, one], [, other]) => one.length - other.length);
  const goOn = async () => {
    const contexts = new Map<string, BrowserContext>();
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const [{ email = '', isAtDesk }, stop] = next;
      const kind = `${email} ${isAtDesk}`;
      const context = contexts.get(kind) ?? (await contextOf(browser, baseURL, isAtDesk));
      contexts.set(kind, context);
      const site = { baseURL, session: sessions.get(email)!, context };
      const found = await silentReadsOf(site, stop).catch((error: Error) => [
        `${nameOfStop(stop)}: ${error.message.split('\n')[0]}`,
      ]);
      count += found.length;
      for (const text of found) console.log(text);
    }
  };
  await Promise.all(Array.from({ length: AT_A_TIME }, goOn));
} finally {
  await browser.close();
  await company?.close();
}
console.log(count === 0 ? 'Every screen says what it could not read.' : `${count} silent reads`);
process.exitCode = count > 0 ? 1 : 0;
