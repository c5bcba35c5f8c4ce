/*
 * Lists the orders waiting in this device's outbox and lets the user send them all, look at one or
 * discard it. The entries come from usePendingOrders, and its refresh is handed to sending and
 * discarding and called when the details close, so the list is read again after whatever may have
 * changed it. A single order in error turns the whole card to its failure look. The section
 * disappears with the last entry, while the dialog stands outside of it.
 */
import { ActionIcon, Button } from '@mantine/core';
import {
  IconAlertTriangle,
  IconChevronDown,
  IconChevronUp,
  IconEye,
  IconRefresh,
  IconTrash,
} from '@tabler/icons-react';
import { useState } from 'react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PendingOrderDialog } from '@/offline/components/PendingOrderDialog';
import { discardPendingOrder, useSendPendingOrders } from '@/offline/components/pendingOrderActions';
import { usePendingOrders } from '@/offline/outbox/usePendingOrders';
import {
  netValueOf,
  type OrderOutboxEntry,
  orderKindWord,
  orderStatusWords,
} from '@/offline/rules/storedRecords';
import { formatDateTime } from '@/shared/dates';
import { explainFailure } from '@/shared/errors';
import { formatMoney } from '@/shared/money';
import styles from './orders.module.css';

/** Orders taken on this device that the backend does not have yet; nothing at all while there are none. */
export function PendingOrdersOutboxCard() {
  // The same refresh goes to all who can change the outbox; an action added here needs it too, or
  // the card may go on showing an entry that is gone.
  const { orders, names, refresh } = usePendingOrders();
  // The button is off both without a network and while a sending runs, so a second tap does not
  // start another one.
  const { sendAll, isSending, isOnline } = useSendPendingOrders(refresh);
  // Starts unfolded, so that waiting orders are seen without a tap. Folding hides the entries
  // only; the count, the failures and the button for sending stay visible.
  const [isOpen, setIsOpen] = useState(true);
  // Holds the entry as it was when its details were opened, not a live view of the list. The
  // dialog therefore keeps its content even if a sending meanwhile removes the entry from orders.
  const [shown, setShown] = useState<OrderOutboxEntry | null>(null);
  // Of three orders with one in error, the pill shows 3 in the danger tone, followed by '1 com
  // erro'. With none in error it shows 3 in the warning tone. The data-failed attribute is then
  // undefined, not false, so React leaves it out of the page.
  const failed = orders.filter(({ status }) => status === 'error').length;
  const Chevron = isOpen ? IconChevronUp : IconChevronDown;

  return (
    <>
      {orders.length > 0 && (
        <section className={styles.outbox} data-failed={failed > 0 || undefined}>
          <div className={styles.outboxHead}>
            <button
              type="button"
              className={styles.toggle}
              aria-expanded={isOpen}
              onClick={() => setIsOpen(!isOpen)}
            >
              {failed > 0 && <IconAlertTriangle size={18} className={styles.failure} aria-hidden />}
              Pedidos pendentes de envio
              <StatusPill
                size="sm"
                tone={failed > 0 ? 'danger' : 'warning'}
                label={orders.length.toString()}
              />
              {failed > 0 && <span className={styles.small}>· {failed} com erro</span>}
              <Chevron size={18} aria-hidden />
            </button>
            <Button
              variant="default"
              size="sm"
              disabled={!isOnline || isSending}
              onClick={sendAll}
              leftSection={
                <IconRefresh size={18} className={isSending ? styles.spinning : undefined} aria-hidden />
              }
            >
              Enviar todos
            </Button>
          </div>
          {isOpen && (
            <ul className={styles.entries}>
              {orders.map((entry) => (
                <li key={entry.id}>
                  <div className={styles.entry}>
                    <span className={styles.titleRow}>
                      <strong>{names.customerOf(entry)}</strong>
                      <StatusPill
                        size="sm"
                        tone={entry.status === 'error' ? 'danger' : 'neutral'}
                        label={orderStatusWords[entry.status]}
                      />
                    </span>
                    <span className={styles.small}>
                      <strong>{orderKindWord(entry)}</strong>{' '}
                      <span className={styles.mono}>{entry.numeroLocal}</span> ·{' '}
                      {formatDateTime(entry.createdAt)} · {entry.itens.length} item(ns) ·{' '}
                      {formatMoney(netValueOf(entry))}
                    </span>
                    {entry.lastError && (
                      <span className={styles.reason} title={entry.lastError}>
                        {explainFailure(entry.lastError)}
                      </span>
                    )}
                  </div>
                  <ActionIcon aria-label="Ver detalhes" title="Ver detalhes" onClick={() => setShown(entry)}>
                    <IconEye size={20} aria-hidden />
                  </ActionIcon>
                  <ActionIcon
                    color="red"
                    aria-label="Descartar"
                    title="Descartar"
                    onClick={() => discardPendingOrder(entry, refresh)}
                  >
                    <IconTrash size={20} aria-hidden />
                  </ActionIcon>
                </li>
              ))}
            </ul>
          )}
        </section>
      )}
      <PendingOrderDialog
        entry={shown}
        onClose={() => {
          setShown(null);
          // The dialog closes at once without waiting for the list, which is read again in case
          // the order was changed from there.
          void refresh();
        }}
      />
    </>
  );
}
