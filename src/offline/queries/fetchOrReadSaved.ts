import { isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';
import { errorMessageOf } from '@/shared/errors';
import { isOfflineNow } from '../connection/monitor';
import { isCatalogReadyForCurrentScope } from '../store/catalogReadiness';

/** The customer is waiting, and the device knows the answer as it was a few hours ago at most. */
const PATIENCE_MS = 5_000;

/**
 * Asks the backend; without a network the device answers. It does so, too, where the line breaks before the app
 * knows of it or stays silent, provided that the device holds something to answer with. A refusal is passed on.
 */
export async function fetchOrReadSaved<T>(
  fetchOnline: () => PromiseLike<T>,
  readSaved: () => PromiseLike<T> | T,
  isSaved: () => boolean = isCatalogReadyForCurrentScope,
): Promise<T> {
  if (isOfflineNow()) return readSaved();
  if (!isSaved()) return fetchOnline();
  try {
    return await withNetworkTimeout(fetchOnline(), PATIENCE_MS);
  } catch (error) {
    if (!isNetworkErrorMessage(errorMessageOf(error))) throw error;
    return readSaved();
  }
}
