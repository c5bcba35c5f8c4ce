/*
 * Counts sync cycles through one registered task, with IndexedDB faked. The scheduler keeps its
 * state in the module, so the tests share its running flag, timers and task map, and a cycle left
 * unfinished by one test could swallow a cycle of the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import 'fake-indexeddb/auto';

// Static imports are hoisted above these lines, so the scheduler is imported dynamically to load
// with the stubs in place.
vi.stubEnv('VITE_SUPABASE_URL', 'http://backend.exemplo');
vi.stubEnv('VITE_SUPABASE_ANON_KEY', 'exemplo');
const { registerSyncTask, requestSync, runSyncCycle, startSyncScheduler } = await import('./scheduler');
const { setConnectionOverride } = await import('../connection/monitor');

let cycles: number;
let removeCounter: () => void;

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue();
  cycles = 0;
  removeCounter = registerSyncTask('contador', async () => {
    cycles += 1;
  });
});

afterEach(() => {
  removeCounter();
  vi.useRealTimers();
});

test('a burst of requests gives one cycle, after the last of them', async () => {
  // setImmediate stays real, because the wait further down relies on it.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  for (const reason of ['um', 'dois', 'três']) {
    requestSync(reason);
    vi.advanceTimersByTime(500);
  }
  // The last request came at 1000 ms and is due at 2500; this stops at 2499, so only the direct
  // cycle counts.
  vi.advanceTimersByTime(999);
  await runSyncCycle('antes');
  expect(cycles).toBe(1);
  vi.advanceTimersByTime(1);
  await vi.waitFor(() => expect(cycles).toBe(2));
  vi.advanceTimersByTime(10_000);
  await new Promise((done) => setImmediate(done));
  expect(cycles).toBe(2);
});

test('a failing task stops no other, and a replaced one no longer removes its successor', async () => {
  const removeFirst = registerSyncTask('fotos', async () => {
    throw new Error('sem câmera');
  });
  const photos = vi.fn(async () => {});
  await runSyncCycle('com falha');
  const removeSecond = registerSyncTask('fotos', photos);
  // The map now holds the successor, so this remover finds another function there and deletes
  // nothing.
  removeFirst();
  await runSyncCycle('sem falha');
  expect(photos).toHaveBeenCalledOnce();
  expect(cycles).toBe(2);
  removeSecond();
});

test('nothing runs while the app is offline, nor a second cycle beside the first', async () => {
  // The first call sets the running flag before its first await, so the second returns at once.
  await Promise.all([runSyncCycle('um'), runSyncCycle('dois')]);
  expect(cycles).toBe(1);
  setConnectionOverride('offline');
  await runSyncCycle('offline');
  expect(cycles).toBe(1);
  setConnectionOverride('online');
});

test('what waits is sent as soon as its owner signs in again', async () => {
  const { supabase } = await import('@/backend/client');
  const listen = vi.spyOn(supabase.auth, 'onAuthStateChange');
  vi.stubGlobal('window', { addEventListener() {} });
  vi.stubGlobal('document', { addEventListener() {} });
  vi.stubGlobal('navigator', { onLine: true });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval'] });
  startSyncScheduler();
  vi.advanceTimersByTime(2_000);
  await vi.waitFor(() => expect(cycles).toBe(1));
  // The counter rises before the cycle ends, and a cycle requested while the running flag is set
  // would be dropped.
  await new Promise((done) => setImmediate(done));

  listen.mock.calls[0]![0]('SIGNED_IN', null);
  vi.advanceTimersByTime(2_000);
  await vi.waitFor(() => expect(cycles).toBe(2));
});
