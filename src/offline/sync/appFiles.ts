import { singleFlight } from '@/shared/singleFlight';

/** On one bar of signal a file may never end; the next start goes on from there. */
const LONGEST_WAIT_MS = 30_000;

/**
 * Screens, documents and charts that aren't in the first script, which may be wanted without a network. The worker
 * keeps what passes it, and answers at once for what it has.
 */
export const saveAppFiles = singleFlight(async () => {
  if (!globalThis.navigator?.serviceWorker?.controller) return;
  const load = (path: string) =>
    fetch(path, { priority: 'low', signal: AbortSignal.timeout(LONGEST_WAIT_MS) });
  const files: string[] = await (await load('/later-parts.json')).json();
  for (const file of files) await (await load(file)).blob();
});
