import type { QueryKey } from '@tanstack/query-core';
import { isOfflineNow } from '../connection/monitor';
import { queryCacheEra } from '../store/queryCache';
import { keepCopy, readCopy, readLatestCopy } from './savedCopies';

type Options<T> = {
  /** Offline and without an entry of this very key: the newest one of the same head word. */
  prefixFallback?: boolean;
  /** Offline and without any entry. Counts as given also when it is `undefined`. */
  fallbackValue?: T;
};

/**
 * Reads from the backend and keeps the result; offline, answers with what was kept. Not for reads that carry
 * secrets: the result is stored on the device.
 */
export async function fetchWithOfflineCache<T>(
  queryKey: QueryKey,
  fetcher: () => PromiseLike<T> | T,
  options: Options<T> = {},
): Promise<T> {
  if (isOfflineNow()) {
    const cached = await readCopy<T>(queryKey);
    if (cached !== undefined) return cached;
    if (options.prefixFallback) {
      const latest = await readLatestCopy<T>(queryKey[0]);
      if (latest !== undefined) return latest;
    }
    if ('fallbackValue' in options) return options.fallbackValue as T;
    throw new Error('Sem conexão e sem dados salvos neste aparelho');
  }
  const era = queryCacheEra();
  const result = await fetcher();
  await keepCopy(queryKey, result, era);
  return result;
}
