/*
 * Draws one order as a card with its customer, facts, amounts, state and note, and puts the quick
 * actions at its foot. The state is worked out once and gives its tone to the card as well as its
 * label to the pill. Only the customer's name is the button that calls onClick; the card itself is
 * not clickable, so the action buttons do not sit inside another button.
 */
import { IconNote } from '@tabler/icons-react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatMoney } from '@/shared/money';
import { orderNetValue } from '@/shared/orderFigures';
import { countOf, joinFilled } from '@/shared/text';
import type { PedidoListRow } from '../rules/orderRow';
import {
  AWAITS_APPROVAL,
  displayStateOf,
  formatOrderDateLabel,
  ON_ITS_WAY_TO_ERP,
} from '../rules/orderStatus';
import { OrderCardActions } from './OrderCardActions';
import { OrderStatePill, stateToneClass } from './OrderStatePill';
import styles from './orders.module.css';

/**
 * With showVendedor on, an order without a seller's name still shows no seller.
 */
type Props = { order: PedidoListRow; onClick: () => void; showVendedor: boolean };

/** One order of the list, with what can be done at once. */
export function OrderCard({ order, onClick, showVendedor }: Props) {
  const state = displayStateOf(order);
  const net = orderNetValue(order);
  // Shown only as part of a second amount: a net value of 100 with valor_st 8 and valor_ipi 2
  // gives 100 and below it 110. Without taxes the second amount would repeat the first, so it is
  // left out.
  const taxes = order.valor_st + order.valor_ipi;
  return (
    <article className={`${styles.card} ${stateToneClass(state.tone)}`}>
      <div className={styles.summary}>
        <div className={styles.who}>
          <div className={styles.titleRow}>
            <button type="button" className={styles.open} onClick={onClick}>
              {joinFilled([order.cliente_codigo, order.cliente_nome], ' - ') || 'Cliente'}
            </button>
            <OriginBadge {...order} />
          </div>
          <ul className={styles.facts}>
            <li className={styles.mono}>{order.numero}</li>
            {order.numero_pedido_erp && <li title="Número no ERP">ERP: {order.numero_pedido_erp}</li>}
            <li>{formatOrderDateLabel(order.data_pedido)}</li>
            {order.aguarda_aprovacao && <li className={styles.awaits}>{AWAITS_APPROVAL}</li>}
            {order.envio_erp_desde && order.status !== 'cancelled' && (
              <li className={styles.awaits}>{ON_ITS_WAY_TO_ERP}</li>
            )}
            {order.operacao_descricao && <li>{order.operacao_descricao}</li>}
            {showVendedor && order.vendedor_nome && <li>Vend: {order.vendedor_nome}</li>}
          </ul>
        </div>
        <div className={styles.money}>
          <span className={styles.value}>{formatMoney(net)}</span>
          {taxes > 0 && <span className={styles.small}>c/ imp: {formatMoney(net + taxes)}</span>}
          {order.itens_count !== null && (
            <span className={styles.small}>{countOf(order.itens_count, 'item', 'itens')}</span>
          )}
          <OrderStatePill state={state} compact />
        </div>
      </div>
      {order.observacoes?.trim() && (
        <p className={styles.note}>
          <IconNote size={16} aria-hidden />
          <span>{order.observacoes}</span>
        </p>
      )}
      <OrderCardActions order={order} />
    </article>
  );
}

/**
 * The order of the checks matters: is_b2b wins whatever origem says, and an empty origem gives no
 * badge. After that 'afv' counts as typed on the platform, and every other value is labelled as
 * imported from the ERP.
 */
function OriginBadge({ is_b2b, origem }: Pick<PedidoListRow, 'is_b2b' | 'origem'>) {
  if (is_b2b) return <StatusPill tone="purple" label="B2B" size="sm" />;
  if (!origem) return null;
  const isTyped = origem === 'afv';
  return (
    <span title={isTyped ? 'Pedido digitado na plataforma' : 'Pedido importado do ERP'}>
      <StatusPill
        tone={isTyped ? 'success' : 'neutral'}
        label={isTyped ? 'Digitado' : 'Importado'}
        size="sm"
      />
    </span>
  );
}
