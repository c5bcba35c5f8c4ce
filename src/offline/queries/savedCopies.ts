import type { QueryKey } from '@tanstack/query-core';
import { findQueryCache, putQueryCache, queryCacheEra } from '../store/queryCache';
import type { TellAge } from './fetchOrReadSaved';
import { isKeptAsResult, savedResults } from './queryClient';

/**
 * What the device knows under a key: the result of the query of that key, which is kept by itself, or a copy that a
 * read has put aside because no query keeps it. Never both, so both have the same shape.
 */
const nameOf = (key: QueryKey) => `leitura:${JSON.stringify(key)}`;

export type Copy<T> = { data: T /** When the server gave it. */; at: number };

export async function findCopy<T>(key: QueryKey): Promise<Copy<T> | undefined> {
  const [result] = savedResults<T>(key, { exact: true });
  if (result) return result;
  const entry = await findQueryCache<T>(nameOf(key));
  return entry && { data: entry.data, at: entry.timestamp };
}

export async function readCopy<T>(key: QueryKey, tellAge?: TellAge): Promise<T | undefined> {
  const copy = await findCopy<T>(key);
  if (copy) tellAge?.(copy.at);
  return copy?.data;
}

/** On a full storage the copy is left out: it must not take away a result that has arrived. */
export const keepCopy = async (key: QueryKey, data: unknown, era?: number): Promise<void> =>
  isKeptAsResult(key) ? undefined : putQueryCache(nameOf(key), data, era).catch(() => {});

/** For large or shared results that no query keeps. Not for reads that carry secrets. */
export async function fetchAndKeep<T>(key: QueryKey, fetchOnline: () => PromiseLike<T>): Promise<T> {
  const era = queryCacheEra();
  const result = await fetchOnline();
  await keepCopy(key, result, era);
  return result;
}
