/*
 * Shows the orders flagged for a critical mix, with their share of the basic line, customer,
 * seller, day and value. It decides nothing itself: which orders are flagged, and in what order
 * they stand, is settled by the alertas it is given.
 */
import { IconAlertTriangle, IconCircleCheck } from '@tabler/icons-react';
import { formatDayMonth } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { formatPercent } from '@/shared/numbers';
import type { MixIndicators } from '../rules/indicators';
import styles from './analysis.module.css';

/** Orders that hold little but the basic line. */
export function AlertasMixCritico({ alertas }: Pick<MixIndicators, 'alertas'>) {
  // Without this an empty month would show a bare, empty list instead of saying that there are no
  // alerts.
  if (alertas.length === 0) {
    return (
      <p className={styles.allWell}>
        <IconCircleCheck size={22} aria-hidden /> Nenhum alerta de mix crítico
      </p>
    );
  }
  // pedidoId is the key, so an order should appear once in alertas.
  return (
    <ul className={styles.alerts}>
      {alertas.map((order) => (
        <li key={order.pedidoId}>
          <IconAlertTriangle size={20} aria-hidden />
          <div>
            <div className={styles.ends}>
              <strong>{order.pedidoNumero}</strong>
              <strong data-critical>{formatPercent(order.percentualBasico, 0)} básico</strong>
            </div>
            <span>
              {order.clienteNome} • {order.vendedorNome}
            </span>
            <span className={styles.quiet} data-figures>
              {formatDayMonth(order.data)} • {formatMoney(order.valorTotal)}
            </span>
          </div>
        </li>
      ))}
    </ul>
  );
}
