/*
 * Shows the receipt of one order, found by the id in the address: a summary first, then the items.
 * An order that is split gets a box for each suborder, with its own status and subtotal; any other
 * gets a single box with all items.
 */
import { Stack } from '@mantine/core';
import { IconReceipt } from '@tabler/icons-react';
import { useParams } from 'react-router';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { formatMoney } from '@/shared/money';
import { isSplitOrder, orderCharges, orderOrigins } from '../../rules/orders';
import { LojaLayout, StoreOfAddress } from '../components/LojaLayout';
import { OrderStatusIcon, OrderStatusPill } from '../components/OrderStatus';
import styles from '../components/Storefront.module.css';
import { useLojaOrder } from '../data/store';

type Line = { id: string; nome_produto: string; quantidade: number; subtotal: number };

/**
 * Amounts are taken from the order's rows and not multiplied out here. There is no wrapper around
 * the lines, so the caller supplies the box.
 */
const Lines = ({ lines }: { lines: readonly Line[] }) =>
  lines.map(({ id, nome_produto, quantidade, subtotal }) => (
    <div key={id} className={styles.spread}>
      <span>
        {nome_produto}
        <span className={parts.quiet} style={{ display: 'block' }}>
          Qtd: {quantidade}
        </span>
      </span>
      <span>{formatMoney(subtotal)}</span>
    </div>
  ));

function OrderView({ id }: { id: string }) {
  const query = useLojaOrder(id);
  return (
    <QueryState query={query} loading={<PageSpinner label="Carregando..." />}>
      {(order) => {
        // A query that succeeds without finding an order ends here, with a message in place of the
        // receipt.
        if (!order) return <MessageCard icon={IconReceipt} title="Pedido não encontrado." />;
        // Decides the layout and also hides the overall status pill, since each suborder has its
        // own. Items are placed by `subpedido_id`, so one that matches no suborder would not be
        // listed. An origin without a label is shown by its raw value.
        const isSplit = isSplitOrder(order);
        // Each charge gets a row only above zero. The row names double as React keys and must stay
        // distinct. The order number shown is the first 8 characters of the id in capitals, so
        // `a1b2c3d4-…` reads `A1B2C3D4`.
        const { fee, discount } = orderCharges(order);
        return (
          <Stack gap="md">
            <div className={styles.received}>
              <OrderStatusIcon status={order.status} size={30} />
              <h1>Pedido recebido!</h1>
              {!isSplit && <OrderStatusPill status={order.status} />}
            </div>
            <div className={styles.box}>
              {[
                ['Pedido', order.id.slice(0, 8).toUpperCase()],
                ['Cliente', order.cliente_nome],
                ...(fee > 0 ? [['Taxa de entrega', formatMoney(fee)]] : []),
                ...(discount > 0 ? [['Desconto (cupom)', `-${formatMoney(discount)}`]] : []),
                ['Total', formatMoney(order.total)],
              ].map(([name, value]) => (
                <div key={name} className={styles.spread}>
                  <span>{name}</span>
                  <strong>{value}</strong>
                </div>
              ))}
            </div>
            {isSplit ? (
              order.vitrine_subpedidos.map((part) => (
                <section key={part.id} className={styles.box}>
                  <div className={styles.spread}>
                    <span className={parts.line}>
                      <OrderStatusIcon status={part.status} size={18} />
                      <strong>
                        {orderOrigins[part.origem as keyof typeof orderOrigins]?.label ?? part.origem}
                      </strong>
                    </span>
                    <OrderStatusPill status={part.status} />
                  </div>
                  <Lines
                    lines={order.vitrine_itens_pedido.filter(({ subpedido_id }) => subpedido_id === part.id)}
                  />
                  <div className={styles.spread}>
                    <strong>Subtotal</strong>
                    <strong>{formatMoney(part.subtotal)}</strong>
                  </div>
                </section>
              ))
            ) : (
              <div className={styles.box}>
                <Lines lines={order.vitrine_itens_pedido} />
              </div>
            )}
          </Stack>
        );
      }}
    </QueryState>
  );
}

export function LojaOrderPage() {
  // The route supplies this parameter; the default satisfies its type, which allows undefined.
  const { pedidoId = '' } = useParams();
  return (
    <StoreOfAddress>
      {(store) => (
        <LojaLayout store={store} narrow>
          <OrderView id={pedidoId} />
        </LojaLayout>
      )}
    </StoreOfAddress>
  );
}
