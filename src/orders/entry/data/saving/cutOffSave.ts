import { withNetworkTimeout } from '@/backend/network';
import { isOfflineNow } from '@/offline/connection/monitor';
import { closeVisit } from '@/offline/outbox/closeVisit';
import { listOutboxOrders } from '@/offline/outbox/orderOutbox';
import { findSender } from '@/offline/outbox/sender';
import { findArrivedOrder } from '@/offline/outbox/sendOrder';
import { refreshQueries } from '@/offline/queries/refreshQueries';
import { getOfflineScope } from '@/offline/store/offlineContext';

/** Somebody waits to write the next order. */
const LONGEST_LOOK_MS = 3_000;

/**
 * Whether a save got through although the app ended before saying so: offered as unsaved, such an order would be
 * changed a little and sent as a second one. `roteiroId` is the visit on which it was taken, still to be closed.
 */
export async function hasCutOffSaveArrived(key: string, roteiroId?: string | null): Promise<boolean> {
  if ((await listOutboxOrders()).some(({ idempotencyKey }) => idempotencyKey === key)) return true;
  const { userId, tenantId } = getOfflineScope();
  const sender = isOfflineNow() ? null : await findSender(userId);
  if (!sender) return false;
  const arrived = await withNetworkTimeout(findArrivedOrder(key, sender), LONGEST_LOOK_MS);
  if (arrived && roteiroId) {
    await closeVisit({ id: roteiroId, latitude: null, longitude: null }, arrived.id, sender, tenantId);
    refreshQueries('roteiros_visita');
  }
  return arrived !== null;
}
