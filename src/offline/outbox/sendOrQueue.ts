import { isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';
import { errorMessageOf } from '@/shared/errors';

/**
 * Writes to the backend; without a network, or where the line breaks or stays silent before the app knows of it,
 * the device keeps the write and sends it later. What was sent may have arrived all the same: both ways need the
 * same id. A refusal is passed on.
 */
export async function sendOrQueue<T>(
  isOnline: boolean,
  send: () => PromiseLike<T>,
  queue: () => Promise<T>,
): Promise<T> {
  if (!isOnline) return queue();
  try {
    return await withNetworkTimeout(send());
  } catch (error) {
    if (!isNetworkErrorMessage(errorMessageOf(error))) throw error;
    return queue();
  }
}
