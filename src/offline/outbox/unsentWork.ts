import type { IDBPObjectStore, IDBPTransaction } from 'idb';
import { type OfflineDbSchema, type OfflineStore, openOfflineDb } from '../store/database';
import { clearQueryCache } from '../store/queryCache';
import { tellOwnWork } from './ownWork';

type UnsentStore<Name extends OfflineStore> = IDBPObjectStore<OfflineDbSchema, [Name], Name, 'readwrite'>;

type UnsentWork<Names extends OfflineStore[], Result> = (
  tx: IDBPTransaction<OfflineDbSchema, Names, 'readwrite'>,
) => Promise<Result>;

/**
 * One transaction on unsent work. A browser usually says "written" while the data is still on its way to the disk:
 * an order told as saved would be gone when the battery dies the next moment.
 */
async function changeSafely<Names extends OfflineStore[], Result>(
  names: Names,
  work: UnsentWork<Names, Result>,
): Promise<Result> {
  const tx = (await openOfflineDb()).transaction(names, 'readwrite', { durability: 'strict' });
  const [result] = await Promise.all([work(tx), tx.done]);
  tellOwnWork();
  return result;
}

const isStorageFull = (error: unknown) => (error as Error | null)?.name === 'QuotaExceededError';

/** As above; on a full device the saved copies of reads make room, since they can be had again. */
export async function changeUnsentStores<Names extends OfflineStore[], Result>(
  names: Names,
  work: UnsentWork<Names, Result>,
): Promise<Result> {
  try {
    return await changeSafely(names, work);
  } catch (error) {
    if (!isStorageFull(error)) throw error;
  }
  try {
    await clearQueryCache();
    return await changeSafely(names, work);
  } catch (error) {
    if (!isStorageFull(error)) throw error;
    throw new Error('O armazenamento deste aparelho está cheio. Libere espaço e tente novamente.', {
      cause: error,
    });
  }
}

export const changeUnsentWork = <Name extends OfflineStore, Result>(
  name: Name,
  work: (store: UnsentStore<Name>) => Promise<Result>,
): Promise<Result> =>
  changeUnsentStores([name], (tx) => work(tx.objectStore(name) as unknown as UnsentStore<Name>));

export const deleteUnsentWork = <Name extends OfflineStore>(
  name: Name,
  key: OfflineDbSchema[Name]['key'],
): Promise<void> => changeUnsentWork(name, (store) => store.delete(key as never));
