import { supabase } from '@/backend/client';
import { isNativeApp, onNativeResume } from '@/shared/device';
import { getConnectionState, isNavigatorOnline, subscribeConnectionState } from '../connection/monitor';
import { replayMutationQueue, resetStuckMutations } from '../outbox/mutationQueue';
import { nextAttemptAt } from '../outbox/nextAttempt';
import { endOfOrderFlush, flushOrderOutbox } from '../outbox/orderOutbox';
import { purgeSentOutboxOrders, resetStuckOutboxOrders } from '../outbox/orderStore';
import { flushStockChecks } from '../outbox/stockChecks';
import { flushTradePhotos } from '../outbox/tradePhotos';
import { flushTradeVisits } from '../outbox/tradeVisits';
import { canKeepWindowsApart } from '../outbox/whileAlone';
import { pruneQueryCache } from '../store/queryCache';

/** Decides when the device sends what it kept: every few minutes and whenever sending may have become possible. */
export type SyncTask = () => Promise<unknown>;

const CYCLE_INTERVAL_MS = 5 * 60_000;
const REQUEST_DELAY_MS = 1_500;
/** Entries count as due, or as left behind, only after their time. */
const RETRY_MARGIN_MS = 100;
const HOUSEKEEPING_INTERVAL_MS = 24 * 60 * 60_000;

const tasks = new Map<string, SyncTask>();
let isRunning = false;
let isStarted = false;
let requestTimer: ReturnType<typeof setTimeout> | undefined;
let lastHousekeepingAt = 0;
let retryTimer: ReturnType<typeof setTimeout> | undefined;

/** Replaces a task of the same name. The returned function removes this task and no later one. */
export function registerSyncTask(name: string, task: SyncTask): () => void {
  tasks.set(name, task);
  return () => {
    if (tasks.get(name) === task) tasks.delete(name);
  };
}

/** A burst of requests gives one cycle, a moment after the last of them. */
export function requestSync(reason: string): void {
  clearTimeout(requestTimer);
  requestTimer = setTimeout(() => void runSyncCycle(reason), REQUEST_DELAY_MS);
}

/** Each step on its own: a failing one must not keep the others from sending. */
async function attempt<T>(step: () => Promise<T>, failureText: string): Promise<T | undefined> {
  try {
    return await step();
  } catch (error) {
    console.warn(failureText, error);
    return undefined;
  }
}

export async function runSyncCycle(reason: string): Promise<void> {
  if (isRunning || !isNavigatorOnline() || !getConnectionState().isEffectivelyOnline) return;
  isRunning = true;
  const startedAt = Date.now();
  try {
    // The flushes below do this too, and say so when it fails.
    await resetStuckOutboxOrders().catch(() => 0);
    await resetStuckMutations().catch(() => 0);

    const orders = await attempt(flushOrderOutbox, '[syncScheduler] flush do outbox falhou:');
    const writes = await attempt(replayMutationQueue, '[syncScheduler] fila genérica falhou:');
    const visits = await attempt(flushTradeVisits, '[syncScheduler] visitas de trade falharam:');
    // After the visits, whose blocks they belong to.
    await attempt(flushTradePhotos, '[syncScheduler] fotos de trade falharam:');
    await attempt(flushStockChecks, '[syncScheduler] contagens de estoque falharam:');
    for (const [name, task] of [...tasks]) {
      await attempt(task, `[syncScheduler] tarefa ${name} falhou:`);
    }
    await keepHouse();

    const [ordersSent, writesSent, visitsSent] = [orders?.sent ?? 0, writes?.synced ?? 0, visits?.sent ?? 0];
    if (ordersSent + writesSent + visitsSent > 0) {
      console.info(
        `[syncScheduler] ciclo (${reason}): ${ordersSent} pedido(s), ${writesSent} operação(ões), ${visitsSent} visita(s) de trade`,
      );
    }
  } finally {
    isRunning = false;
    await attempt(() => comeBackForRest(startedAt), '[syncScheduler] próxima tentativa não marcada:');
  }
}

/**
 * What failed, was cut off by a closed app or was saved during a long cycle would otherwise wait for the next
 * regular one. That is the
 * safe way where nothing keeps windows apart: all would come back at the same moment and overtake each other.
 */
async function comeBackForRest(cycleStartedAt: number): Promise<void> {
  if (!canKeepWindowsApart()) return;
  // One that the catalog's download began may still fail.
  await endOfOrderFlush();
  const time = await nextAttemptAt(cycleStartedAt);
  clearTimeout(retryTimer);
  if (time !== null)
    retryTimer = setTimeout(
      () => void runSyncCycle('nova tentativa'),
      Math.max(0, time - Date.now()) + RETRY_MARGIN_MS,
    );
}

async function keepHouse(): Promise<void> {
  const now = Date.now();
  if (now - lastHousekeepingAt <= HOUSEKEEPING_INTERVAL_MS) return;
  lastHousekeepingAt = now;
  // Only old copies are removed here; what fails is tried again tomorrow.
  await Promise.allSettled([purgeSentOutboxOrders(), pruneQueryCache()]);
}

/** Once, at the start of the app; lives as long as the page. */
export function startSyncScheduler(): void {
  if (isStarted || typeof window === 'undefined') return;
  isStarted = true;

  setInterval(() => void runSyncCycle('timer'), CYCLE_INTERVAL_MS);
  window.addEventListener('online', () => requestSync('evento online'));
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') requestSync('app em primeiro plano');
  });

  let wasOnline = getConnectionState().isEffectivelyOnline;
  subscribeConnectionState(({ isEffectivelyOnline }) => {
    if (isEffectivelyOnline && !wasOnline) requestSync('conexão recuperada');
    wasOnline = isEffectivelyOnline;
  });
  // What waited for its owner to come back goes out at once.
  supabase.auth.onAuthStateChange((event) => {
    if (event === 'SIGNED_IN') requestSync('entrada');
  });
  if (isNativeApp()) onNativeResume(() => requestSync('app retomado'));
  followBackgroundWorker();

  requestSync('boot');
}

type SyncRegistration = ServiceWorkerRegistration & { sync?: { register: (tag: string) => Promise<void> } };

/** For a worker that handles background synchronisation: it tells the open pages to send. */
function followBackgroundWorker(): void {
  const worker = navigator.serviceWorker;
  if (!worker) return;
  worker.addEventListener('message', (event) => {
    if (event.data?.type === 'SYNC_NOW') requestSync('background sync');
  });
  worker.ready
    .then((registration) => (registration as SyncRegistration).sync?.register('korvalo-outbox'))
    .catch(() => {
      // Only a further trigger; the timer and the events above remain.
    });
}
