/*
 * Checks what becomes of query results across a restart and on a bad line. The restart tests fill
 * a client, save it by hand, restart and restore into a newly imported client. The line tests let
 * server and device answer at set times, mostly with fake timers, and look at which answer ends up
 * in the query and how often the server was asked.
 */
import { persistQueryClientRestore, persistQueryClientSave } from '@tanstack/query-persist-client-core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { freshDevice, restartApp } from '../testing/freshDevice';

beforeEach(() => {
  freshDevice();
});
afterEach(() => {
  // Undoes the spies on `console` and `fetch`. Fake timers are not covered by it, so the tests
  // that use them switch back themselves.
  vi.restoreAllMocks();
});

/**
 * Imported on call and not at the top, so that a test can load the modules after the device is set
 * up, and once more after `restartApp`.
 */
const open = async () => ({
  ...(await import('./queryClient')),
  ...(await import('./fetchOrReadSaved')),
  ...(await import('@/shared/queryLike')),
  ...(await import('../store/queryCache')),
  ...(await import('../store/database')),
  ...(await import('../connection/monitor')),
});

/** What the next start finds of the results that are in memory now. */
async function afterRestart({
  queryClient,
  queryPersistOptions,
  getQueryCache,
}: Awaited<ReturnType<typeof open>>) {
  await persistQueryClientSave({ ...queryPersistOptions, queryClient });
  // Saving only schedules the write: the persister pauses for 2 seconds and then waits for an idle
  // moment. Restarting before the entry exists would leave nothing to restore, hence the polling
  // for up to 5 seconds.
  await vi.waitFor(async () => expect(await getQueryCache('reactQuery:v3')).toBeDefined(), 5000);
  restartApp();
  const next = await open();
  await persistQueryClientRestore({ ...next.queryPersistOptions, queryClient: next.queryClient });
  return next;
}

test('results outlive a restart, but no secret, none that opted out and none that has no text', async () => {
  const house = await open();
  const { queryClient } = house;
  await queryClient.fetchQuery({ queryKey: ['gateway'], queryFn: () => 'api key', meta: { secret: true } });
  await queryClient.fetchQuery({ queryKey: ['lista'], queryFn: () => 1, meta: { keptOnDevice: false } });
  queryClient.setQueryData(['modelos', { b: 1, a: 2 }], { rows: new Map([[1, new Set(['x'])]]) });
  queryClient.setQueryData([5], null);
  const cycle: Record<string, unknown> = {};
  cycle.self = cycle;
  queryClient.setQueryData(['cycle'], () => cycle);
  const next = await afterRestart(house);
  // Five results went in. The secret and the opted-out one are filtered out by
  // `shouldDehydrateQuery`, and the cycle drops out when `textOf` fails to write it. The `null`
  // under `[5]` stays, because only `undefined` counts as having no data.
  expect(next.queryClient.getQueryCache().getAll()).toHaveLength(2);
  expect(next.savedResult(['modelos', { b: 1, a: 2 }])).toEqual({ rows: new Map([[1, new Set(['x'])]]) });
  expect(next.savedResult([5])).toBeNull();
});

test('chats and reports never push out the route of the day', async () => {
  const house = await open();
  const { queryClient } = house;
  // The text of such a result is four characters longer than `length`: two brackets and two
  // quotes.
  const set = (key: unknown[], length: number, updatedAt: number) =>
    queryClient.setQueryData(key, ['x'.repeat(length)], { updatedAt });
  const now = Date.now();
  // The oldest result of all, so it would be the first to go if age alone decided.
  set(['roteiros', 'hoje'], 300_000, now - 9000);
  for (let n = 0; n < 40; n += 1) set(['conversa', n], 90_000, now - n);
  for (let n = 0; n < 5; n += 1) for (const name of ['bi', 'sql', 'crm']) set([name, n], 400_000, now - n);
  // Over the limit of 1,000,000 for one subject, so `textOf` gives nothing for it, new as it is.
  set(['relatório'], 1_100_000, now);
  const next = await afterRestart(house);
  const kept = next.queryClient
    .getQueryCache()
    .getAll()
    .map(({ queryKey }) => queryKey.join(' '));
  // Of the chats, 11 fit into their subject's 1,000,000 (11 × 90,004 = 990,044), so 0 to 10 stay.
  // Of `bi`, `sql` and `crm` two each fit, 800,008 characters per subject. With the route's
  // 300,004 that makes 3,690,072, below the 4,000,000 for the whole snapshot. The key `bi` has no
  // hyphen, so the rule that bars keys beginning with `bi-` doesn't touch it.
  expect(kept).toEqual(expect.arrayContaining(['roteiros hoje', 'conversa 0', 'bi 0', 'sql 0', 'crm 0']));
  expect(kept).not.toContain('conversa 39');
  expect(kept).not.toContain('relatório');
});

test('what was saved before the last change is read anew after a restart', async () => {
  const { queryClient, queryPersistOptions, getQueryCache } = await open();
  queryClient.setQueryData(['a'], 'old');
  await persistQueryClientSave({ ...queryPersistOptions, queryClient });
  await vi.waitFor(async () => expect(await getQueryCache('reactQuery:v3')).toBeDefined(), 5000);
  const { refreshTables } = await import('@/backend/queries');
  // The change comes after the save, and no further save follows, so the snapshot on the device
  // still holds the old result.
  await refreshTables(queryClient, 'pedidos');

  restartApp();
  const next = await open();
  await persistQueryClientRestore({ ...next.queryPersistOptions, queryClient: next.queryClient });
  // `restoreClient` marks results that are no newer than the last change. The data stays, so there
  // is something to show until the new answer comes.
  expect(next.queryClient.getQueryState(['a'])).toMatchObject({ data: 'old', isInvalidated: true });
});

test.each([
  ['damaged', '{"timestamp":'],
  ['eight days old', JSON.stringify({ timestamp: Date.now() - 8 * 86_400_000, buster: '', clientState: {} })],
])('a snapshot that is %s is removed', async (_name, text) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { queryClient, queryPersistOptions, putQueryCache, getQueryCache } = await open();
  await putQueryCache('reactQuery:v3', text);
  // A text that can't be parsed makes the restore fail. The rejection is swallowed, since what
  // counts is whether the entry is gone.
  await persistQueryClientRestore({ ...queryPersistOptions, queryClient }).catch(() => {});
  expect(await getQueryCache('reactQuery:v3')).toBeUndefined();
});

test('a copy keeps the time at which the server gave it, and a lost refresh neither renews nor removes it', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const house = await open();
  const { queryClient, fetchOrReadSaved, setConnectionOverride, isCopy } = house;
  // `pedidos` is not among the `AGELESS` tables. A query that read only those, or named none,
  // would get the time of the answer instead of the copy's.
  const meta = { reads: ['pedidos'] as const };
  const read = (name: string, queryFn: () => Promise<unknown>) =>
    queryClient.fetchQuery({ queryKey: [name], meta, queryFn, staleTime: 0, retry: false }).catch(() => {});
  const anHourAgo = Date.now() - 3_600_000;
  for (const name of ['lost', 'refused']) queryClient.setQueryData([name], name, { updatedAt: anHourAgo });

  setConnectionOverride('offline');
  // A network error: `onError` puts the status back to `success` and leaves data and time alone.
  await read('lost', () => Promise.reject(new Error('Failed to fetch')));
  // Not a network error, so the query stays failed in memory; it is the snapshot that writes it
  // out as `success`.
  await read('refused', () => Promise.reject(new Error('permission denied')));
  await read('device', () =>
    fetchOrReadSaved(
      () => Promise.reject(new Error('called')),
      (tellAge) => {
        // This time travels through `reading.savedAt` and `givenAt` to `onSuccess`, which sets it
        // as `dataUpdatedAt`.
        tellAge(anHourAgo);
        return 'saved';
      },
    ),
  );
  const next = await afterRestart(house);
  for (const [name, data] of [
    ['lost', 'lost'],
    ['refused', 'refused'],
    ['device', 'saved'],
  ]) {
    const state = next.queryClient.getQueryState([name!])!;
    expect(state).toMatchObject({ data, status: 'success', dataUpdatedAt: anHourAgo });
    expect(isCopy(state)).toBe(true);
  }
});

test('on a slow line the device answers first, and the server as soon as it does', async () => {
  const { queryClient, fetchOrReadSaved } = await open();
  const { refreshTables } = await import('@/backend/queries');
  const { QueryObserver } = await import('@tanstack/query-core');
  vi.useFakeTimers();
  // Slower than the default patience of 5 seconds: the device answers at 5 s, the server at 8 s.
  const fetchOnline = vi.fn(() => new Promise((done) => setTimeout(() => done('new'), 8_000)));
  const seen: unknown[] = [];
  const observer = new QueryObserver(queryClient, {
    queryKey: ['slow'],
    meta: { reads: ['pedidos'] },
    queryFn: () =>
      fetchOrReadSaved(
        fetchOnline,
        () => 'old',
        () => true,
      ),
  });
  // Notes a value only when it differs from the last one. The first notices, still without data,
  // add nothing, as `undefined` equals the missing last entry.
  const stop = observer.subscribe(({ data }) => data !== seen.at(-1) && seen.push(data));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(seen).toEqual(['old', 'new']);
  // The late answer of the first request is used; no second one goes out for it.
  expect(fetchOnline).toHaveBeenCalledOnce();
  // The query reads this table, so the late answer no longer counts and the whole course starts
  // over: `old` after 5 more seconds, `new` after 8.
  void refreshTables(queryClient, 'pedidos');
  await vi.advanceTimersByTimeAsync(10_000);
  stop();
  vi.useRealTimers();
  expect(seen).toEqual(['old', 'new', 'old', 'new']);
  expect(fetchOnline).toHaveBeenCalledTimes(2);
});

test.each([
  ['the device is still looking', 100, 300],
  ['other tables have changed meanwhile', 300, 100],
])('the server has the last word, also where %s', async (_when, serverMs, deviceMs) => {
  // Patience is 0 here, so the device is asked almost at once. In the first case the server
  // answers at 100 ms, before the device does at 300. In the second the device answers at 100 ms
  // and `pedidos` changes at 200, before the server's answer at 300. That query doesn't read
  // `pedidos`, so the answer still counts.
  const { queryClient, fetchOrReadSaved } = await open();
  const { refreshTables } = await import('@/backend/queries');
  const { QueryObserver } = await import('@tanstack/query-core');
  vi.useFakeTimers();
  const after = (ms: number, answer: string) => new Promise((done) => setTimeout(() => done(answer), ms));
  const fetchOnline = vi.fn(() => after(serverMs, 'new'));
  const observer = new QueryObserver(queryClient, {
    queryKey: ['formas_pagamento'],
    meta: { reads: ['formas_pagamento'] },
    queryFn: () =>
      fetchOrReadSaved(
        fetchOnline,
        () => after(deviceMs, 'old'),
        () => true,
        0,
      ),
  });
  const stop = observer.subscribe(() => {});
  await vi.advanceTimersByTimeAsync(200);
  void refreshTables(queryClient, 'pedidos');
  await vi.advanceTimersByTimeAsync(2_000);
  expect(observer.getCurrentResult().data).toBe('new');
  stop();
  vi.useRealTimers();
  expect(fetchOnline).toHaveBeenCalledOnce();
});

test('what the device lacks is waited for, however slow the line', async () => {
  const { fetchOrReadSaved } = await open();
  vi.useFakeTimers();
  const missing = () => Promise.reject(new Error('sem dados em cache'));
  const wait = (answer: Promise<string>) =>
    fetchOrReadSaved(
      () => answer,
      missing,
      () => true,
    );
  // The device fails after 5 seconds of patience; from then on only the request is waited for,
  // without a limit.
  const late = wait(new Promise((done) => setTimeout(() => done('20.000 clientes'), 25_000)));
  await vi.advanceTimersByTimeAsync(25_000);
  vi.useRealTimers();
  expect(await late).toBe('20.000 clientes');
  // When both fail and the request failed on the network, the device's message is thrown, with the
  // other error as its cause.
  await expect(wait(Promise.reject(new Error('Failed to fetch')))).rejects.toThrow('sem dados em cache');
});

test('a read that a broken line has lost is asked again as soon as the server answers', async () => {
  const { queryClient, recheckConnection } = await open();
  const { followLine } = await import('./followLine');
  const { QueryObserver } = await import('@tanstack/query-core');
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response());
  const lost = vi
    .fn()
    .mockRejectedValueOnce(new Error('Failed to fetch'))
    .mockResolvedValue('20.000 clientes');
  const refused = vi.fn().mockRejectedValue(new Error('permission denied'));
  // Without retries, so that one rejection is enough to put each query into the error state.
  const stops = [lost, refused].map((queryFn, n) =>
    new QueryObserver(queryClient, { queryKey: [n], queryFn, retry: false }).subscribe(() => {}),
  );
  const stopFollowing = followLine();
  // Only failed, idle queries are asked again, so the check of the connection has to wait for the
  // failure.
  await vi.waitFor(() => expect(queryClient.getQueryState([1])?.status).toBe('error'));
  await recheckConnection();
  await vi.waitFor(() => expect(queryClient.getQueryData([0])).toBe('20.000 clientes'));
  // `permission denied` is no line failure, and asking again would not change it.
  expect(refused).toHaveBeenCalledOnce();
  for (const stop of [...stops, stopFollowing]) stop();
});
