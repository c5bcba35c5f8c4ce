/*
 * Shows the order history of one B2B client as a list of cards, with a dialog for the details and
 * a button that repeats an order. One client id feeds both the list query and the reorder hook. A
 * card keeps no state: it reports clicks through its callbacks, while the page holds the opened
 * order and learns from the hook which one is running. The lines of an order are requested when
 * its details mount inside the dialog, not along with the list.
 */
import { Button } from '@mantine/core';
import { IconClipboardList, IconRefresh } from '@tabler/icons-react';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataList } from '@/kit/lists/DataList';
import { QueryState } from '@/kit/lists/QueryState';
import { toneClass } from '@/kit/marks/tones';
import { formatDate, formatDayOfYear } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { PortalPage } from '../components/PortalPage';
import { useClienteId } from '../data/cliente';
import { type B2BOrder, useB2BOrderItems, useB2BOrders } from '../data/orders';
import { useReorder } from '../data/reorder';
import { b2bStatusLook, itemAmount } from '../rules/history';
import styles from './B2BOrdersPage.module.css';

export function B2BOrdersPage() {
  const clienteId = useClienteId();
  const orders = useB2BOrders(clienteId);
  // Holds the whole order, not its id, so the dialog keeps showing the row as it was when clicked,
  // even if the list is read again meanwhile. Null means closed.
  const [opened, setOpened] = useState<B2BOrder | null>(null);
  // `runningFor` is compared with the id of each order, so a running reorder puts only its own
  // card into the loading state.
  const { reorder, runningFor } = useReorder(clienteId);
  return (
    <PortalPage title="Meus Pedidos" subtitle="Acompanhe o histórico de suas compras" narrow>
      <DataList
        query={orders}
        label="Pedidos"
        itemKey={({ id }) => id}
        estimatedHeight={210}
        empty={{
          icon: IconClipboardList,
          title: 'Nenhum pedido encontrado',
          text: 'Seus pedidos aparecerão aqui após a primeira compra',
        }}
        renderItem={(order) => (
          <OrderCard
            order={order}
            isRunning={runningFor === order.id}
            onOpen={() => setOpened(order)}
            onReorder={() => reorder(order.id)}
          />
        )}
      />
      <ViewDialog
        opened={opened !== null}
        onClose={() => setOpened(null)}
        title={opened && `Pedido #${opened.numero}`}
      >
        {opened && <OrderDetails order={opened} />}
      </ViewDialog>
    </PortalPage>
  );
}

/**
 * The callbacks take no arguments because the page has already bound them to the order of the
 * card.
 */
type CardProps = { order: B2BOrder; isRunning: boolean; onOpen: () => void; onReorder: () => void };

/**
 * The delivery date falls back to a dash with `||` and not `??`, since an empty text from the
 * formatter has to be replaced too.
 */
function OrderCard({ order, isRunning, onOpen, onReorder }: CardProps) {
  const { numero, data_pedido, data_entrega, valor_total, status } = order;
  const { label, tone } = b2bStatusLook(status);
  return (
    <article className={styles.card}>
      <div className={styles.head}>
        <div>
          <h2>Pedido #{numero}</h2>
          <span className={styles.quiet}>{formatDayOfYear(data_pedido)}</span>
        </div>
        <span className={`${styles.badge} ${toneClass(tone)}`}>{label}</span>
      </div>
      <dl className={styles.facts}>
        <Fact name="Data do Pedido" value={formatDate(data_pedido)} />
        <Fact name="Previsão Entrega" value={formatDate(data_entrega) || '—'} />
        <Fact name="Valor Total" value={formatMoney(valor_total)} />
      </dl>
      <div className={styles.buttons}>
        <Button variant="default" onClick={onOpen}>
          Ver Detalhes
        </Button>
        <Button leftSection={<IconRefresh size={18} aria-hidden />} loading={isRunning} onClick={onReorder}>
          Recomprar
        </Button>
      </div>
    </article>
  );
}

/**
 * A name with its value, to be placed inside a `dl`, where HTML allows a `div` around such a pair.
 * Values arrive as finished text, so callers format dates and money first.
 */
const Fact = ({ name, value }: { name: string; value: string }) => (
  <div>
    <dt>{name}</dt>
    <dd>{value}</dd>
  </div>
);

/**
 * Date and total come from the order passed in and stand outside `QueryState`, so they don't
 * depend on the read of the items. The total is the figure stored with the order, not a sum of the
 * rows. An item without a product still shows its code, and a bonus item shows a word in place of
 * its amount, whatever `valor_total` holds.
 */
function OrderDetails({ order }: { order: B2BOrder }) {
  const items = useB2BOrderItems(order.id);
  return (
    <>
      <p className={styles.quiet}>{formatDayOfYear(order.data_pedido)}</p>
      <QueryState query={items}>
        {(rows) => (
          <ul className={styles.items} aria-label="Itens do pedido">
            {rows.map((item) => (
              <li key={item.id}>
                <div>
                  <span className={styles.quiet}>{item.produto_codigo}</span>
                  <b>{item.produto?.nome ?? 'Produto fora do catálogo'}</b>
                  <span className={styles.quiet}>{itemAmount(item)}</span>
                </div>
                <b>{item.is_bonificado ? 'Bonificação' : formatMoney(item.valor_total ?? 0)}</b>
              </li>
            ))}
          </ul>
        )}
      </QueryState>
      <p className={styles.total}>
        Total do Pedido <b>{formatMoney(order.valor_total)}</b>
      </p>
    </>
  );
}
