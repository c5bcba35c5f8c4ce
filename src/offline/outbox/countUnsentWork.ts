/*
 * Adds up the unsent orders, writes, trade visits, photos and stock checks on this device, by
 * asking each outbox module for its own number.
 */
import { countQueuedMutations, listRefusedMutations } from './mutationQueue';
import { listUnsentOutboxOrders } from './orderOutbox';
import { countUnsyncedStockChecks } from './stockChecks';
import { countPendingTradePhotos } from './tradePhotos';
import { countUnsentTradeVisits } from './tradeVisits';

/** What of the user's work is on this device alone, in whatever state. */
export async function countUnsentWork(): Promise<number> {
  // `countQueuedMutations` leaves out refused writes, so they are added separately and none is
  // counted twice.
  const counts = await Promise.all([
    listUnsentOutboxOrders().then((orders) => orders.length),
    countQueuedMutations(),
    listRefusedMutations().then((writes) => writes.length),
    countUnsentTradeVisits(),
    countPendingTradePhotos(),
    countUnsyncedStockChecks(),
  ]);
  return counts.reduce((sum, count) => sum + count, 0);
}
