import { type OfflineStore, openOfflineDb } from '../store/database';

/**
 * Opens a store of unsent work for writing. A browser usually says "written" while the data is still on its way
 * to the disk: an order told as saved would be gone when the battery dies the next moment.
 */
export const openUnsentWork = async <Name extends OfflineStore>(store: Name) =>
  (await openOfflineDb()).transaction(store, 'readwrite', { durability: 'strict' });

export async function deleteUnsentWork<Name extends OfflineStore>(store: Name, key: string | number) {
  const tx = await openUnsentWork(store);
  await Promise.all([tx.store.delete(key as never), tx.done]);
}
