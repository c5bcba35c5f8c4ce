import { persistQueryClientRestore, persistQueryClientSave } from '@tanstack/query-persist-client-core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { freshDevice, restartApp } from '../testing/freshDevice';

beforeEach(() => {
  freshDevice();
});
afterEach(() => {
  vi.restoreAllMocks();
});

const open = async () => ({
  ...(await import('./queryClient')),
  ...(await import('./fetchWithOfflineCache')),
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
  expect(next.queryClient.getQueryCache().getAll()).toHaveLength(2);
  expect(next.savedResult(['modelos', { b: 1, a: 2 }])).toEqual({ rows: new Map([[1, new Set(['x'])]]) });
  expect(next.savedResult([5])).toBeNull();
});

test('chats and reports never push out the route of the day', async () => {
  const house = await open();
  const { queryClient } = house;
  const set = (key: unknown[], length: number, updatedAt: number) =>
    queryClient.setQueryData(key, ['x'.repeat(length)], { updatedAt });
  const now = Date.now();
  set(['roteiros', 'hoje'], 300_000, now - 9000);
  for (let n = 0; n < 40; n += 1) set(['conversa', n], 90_000, now - n);
  for (let n = 0; n < 5; n += 1) for (const name of ['bi', 'sql', 'crm']) set([name, n], 400_000, now - n);
  set(['relatório'], 1_100_000, now);
  const next = await afterRestart(house);
  const kept = next.queryClient
    .getQueryCache()
    .getAll()
    .map(({ queryKey }) => queryKey.join(' '));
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
  await refreshTables(queryClient, 'pedidos');

  restartApp();
  const next = await open();
  await persistQueryClientRestore({ ...next.queryPersistOptions, queryClient: next.queryClient });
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
  await persistQueryClientRestore({ ...queryPersistOptions, queryClient }).catch(() => {});
  expect(await getQueryCache('reactQuery:v3')).toBeUndefined();
});

test('a read answers from the device while offline: own key, then the newest of its head, then the fallback', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { fetchWithOfflineCache, setConnectionOverride } = await open();
  const read = (key: string[], options = {}) =>
    fetchWithOfflineCache(key, () => Promise.reject('called'), options);
  await fetchWithOfflineCache(['rota', 'seg'], async () => null);
  await new Promise((resolve) => setTimeout(resolve, 2));
  await fetchWithOfflineCache(['rota', 'ter'], async () => 'terça');
  await expect(read(['rota', 'seg'])).rejects.toBe('called');

  setConnectionOverride('offline');
  expect(await read(['rota', 'seg'], { prefixFallback: true })).toBeNull();
  expect(await read(['rota', 'qua'], { prefixFallback: true })).toBe('terça');
  expect(await read(['rot'], { prefixFallback: true, fallbackValue: undefined })).toBeUndefined();
  await expect(read(['rota', 'qua'])).rejects.toThrow('Sem conexão e sem dados salvos neste aparelho');
});
