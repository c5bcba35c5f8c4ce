/// <reference lib="webworker" />
import { cachesToDelete, isShellAnswer, isVersionedFileAnswer, requestKind } from './cacheRules';

declare const self: ServiceWorkerGlobalScope;

const SHELL_CACHE = 'app-shell-v6';
const ASSETS_CACHE = 'app-assets-v6';
const SHELL_PAGE = '/index.html';
const OFFLINE_PAGE = '/offline.html';
const MANIFEST = '/manifest.webmanifest';
/** At the edge of coverage a request may hang for minutes; the saved page then opens, and looks for news itself. */
const LONGEST_WAIT_MS = 4_000;

/** A weak line must not keep the app from opening offline; the page saves what is left. */
const LONGEST_SAVING_MS = 10_000;

/** The files that the page names itself; without them a saved page would open onto nothing. */
const ASSETS_IN_PAGE = /(?:src|href)="(\/assets\/[^"]+)"/g;

const pause = (ms: number) => new Promise<null>((resolve) => setTimeout(resolve, ms, null));

async function saveShell() {
  const shell = await caches.open(SHELL_CACHE);
  await shell.addAll([SHELL_PAGE, OFFLINE_PAGE, MANIFEST]);
  const page = await shell.match(SHELL_PAGE);
  const assets = [...((await page?.text()) ?? '').matchAll(ASSETS_IN_PAGE)].map(([, path]) => path as string);
  // The first visit loads them before the worker is in charge: fetched here, the very next start works offline.
  await Promise.allSettled(assets.map((path) => arquivoVersionado(new Request(path))));
}

/** The areas of the app that are scripts of their own, and documents and charts. */
async function saveLaterParts() {
  const parts: string[] = await (await fetch('/later-parts.json')).json();
  for (const part of parts) await arquivoVersionado(new Request(part));
}

async function fetchPage(request: Request, shell: Cache): Promise<Response> {
  const answer = await fetch(request, { cache: 'no-store' });
  if (isShellAnswer(answer)) await shell.put(SHELL_PAGE, answer.clone()).catch(() => {});
  return answer;
}

async function navegacao(request: Request): Promise<Response> {
  const shell = await caches.open(SHELL_CACHE);
  const fromNetwork = fetchPage(request, shell).catch(() => null);
  return (
    (await Promise.race([fromNetwork, pause(LONGEST_WAIT_MS)])) ??
    (await shell.match(SHELL_PAGE)) ??
    (await fromNetwork) ??
    (await shell.match(OFFLINE_PAGE)) ??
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
  if (kind === 'navigation') event.respondWith(navegacao(request));
  if (kind === 'versionedFile') event.respondWith(arquivoVersionado(request));
});
