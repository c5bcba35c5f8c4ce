import { notice } from '@/shared/notices';
import { countQueuedMutations, replayMutationQueue } from '../outbox/mutationQueue';
import { countPendingOutboxOrders, flushOrderOutbox } from '../outbox/orderOutbox';

export const hasWaitingWork = async () =>
  (await countQueuedMutations()) + (await countPendingOutboxOrders()) > 0;

/** For a user who asked for it, and so hears what became of it; the scheduler sends quietly. */
export async function sendWaitingWork(): Promise<void> {
  const orders = await flushOrderOutbox();
  if (orders.sent > 0) {
    notice.success(`${orders.sent} pedido(s) enviado(s) ao servidor`);
  }
  if (orders.failed > 0) notice.error(`${orders.failed} pedido(s) falharam — tentaremos novamente`);

  const writes = await replayMutationQueue();
  if (writes.synced > 0) {
    notice.success(`${writes.synced} operação(ões) sincronizada(s)`);
  }
  if (writes.failed > 0) notice.error(`${writes.failed} operação(ões) falharam na sincronização`);
}
