import { STUCK_AFTER_MS } from '@/shared/backoff';
import { listDueMutations } from './mutationQueue';
import { listAllOutboxOrders } from './orderStore';

/**
 * The next time at which something may be sent again: a failed write after its pause, and one that a closed app
 * left "being sent" once nobody can be sending it any more. Null while there is neither.
 */
export async function nextAttemptAt(now = Date.now()): Promise<number | null> {
  const orders = (await listAllOutboxOrders()).map(({ status, nextAttemptAt, lastTryAt, createdAt }) =>
    status === 'syncing' ? (lastTryAt ?? createdAt) + STUCK_AFTER_MS : nextAttemptAt,
  );
  const writes = (await listDueMutations(true)).map(({ status, nextAttemptAt, claimedAt, timestamp }) =>
    status === 'syncing' ? (claimedAt ?? timestamp) + STUCK_AFTER_MS : nextAttemptAt,
  );
  const times = [...orders, ...writes].filter((time) => time != null).filter((time) => time > now);
  return times.length > 0 ? Math.min(...times) : null;
}
