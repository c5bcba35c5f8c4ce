import { openOfflineDb } from './database';

/** The whole query client as one text; every other key belongs to a copy that a read keeps by itself. */
export const SNAPSHOT_KEY = 'reactQuery:v3';
const SNAPSHOT_FAMILY = 'reactQuery:';
const DAY_MS = 24 * 60 * 60_000;

/** Counts the clearings, so that a write begun before one doesn't bring the former user's data back. */
let era = 0;

/** Take it before reading what will be cached, and hand it to `putQueryCache`. */
export const queryCacheEra = () => era;

export const beginQueryCacheEra = () => {
  era += 1;
};

const keysFrom = (prefix: string) => IDBKeyRange.bound(prefix, `${prefix}\uffff`);

export async function findQueryCache<T>(key: string): Promise<{ data: T; timestamp: number } | undefined> {
  const db = await openOfflineDb();
  return (await db.get('queryCache', key)) as { data: T; timestamp: number } | undefined;
}

/** `undefined` when nothing is stored; a stored `null` comes back as `null`. */
export const getQueryCache = async <T = unknown>(key: string): Promise<T | undefined> =>
  (await findQueryCache<T>(key))?.data;

/** With `since`, the write is dropped when the cache has been cleared after that moment. */
export async function putQueryCache(key: string, data: unknown, since = era): Promise<void> {
  const db = await openOfflineDb();
  if (since === era) await db.put('queryCache', { key, data, timestamp: Date.now() });
}

export async function deleteQueryCache(key: string): Promise<void> {
  const db = await openOfflineDb();
  await db.delete('queryCache', key);
}

/** Takes all entries whose keys begin alike. Returns how many went. */
export async function deleteQueryCacheFamily(prefix: string): Promise<number> {
  const db = await openOfflineDb();
  const count = await db.count('queryCache', keysFrom(prefix));
  if (count > 0) await db.delete('queryCache', keysFrom(prefix));
  return count;
}

export async function clearQueryCache(): Promise<void> {
  beginQueryCacheEra();
  const db = await openOfflineDb();
  await db.clear('queryCache');
}

/** Bounds the cache by age and number. Returns how many entries went. */
export async function pruneQueryCache(
  maxAgeMs = 7 * DAY_MS,
  maxEntries = 400,
  keptKey = SNAPSHOT_KEY,
): Promise<number> {
  const db = await openOfflineDb();
  const oldest = Date.now() - maxAgeMs;
  const entries: { key: string; timestamp: number }[] = [];
  // One at a time: results of up to a million characters each would otherwise stand in memory together.
  for (let cursor = await db.transaction('queryCache').store.openCursor(); cursor; ) {
    entries.push({ key: cursor.value.key, timestamp: cursor.value.timestamp });
    cursor = await cursor.continue();
  }
  const others = entries.filter(({ key }) => key !== keptKey);
  const isExpired = ({ key, timestamp }: (typeof entries)[number]) =>
    key.startsWith(SNAPSHOT_FAMILY) || timestamp < oldest;
  const live = others.filter((entry) => !isExpired(entry)).sort((a, b) => a.timestamp - b.timestamp);
  const surplus = live.slice(0, Math.max(0, live.length - maxEntries));
  const doomed = [...others.filter(isExpired), ...surplus];
  if (doomed.length === 0) return 0;
  const transaction = db.transaction('queryCache', 'readwrite');
  await Promise.all([...doomed.map(({ key }) => transaction.store.delete(key)), transaction.done]);
  return doomed.length;
}
