import {
  type DataTag,
  type DefaultError,
  type InfiniteData,
  type Query,
  type QueryClient,
  type QueryKey,
  type UseInfiniteQueryOptions,
  type UseInfiniteQueryResult,
  type UseQueryOptions,
  type UseQueryResult,
  useInfiniteQuery as usePlainInfiniteQuery,
  useQuery as usePlainQuery,
} from '@tanstack/react-query';
import { createContext, use } from 'react';
import { deviceText } from '@/shared/textStorage';
import { type Source, tablesReadBy } from './procedureReads';
import { type Change, type TableName, tablesChangedBy } from './tableEffects';
import { forgetReadsUnderWay } from './thinLine';

/**
 * Every query says which tables and procedures its result rests on, embedded rows included. Writes
 * name the tables that they change, and `refreshTables` brings the two together: no screen keeps an old figure
 * because a write did not know of it. `[]` is for what comes from no table.
 */
type Reads = { reads: readonly Source[] };

declare module '@tanstack/query-core' {
  interface Register {
    queryMeta: {
      reads?: readonly TableName[];
      /** Passwords, tokens and keys: never kept on the device. */
      secret?: boolean;
      /** `false` for large results that nobody needs offline, or that the downloaded catalog holds already. */
      keptOnDevice?: false;
      /** See `OnScreen`. */
      isOnScreen?: boolean;
    };
  }
}

/** Large results that the device doesn't keep leave the memory, too, soon after their screen. */
const UNKEPT_MS = 30 * 60_000;

const withReads = <Options extends Reads & { meta?: { keptOnDevice?: false } }>(options: Options) => ({
  ...(options.meta?.keptOnDevice === false && { gcTime: UNKEPT_MS }),
  ...options,
  meta: { ...options.meta, reads: tablesReadBy(options.reads) },
});

/**
 * Whether what is read in here belongs to the open screen, which then tells when it fails. Menus and whatever reads
 * for screens to come lie outside: without them nothing on the screen is missing.
 */
export const OnScreen = createContext(false);

function useReads<Options extends Reads & { meta?: { keptOnDevice?: false } }>(options: Options) {
  const isOnScreen = use(OnScreen);
  return withReads({ ...options, meta: { ...options.meta, isOnScreen } });
}

export const useQuery = <Fetched = unknown, Data = Fetched, Key extends QueryKey = QueryKey>(
  options: Reads & UseQueryOptions<Fetched, DefaultError, Data, Key>,
): UseQueryResult<Data> => usePlainQuery(useReads(options));

export const useInfiniteQuery = <
  Fetched = unknown,
  Data = InfiniteData<Fetched>,
  Key extends QueryKey = QueryKey,
  Page = unknown,
>(
  options: Reads & UseInfiniteQueryOptions<Fetched, DefaultError, Data, Key, Page>,
): UseInfiniteQueryResult<Data> => usePlainInfiniteQuery(useReads(options));

/** For a query that hooks, preloads and `fetchQuery` share. */
export const queryOptions = <Fetched = unknown, Data = Fetched, Key extends QueryKey = QueryKey>(
  options: Reads & UseQueryOptions<Fetched, DefaultError, Data, Key>,
) => withReads(options) as unknown as typeof options & { queryKey: DataTag<Key, Fetched, DefaultError> };

const LAST_CHANGE_KEY = 'app:lastChange';

/** What was read before it may be out of date, also where the app was closed before the new rows came. */
export const lastChangeAt = () => Number(deviceText.read(LAST_CHANGE_KEY));

const changedAt = new Map<TableName, number>();

/** When something last changed that this query rests on: it is read again since. */
export const lastChangeTo = ({ meta }: Pick<Query, 'meta'>) =>
  Math.max(0, ...(meta?.reads ?? []).map((table) => changedAt.get(table) ?? 0));

/** Reads again what is on the screen and rests on a changed table, and the rest when it is next shown. */
export function refreshTables(client: QueryClient, ...changes: Change[]): Promise<void> {
  const changed = tablesChangedBy(changes);
  forgetReadsUnderWay();
  deviceText.write(LAST_CHANGE_KEY, String(Date.now()));
  for (const table of changed) changedAt.set(table, Date.now());
  const rests = ({ meta }: Pick<Query, 'meta'>) => meta?.reads?.some((table) => changed.has(table)) ?? false;
  // A first read that is still under way began before the change, and is not begun anew by what follows.
  for (const query of client.getQueryCache().findAll({ predicate: rests, fetchStatus: 'fetching' })) {
    if (query.state.data !== undefined) continue;
    const again = () => client.invalidateQueries({ queryKey: query.queryKey, exact: true });
    query.fetch().then(again, () => {});
  }
  // What its screen has left behind half read would seem to be read after the change.
  void client.refetchQueries({ predicate: rests, type: 'inactive', fetchStatus: 'fetching' });
  return client.invalidateQueries({ predicate: rests });
}
