import { Group, Text } from '@mantine/core';
import { IconChevronRight, IconReceiptOff } from '@tabler/icons-react';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate } from '@/shared/dates';
import { formatNumber } from '@/shared/numbers';
import { joinFilled } from '@/shared/text';
import { type PurchasedOrder, useHistoricoCompras } from '../data/clienteSaude';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  clienteId: string | null;
  clienteName?: string;
};

const statusLooks: Record<string, { label: string; tone: string }> = {
  draft: { label: 'Rascunho', tone: 'neutral' },
  pending: { label: 'Pendente', tone: 'warning' },
  approved: { label: 'Aprovado', tone: 'info' },
  processing: { label: 'Processando', tone: 'purple' },
  shipped: { label: 'Enviado', tone: 'info' },
  delivered: { label: 'Entregue', tone: 'success' },
  cancelled: { label: 'Cancelado', tone: 'danger' },
};

/** Unit prices may have a third decimal. */
const money = (value: number | null) => `R$ ${formatNumber(value ?? 0, 3, 2)}`;

const Status = ({ status }: { status: string }) => (
  <StatusPill size="sm" {...(statusLooks[status] ?? { label: status, tone: 'neutral' })} />
);

/** What a customer bought lately; a tap on an order shows what was in it. */
export function HistoricoComprasDialog({ open, onOpenChange, clienteId, clienteName }: Props) {
  const [chosen, setChosen] = useState<PurchasedOrder | null>(null);
  const history = useHistoricoCompras(clienteId, open);
  return (
    <>
      <ViewDialog
        opened={open}
        onClose={() => {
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
        { key: 'status', title: 'Status', cell: ({ status }) => <Status status={status} /> },
        { key: 'valor', title: 'Valor', align: 'right', cell: ({ valor_total }) => money(valor_total) },
        { key: 'itens', title: 'Itens', align: 'center', cell: ({ itens_pedido }) => itens_pedido.length },
        {
          key: 'abrir',
          title: '',
          width: 40,
          onPhone: 'hidden',
          cell: () => <IconChevronRight size={18} aria-hidden />,
        },
      ]}
    />
    <Group justify="space-between" mt="md">
      <Text size="sm" c="dimmed">
        {orders.length} pedido(s) encontrado(s)
      </Text>
      <strong>Total: {money(orders.reduce((sum, { valor_total }) => sum + (valor_total ?? 0), 0))}</strong>
    </Group>
  </>
);

function ItemsDialog({ order, onClose }: { order: PurchasedOrder | null; onClose: () => void }) {
  const items = order?.itens_pedido ?? [];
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
        <DataTable
          label="Itens do pedido"
          rows={items}
          rowKey={({ id }) => id}
          columns={[
            {
              key: 'produto',
              title: 'Produto',
              cell: ({ produto }) =>
                produto
                  ? `${produto.nome}${produto.codigo ? ` (${produto.codigo})` : ''}`
                  : 'Produto não encontrado',
            },
            {
              key: 'qtd',
              title: 'Qtd',
              align: 'right',
              cell: ({ quantidade, unidade }) => [formatNumber(quantidade, 3), unidade?.codigo].join(' '),
            },
            {
              key: 'preco',
              title: 'Preço Un.',
              align: 'right',
              cell: ({ preco_unitario }) => money(preco_unitario),
            },
            {
              key: 'total',
              title: 'Total',
              align: 'right',
              cell: (item) => money(item.valor_total || item.quantidade * (item.preco_unitario ?? 0)),
            },
          ]}
        />
      )}
      {order && (
        <Group justify="space-between" mt="md">
          <Group gap="sm">
            <Status status={order.status} />
            <Text size="sm" c="dimmed">
              {items.length} item(ns)
            </Text>
          </Group>
          <strong>Total: {money(order.valor_total)}</strong>
        </Group>
      )}
    </ViewDialog>
  );
}
