/*
 * Tests how the query cache is pruned and what the three ways of clearing leave on the device.
 * Both tests fill a real database, run the operation and count what remains. The clearing test
 * runs the same steps for each function, so the one permitted difference, orders already sent,
 * stands out in the expected keys.
 */
import { beforeEach, expect, test } from 'vitest';
import { freshDevice } from '../testing/freshDevice';

beforeEach(() => {
  freshDevice();
});

/**
 * Merges the exports of four modules into one object, which lets the clearing test pick its
 * function by name.
 */
const open = async () => ({
  ...(await import('./queryCache')),
  ...(await import('./cleaning')),
  ...(await import('./cachedRows')),
  ...(await import('./database')),
});

test('pruning bounds age and number, drops old snapshots and never the current one', async () => {
  const { pruneQueryCache, openOfflineDb } = await open();
  const db = await openOfflineDb();
  // Taken once, so that the ages differ by exactly the given milliseconds and the order of the
  // entries is certain.
  const now = Date.now();
  const entry = (key: string, age: number) => db.put('queryCache', { key, data: 1, timestamp: now - age });
  for (let n = 0; n < 450; n += 1) await entry(`["fresh",${n}]`, n);
  await entry('reactQuery:v3', 30 * 86_400_000);
  await entry('reactQuery:v2', 0);
  await entry('["old"]', 8 * 86_400_000);
  // Of 453 entries, 52 go: the `v2` snapshot despite its age of zero, the one that is 8 days old,
  // and the 50 oldest of the 450 fresh ones. That leaves 400 plus `v3`, which stays although it is
  // 30 days old.
  expect(await pruneQueryCache()).toBe(52);
  const keys = await db.getAllKeys('queryCache');
  expect(keys).toHaveLength(401);
  expect(keys).toEqual(expect.arrayContaining(['reactQuery:v3', '["fresh",0]', '["fresh",399]']));
  expect(await pruneQueryCache()).toBe(0);
});

test.each(['clearOfflineData', 'clearCatalogCaches', 'clearOfflineDataOnLogout'] as const)(
  '%s takes the copies and leaves all that waits to be sent',
  async (clear) => {
    const house = await open();
    const db = await house.openOfflineDb();
    const waiting = [
      'mutationQueue',
      'pedidoOutbox',
      'tradeVisitas',
      'tradeFotosPendentes',
      'stockChecks',
    ] as const;
    for (const store of waiting) await db.put(store, { id: 1 } as never);
    // One order in each status, beside the entry with id 1 that the loop above put into the same
    // store.
    for (const status of ['pending', 'syncing', 'error', 'dead', 'sent']) {
      await db.put('pedidoOutbox', { id: status, status } as never);
    }
    await house.saveCachedRows('pedidos', [{ id: 'p1' }]);
    await house.setSyncedUserId('ana');
    await db.put('catalogs', { _pk: 'a:1', table: 'a', rowId: '1', data: {}, updatedAt: 1 });
    // Noted before the clearing, which begins a new era; a write that carries this one must then
    // be dropped.
    const era = house.queryCacheEra();
    await house.putQueryCache('["a"]', 1);

    await house[clear]();
    // Begun for the former user, arriving after the clearing.
    await house.putQueryCache('["late"]', 1, era);

    const others = waiting.filter((store) => store !== 'pedidoOutbox');
    for (const store of others) expect(await db.count(store), store).toBe(1);
    // What has arrived stays only for the user who sent it.
    const kept = [
      1,
      'dead',
      'error',
      'pending',
      ...(clear === 'clearOfflineDataOnLogout' ? [] : ['sent']),
      'syncing',
    ];
    // IndexedDB returns keys in order, numbers before strings and strings alphabetically, so the
    // expected list has to be sorted that way.
    expect(await db.getAllKeys('pedidoOutbox')).toEqual(kept);
    // The zero for `queryCache` also proves that the late write was refused.
    for (const store of ['queryCache', 'catalogs', 'pedidos', 'syncMeta'] as const) {
      expect(await db.count(store), store).toBe(0);
    }
    // With the sync record gone, the store must count as due for a new download.
    expect(await house.isSyncStale('pedidos')).toBe(true);
  },
);
