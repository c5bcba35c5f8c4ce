/*
 * Draws order lines as rows with quantity, unit price, discount and amount. Totals with taxes come
 * in a map keyed by line id and are looked up once per row; a line that isn't in it loses just the
 * tax texts. Bonus lines carry a label in place of their amount.
 */
import { StatusPill } from '@/kit/marks/StatusPill';
import type { StoredLine } from '@/orders/entry/rules/opening/storedOrder';
import { formatMoney, formatUnitPrice } from '@/shared/money';
import { formatNumber, formatPercent } from '@/shared/numbers';
import styles from './detail.module.css';

type Props = { items: readonly StoredLine[]; totalsWithTaxes: ReadonlyMap<string, number> };

export const OrderItemList = ({ items, totalsWithTaxes }: Props) => (
  <ul className={styles.items}>
    {items.map((item) => (
      <OrderItemRow key={item.id} item={item} totalWithTaxes={totalsWithTaxes.get(item.id)} />
    ))}
  </ul>
);

function OrderItemRow({ item, totalWithTaxes }: { item: StoredLine; totalWithTaxes: number | undefined }) {
  const { is_bonificado: isBonus, preco_unitario, percentual_desconto, quantidade } = item;
  // A bonus line never shows a discount, even if a percentage is stored with it; its unit price is
  // then the undiscounted one.
  const hasDiscount = percentual_desconto > 0 && !isBonus;
  // With a price of 50 and a discount of 10 percent the row shows 45 and strikes out the 50. The
  // line's amount is the stored `valor_total` and isn't recalculated from this. The unit price
  // with taxes is their total divided by the quantity, 118 for 2 giving 59, and is omitted at
  // quantity 0.
  const price = hasDiscount ? preco_unitario * (1 - percentual_desconto / 100) : preco_unitario;
  return (
    <li className={styles.item} data-bonus={isBonus || undefined}>
      <div className={styles.itemHead}>
        <div>
          <span className={styles.name}>
            <span>
              {isBonus && (
                <>
                  <StatusPill tone="success" label="Bonif." size="sm" />{' '}
                </>
              )}
              {item.produto_nome}
            </span>
          </span>
          <span className={styles.quiet}>{item.produto_codigo}</span>
        </div>
        <div className={styles.amount}>
          {isBonus ? 'Bonificação' : formatMoney(item.valor_total)}
          {totalWithTaxes !== undefined && (
            <span className={styles.quiet}>c/ imp. {formatMoney(totalWithTaxes)}</span>
          )}
        </div>
      </div>
      <span className={styles.sum}>
        {formatNumber(quantidade, 3)} {item.unidade_codigo || 'un'} × {formatUnitPrice(price, quantidade)}{' '}
        {hasDiscount && <s>{formatMoney(preco_unitario)}</s>}{' '}
        {totalWithTaxes !== undefined && quantidade > 0 && (
          <>(c/ imp. {formatMoney(totalWithTaxes / quantidade)}) </>
        )}
        {hasDiscount && <span className={styles.discount}>-{formatPercent(percentual_desconto)}</span>}
      </span>
    </li>
  );
}
