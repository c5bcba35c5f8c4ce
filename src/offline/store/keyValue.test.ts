/*
 * Exercises the key-value store with a working browser storage, with a full one, and across a
 * restart of the app. Setting `storage.isFull` makes writes fail, which pushes the module onto its
 * memory and its mirror database. The module is imported through `kv()` within each test, because
 * its memory and its verdict on the storage live in module variables.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { freshDevice, type MemoryStorage, restartApp } from '../testing/freshDevice';

let storage: MemoryStorage;
const kv = () => import('./keyValue');

beforeEach(() => {
  storage = freshDevice();
});

/**
 * Reads the mirror over a connection of its own. It has no upgrade handler, so a `kvSet` must have
 * come first: that call starts the open that creates the store before it returns.
 */
const mirrored = async () => {
  const { openDB } = await import('idb');
  const db = await openDB('korvalo-kv', 1);
  const keys = await db.getAllKeys('kv');
  db.close();
  return keys;
};

test('values outlive a restart although the storage refuses every write', async () => {
  storage.isFull = true;
  const first = await kv();
  first.kvSet('offline:a', '1');
  first.kvSet('offline:b', '2');
  first.kvRemove('offline:b');
  expect([first.kvGet('offline:a'), first.kvGet('offline:b')]).toEqual(['1', null]);
  // `kvSet` and `kvRemove` don't wait for the mirror, so the test polls until the writes have
  // landed.
  await vi.waitFor(async () => expect(await mirrored()).toEqual(['offline:a']));

  restartApp();
  const second = await kv();
  expect(second.kvNeedsHydration('offline:a')).toBe(true);
  // Memory is empty after the restart and the mirror has not been read yet, so the value is still
  // missing here.
  expect(second.kvGet('offline:a')).toBeNull();
  await second.hydratePersistentKv();
  expect([second.kvGet('offline:a'), second.kvGet('offline:b')]).toEqual(['1', null]);
});

test('what is removed or set while the refill runs is not undone by it', async () => {
  storage.isFull = true;
  const first = await kv();
  first.kvSet('gone', 'old');
  first.kvSet('new', 'old');
  // Both old values must be in the mirror first, or the refill would have nothing to bring back.
  await vi.waitFor(async () => expect(await mirrored()).toHaveLength(2));

  restartApp();
  const second = await kv();
  // Deliberately not awaited: the refill pauses at opening the mirror, so the next two calls reach
  // memory before it and their keys are skipped.
  const refill = second.hydratePersistentKv();
  second.kvRemove('gone');
  second.kvSet('new', 'new');
  await refill;
  expect([second.kvGet('gone'), second.kvGet('new')]).toEqual([null, 'new']);
});

test('a usable storage answers alone, and the probe leaves nothing in it', async () => {
  const { kvSet, kvGet, kvNeedsHydration, hydratePersistentKv } = await kv();
  kvSet('key', 'value');
  expect(kvNeedsHydration('key')).toBe(false);
  // Taken out behind the module's back, so memory and mirror still hold `value`; the `null` below
  // shows that neither is consulted while the storage works.
  storage.values.delete('key');
  await hydratePersistentKv();
  expect(kvGet('key')).toBeNull();
  expect(kvNeedsHydration('key')).toBe(true);
  expect([...storage.values.keys()]).toEqual([]);
});

test('after a write that the storage refused, new keys are answered from memory', async () => {
  const { kvSet, kvGet } = await kv();
  kvSet('stored', 'older');
  storage.isFull = true;
  kvSet('fresh', 'value');
  // `stored` is still readable from the full storage, while `fresh` never got there and comes from
  // memory.
  expect([kvGet('stored'), kvGet('fresh')]).toEqual(['older', 'value']);
});
