/// <reference lib="webworker" />
import { cachesToDelete, isShellAnswer, isVersionedFileAnswer, requestKind } from './cacheRules';

declare const self: ServiceWorkerGlobalScope;
declare const __VISITOR_ADDRESS__: string;

const SHELL_CACHE = 'app-shell-v6';
const ASSETS_CACHE = 'app-assets-v6';
const SHELL_PAGE = '/index.html';
const OFFLINE_PAGE = '/offline.html';
const MANIFEST = '/manifest.webmanifest';
/** Names all files of a build; that of the saved one lies beside its page. */
const FILE_LIST = '/later-parts.json';
/** At the edge of coverage a request may hang for minutes; the saved page then opens, and looks for news itself. */
const LONGEST_WAIT_MS = 4_000;

/** A weak line must not keep the app from opening offline; the page saves what is left. */
const LONGEST_SAVING_MS = 10_000;
const FILES_AT_ONCE = 4;

/** The files that the page names itself; without them a saved page would open onto nothing. */
const ASSETS_IN_PAGE = /(?:src|href)="(\/assets\/[^"]+)"/g;

const pause = (ms: number) => new Promise<null>((resolve) => setTimeout(resolve, ms, null));

const filesNamedIn = (page: string) => [...page.matchAll(ASSETS_IN_PAGE)].map(([, path]) => path as string);

/** False where the site lacks one of them, or the device has no room for it. Fails with the line. */
async function saveFiles(paths: readonly string[]): Promise<boolean> {
  const waiting = paths.values();
  const saveInTurn = async () => {
    for (const path of waiting) {
      await arquivoVersionado(new Request(path));
      if (!(await caches.match(path))) return false;
    }
    return true;
  };
  return (await Promise.all(Array.from({ length: FILES_AT_ONCE }, saveInTurn))).every(Boolean);
}

async function saveShell() {
  const shell = await caches.open(SHELL_CACHE);
  // A saved page stays until the files of the next one are there.
  await shell.addAll([
    ...((await shell.match(SHELL_PAGE)) ? [] : [SHELL_PAGE, FILE_LIST]),
    OFFLINE_PAGE,
    MANIFEST,
  ]);
  const page = await shell.match(SHELL_PAGE);
  const assets = filesNamedIn((await page?.text()) ?? '');
  // The first visit loads them before the worker is in charge: fetched here, the very next start works offline.
  await Promise.allSettled(assets.map((path) => arquivoVersionado(new Request(path))));
}

/** The areas of the app that are scripts of their own, and documents and charts. */
async function saveLaterParts() {
  const list = await fetch(FILE_LIST, { cache: 'no-store' });
  return saveFiles(await list.json().catch(() => []));
}

/**
 * A new build takes the place of a whole one with all its files, or not at all: the signal may go at any moment. In
 * place of one that was saved in part it needs only what opens it, and the line is left to the open page.
 */
async function savePage(answer: Response, shell: Cache, isWhole: boolean) {
  const [page, saved] = await Promise.all([answer.clone().text(), (await shell.match(SHELL_PAGE))?.text()]);
  if (page === saved && (await shell.match(FILE_LIST))) return;
  const areSaved =
    saved === undefined
      ? []
      : await Promise.all([saveFiles(filesNamedIn(page)), !isWhole || saveLaterParts()]);
  if (!areSaved.every(Boolean)) return;
  await shell.put(SHELL_PAGE, answer).catch(() => {});
  await shell.add(new Request(FILE_LIST, { cache: 'no-store' }));
}

/** The site keeps no file of an earlier build: one that was saved in part only could open few of its screens. */
async function isSavedWhole(shell: Cache): Promise<boolean> {
  const [list, files] = await Promise.all([shell.match(FILE_LIST), caches.open(ASSETS_CACHE)]);
  const saved = new Set((await files.keys()).map(({ url }) => new URL(url).pathname));
  return ((await list?.json()) as string[] | undefined)?.every((path) => saved.has(path)) ?? false;
}

async function fetchPage(event: FetchEvent, shell: Cache): Promise<Response> {
  const [answer, isWhole] = await Promise.all([
    fetch(event.request, { cache: 'no-store' }),
    isSavedWhole(shell),
  ]);
  if (!isShellAnswer(answer)) return answer;
  const saving = savePage(answer.clone(), shell, isWhole);
  event.waitUntil(saving.catch(() => {}));
  // The visitors' app is not saved, and needs none of these files.
  const isVisitor = new RegExp(__VISITOR_ADDRESS__).test(new URL(event.request.url).pathname);
  if (isWhole && !isVisitor) await saving;
  return answer;
}

async function navegacao(event: FetchEvent): Promise<Response> {
  const shell = await caches.open(SHELL_CACHE);
  const fromNetwork = fetchPage(event, shell).catch(() => null);
  event.waitUntil(fromNetwork);
  // A host may have led elsewhere for it, and a browser opens no page that was redirected.
  const saved = async (path: string) => {
    const page = await shell.match(path);
    return page?.redirected ? new Response(page.body, page) : page;
  };
  return (
    (await Promise.race([fromNetwork, pause(LONGEST_WAIT_MS)])) ??
    (await saved(SHELL_PAGE)) ??
    (await fromNetwork) ??
    (await saved(OFFLINE_PAGE)) ??
    Response.error()
  );
}

async function arquivoVersionado(request: Request): Promise<Response> {
  const files = await caches.open(ASSETS_CACHE);
  const stored = await files.match(request);
  if (stored) return stored;
  const answer = await fetch(request);
  if (isVersionedFileAnswer(answer)) await files.put(request, answer.clone()).catch(() => {});
  return answer;
}

/** The line may have lost the page itself while the worker was installed. */
let mending: Promise<unknown> | null = null;
function mendShell() {
  mending ??= caches
    .match(SHELL_PAGE)
    .then(async (page) => {
      if (!page) await saveShell();
    })
    .catch(() => {
      mending = null;
    });
  return mending;
}

self.addEventListener('install', (event) => {
  event.waitUntil(
    saveShell()
      .then(() => Promise.race([saveLaterParts(), pause(LONGEST_SAVING_MS)]))
      .catch(() => {})
      .then(() => self.skipWaiting()),
  );
});

self.addEventListener('activate', (event) => {
  event.waitUntil(
    caches
      .keys()
      .then((names) => cachesToDelete(names, [SHELL_CACHE, ASSETS_CACHE]))
      .then((old) => Promise.allSettled(old.map((name) => caches.delete(name))))
      .then(() => self.clients.claim()),
  );
});

self.addEventListener('message', (event) => {
  if (event.data?.type === 'SKIP_WAITING') void self.skipWaiting();
});

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const kind = requestKind({
    method: request.method,
    url: new URL(request.url),
    isNavigation: request.mode === 'navigate',
    origin: self.location.origin,
  });
  if (kind === 'navigation') event.respondWith(navegacao(event));
  if (kind === 'versionedFile') {
    event.respondWith(arquivoVersionado(request));
    event.waitUntil(mendShell());
  }
});
