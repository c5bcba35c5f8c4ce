/*
 * Gives screens that list pending orders two actions: throwing one away and sending all of them.
 * Both change the outbox first and then call the caller's refresh, so the list is read again after
 * the change. The outcome reaches the user as notices.
 */
import { useState } from 'react';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { useOnlineStatus } from '../connection/useOnlineStatus';
import { discardUnsentOrder, flushOrderOutbox } from '../outbox/orderOutbox';
import { mayHaveArrived, type OrderOutboxEntry } from '../rules/storedRecords';

/** What can be done with orders that wait on the device, wherever they are listed. */

const DISCARD_QUESTION = 'Descartar este pedido pendente? Os dados serão perdidos.';

export async function discardPendingOrder(entry: OrderOutboxEntry, refresh: () => Promise<void>) {
  const isSure = await confirmAction({
    title: `Descartar ${entry.numeroLocal}`,
    message: mayHaveArrived(entry)
      ? `O envio ficou sem resposta: o pedido pode já ter chegado ao escritório, e descartar não o cancela lá. ${DISCARD_QUESTION}`
      : DISCARD_QUESTION,
    confirmLabel: 'Descartar',
    danger: true,
  });
  if (!isSure) return;
  try {
    const { isInDoubt } = await discardUnsentOrder(entry.id);
    await refresh();
    // The notice follows what the discard reports, not the check behind the question, which was
    // made before the user answered.
    if (!isInDoubt) return notice.info('Pedido descartado');
    notice.warning('Pedido descartado só neste aparelho', {
      description:
        'Ele pode ter chegado ao escritório. Com sinal, confira em Pedidos antes de digitá-lo de novo.',
      duration: 12_000,
    });
  } catch (error) {
    notice.error(errorMessageOf(error));
  }
}

export function useSendPendingOrders(refresh: () => Promise<void>) {
  const { isOnline } = useOnlineStatus();
  const [isSending, setIsSending] = useState(false);

  const sendAll = async () => {
    if (!isOnline) return notice.error('Sem conexão para enviar');
    setIsSending(true);
    try {
      const { sent, failed } = await flushOrderOutbox();
      // Both notices can appear: 2 sent and 1 failed shows a success and an error, while 0 and 0
      // shows neither.
      if (sent > 0) {
        notice.success(`${sent} pedido(s) enviado(s)`);
      }
      if (failed > 0) notice.error(`${failed} pedido(s) falharam`);
      await refresh();
    } finally {
      // Runs even if the flush or the refresh throws, else isSending would stay true; the error
      // itself goes on to the caller.
      setIsSending(false);
    }
  };
  return { sendAll, isSending, isOnline };
}
