/*
 * Puts a button with the count of waiting orders on screen and opens a panel where they can be
 * sent together, looked at or discarded. The list, the names and the refresh function come from
 * one outbox hook at the top; rows get plain callbacks, and the panel head gets refresh for the
 * joint sending. Details open in a separate dialog, whose entry is held here and not in the
 * popover, so it outlives the panel.
 */
import { ActionIcon, Button, Loader, Popover } from '@mantine/core';
import { IconAlertTriangle, IconClock, IconEye, IconReceipt, IconSend, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import { formatDateTime } from '@/shared/dates';
import { explainFailure } from '@/shared/errors';
import { useLastOutboxFlush, usePendingOrders } from '../outbox/usePendingOrders';
import { type OrderOutboxEntry, orderKindWord } from '../rules/storedRecords';
import { formatElapsed } from '../rules/syncReports';
import { PendingOrderDialog } from './PendingOrderDialog';
import styles from './PendingOrders.module.css';
import { discardPendingOrder, useSendPendingOrders } from './pendingOrderActions';

/** The orders that wait on this device; nothing at all while there are none. */
export function PendingOrdersPopover() {
  const { orders, count, names, refresh } = usePendingOrders();
  // Controlled from here because the row actions must close the panel as well as clicks on the
  // trigger or outside it.
  const [opened, setOpened] = useState(false);
  const layer = usePopoverLayer();
  // The order in the details dialog, or null while that is closed. The dialog stands outside the
  // orders.length check below, so it can stay open after its order, the last one waiting, has left
  // the list.
  const [shown, setShown] = useState<OrderOutboxEntry | null>(null);

  const showDetails = (entry: OrderOutboxEntry) => {
    // The panel traps the focus, so it closes in the same update that opens the dialog; otherwise
    // both would claim the focus.
    setOpened(false);
    setShown(entry);
  };

  const discard = (entry: OrderOutboxEntry) => {
    // Closed first, so the panel is out of the way before the discard action begins. That action
    // receives refresh along with the entry, as it lives outside this component and has no access
    // to the list.
    setOpened(false);
    return discardPendingOrder(entry, refresh);
  };

  return (
    <>
      {orders.length > 0 && (
        <Popover
          {...layer}
          opened={opened}
          onChange={setOpened}
          position="top-start"
          width="min(23rem, 100vw - 1.5rem)"
          trapFocus
        >
          <Popover.Target>
            <button
              type="button"
              className={styles.trigger}
              onClick={() => setOpened(!opened)}
              aria-label={`Pedidos: ${count} aguardando envio`}
            >
              <IconReceipt size={20} aria-hidden />
              <span className={styles.triggerLabel}>Pedidos</span>
              <span className={styles.count}>{count}</span>
            </button>
          </Popover.Target>
          <Popover.Dropdown className={styles.panel}>
            <PanelHead count={count} refresh={refresh} />
            <ul className={styles.orders}>
              {orders.map((entry) => (
                <OrderRow
                  key={entry.id}
                  entry={entry}
                  customer={names.customerOf(entry)}
                  onDetails={() => showDetails(entry)}
                  onDiscard={() => discard(entry)}
                />
              ))}
            </ul>
          </Popover.Dropdown>
        </Popover>
      )}
      <PendingOrderDialog entry={shown} onClose={() => setShown(null)} />
    </>
  );
}

function PanelHead({ count, refresh }: { count: number; refresh: () => Promise<void> }) {
  // Takes the refresh of the parent, so sending acts on the same list the panel shows instead of a
  // second subscription.
  const { sendAll, isSending, isOnline } = useSendPendingOrders(refresh);
  // The line about the last flush is left out until there is one, and its failure part appears
  // only above zero: 3 sent and 1 failed reads "3 ok · 1 falha(s)", 3 sent and none failed just "3
  // ok".
  const lastFlush = useLastOutboxFlush();

  return (
    <div className={styles.head}>
      <div>
        <h2 className={styles.title}>Pedidos pendentes</h2>
        <p className={styles.quiet}>{count} aguardando envio</p>
        {lastFlush && (
          <p className={styles.quiet}>
            Último envio {formatElapsed(lastFlush.at)} · {lastFlush.sent} ok
            {lastFlush.failed > 0 && ` · ${lastFlush.failed} falha(s)`}
          </p>
        )}
      </div>
      <Button
        size="sm"
        className={styles.send}
        onClick={sendAll}
        disabled={!isOnline || isSending}
        leftSection={isSending ? <Loader size={16} /> : <IconSend size={16} aria-hidden />}
      >
        Enviar
      </Button>
    </div>
  );
}

/**
 * Three looks for the status: a spinner while sending, a warning triangle for "error" and "dead",
 * and a clock for whatever else, so a status added later would show as waiting.
 */
const statusIcon = (status: OrderOutboxEntry['status']) => {
  if (status === 'syncing') return <Loader size={18} />;
  const needsAttention = status === 'error' || status === 'dead';
  const Icon = needsAttention ? IconAlertTriangle : IconClock;
  return <Icon size={18} className={needsAttention ? styles.failure : styles.waiting} aria-hidden />;
};

/**
 * The customer name comes in ready-made, so a row needs no outbox hook of its own.
 */
type RowProps = { entry: OrderOutboxEntry; customer: string; onDetails: () => void; onDiscard: () => void };

/**
 * The row shows the explained failure and keeps the raw error text in the tooltip. The retry line
 * is hidden at 0, so an order not yet tried shows no count.
 */
function OrderRow({ entry, customer, onDetails, onDiscard }: RowProps) {
  return (
    <li className={styles.order}>
      {statusIcon(entry.status)}
      <div className={styles.orderText}>
        <span className={styles.customer}>{customer}</span>
        <span className={styles.quiet}>
          {orderKindWord(entry)} {entry.numeroLocal}
          <br />
          {formatDateTime(entry.createdAt)} · {entry.itens.length} item(ns)
        </span>
        {entry.lastError && (
          <span className={styles.reason} title={entry.lastError}>
            {explainFailure(entry.lastError)}
          </span>
        )}
        {entry.retries > 0 && <span className={styles.quiet}>Tentativas: {entry.retries}</span>}
      </div>
      <ActionIcon size={40} onClick={onDetails} aria-label="Ver detalhes" title="Ver detalhes">
        <IconEye size={20} aria-hidden />
      </ActionIcon>
      <ActionIcon size={40} onClick={onDiscard} aria-label="Descartar" title="Descartar" color="red">
        <IconTrash size={20} aria-hidden />
      </ActionIcon>
    </li>
  );
}
