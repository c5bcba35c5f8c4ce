/*
 * Shows a customer's recent orders in one dialog and the items of a chosen order in a second one.
 * The outer component owns the choice: a click on a row stores the whole order, which opens the
 * items dialog, and closing that dialog sets it back to null. Orders arrive with their items
 * nested, so the second dialog needs no query of its own. Order values in both dialogs go through
 * `orderNetValue`, so they agree with each other.
 */
import { Group, Text } from '@mantine/core';
import { IconChevronRight, IconReceiptOff } from '@tabler/icons-react';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { InfoMark } from '@/kit/marks/InfoMark';
import { formatDate } from '@/shared/dates';
import { orderNetValue } from '@/shared/orderFigures';
import { salesCounted } from '@/shared/salesCounted';
import { joinFilled } from '@/shared/text';
import { MOST_ORDERS, type PurchasedOrder, useHistoricoCompras } from '../data/clienteSaude';
import { OrderStatusPill, PurchasedItems, purchaseMoney } from './PurchasedItems';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /**
   * With null the query stays off, and the dialog shows the empty message directly instead of a
   * query state.
   */
  clienteId: string | null;
  clienteName?: string;
};

/** What a customer bought lately; a tap on an order shows what was in it. */
export function HistoricoComprasDialog({ open, onOpenChange, clienteId, clienteName }: Props) {
  // Holds the order itself and not its id; null means that the items dialog is closed.
  const [chosen, setChosen] = useState<PurchasedOrder | null>(null);
  // Passing `open` delays the request until somebody looks at the history.
  const history = useHistoricoCompras(clienteId, open);
  return (
    <>
      <ViewDialog
        opened={open}
        onClose={() => {
          // The items dialog is a sibling that depends on `chosen` alone, so without this it could
          // stay open after the history closes.
          setChosen(null);
          onOpenChange(false);
        }}
        title={joinFilled(['Histórico de Compras', clienteName], ' — ')}
      >
        {clienteId ? (
          <QueryState
            query={history}
            empty={{ icon: IconReceiptOff, title: 'Nenhum pedido encontrado para este cliente.' }}
          >
            {(orders) => <Orders orders={orders} onChoose={setChosen} />}
          </QueryState>
        ) : (
          <MessageCard icon={IconReceiptOff} title="Nenhum pedido encontrado para este cliente." />
        )}
      </ViewDialog>
      <ItemsDialog order={chosen} onClose={() => setChosen(null)} />
    </>
  );
}

type OrdersProps = { orders: readonly PurchasedOrder[]; onChoose: (order: PurchasedOrder) => void };

/**
 * The total adds up the listed orders only, not all that the customer ever bought. The "most
 * recent" hint appears when the list reaches `MOST_ORDERS`; a customer with exactly that many
 * orders gets it too, since the query can't tell the difference.
 */
const Orders = ({ orders, onChoose }: OrdersProps) => (
  <>
    <DataTable
      label="Pedidos do cliente"
      rows={orders}
      rowKey={({ id }) => id}
      onRowClick={onChoose}
      columns={[
        { key: 'numero', title: 'Pedido', cell: ({ numero }) => numero ?? '—' },
        { key: 'data', title: 'Data', cell: ({ data_pedido }) => formatDate(data_pedido) || '—' },
        { key: 'status', title: 'Status', cell: ({ status }) => <OrderStatusPill status={status} /> },
        {
          key: 'valor',
          title: 'Valor',
          align: 'right',
          // The same function feeds the sum below, so the column adds up to the total.
          cell: (order) => purchaseMoney(orderNetValue(order)),
        },
        { key: 'itens', title: 'Itens', align: 'center', cell: ({ itens_pedido }) => itens_pedido.length },
        {
          key: 'abrir',
          title: '',
          width: 40,
          onPhone: 'hidden',
          // Only a visual hint, hidden on phones; the click belongs to the whole row.
          cell: () => <IconChevronRight size={18} aria-hidden />,
        },
      ]}
    />
    <Group justify="space-between" mt="md">
      <Text size="sm" c="dimmed">
        {orders.length} pedido(s) encontrado(s){orders.length === MOST_ORDERS && ', os mais recentes'}
      </Text>
      <strong>
        Total: {purchaseMoney(orders.reduce((sum, order) => sum + orderNetValue(order), 0))}{' '}
        <InfoMark text={salesCounted.listed} />
      </strong>
    </Group>
  </>
);

/**
 * Stays mounted without an order, so the title and the items must cope with null.
 */
function ItemsDialog({ order, onClose }: { order: PurchasedOrder | null; onClose: () => void }) {
  const items = order?.itens_pedido ?? [];
  // May come out empty, in which case the title leaves out the dash as well.
  const date = formatDate(order?.data_pedido);
  return (
    <ViewDialog
      opened={order !== null}
      onClose={onClose}
      title={`Itens do Pedido ${order?.numero ?? ''}${date && ` — ${date}`}`}
    >
      {items.length === 0 ? (
        <MessageCard icon={IconReceiptOff} title="Nenhum item encontrado neste pedido." />
      ) : (
        <PurchasedItems items={items} />
      )}
      {order && (
        <Group justify="space-between" mt="md">
          <Group gap="sm">
            <OrderStatusPill status={order.status} />
            <Text size="sm" c="dimmed">
              {items.length} item(ns)
            </Text>
          </Group>
          <strong>Total: {purchaseMoney(orderNetValue(order))}</strong>
        </Group>
      )}
    </ViewDialog>
  );
}
