import { useState } from 'react';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { useOnlineStatus } from '../connection/useOnlineStatus';
import { discardUnsentOrder, flushOrderOutbox } from '../outbox/orderOutbox';
import type { OrderOutboxEntry } from '../rules/storedRecords';

/** What can be done with orders that wait on the device, wherever they are listed. */

/** False when the user would rather keep it, or it has gone out meanwhile. */
export async function discardPendingOrder(entry: OrderOutboxEntry): Promise<boolean> {
  const isSure = await confirmAction({
    title: `Descartar ${entry.numeroLocal}`,
    message: 'Descartar este pedido pendente? Os dados serão perdidos.',
    confirmLabel: 'Descartar',
    danger: true,
  });
  if (!isSure) return false;
  try {
    await discardUnsentOrder(entry.id);
    return true;
  } catch (error) {
    notice.error(errorMessageOf(error));
    return false;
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
      if (sent > 0) {
        notice.success(`${sent} pedido(s) enviado(s)`);
      }
      if (failed > 0) notice.error(`${failed} pedido(s) falharam`);
      await refresh();
    } finally {
      setIsSending(false);
    }
  };
  return { sendAll, isSending, isOnline };
}
