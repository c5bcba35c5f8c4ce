import { STUCK_AFTER_MS } from '@/shared/backoff';
import { listDueMutations } from './mutationQueue';
import { listAllOutboxOrders } from './orderStore';

/**
 * The earliest time after `since` at which something may be sent: a new order or write when it was saved, a failed
 * one after its pause, and one that a closed app left "being sent" once nobody can be sending it any more. Null
 * while there is none.
 */
export async function nextAttemptAt(since = Date.now()): Promise<number | null> {
  const orders = (await listAllOutboxOrders())
    .filter(({ status }) => status !== 'sent' && status !== 'dead')
    .map(({ status, nextAttemptAt, lastTryAt, createdAt }) =>
      status === 'syncing' ? (lastTryAt ?? createdAt) + STUCK_AFTER_MS : (nextAttemptAt ?? createdAt),
    );
  const writes = (await listDueMutations(true))
    .filter(({ status }) => status !== 'dead')
    .map(({ status, nextAttemptAt, claimedAt, timestamp }) =>
      status === 'syncing' ? (claimedAt ?? timestamp) + STUCK_AFTER_MS : (nextAttemptAt ?? timestamp),
    );
  const times = [...orders, ...writes].filter((time) => time > since);
  return times.length > 0 ? Math.min(...times) : null;
}
