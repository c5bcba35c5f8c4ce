import { AsyncLocalStorage } from 'node:async_hooks';
import 'fake-indexeddb/auto';
import { vi } from 'vitest';
import ws from 'ws';

/**
 * A phone with an unreliable network, whose app can be closed between any two steps. The app's own code runs on
 * it unchanged: only the network, the clock and the browser's storages are played here.
 */
export type NetworkFault =
  | 'none'
  /** The request never leaves the phone. */
  | 'cut-before'
  /** The backend does what was asked and the answer is lost. */
  | 'cut-after'
  /** The answer comes after the app has given up waiting. */
  | 'slow-answer'
  /** The request itself reaches the backend only after the app has given up. */
  | 'late-arrival'
  | 'server-down';

export type Trouble = {
  /** One for each request, in turn; none once they are used up. */
  network: NetworkFault[];
  /** Steps until the app is closed, then until the next time. */
  kills: number[];
  /** So many times the device has no room left for a photo. */
  fullFor?: number;
};

const LONGER_THAN_ANY_LIMIT_MS = 25_000;
/** Turns of the event loop without a sign of work, after which everybody must be waiting for the clock. */
const QUIET_TURNS = 60;

/** One run of the app in one window. */
export type Tab = { isClosed: boolean };

const currentTab = new AsyncLocalStorage<Tab>();
let trouble: Required<Trouble> = { network: [], kills: [], fullFor: 0 };
let activity = 0;
let answersUnderWay = 0;

export const setTrouble = (next: Trouble) => {
  trouble = { network: [...next.network], kills: [...next.kills], fullFor: next.fullFor ?? 0 };
};

export class ClosedError extends Error {
  constructor() {
    super('Failed to fetch: the app was closed');
  }
}

/** Every touch of storage or network is a step; a closed app never gets to the next one. */
function step() {
  activity += 1;
  const tab = currentTab.getStore();
  if (!tab) return;
  if (!tab.isClosed && trouble.kills.length > 0) {
    trouble.kills[0]! -= 1;
    if (trouble.kills[0]! <= 0) {
      trouble.kills.shift();
      tab.isClosed = true;
    }
  }
  if (tab.isClosed) throw new ClosedError();
}

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms));

type Backend = (request: Request) => Promise<Response>;

function faultyFetch(backend: Backend): typeof fetch {
  const answer = async (request: Request) => {
    answersUnderWay += 1;
    try {
      return await backend(request);
    } finally {
      answersUnderWay -= 1;
    }
  };
  return async (input, init) => {
    step();
    const request = new Request(input, init);
    const fault = (currentTab.getStore() && trouble.network.shift()) || 'none';
    switch (fault) {
      case 'cut-before':
        throw new TypeError('Failed to fetch');
      case 'server-down':
        return new Response('Bad gateway', { status: 502 });
      case 'late-arrival':
        await pause(LONGER_THAN_ANY_LIMIT_MS);
        if (request.signal.aborted) throw new TypeError('Failed to fetch: aborted');
        return answer(request);
      case 'cut-after':
        await answer(request);
        throw new TypeError('Failed to fetch');
      case 'slow-answer': {
        const response = await answer(request);
        await pause(LONGER_THAN_ANY_LIMIT_MS);
        return response;
      }
      case 'none':
        return answer(request);
    }
  };
}

function memoryStorage(): Storage {
  const values = new Map<string, string>();
  return {
    get length() {
      return values.size;
    },
    clear: () => values.clear(),
    getItem: (key) => values.get(key) ?? null,
    key: (index) => [...values.keys()][index] ?? null,
    removeItem: (key) => void values.delete(key),
    setItem: (key, value) => void values.set(key, String(value)),
  };
}

type LockWork = (lock: object | null) => unknown;

/** Locks between the windows of one browser; only what the app asks of them. */
function memoryLocks() {
  const held = new Map<string, Promise<unknown>>();
  return {
    async request(name: string, { ifAvailable }: { ifAvailable?: boolean }, work: LockWork) {
      if (ifAvailable && held.has(name)) return work(null);
      while (held.has(name)) await held.get(name);
      const running = (async () => work({ name }))();
      const release = () => void held.delete(name);
      held.set(name, running.then(release, release));
      return running;
    },
  };
}

const locks = memoryLocks();
const browser = { onLine: true, userAgent: 'telefone de teste', locks: undefined as unknown };

/** Older browsers have no locks between windows: nothing may depend on them. */
export const setHasLocks = (hasLocks: boolean) => {
  browser.locks = hasLocks ? locks : undefined;
};

export function startDevice(backend: Backend, url: string, anonKey: string) {
  vi.useFakeTimers({
    now: Date.now(),
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'],
  });
  vi.stubEnv('VITE_SUPABASE_URL', url);
  vi.stubEnv('VITE_SUPABASE_ANON_KEY', anonKey);
  vi.stubGlobal('localStorage', memoryStorage());
  vi.stubGlobal('navigator', browser);
  vi.stubGlobal('location', new URL('http://app.exemplo/'));
  vi.stubGlobal('BroadcastChannel', undefined);
  vi.stubGlobal('WebSocket', ws);
  vi.stubGlobal('fetch', faultyFetch(backend));
  // With these two the client library keeps its session where all windows find it.
  vi.stubGlobal('window', { addEventListener() {}, localStorage, location });
  vi.stubGlobal('document', { visibilityState: 'hidden', addEventListener() {} });

  const open = IDBDatabase.prototype.transaction;
  IDBDatabase.prototype.transaction = function (this: IDBDatabase, ...args) {
    if (this.name === 'vendas-offline-db') step();
    const [stores, mode] = args;
    if (mode === 'readwrite' && [stores].flat().includes('tradeFotosPendentes') && trouble.fullFor > 0) {
      trouble.fullFor -= 1;
      throw new DOMException('The device is full', 'QuotaExceededError');
    }
    return open.apply(this, args);
  };
}

/** Waits until others have gone so many steps further, or stand still. */
export async function afterSteps(steps: number): Promise<void> {
  const goal = activity + steps;
  let seen = activity;
  for (let quiet = 0; activity < goal && quiet < QUIET_TURNS / 2; quiet += 1) {
    await new Promise((done) => setImmediate(done));
    if (answersUnderWay > 0 || activity !== seen) quiet = 0;
    seen = activity;
  }
}

/**
 * Skips time once nobody is at work any more. A jump in the middle of a request would end it at its limit, and a
 * sending that the app began by itself would never get done.
 */
export async function skipTime(ms: number): Promise<void> {
  await afterSteps(Number.POSITIVE_INFINITY);
  vi.advanceTimersByTime(ms);
}

/** Runs the app's code in a window of its own, and lets time pass whenever everybody waits for the clock. */
export async function runIn<T>(tab: Tab, work: () => Promise<T>): Promise<T> {
  return passTime(currentTab.run(tab, work));
}

export async function passTime<T>(work: Promise<T>): Promise<T> {
  let isDone = false;
  const finish = () => {
    isDone = true;
  };
  work.then(finish, finish);
  let seen = activity;
  for (let quiet = 0; !isDone; quiet += 1) {
    await new Promise((done) => setImmediate(done));
    if (answersUnderWay > 0 || activity !== seen) quiet = 0;
    seen = activity;
    if (quiet < QUIET_TURNS) continue;
    quiet = 0;
    await vi.advanceTimersToNextTimerAsync();
  }
  return work;
}
