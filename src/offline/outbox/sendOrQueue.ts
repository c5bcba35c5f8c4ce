import { isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';
import { errorMessageOf } from '@/shared/errors';
import { isOfflineNow, subscribeConnectionState } from '../connection/monitor';

/** Somebody waits to go on to the next thing, and the write is as safe on the device. */
const PATIENCE_MS = 5_000;

/** Fails as soon as the connection monitor gives the network up, which may be long before the request ends. */
function whileOnline<T>(work: Promise<T>): Promise<T> {
  return new Promise<T>((resolve, reject) => {
    const stop = subscribeConnectionState(({ isEffectivelyOnline }) => {
      if (!isEffectivelyOnline) reject(new Error('Failed to fetch: offline'));
    });
    work.then(resolve, reject).finally(stop);
  });
}

/**
 * Writes to the backend; without a network, or where the line breaks or stays silent before the app knows of it,
 * the device keeps the write and sends it later. What was sent may have arrived all the same: both ways need the
 * same id. `givenUp` ends what is still on its way then. A refusal is passed on.
 */
export async function sendOrQueue<T>(
  isOnline: boolean,
  send: (givenUp: AbortSignal) => PromiseLike<T>,
  queue: (wasTried: boolean) => Promise<T>,
): Promise<T> {
  if (!isOnline || isOfflineNow()) return queue(false);
  const attempt = new AbortController();
  try {
    return await whileOnline(withNetworkTimeout(send(attempt.signal), PATIENCE_MS));
  } catch (error) {
    if (!isNetworkErrorMessage(errorMessageOf(error))) throw error;
    attempt.abort();
    return queue(true);
  }
}
