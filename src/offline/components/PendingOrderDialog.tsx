/*
 * Shows one order from the outbox and lets the user send it again. The outer component turns a
 * null entry into nothing; the inner one looks the order up again in the live outbox list, so its
 * status, retry count and last error follow each attempt. A successful resend closes the dialog,
 * while a failure leaves it open with a notice.
 */
import { Button, Group, Table } from '@mantine/core';
import { IconSend } from '@tabler/icons-react';
import { Fragment, useState } from 'react';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { formatDateTime } from '@/shared/dates';
import { explainFailure } from '@/shared/errors';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { formatPercent } from '@/shared/numbers';
import { useOnlineStatus } from '../connection/useOnlineStatus';
import { retryOutboxOrder } from '../outbox/orderOutbox';
import { usePendingOrders } from '../outbox/usePendingOrders';
import { isDraftOrder, netValueOf, type OrderOutboxEntry, orderStatusWords } from '../rules/storedRecords';
import styles from './PendingOrders.module.css';

/**
 * The entry doubles as the open state: null means closed.
 */
type Props = { entry: OrderOutboxEntry | null; onClose: () => void };

export function PendingOrderDialog({ entry, onClose }: Props) {
  // The hooks live in OrderDetails, so this early return breaks no hook order, and closing the
  // dialog discards the sending flag.
  if (!entry) return null;
  return (
    <PlainDialog
      opened
      onClose={onClose}
      title={`Pedido pendente — ${entry.numeroLocal}`}
      size="lg"
      fillsPhone
      classNames={{ content: styles.dialog }}
    >
      <OrderDetails entry={entry} onClose={onClose} />
    </PlainDialog>
  );
}

/**
 * Item values arrive untyped. Number('12.5') gives 12.5, while undefined or text such as 'abc'
 * gives NaN, which falls back to 0 so that the table shows an amount in each case.
 */
const amount = (value: unknown) => formatMoney(Number(value) || 0);

/**
 * The intersection narrows entry to non-null, as the caller has already checked it.
 */
function OrderDetails({ entry: opened, onClose }: Props & { entry: OrderOutboxEntry }) {
  // Each attempt, made here or by the scheduler, changes what stands below.
  const { orders, names } = usePendingOrders();
  // Once the order has left the list, for example after being sent, the entry the dialog was
  // opened with keeps the content in place.
  const entry = orders.find(({ id }) => id === opened.id) ?? opened;
  const { isOnline } = useOnlineStatus();
  const isPhone = useIsPhone();
  const [isSending, setIsSending] = useState(false);

  const resend = async () => {
    // The button is disabled offline too; this check covers a click handled before that shows. The
    // returned value is not used, return just ends the handler.
    if (!isOnline) return notice.error('Sem conexão para enviar');
    setIsSending(true);
    try {
      // Failure can come back in two ways: an outcome with ok false, which may carry an error to
      // explain, or an exception, which gets the general text from the catch.
      const outcome = await retryOutboxOrder(entry.id);
      // Returning here still runs the finally block, so the button becomes usable again and the
      // dialog stays open for another try.
      if (!outcome.ok)
        return notice.error(outcome.error ? explainFailure(outcome.error) : 'Falha ao enviar pedido');
      // This entry is the one captured when the button was clicked, so the number is still at hand
      // after the order has left the outbox.
      notice.success(`Pedido ${entry.numeroLocal} enviado`);
      onClose();
    } catch {
      notice.error('Falha ao enviar pedido');
    } finally {
      // Runs on success, refusal and exception alike; without it a failed attempt would leave the
      // button disabled.
      setIsSending(false);
    }
  };

  return (
    <>
      <dl className={styles.summary}>
        <dt>Cliente:</dt>
        <dd>{names.customerOf(entry)}</dd>
        <dt>Criado em:</dt>
        <dd>{formatDateTime(entry.createdAt)}</dd>
        <dt>Tipo:</dt>
        <dd>{isDraftOrder(entry) ? 'Rascunho: chega ao escritório como rascunho' : 'Pedido'}</dd>
        <dt>Status:</dt>
        <dd>
          {orderStatusWords[entry.status]}
          {entry.retries > 0 && ` · ${entry.retries} tentativa(s)`}
        </dd>
        {entry.lastError && (
          <>
            <dt>Erro:</dt>
            <dd className={styles.failure}>{explainFailure(entry.lastError)}</dd>
          </>
        )}
        <dt>Total:</dt>
        <dd>
          <strong>{amount(netValueOf(entry))}</strong>
        </dd>
        <dt>Itens:</dt>
        <dd>{entry.itens.length}</dd>
      </dl>
      <Table.ScrollContainer minWidth={300} mah="45dvh" className={styles.items}>
        <Table stickyHeader horizontalSpacing={isPhone ? 5 : 'xs'} style={{ whiteSpace: 'nowrap' }}>
          <Table.Thead>
            <Table.Tr>
              <Table.Th>Cód.</Table.Th>
              <Table.Th ta="right">Qtde</Table.Th>
              <Table.Th ta="right">Preço</Table.Th>
              <Table.Th ta="right">Desc.</Table.Th>
              <Table.Th ta="right">Total</Table.Th>
            </Table.Tr>
          </Table.Thead>
          <Table.Tbody>
            {entry.itens.map((item, index) => (
              <Fragment key={index}>
                <Table.Tr className={styles.product}>
                  <Table.Td colSpan={5}>{names.productOf(item).nome}</Table.Td>
                </Table.Tr>
                <Table.Tr>
                  <Table.Td className={styles.code}>{names.productOf(item).codigo}</Table.Td>
                  <Table.Td ta="right">{Number(item.quantidade) || 0}</Table.Td>
                  <Table.Td ta="right">{amount(item.preco_unitario)}</Table.Td>
                  <Table.Td ta="right">{formatPercent(Number(item.percentual_desconto) || 0)}</Table.Td>
                  <Table.Td ta="right">{amount(item.valor_total)}</Table.Td>
                </Table.Tr>
              </Fragment>
            ))}
          </Table.Tbody>
        </Table>
      </Table.ScrollContainer>
      <Group justify="flex-end" mt="md" gap="sm">
        <Button variant="default" onClick={onClose}>
          Fechar
        </Button>
        <Button
          onClick={resend}
          disabled={!isOnline || isSending}
          leftSection={<IconSend size={18} className={isSending ? styles.pulsing : undefined} aria-hidden />}
        >
          {isSending ? 'Enviando…' : 'Reenviar este pedido'}
        </Button>
      </Group>
    </>
  );
}
