/*
 * Shows what the order costs: the lines, the subtotal, each discount, the total and the expected
 * day of delivery. It works out no sums itself but prints those of the priced cart, so the figures
 * agree only as far as that cart does. Lines whose product is gone are left out of the list, and
 * an incomplete registration adds an alert.
 */
import { IconTruckDelivery } from '@tabler/icons-react';
import { Section } from '@/kit/page/Section';
import { formatDayOfYear } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { formatPercent } from '@/shared/numbers';
import type { PricedCart } from '../rules/order';
import styles from './CartSummary.module.css';

/**
 * A false isRegistered only brings up the alert: this component holds no button to order with, so
 * it stops nothing.
 */
type Props = { cart: PricedCart; deliveryDay: string; isRegistered: boolean };

export function CartSummary({ cart, deliveryDay, isRegistered }: Props) {
  // This discount is that of the whole cart; inside the two lists below, the same name means the
  // amount of a single combo or policy. With a subtotal of 100 and a discount of 10, the 100 is
  // struck out beside a total of 90 and the saving is named. With a discount of 0, neither of the
  // two appears.
  const { lines, subtotal, discount, total, appliedCombos, appliedPolicies } = cart;
  return (
    <Section title="Resumo do Pedido">
      <dl className={styles.rows}>
        {lines
          .filter(({ isGone }) => !isGone)
          .map(({ produtoId, quantidade, produtoNome, valor }) => (
            <div key={produtoId} className={styles.item}>
              <dt>
                {quantidade}x {produtoNome}
              </dt>
              <dd>{formatMoney(valor)}</dd>
            </div>
          ))}
        <div className={styles.subtotal}>
          <dt>Subtotal</dt>
          <dd>{formatMoney(subtotal)}</dd>
        </div>
        {appliedCombos.map(({ comboId, comboNome, discount }) => (
          <div key={comboId} className={styles.discount}>
            <dt>
              <span className={styles.badge}>{comboNome}</span>
            </dt>
            <dd>-{formatMoney(discount)}</dd>
          </div>
        ))}
        {appliedPolicies.map(({ itemName, percentual, discount }) => (
          <div key={itemName} className={styles.discount}>
            <dt>
              <span className={styles.badge}>{formatPercent(percentual)}</span> {itemName}
            </dt>
            <dd>-{formatMoney(discount)}</dd>
          </div>
        ))}
        <div className={styles.total}>
          <dt>Total</dt>
          <dd>
            {discount > 0 && <s>{formatMoney(subtotal)}</s>} {formatMoney(total)}
          </dd>
        </div>
      </dl>
      {discount > 0 && <p className={styles.saved}>Você economizou {formatMoney(discount)}!</p>}
      <p className={styles.delivery}>
        <IconTruckDelivery size={20} aria-hidden />
        <span>
          Previsão de Entrega
          <b>{formatDayOfYear(deliveryDay)}</b>
        </span>
      </p>
      {!isRegistered && (
        <p className={styles.incomplete} role="alert">
          Seu cadastro está incompleto. Entre em contato com o vendedor.
        </p>
      )}
    </Section>
  );
}
