import type { QueryLike } from '@/shared/queryLike';

/** What rests on several reads waits for, or fails with, the first that has no answer. */
export const waitFor = (...queries: QueryLike<unknown>[]) =>
  (queries.find(({ data }) => data === undefined) ?? queries[0]) as QueryLike<unknown>;
