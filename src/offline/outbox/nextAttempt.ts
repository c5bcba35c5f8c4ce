import { listDueMutations } from './mutationQueue';
import { listAllOutboxOrders } from './orderOutbox';

/** When the first of the writes that failed may be tried again; null while none waits. */
export async function nextAttemptAt(now = Date.now()): Promise<number | null> {
  const entries = [...(await listAllOutboxOrders()), ...(await listDueMutations(true))];
  const times = entries.map((entry) => entry.nextAttemptAt ?? 0).filter((time) => time > now);
  return times.length > 0 ? Math.min(...times) : null;
}
