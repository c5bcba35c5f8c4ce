/*
 * Runs the monitor against a simulated network: a stubbed fetch takes its replies from a queue,
 * and fake timers make latencies, limits and intervals exact. The monitor reads storage and the
 * browser's online flag while it loads, so each test imports it only after the device has been
 * prepared.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { freshDevice, type MemoryStorage, restartApp } from '../testing/freshDevice';

let storage: MemoryStorage;
const device = {
  onLine: true,
  connection: undefined as (EventTarget & { effectiveType: string }) | undefined,
};
/** How the backend answers each probe in turn; the last one stays. */
let answers: { status?: number; afterMs?: number; fails?: boolean }[];

beforeEach(() => {
  storage = freshDevice();
  vi.useFakeTimers();
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  device.onLine = true;
  device.connection = undefined;
  answers = [{ status: 200 }];
  vi.stubGlobal('navigator', device);
  vi.stubGlobal(
    'fetch',
    vi.fn((_url: string, { signal }: RequestInit) => {
      // Shifting stops at the last answer, so extra probes repeat it: a 503 followed by a failure
      // gives 503 once and then fails for good.
      const { status = 200, afterMs = 0, fails } = answers.length > 1 ? answers.shift()! : answers[0]!;
      return new Promise((resolve, reject) => {
        signal?.addEventListener('abort', () => reject(new Error('aborted')));
        setTimeout(() => (fails ? reject(new Error('Failed to fetch')) : resolve({ status })), afterMs);
      });
    }),
  );
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

async function probe(monitor: typeof import('./monitor')) {
  const done = monitor.recheckConnection();
  // Longer than the 8-second limit and the longest delay used here, so the recheck has settled
  // before it is awaited; awaiting it first would hang on the fake clock.
  await vi.advanceTimersByTimeAsync(20_000);
  await done;
  return monitor.getConnectionState();
}

test.each([
  ['an answer', [{ status: 200 }], 'good', true],
  ['a refusal is an answer', [{ status: 401 }], 'good', true],
  ['a slow answer', [{ afterMs: 4000 }], 'poor', true],
  ['one failure', [{ status: 503 }], 'good', true],
  ['two failures in a row', [{ status: 503 }, { fails: true }], 'offline', false],
  ['no answer within the limit, twice', [{ afterMs: 9000 }, { afterMs: 9000 }], 'offline', false],
  ['back after being out of reach', [{ fails: true }, { fails: true }, { status: 404 }], 'good', true],
  ['failures with an answer between them', [{ fails: true }, { status: 200 }, { fails: true }], 'good', true],
] as const)('quality after %s', async (_name, probes, quality, isEffectivelyOnline) => {
  const monitor = await import('./monitor');
  answers = [...probes];
  // Probes lie 20 seconds apart, so a row's failures share the 60-second window, but no row has
  // three of them: the quality comes from the heartbeat alone.
  for (const _ of probes) await probe(monitor);
  expect(monitor.getConnectionState()).toMatchObject({ quality, isEffectivelyOnline });
});

test('three failed calls within a minute make the connection poor, but never offline', async () => {
  const { recordConnectionSample, getConnectionState } = await import('./monitor');
  recordConnectionSample(false);
  recordConnectionSample(false);
  await vi.advanceTimersByTimeAsync(61_000);
  // The 61 seconds have pushed the first two failures out of the 60-second window, which leaves
  // this one.
  recordConnectionSample(false);
  expect(getConnectionState()).toMatchObject({ quality: 'good', windowFailures: 1 });
  // A timeout counts as a failure even with ok true. The second of these makes three in the window
  // and lowers the quality; the other three find it poor already, so consecutivePoor stays 1.
  for (let n = 0; n < 5; n += 1) recordConnectionSample(true, { timeout: true });
  expect(getConnectionState()).toMatchObject({
    quality: 'poor',
    consecutivePoor: 1,
    isEffectivelyOnline: true,
  });
});

test('an override set by hand wins over the network and survives a restart', async () => {
  const monitor = await import('./monitor');
  const heard: boolean[] = [];
  monitor.subscribeConnectionState((state) => heard.push(state.isEffectivelyOnline));
  monitor.setConnectionOverride('offline');
  // The first value comes from subscribing, the second from the override.
  expect(heard).toEqual([true, false]);

  restartApp();
  const restarted = await import('./monitor');
  // The probe still ran and measured 0 ms on the fake clock, yet its answer didn't lift the
  // override.
  expect(await probe(restarted)).toMatchObject({
    isEffectivelyOnline: false,
    quality: 'offline',
    lastLatencyMs: 0,
  });
  restarted.setConnectionOverride('online');
  device.onLine = false;
  // Forced online can't beat a device that reports no network.
  expect(await probe(restarted)).toMatchObject({ isEffectivelyOnline: false, manualOverride: 'online' });
  device.onLine = true;
  restarted.setConnectionOverride(null);
  expect(await probe(restarted)).toMatchObject({ isEffectivelyOnline: true, manualOverride: null });
  expect(storage.getItem('connQuality.manualOverride.v1')).toBeNull();
});

test('once started it probes at the stored interval and follows the signals of the device', async () => {
  storage.setItem('connQuality.settings.v1', '{"heartbeatIntervalMs":10000}');
  const connection = Object.assign(new EventTarget(), { effectiveType: '2g' });
  device.connection = connection;
  const page = new EventTarget();
  vi.stubGlobal('window', page);
  vi.stubGlobal('document', new EventTarget());
  const monitor = await import('./monitor');
  monitor.startConnectionMonitor();
  monitor.startConnectionMonitor();
  await vi.advanceTimersByTimeAsync(30_000);
  // One probe at the start and one each at 10, 20 and 30 seconds; the second start added none.
  expect(fetch).toHaveBeenCalledTimes(4);

  page.dispatchEvent(new Event('offline'));
  expect(monitor.isOfflineNow()).toBe(true);
  page.dispatchEvent(new Event('online'));
  expect(monitor.isOfflineNow()).toBe(false);
  // Lets the probe begun by the online event be answered first, since its success sets the count
  // of unreachable results to zero. The two 2g changes then count 1 and 2, and 2 means offline.
  await vi.advanceTimersByTimeAsync(1);
  connection.dispatchEvent(new Event('change'));
  connection.dispatchEvent(new Event('change'));
  expect(monitor.getConnectionState().quality).toBe('offline');
});
