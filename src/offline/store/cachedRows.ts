/*
 * Keeps rows in the stores of the offline database and notes in syncMeta when each store was last
 * saved. Saving rows ends with a stamp under the store's name, which the staleness check compares
 * with the clock. The same syncMeta also holds the id of the user whose data is stored, under a
 * key of its own.
 */
import { openOfflineDb } from './database';

export type CachedRowStore = 'clientes' | 'produtos' | 'pedidos' | 'roteiros';

const CURRENT_USER_KEY = 'currentUserId';

export async function readCachedRows<T = unknown>(store: CachedRowStore): Promise<T[]> {
  const db = await openOfflineDb();
  return (await db.getAll(store)).map((entry) => entry.data as T);
}

/** `isReplaced` tells the older rows that `rows` would still hold if they had not been moved or deleted since. */
export async function saveCachedRows<Row extends { id: string }>(
  store: CachedRowStore,
  rows: readonly Row[],
  isReplaced: (older: Row) => boolean = () => false,
): Promise<void> {
  const db = await openOfflineDb();
  const updatedAt = Date.now();
  const transaction = db.transaction(store, 'readwrite');
  const older = await transaction.store.getAll();
  // Deletes are queued before the puts, so a row that is both replaced and delivered again ends up
  // stored.
  await Promise.all([
    ...older.filter(({ data }) => isReplaced(data as Row)).map(({ id }) => transaction.store.delete(id)),
    ...rows.map((row) => transaction.store.put({ id: row.id, data: row, updatedAt })),
    transaction.done,
  ]);
  // Reached only once the transaction is done: a failed save keeps the old stamp.
  await stampSyncMeta(store);
}

export async function stampSyncMeta(key: string, kept?: number): Promise<void> {
  const db = await openOfflineDb();
  await db.put('syncMeta', { key, lastSync: Date.now(), kept });
}

export async function getLastSync(key: string): Promise<number | null> {
  const db = await openOfflineDb();
  return (await db.get('syncMeta', key))?.lastSync ?? null;
}

/**
 * A key that was never stamped is stale; one stamped exactly `minutes` ago isn't yet.
 */
export async function isSyncStale(key: string, minutes = 30): Promise<boolean> {
  const lastSync = await getLastSync(key);
  return lastSync === null || Date.now() - lastSync > minutes * 60_000;
}

/** Whose data the local stores hold. */
export async function getSyncedUserId(): Promise<string | null> {
  const db = await openOfflineDb();
  return (await db.get('syncMeta', CURRENT_USER_KEY))?.value ?? null;
}

export async function setSyncedUserId(userId: string): Promise<void> {
  const db = await openOfflineDb();
  await db.put('syncMeta', { key: CURRENT_USER_KEY, lastSync: Date.now(), value: userId });
}
