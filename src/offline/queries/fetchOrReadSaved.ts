import { isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';
import { lastChangeTo } from '@/backend/queries';
import { errorMessageOf } from '@/shared/errors';
import { isOfflineNow } from '../connection/monitor';
import { isCatalogReadyForCurrentScope } from '../store/catalogReadiness';
import { catalogAnsweredAt, findLateAnswer, readingUnderWay, takeLateAnswer } from './reading';

/** The customer is waiting, and the device knows the answer as it was a few hours ago at most. */
const PATIENCE_MS = 5_000;

/** Told by `readSaved` when the server gave what it answers with; otherwise the age of the catalog counts. */
export type TellAge = (savedAt: number) => void;

/**
 * Asks the backend; without a network the device answers. It does so, too, where the line breaks before the app
 * knows of it or stays silent, provided that the device holds something to answer with. A refusal is passed on.
 * The query that reads takes over the age of the copy, and the server's answer as soon as it comes after all.
 */
export async function fetchOrReadSaved<T>(
  fetchOnline: () => PromiseLike<T>,
  readSaved: (tellAge: TellAge) => PromiseLike<T> | T,
  isSaved: () => boolean = isCatalogReadyForCurrentScope,
  patienceMs = PATIENCE_MS,
): Promise<T> {
  const reading = readingUnderWay();
  const place = reading ? reading.asked++ : 0;
  const answerFromDevice = async () => {
    let savedAt: number | null = null;
    const answer = await readSaved((at) => {
      savedAt = at;
    });
    // Made of several reads, a result is as old as the oldest.
    if (reading) reading.savedAt = Math.min(reading.savedAt ?? Infinity, savedAt ?? catalogAnsweredAt());
    return answer;
  };
  const late = reading && findLateAnswer(reading, place, lastChangeTo(reading.query));
  if (late) return late.answer as T;
  if (isOfflineNow()) return answerFromDevice();
  if (!isSaved()) return fetchOnline();

  const askedAt = Date.now();
  const asked = Promise.resolve(fetchOnline());
  try {
    return await withNetworkTimeout(asked, patienceMs);
  } catch (error) {
    if (!isNetworkErrorMessage(errorMessageOf(error))) throw error;
    const comeLate = (answer: T) => {
      // A change begins its reads in the same millisecond.
      if (reading && lastChangeTo(reading.query) <= askedAt) takeLateAnswer(reading, place, answer);
    };
    asked.then(comeLate, () => {});
    return answerFromDevice().catch((missing) =>
      // What the device lacks is worth any wait: the line may already have carried half of it.
      asked.catch((failure) => {
        const isRefusal = !isNetworkErrorMessage(errorMessageOf(failure));
        throw isRefusal ? failure : new Error(errorMessageOf(missing), { cause: failure });
      }),
    );
  }
}
