/*
 * Shows a shop's orders as cards that open one at a time, and lets the owner move an order to
 * another status. An order is either handled whole or split into sub-orders. A whole one shows its
 * lines and one status field; a split one shows a section for each part, with that part's own
 * lines and status. The status field is the same in both cases and is told which table its id
 * belongs to.
 */
import { IconChevronDown, IconShoppingBag } from '@tabler/icons-react';
import { useId, useState } from 'react';
import { DataList } from '@/kit/lists/DataList';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageFrame } from '@/kit/page/PageFrame';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatDateTime } from '@/shared/dates';
import { formatMoneyPoint } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import {
  isSplitOrder,
  orderCharges,
  orderOrigins,
  orderStatus,
  orderStatusLook,
  paymentLabel,
  vitrineOrderFlow,
} from '../../rules/orders';
import { VitrineLayout } from '../components/VitrineLayout';
import { type ShopOrder, useSetOrderStatus, useShopOrders } from '../data/orders';
import styles from './VitrineOrdersPage.module.css';

export const VitrineOrdersPage = () => <VitrineLayout>{({ id }) => <Orders vitrineId={id} />}</VitrineLayout>;

function Orders({ vitrineId }: { vitrineId: string }) {
  const orders = useShopOrders(vitrineId);
  // A single id, so opening one card closes the one open before. Pressing the open card sets it
  // back to null.
  const [openId, setOpenId] = useState<string | null>(null);
  return (
    <PageFrame title="Pedidos B2C">
      <DataList
        query={orders}
        label="Pedidos"
        itemKey={({ id }) => id}
        estimatedHeight={112}
        empty={{
          icon: IconShoppingBag,
          title: 'Nenhum pedido recebido ainda',
          text: 'Os pedidos dos consumidores aparecerão aqui',
        }}
        renderItem={(order) => (
          <OrderCard
            order={order}
            isOpen={order.id === openId}
            onToggle={() => setOpenId(order.id === openId ? null : order.id)}
          />
        )}
      />
    </PageFrame>
  );
}

type CardProps = { order: ShopOrder; isOpen: boolean; onToggle: () => void };

function OrderCard({ order, isOpen, onToggle }: CardProps) {
  // Ties the button to its detail for screen readers. The detail's container stays in the page,
  // merely hidden, so `aria-controls` has an element to point to, while its content is mounted
  // only when the card is open.
  const detailId = useId();
  const { cliente_nome, cliente_telefone, cliente_endereco, cliente_bairro } = order;
  return (
    <article className={styles.card}>
      <button
        type="button"
        className={styles.head}
        aria-expanded={isOpen}
        aria-controls={detailId}
        onClick={onToggle}
      >
        <span className={styles.who}>
          <b>{cliente_nome}</b>
          <span>{cliente_telefone}</span>
          {cliente_endereco && <span>{joinFilled([cliente_endereco, cliente_bairro], ', ')}</span>}
        </span>
        <StatusMark status={order.status} />
        <IconChevronDown size={18} className={styles.arrow} aria-hidden />
      </button>
      <div className={`${parts.line} ${styles.sum}`} data-spread>
        <span className={parts.quiet}>{formatDateTime(order.created_at)}</span>
        <b>{formatMoneyPoint(order.total)}</b>
      </div>
      <div id={detailId} hidden={!isOpen}>
        {isOpen && <OrderDetail order={order} />}
      </div>
    </article>
  );
}

function StatusMark({ status }: { status: string | null }) {
  const { shop, tone } = orderStatusLook(status);
  return <StatusPill tone={tone} label={shop} />;
}

function OrderDetail({ order }: { order: ShopOrder }) {
  const { vitrine_itens_pedido: lines, vitrine_subpedidos: subOrders, observacoes } = order;
  // A charge of zero puts false into the joined list instead of a text, so neither "Taxa de
  // entrega" nor "Desconto" is written out with an amount of nothing.
  const { fee, discount } = orderCharges(order);
  return (
    <div className={styles.detail}>
      <p className={parts.quiet}>
        {joinFilled(
          [
            `Pagamento: ${paymentLabel(order.forma_pagamento)}`,
            fee > 0 && `Taxa de entrega: ${formatMoneyPoint(fee)}`,
            discount > 0 && `Desconto (cupom): ${formatMoneyPoint(discount)}`,
            observacoes,
          ],
          ' · ',
        )}
      </p>
      {isSplitOrder(order) ? (
        subOrders.map((sub) => {
          // Any origin other than 'distribuidor', null included, is shown as the retailer's part.
          const { label, tone } =
            sub.origem === 'distribuidor' ? orderOrigins.distribuidor : orderOrigins.varejista;
          // Lines are matched to their part by `subpedido_id`. Spreading `sub` passes its own id
          // and status, so a change here writes to the sub-order and not to the order around it.
          return (
            <section key={sub.id} className={styles.part} aria-label={label}>
              <div className={parts.toolbar}>
                <StatusPill tone={tone} label={label} />
                <StatusMark status={sub.status} />
                <b className={styles.amount}>{formatMoneyPoint(sub.subtotal)}</b>
              </div>
              <Lines lines={lines.filter(({ subpedido_id }) => subpedido_id === sub.id)} />
              <StatusField table="vitrine_subpedidos" {...sub} />
            </section>
          );
        })
      ) : (
        <>
          <Lines lines={lines} />
          <StatusField table="vitrine_pedidos" {...order} />
        </>
      )}
    </div>
  );
}

/**
 * The subtotal is printed as stored, not worked out again from quantity and unit price.
 */
const Lines = ({ lines }: { lines: ShopOrder['vitrine_itens_pedido'] }) => (
  <ul className={styles.lines}>
    {lines.map(({ id, nome_produto, quantidade, preco_unitario, subtotal }) => (
      <li key={id}>
        <span>{nome_produto}</span>
        <span>
          {quantidade} x {formatMoneyPoint(preco_unitario)} = {formatMoneyPoint(subtotal)}
        </span>
      </li>
    ))}
  </ul>
);

/**
 * The choices follow the order of the normal flow. Cancelling stands outside that flow, so it is
 * added last, with a label that names the action rather than the state.
 */
const statusOptions = [
  ...vitrineOrderFlow.map((value) => ({ value: value as string, label: orderStatusLook(value).shop })),
  { value: 'cancelado', label: 'Cancelar' },
];

type StatusProps = {
  /**
   * Must fit the id: the write finds its row by the two together.
   */
  table: 'vitrine_pedidos' | 'vitrine_subpedidos';
  id: string;
  status: string | null;
};

function StatusField({ table, id, status }: StatusProps) {
  const change = useSetOrderStatus();
  // While a write runs, the field shows the status just chosen. After that it shows the stored one
  // again, so a failed change falls back to the earlier status by itself.
  const shown = change.isPending ? change.variables.status : orderStatus(status);
  return (
    <SelectField
      label="Status"
      options={statusOptions}
      value={shown}
      onChange={(chosen) => {
        // An emptied field or the status already shown causes no write.
        if (chosen && chosen !== shown) change.mutate({ table, id, status: chosen });
      }}
    />
  );
}
