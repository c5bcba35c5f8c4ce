import type { NewMutation } from '../rules/storedRecords';
import { getQueryCache, putQueryCache, queryCacheEra } from '../store/queryCache';
import { tellOwnWork } from './ownWork';

/**
 * What this device has written to the backend lately. A list that was read before, and can't be read again without a
 * signal, lacks it. May be lost like any copy: it is in the backend.
 */
export type SentWrite = NewMutation & { at: number };

const KEY = 'enviadas';
const MOST = 300;
const KEPT_FOR_MS = 3 * 24 * 60 * 60_000;

const readSentWrites = async () => (await getQueryCache<SentWrite[]>(KEY).catch(() => undefined)) ?? [];

export const listSentWrites = async (table: string) =>
  (await readSentWrites()).filter((write) => write.table === table);

let writing: Promise<unknown> = Promise.resolve();

/** Never fails. One after the other, or two at once would keep one of them. */
export function rememberSentWrites(writes: readonly NewMutation[]): Promise<void> {
  const era = queryCacheEra();
  const at = Date.now();
  const kept = writing.then(async () => {
    const recent = (await readSentWrites()).filter((write) => write.at > at - KEPT_FOR_MS);
    const added = writes.map(({ type, table, data }) => ({ type, table, data, at }));
    await putQueryCache(KEY, [...recent, ...added].slice(-MOST), era);
    tellOwnWork();
  });
  writing = kept.catch((error) => console.warn('[offlineSync] Escrita enviada não guardada:', error));
  return writing as Promise<void>;
}
