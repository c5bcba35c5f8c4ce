import { type Query, QueryClient } from '@tanstack/query-core';
import type {
  PersistedClient,
  Persister,
  PersistQueryClientOptions,
} from '@tanstack/query-persist-client-core';
import { lastChangeAt } from '@/backend/queries';
import { runWhenIdle } from '@/shared/runWhenIdle';
import { getConnectionState, isNavigatorOnline } from '../connection/monitor';
import {
  deleteQueryCache,
  getQueryCache,
  putQueryCache,
  queryCacheEra,
  SNAPSHOT_KEY,
} from '../store/queryCache';

const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;
const MOST_RETRIES = 3;
const SNAPSHOT_PAUSE_MS = 2_000;
/** No screen opens before the snapshot is back; a database that hangs must not keep the app closed. */
const LONGEST_RESTORE_MS = 2_500;
const SNAPSHOT_LIMIT = 4_000_000;
const MIRROR_LIMIT = SNAPSHOT_LIMIT / 4;

/** Every result is kept, unless its query says otherwise. */
const isKeptOnDevice = ({ meta }: Query) => !meta?.secret && meta?.keptOnDevice !== false;

const MAP_TAG = '__korvaloMap__';
const SET_TAG = '__korvaloSet__';

export function serializeQuerySnapshot(snapshot: unknown): string {
  return JSON.stringify(snapshot, (_key, value) => {
    if (value instanceof Map) return { [MAP_TAG]: [...value] };
    if (value instanceof Set) return { [SET_TAG]: [...value] };
    return value;
  });
}

export function deserializeQuerySnapshot<T = unknown>(text: string): T {
  return JSON.parse(text, (_key, value) => {
    if (Array.isArray(value?.[MAP_TAG])) return new Map(value[MAP_TAG]);
    if (Array.isArray(value?.[SET_TAG])) return new Set(value[SET_TAG]);
    return value;
  });
}

/**
 * The text of each result, written once. Results never change, and every later snapshot takes it from here: to write
 * them all out anew would hold up a phone for half a second, every few seconds.
 */
const knownTexts = new WeakMap<object, string>();
const tooLong = new WeakSet<object>();

/** Nothing for a value that has no text, such as a function. */
function textOf(data: unknown): string | undefined {
  if (typeof data !== 'object' || data === null) return serializeQuerySnapshot(data);
  const known = knownTexts.get(data);
  if (known !== undefined) return known;
  const text = serializeQuerySnapshot(data);
  if (text.length > SNAPSHOT_LIMIT) tooLong.add(data);
  else knownTexts.set(data, text);
  return text;
}

/** What is left of an object's text behind its first brace. */
const restOf = (part: object) => serializeQuerySnapshot(part).slice(1);

/** Reads back as if the client had been written out in one go. */
function serializeWithinLimit({ clientState, ...client }: PersistedClient): string | null {
  if (clientState.queries.some(({ state }) => tooLong.has(state.data as object))) return null;
  let length = 0;
  const queries: string[] = [];
  for (const { state, ...query } of clientState.queries) {
    const { data, ...rest } = state;
    const text = textOf(data);
    if (text === undefined) continue;
    length += text.length;
    if (length > SNAPSHOT_LIMIT) return null;
    queries.push(`{"state":{"data":${text},${restOf(rest)},${restOf(query)}`);
  }
  return `{"clientState":{"mutations":[],"queries":[${queries.join(',')}]},${restOf(client)}`;
}

let waitingSnapshot: { client: PersistedClient; era: number } | null = null;

async function writeWaitingSnapshot() {
  const { client, era } = waitingSnapshot!;
  waitingSnapshot = null;
  try {
    const text = serializeWithinLimit(client);
    if (text === null) {
      console.warn('[offlineQueryClient] snapshot grande demais — não persistido');
      return;
    }
    await putQueryCache(SNAPSHOT_KEY, text, era);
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
  maxAge: 7 * DAY_MS,
  dehydrateOptions: {
    shouldDehydrateQuery: (query) => query.state.status === 'success' && isKeptOnDevice(query),
    // Unsent writes have their own queues; here they could only leave typed passwords on the device.
    shouldDehydrateMutation: () => false,
  },
};

const shouldRetry = (failures: number) =>
  isNavigatorOnline() && getConnectionState().isEffectivelyOnline && failures < MOST_RETRIES;

export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: 5 * MINUTE_MS,
      gcTime: DAY_MS,
      refetchOnWindowFocus: false,
      refetchOnReconnect: 'always',
      retry: shouldRetry,
      // The first attempt always runs, so that a hook's own offline branch gets to answer.
      networkMode: 'offlineFirst',
    },
    mutations: { networkMode: 'offlineFirst' },
  },
});

/** Keeps every successful result under its own key, where the offline branches of the hooks look for it. */
function mirrorQueryResults(client: QueryClient) {
  client.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return;
    const { queryKey, state } = event.query;
    const { data } = state;
    if (data === undefined || !isKeptOnDevice(event.query)) return;
    const era = queryCacheEra();
    runWhenIdle(() => {
      // The user may have changed in the meantime, and many keys carry no user.
      if (era !== queryCacheEra()) return;
      try {
        const length = textOf(data)?.length;
        if (length === undefined || length > MIRROR_LIMIT) return;
      } catch {
        // What runs in a circle can't be kept.
        return;
      }
      putQueryCache(JSON.stringify(queryKey), data, era).catch((error) =>
        console.warn('[offlineQueryClient] falha ao espelhar query no IndexedDB:', error),
      );
    });
  });
}

mirrorQueryResults(queryClient);

const OBSOLETE_KEYS = ['["pedidos","offline-recentes"]', '["roteiros","offline-proximos"]'];

/** Entries that an earlier version wrote in another shape. Never fails. */
export async function dropLegacyQueryKeys(): Promise<number> {
  try {
    let dropped = 0;
    for (const key of OBSOLETE_KEYS) {
      if ((await getQueryCache(key)) === undefined) continue;
      await deleteQueryCache(key);
      dropped += 1;
    }
    return dropped;
  } catch {
    return 0;
  }
}
