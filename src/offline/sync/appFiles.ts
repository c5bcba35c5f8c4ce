import { singleFlight } from '@/shared/singleFlight';

/** On one bar of signal a file may never end; the next start goes on from there. */
const LONGEST_WAIT_MS = 30_000;

/** The names alone: to read hundreds of files again would hold up a phone for seconds. */
async function savedPaths(): Promise<Set<string>> {
  const requests = await Promise.all(
    (await caches.keys()).map(async (name) => (await caches.open(name)).keys()),
  );
  return new Set(requests.flat().map(({ url }) => new URL(url).pathname));
}

/**
 * Screens, documents and charts that aren't in the first script, which may be wanted without a network. The worker
 * keeps what passes it, and answers at once for what it has.
 */
export const saveAppFiles = singleFlight(async () => {
  if (!globalThis.navigator?.serviceWorker?.controller) return;
  const load = (path: string) =>
    fetch(path, { priority: 'low', signal: AbortSignal.timeout(LONGEST_WAIT_MS) });
  const files: string[] = await (await load('/later-parts.json')).json();
  const saved = await savedPaths();
  // Read to their end, or the worker would have nothing whole to keep.
  for (const file of files) if (!saved.has(file)) await (await load(file)).blob();
});
