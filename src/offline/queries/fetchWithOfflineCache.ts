import type { QueryKey } from '@tanstack/query-core';
import { isOfflineNow } from '../connection/monitor';
import { getLatestQueryCache, getQueryCache, putQueryCache, queryCacheEra } from '../store/queryCache';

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
  const cacheKey = JSON.stringify(queryKey);
  if (isOfflineNow()) {
    const cached = await getQueryCache<T>(cacheKey);
    if (cached !== undefined) return cached;
    if (options.prefixFallback) {
      const latest = await getLatestQueryCache<T>(`[${JSON.stringify(queryKey[0])}`);
      if (latest !== undefined) return latest;
    }
    if ('fallbackValue' in options) return options.fallbackValue as T;
    throw new Error('Sem conexão e sem dados salvos neste aparelho');
  }
  const era = queryCacheEra();
  const result = await fetcher();
  // A full storage must not take away a result that has arrived.
  await putQueryCache(cacheKey, result, era).catch(() => {});
  return result;
}
