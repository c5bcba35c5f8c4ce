import { onlineManager, type Query, QueryCache, QueryClient, type QueryKey } from '@tanstack/query-core';
import type {
  PersistedClient,
  Persister,
  PersistQueryClientOptions,
} from '@tanstack/query-persist-client-core';
import { isNetworkErrorMessage } from '@/backend/network';
import { lastChangeAt } from '@/backend/queries';
import { errorMessageOf } from '@/shared/errors';
import { isCopy } from '@/shared/queryLike';
import { runWhenIdle } from '@/shared/runWhenIdle';
import {
  getConnectionState,
  isNavigatorOnline,
  isOfflineNow,
  lookAgainSoon,
  subscribeConnectionState,
} from '../connection/monitor';
import {
  deleteQueryCache,
  deleteQueryCacheFamily,
  getQueryCache,
  putQueryCache,
  queryCacheEra,
  SNAPSHOT_KEY,
} from '../store/queryCache';
import { catalogAnsweredAt, watchReading } from './reading';

const MINUTE_MS = 60_000;
const KEPT_FOR_MS = 7 * 24 * 60 * MINUTE_MS;
const MOST_RETRIES = 3;
const SNAPSHOT_PAUSE_MS = 2_000;
/** No screen opens before the snapshot is back; a database that hangs must not keep the app closed. */
const LONGEST_RESTORE_MS = 2_500;
/** All that the device keeps of results, in characters. */
const SNAPSHOT_LIMIT = 4_000_000;
/** The most that one subject has of it, as the first word of the key names it: all chats, or all routes. */
const SUBJECT_LIMIT = SNAPSHOT_LIMIT / 4;

/** Every result is kept, unless its query says otherwise. What analysts see is theirs to open, not the device's. */
const isKeptOnDevice = ({ meta, queryKey }: Query) =>
  !meta?.secret && meta?.keptOnDevice !== false && !String(queryKey[0]).startsWith('bi-');

/** Then no other copy is needed. */
export function isKeptAsResult(queryKey: QueryKey): boolean {
  const query = queryClient.getQueryCache().find({ queryKey });
  return query !== undefined && isKeptOnDevice(query);
}

const MAP_TAG = '__korvaloMap__';
const SET_TAG = '__korvaloSet__';

export function serializeQuerySnapshot(snapshot: unknown): string {
  return JSON.stringify(snapshot, (_key, value) => {
    if (value instanceof Map) return { [MAP_TAG]: [...value] };
    if (value instanceof Set) return { [SET_TAG]: [...value] };
    return value;
  });
}

/** In their places; to look at each value while parsing would take ten times as long, at every start. */
function withCollections(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  const parts = value as Record<string, unknown>;
  for (const [key, part] of Object.entries(parts)) {
    const whole = withCollections(part);
    if (whole !== part) parts[key] = whole;
  }
  if (Array.isArray(parts[MAP_TAG])) return new Map(parts[MAP_TAG]);
  if (Array.isArray(parts[SET_TAG])) return new Set(parts[SET_TAG]);
  return value;
}

export function deserializeQuerySnapshot<T = unknown>(text: string): T {
  const snapshot = JSON.parse(text);
  const hasCollections = text.includes(MAP_TAG) || text.includes(SET_TAG);
  return (hasCollections ? withCollections(snapshot) : snapshot) as T;
}

/**
 * The text of each result, written once. Results never change, and every later snapshot takes it from here: to write
 * them all out anew would hold up a phone for half a second, every few seconds.
 */
const knownTexts = new WeakMap<object, string>();
const unkeepable = new WeakSet<object>();

/** Nothing for what can't be kept: a function, a circle, or a result that is larger than its subject's share. */
function textOf(data: unknown): string | undefined {
  if (typeof data !== 'object' || data === null) return serializeQuerySnapshot(data);
  if (unkeepable.has(data)) return undefined;
  const known = knownTexts.get(data);
  if (known !== undefined) return known;
  try {
    const text = serializeQuerySnapshot(data);
    if (text.length <= SUBJECT_LIMIT) {
      knownTexts.set(data, text);
      return text;
    }
  } catch {
    // It runs in a circle.
  }
  unkeepable.add(data);
  return undefined;
}

/** What is left of an object's text behind its first brace. */
const restOf = (part: object) => serializeQuerySnapshot(part).slice(1);

type Kept = { text: string; length: number; updatedAt: number };

/**
 * The newest results of each subject, the smallest subjects first: what is large gives way, so that chats and reports
 * never push out a salesperson's day.
 */
function withinLimits(subjects: Iterable<Kept[]>): string[] {
  const shares = [...subjects].map((results) => {
    let upToHere = 0;
    return results
      .sort((a, b) => b.updatedAt - a.updatedAt)
      .map(({ text, length }) => {
        upToHere += length;
        return { text, upToHere };
      })
      .filter(({ upToHere }) => upToHere <= SUBJECT_LIMIT);
  });
  shares.sort((a, b) => (a.at(-1)?.upToHere ?? 0) - (b.at(-1)?.upToHere ?? 0));
  let left = SNAPSHOT_LIMIT;
  return shares.flatMap((results, index) => {
    const share = left / (shares.length - index);
    const kept = results.filter(({ upToHere }) => upToHere <= share);
    left -= kept.at(-1)?.upToHere ?? 0;
    return kept.map(({ text }) => text);
  });
}

/** Reads back as if the client had been written out in one go. */
function serializeWithinLimits({ clientState, ...client }: PersistedClient): string {
  const subjects = new Map<unknown, Kept[]>();
  for (const { state, ...query } of clientState.queries) {
    const { data, ...known } = state;
    // What failed was the attempt to read it anew.
    const rest = { ...known, status: 'success', error: null, fetchFailureReason: null, fetchMeta: null };
    const text = textOf(data);
    if (text === undefined) continue;
    const [subject] = query.queryKey;
    const results = subjects.get(subject) ?? [];
    subjects.set(subject, results);
    results.push({
      text: `{"state":{"data":${text},${restOf(rest)},${restOf(query)}`,
      length: text.length,
      updatedAt: state.dataUpdatedAt,
    });
  }
  const queries = withinLimits(subjects.values());
  return `{"clientState":{"mutations":[],"queries":[${queries.join(',')}]},${restOf(client)}`;
}

let waitingSnapshot: { client: PersistedClient; era: number } | null = null;

async function writeWaitingSnapshot() {
  const { client, era } = waitingSnapshot!;
  waitingSnapshot = null;
  try {
    await putQueryCache(SNAPSHOT_KEY, serializeWithinLimits(client), era);
  } catch (error) {
    console.warn('[offlineQueryClient] falha ao gravar o snapshot:', error);
  }
}

let earlyRead: Promise<string | undefined> | null = null;

/** Called first of all at the start: the device reads while the app draws its frame, not after it. */
export function beginReadingSnapshot() {
  earlyRead = getQueryCache<string>(SNAPSHOT_KEY);
  // Whoever restores hears of the failure.
  earlyRead.catch(() => {});
}

const persister: Persister = {
  persistClient(client) {
    // Changes come in bursts: the first one sets the time, the last one is what gets written.
    if (!waitingSnapshot) setTimeout(() => runWhenIdle(writeWaitingSnapshot), SNAPSHOT_PAUSE_MS);
    waitingSnapshot = { client, era: queryCacheEra() };
  },
  async restoreClient() {
    const limit = new Promise<undefined>((resolve) => setTimeout(resolve, LONGEST_RESTORE_MS));
    const reading = earlyRead ?? getQueryCache<string>(SNAPSHOT_KEY);
    earlyRead = null;
    const text = await Promise.race([reading, limit]);
    if (text === undefined) return undefined;
    const saved = deserializeQuerySnapshot<PersistedClient>(text);
    const changedAt = lastChangeAt();
    for (const { state } of saved.clientState.queries) {
      if (state.dataUpdatedAt <= changedAt) state.isInvalidated = true;
    }
    return saved;
  },
  removeClient: () => deleteQueryCache(SNAPSHOT_KEY),
};

export const queryPersistOptions: Omit<PersistQueryClientOptions, 'queryClient'> = {
  persister,
  maxAge: KEPT_FOR_MS,
  dehydrateOptions: {
    shouldDehydrateQuery: (query) => query.state.data !== undefined && isKeptOnDevice(query),
    // Unsent writes have their own queues; here they could only leave typed passwords on the device.
    shouldDehydrateMutation: () => false,
  },
};

const shouldRetry = (failures: number) =>
  isNavigatorOnline() && getConnectionState().isEffectivelyOnline && failures < MOST_RETRIES;

/** Rights and settings are no figures that grow old: nobody is told how long ago they were read. */
const AGELESS = new Set([
  'configuracoes',
  'empresa_configuracoes',
  'flex_settings',
  'profiles',
  'tenants',
  'user_roles',
  'vendedores',
]);
const growsOld = ({ meta }: Query) => meta?.reads?.some((table) => !AGELESS.has(table)) ?? false;

/** When the server gave what the device has just answered with. */
const givenAt = new WeakMap<Query, number>();

/**
 * Every result knows when the server gave it: an answer from the device takes over the time of the copy, and a refresh
 * that the line has lost leaves the data and its time as they were. `isCopy` tells both.
 */
const queryCache = new QueryCache({
  onSuccess(_data, query) {
    // No request goes out while offline: whatever was answered came from the device.
    const savedAt = givenAt.get(query as Query) ?? (isOfflineNow() ? catalogAnsweredAt() : null);
    const dataUpdatedAt = growsOld(query as Query) ? savedAt : null;
    if (dataUpdatedAt !== null) query.setState({ dataUpdatedAt, errorUpdatedAt: Date.now() });
  },
  onError(error, query) {
    if (!isNetworkErrorMessage(errorMessageOf(error))) return;
    lookAgainSoon();
    if (query.state.data === undefined) return;
    query.setState({ status: 'success', error: null });
  },
});

/** A line may be dead although the device sees a signal: what waits for it is to know that, too. */
onlineManager.setEventListener((setOnline) =>
  subscribeConnectionState(({ isEffectivelyOnline }) => setOnline(isEffectivelyOnline)),
);

export const queryClient = new QueryClient({
  queryCache,
  defaultOptions: {
    queries: {
      behavior: {
        onFetch(context, query) {
          const { fetchFn } = context;
          context.fetchFn = async () => {
            const { answer, reading } = watchReading(query as Query, () => fetchFn() as Promise<unknown>);
            const data = await answer;
            if (reading.savedAt !== null) givenAt.set(query as Query, reading.savedAt);
            else givenAt.delete(query as Query);
            return data;
          };
        },
      },
      staleTime: 5 * MINUTE_MS,
      // What leaves the memory leaves the device with the next snapshot.
      gcTime: KEPT_FOR_MS,
      refetchOnWindowFocus: false,
      // Without a network the device has nothing newer than what it has just answered.
      refetchOnMount: ({ state }) => !(isOfflineNow() && isCopy(state)) || state.isInvalidated,
      refetchOnReconnect: 'always',
      retry: shouldRetry,
      // The first attempt always runs, so that a hook's own offline branch gets to answer.
      networkMode: 'offlineFirst',
    },
    mutations: { networkMode: 'offlineFirst' },
  },
});

/** The last result of a query, for its own branch without a network. */
export const savedResult = <T>(queryKey: QueryKey) => queryClient.getQueryData<T>(queryKey);

/** All results whose keys begin with these parts, oldest first, with the time at which the server gave them. */
export const savedResults = <T>(queryKey: QueryKey, { exact = false } = {}): { data: T; at: number }[] =>
  queryClient
    .getQueryCache()
    .findAll({ queryKey, exact, predicate: ({ state }) => state.data !== undefined })
    .map(({ state }) => ({ data: state.data as T, at: state.dataUpdatedAt }))
    .sort((a, b) => a.at - b.at);

/** Copies that an earlier version kept of every result beside the snapshot. Never fails. */
export const dropLegacyQueryKeys = (): Promise<number> => deleteQueryCacheFamily('[').catch(() => 0);
