import type { QueryKey } from '@tanstack/query-core';
import { getLatestQueryCache, getQueryCache, putQueryCache } from '../store/queryCache';

/**
 * Copies that a read keeps by itself, in a shape of its own. They lie apart from those that the query client keeps
 * of every result: under one key the two would overwrite each other, and a list come back as a map.
 */
const nameOf = (key: QueryKey) => `leitura:${JSON.stringify(key)}`;

export const readCopy = <T>(key: QueryKey) => getQueryCache<T>(nameOf(key));

/** The newest copy whose key begins with these parts and has more. */
export const readLatestCopy = <T>(...parts: QueryKey) =>
  getLatestQueryCache<T>(`${nameOf(parts).slice(0, -1)},`);

/** On a full storage the copy is left out: it must not take away a result that has arrived. */
export const keepCopy = (key: QueryKey, data: unknown, era?: number): Promise<void> =>
  putQueryCache(nameOf(key), data, era).catch(() => {});
