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

/** Idle work and its write are over when this entry, written behind them, is there. */
async function mirroredKeys({ queryClient, openOfflineDb }: Awaited<ReturnType<typeof open>>) {
  queryClient.setQueryData(['last'], 1);
  const db = await openOfflineDb();
  await vi.waitFor(async () => expect(await db.getKey('queryCache', '["last"]')).toBeDefined());
  return (await db.getAllKeys('queryCache')).filter((key) => key !== '["last"]');
}

test('results are kept under their keys, but no secret, no large one and none that opted out', async () => {
  const house = await open();
  const { queryClient } = house;
  const secret = { queryKey: ['gateway'], queryFn: () => 'api key', meta: { secret: true } };
  await queryClient.fetchQuery(secret);
  await queryClient.fetchQuery({ queryKey: ['lista'], queryFn: () => 1, meta: { keptOnDevice: false } });
  queryClient.setQueryData(['produtos-com-historico'], 1);
  queryClient.setQueryData(['crm-email-templates', { b: 1, a: 2 }], new Map([['a', 1]]));
  queryClient.setQueryData([5], null);
  queryClient.setQueryData(['just fits'], 'x'.repeat(999_998));
  queryClient.setQueryData(['too long'], 'x'.repeat(999_999));
  const cycle: Record<string, unknown> = {};
  cycle.self = cycle;
  queryClient.setQueryData(['cycle'], () => cycle);
  expect(await mirroredKeys(house)).toEqual([
    '["crm-email-templates",{"b":1,"a":2}]',
    '["just fits"]',
    '["produtos-com-historico"]',
    '[5]',
  ]);
});

test('results of the former user that still wait for an idle moment are dropped', async () => {
  const house = await open();
  house.queryClient.setQueryData(['dashboard-stats'], { vendas: 1 });
  await house.clearQueryCache();
  expect(await mirroredKeys(house)).toEqual([]);
});

test('the snapshot brings successful results back after a restart, with their maps, and no secret', async () => {
  const { queryClient, queryPersistOptions, openOfflineDb } = await open();
  queryClient.setQueryData(['a'], { rows: new Map([[1, new Set(['x'])]]) });
  const secret = { queryKey: ['s'], queryFn: () => 'very secret', meta: { secret: true } };
  await queryClient.fetchQuery(secret);
  await persistQueryClientSave({ ...queryPersistOptions, queryClient });
  const db = await openOfflineDb();
  const stored = () => db.get('queryCache', 'reactQuery:v3');
  await vi.waitFor(async () => expect(await stored()).toBeDefined(), 5000);
  expect((await stored())!.data).not.toContain('very secret');

  restartApp();
  const next = await open();
  await persistQueryClientRestore({ ...next.queryPersistOptions, queryClient: next.queryClient });
  expect(next.queryClient.getQueryData(['a'])).toEqual({ rows: new Map([[1, new Set(['x'])]]) });
});

test('what was saved before the last change is read anew after a restart', async () => {
  const { queryClient, queryPersistOptions, openOfflineDb } = await open();
  queryClient.setQueryData(['a'], 'old');
  await persistQueryClientSave({ ...queryPersistOptions, queryClient });
  const db = await openOfflineDb();
  await vi.waitFor(async () => expect(await db.get('queryCache', 'reactQuery:v3')).toBeDefined(), 5000);
  const { refreshTables } = await import('@/backend/queries');
  await refreshTables(queryClient, 'pedidos');

  restartApp();
  const next = await open();
  await persistQueryClientRestore({ ...next.queryPersistOptions, queryClient: next.queryClient });
  expect(next.queryClient.getQueryState(['a'])).toMatchObject({ data: 'old', isInvalidated: true });
});

test('a client too large for a snapshot leaves the one before it in place', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { queryClient, queryPersistOptions, putQueryCache, getQueryCache } = await open();
  await putQueryCache('reactQuery:v3', 'before');
  for (let n = 0; n < 5; n += 1) queryClient.setQueryData(['large', n], ['x'.repeat(900_000)]);
  await persistQueryClientSave({ ...queryPersistOptions, queryClient });
  await vi.waitFor(
    () => expect(warn).toHaveBeenCalledWith('[offlineQueryClient] snapshot grande demais — não persistido'),
    5000,
  );
  expect(await getQueryCache('reactQuery:v3')).toBe('before');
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
