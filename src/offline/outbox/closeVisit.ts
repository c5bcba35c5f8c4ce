import { supabase } from '@/backend/client';
import { isNetworkErrorMessage } from '@/backend/network';
import { changeRows } from '@/backend/rowWrites';
import { errorMessageOf } from '@/shared/errors';
import type { RoteiroUpdate } from '../rules/storedRecords';
import { enqueueMutation } from './mutationQueue';
import { requestAs } from './requestAs';
import type { Sender } from './sender';
import { rememberSentWrites } from './sentWrites';

/**
 * Marks the visit on which an order was taken as done. The order is safe whatever becomes of it: where the line
 * breaks, the change waits in the queue of writes.
 */
export async function closeVisit(
  { id, latitude, longitude }: RoteiroUpdate,
  orderId: string | null,
  sender: Sender,
  tenantId: string | null,
  /** When the order was taken, which may be hours ago. */
  moment = new Date(),
): Promise<void> {
  const done = {
    status: 'realizada',
    data_visita: moment.toISOString(),
    ...(orderId && { pedido_id: orderId }),
    // Without a position the one of the arrival stays.
    ...(latitude !== null && longitude !== null && { latitude, longitude }),
  };
  let reason: string;
  try {
    await changeRows(
      requestAs(sender, supabase.from('roteiros_visita').update(done).eq('id', id).select('id')),
      1,
      'nenhuma linha afetada (RLS ou visita inexistente)',
    );
    return rememberSentWrites([{ type: 'update', table: 'roteiros_visita', data: { id, ...done } }]);
  } catch (failure) {
    reason = errorMessageOf(failure);
  }
  console.warn(`[pedidoOutbox] A visita ${id} não foi fechada:`, reason);
  if (!isNetworkErrorMessage(reason)) return;
  const author = { userId: sender.userId, tenantId };
  await enqueueMutation({ type: 'update', table: 'roteiros_visita', data: { id, ...done } }, author);
}
