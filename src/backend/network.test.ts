/*
 * Covers the time limit on calls, the recognition of network failures by their text and the
 * reading of a table in pages. The clock is faked, so waits of seconds pass as soon as a test
 * advances it. The connection monitor is the real one and keeps its samples between cases, which
 * is why they are compared before and after a call.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getConnectionState } from '@/offline/connection/monitor';
import { fetchAllPages, isNetworkErrorMessage, withNetworkTimeout } from './network';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const later = <T>(ms: number, value: T) => new Promise<T>((resolve) => setTimeout(() => resolve(value), ms));

// The numbers are the samples and failures added. An answer that carries an `error` still counts
// as a success, since it came over the line; a rejection that doesn't sound like the network adds
// no sample.
test.each([
  ['answered in time', (): Promise<unknown> => later(7000, { error: 'permission denied' }), 'resolves', 1, 0],
  ['answered too late', () => later(9000, 'late'), 'Tempo limite de rede excedido (8000ms)', 1, 1],
  ['no network', () => Promise.reject(new TypeError('Failed to fetch')), 'Failed to fetch', 1, 1],
  ['another failure', () => Promise.reject(new Error('duplicate key')), 'duplicate key', 0, 0],
])(
  'a call that is %s settles once and is told to the monitor',
  async (_name, call, outcome, samples, failures) => {
    const before = getConnectionState();
    const result = withNetworkTimeout(call()).then(
      () => 'resolves',
      (error: Error) => error.message,
    );
    // Goes past both the limit of 8000 ms and the late answer at 9000 ms, which must not add a
    // second sample.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await result).toBe(outcome);
    const after = getConnectionState();
    expect(after.windowSamples - before.windowSamples).toBe(samples);
    expect(after.windowFailures - before.windowFailures).toBe(failures);
  },
);

test('network failures are told by their text in any case', () => {
  expect(['Load failed', 'NetworkError when…', 'Tempo Limite'].every(isNetworkErrorMessage)).toBe(true);
  expect(isNetworkErrorMessage('permission denied')).toBe(false);
});

// In parallel, a full first page is followed by four at once: 2500 rows cost 1 + 4 requests,
// though three would hold them, and 300 rows end after one.
test.each([
  [999, false, 1],
  [1000, false, 2],
  [2500, false, 3],
  [300, true, 1],
  [2500, true, 5],
  [4000, true, 5],
])('%i rows (parallel: %s) come whole and in order, in %i requests', async (total, parallel, requests) => {
  const table = Array.from({ length: total }, (_, n) => n);
  const fetchRange = vi.fn(async (from: number, to: number) => {
    // `to` is included, unlike the end of `slice`. An empty page comes as null, which has to count
    // as no rows.
    const data = table.slice(from, to + 1);
    return { data: data.length ? data : null, error: null };
  });
  expect(await fetchAllPages(fetchRange, { parallel })).toEqual(table);
  expect(fetchRange).toHaveBeenCalledTimes(requests);
});

// The first page is full, so a second is read; its error rejects the call and the 1000 rows
// already read are dropped.
test('an error in any page fails the whole read', async () => {
  const page = (from: number) => ({
    data: from ? null : Array(1000).fill(0),
    error: from ? new Error('no access') : null,
  });
  await expect(fetchAllPages(async (from) => page(from))).rejects.toThrow('no access');
});
