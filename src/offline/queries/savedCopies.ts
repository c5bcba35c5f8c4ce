import type { QueryKey } from '@tanstack/query-core';
import { getLatestQueryCache, getQueryCache, putQueryCache } from '../store/queryCache';
import { isKeptAsResult, latestResult, savedResult } from './queryClient';

/**
 * What the device knows under a key: the result of the query of that key, which is kept by itself, or a copy that a
 * read has put aside because no query keeps it. Never both, so both have the same shape.
 */
const nameOf = (key: QueryKey) => `leitura:${JSON.stringify(key)}`;

export const readCopy = async <T>(key: QueryKey) => savedResult<T>(key) ?? getQueryCache<T>(nameOf(key));

/** The newest copy whose key begins with these parts and has more. */
export const readLatestCopy = async <T>(...parts: QueryKey) =>
  latestResult<T>(parts) ?? getLatestQueryCache<T>(`${nameOf(parts).slice(0, -1)},`);

/** On a full storage the copy is left out: it must not take away a result that has arrived. */
export const keepCopy = async (key: QueryKey, data: unknown, era?: number): Promise<void> =>
  isKeptAsResult(key) ? undefined : putQueryCache(nameOf(key), data, era).catch(() => {});
