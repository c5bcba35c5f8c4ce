import { singleFlight } from '@/shared/singleFlight';

/** On one bar of signal a file may never end; the next start goes on from there. */
const LONGEST_WAIT_MS = 30_000;
/** Hundreds of small files: one by one they take minutes, and all at once they leave no room for anything else. */
const AT_ONCE = 4;
const SHELL_PAGE = '/index.html';
const FILE_LIST = '/later-parts.json';

async function load(path: string, cache?: RequestCache): Promise<Response> {
  const answer = await fetch(path, { cache, priority: 'low', signal: AbortSignal.timeout(LONGEST_WAIT_MS) });
  if (!answer.ok) throw new Error(`${path}: ${answer.status}`);
  return answer;
}

const openCaches = async () => Promise.all((await caches.keys()).map((name) => caches.open(name)));
const pathOf = ({ url }: Request) => new URL(url).pathname;

/** Of the build that the site has now. */
const listAppFiles = async (): Promise<string[]> => (await load(FILE_LIST, 'no-store')).json();

/** By the names alone: to read hundreds of files again would hold up a phone for seconds. */
async function unsaved(files: readonly string[]): Promise<string[]> {
  const requests = await Promise.all((await openCaches()).map((cache) => cache.keys()));
  const saved = new Set(requests.flat().map(pathOf));
  return files.filter((file) => !saved.has(file));
}

/** Not on the development server, in a browser without workers, or in a page that was loaded past its worker. */
async function hasWorker(): Promise<boolean> {
  const workers = globalThis.navigator?.serviceWorker;
  const registration = await workers?.getRegistration().catch(() => undefined);
  return !!registration && (workers.controller !== null || registration.active?.state !== 'activated');
}

/** On a first visit it takes charge only some seconds after the page has opened. */
function workerInCharge(): Promise<unknown> {
  const workers = navigator.serviceWorker;
  return new Promise((resolve, reject) => {
    if (workers.controller) return resolve(null);
    workers.addEventListener('controllerchange', resolve, { once: true });
    setTimeout(reject, LONGEST_WAIT_MS, new Error('Tempo limite ao preparar as telas'));
  });
}

export const lacksAppFiles = async () =>
  (await hasWorker()) && (await unsaved(await listAppFiles())).length > 0;

/** False where all of them came and the device has not kept them: its storage is full. */
async function saveFiles(): Promise<boolean> {
  await workerInCharge();
  const files = await listAppFiles();
  const waiting = (await unsaved(files)).values();
  const saveInTurn = async () => {
    for (const file of waiting) {
      // Read to their end, or the worker would have nothing whole to keep.
      const { type } = await (await load(file)).blob();
      // Some hosts answer for a missing file with the app's page.
      if (type.startsWith('text/html')) throw new Error(`${file}: 404`);
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, saveInTurn));
  return (await unsaved(files)).length === 0;
}

/**
 * Screens, documents and charts, which may be wanted without a network. The worker keeps what passes it, and answers
 * at once for what it has. True once all of them are on the device, or where there is no worker to keep any.
 */
export const saveAppFiles = singleFlight(async () => {
  try {
    return !(await hasWorker()) || (await saveFiles());
  } catch (error) {
    console.warn('[OfflineSync] Telas ainda não salvas:', error);
    return false;
  }
});

/**
 * Puts the site's build in the place of the saved one: its page last, so that the device always holds a whole one.
 * False where there is no room for both.
 */
export async function saveNewBuild(): Promise<boolean> {
  const page = await load(SHELL_PAGE, 'no-store');
  const copy = new Response(await page.blob(), { headers: { 'content-type': 'text/html; charset=utf-8' } });
  if (!(await hasWorker())) return true;
  if (!(await saveFiles())) return false;
  const list = await load(FILE_LIST, 'no-store');
  try {
    for (const cache of await openCaches()) {
      if (!(await cache.match(SHELL_PAGE))) continue;
      await cache.put(SHELL_PAGE, copy.clone());
      await cache.put(FILE_LIST, list.clone());
    }
    return true;
  } catch {
    return false;
  }
}

/** Once the new build has opened. A list that doesn't name the running script is of yet another one. */
export async function dropOldBuilds(): Promise<void> {
  if (!(await hasWorker())) return;
  const files = new Set(await listAppFiles());
  if (!files.has(document.querySelector('script[type=module]')?.getAttribute('src') ?? '')) return;
  const isOld = (path: string) => /\.(js|css|png|jpg|svg|webp)$/.test(path) && !files.has(path);
  for (const cache of await openCaches()) {
    const old = (await cache.keys()).filter((request) => isOld(pathOf(request)));
    await Promise.all(old.map((request) => cache.delete(request)));
  }
}
