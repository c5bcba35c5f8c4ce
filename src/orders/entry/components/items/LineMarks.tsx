/*
 * Small read-only marks for an order line: its gift kind, a gift icon and the row of details under
 * the name. The gift kind feeds a `data-kind` attribute that the line components set for styling;
 * a line that is both a bonus and part of a campaign counts as a bonus. Details that have no value
 * are left out.
 */
import { Tooltip } from '@mantine/core';
import { IconGift } from '@tabler/icons-react';
import type { ShelfStock } from '@/mix/data/stockChecks';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import type { OrderFormItem } from '../../rules/orderLine';
import styles from './items.module.css';

/** Gifts are tinted, so that nobody takes them for a sale. */
export const giftKindOf = (line: OrderFormItem) =>
  line.isBonificado ? 'bonus' : line.campanhaId ? 'campaign' : undefined;

/**
 * The icon is hidden from screen readers, so the same text serves as tooltip and as spoken label.
 */
export const GiftMark = ({ text }: { text: string }) => (
  <Tooltip label={text}>
    <span className={styles.gift} role="img" aria-label={text}>
      <IconGift size={14} aria-hidden />
    </span>
  </Tooltip>
);

/** Code, stock and where the price comes from. */
export function LineDetails({ item, lastPdvStock }: { item: OrderFormItem; lastPdvStock?: ShelfStock }) {
  const { basePrice, originalBasePrice } = item;
  // A missing or zero original price counts as not adjusted, which also keeps the next line from
  // dividing by zero.
  const isAdjusted = !!originalBasePrice && originalBasePrice !== basePrice;
  // From 50 to 45 is (45 - 50) / 50 * 100 = -10, shown as "(-10%)" in the success tone. From 50 to
  // 55 gives "(+10%)" in the danger tone, since the customer pays more.
  const change = isAdjusted ? ((basePrice - originalBasePrice) / originalBasePrice) * 100 : 0;
  return (
    <div className={styles.details} data-figures>
      <span>{item.productCode}</span>
      {item.comboGrupoNome && (
        <Tooltip label={`Promo: ${item.comboGrupoNome}`}>
          <span className={styles.badge}>Mix</span>
        </Tooltip>
      )}
      {isAdjusted && (
        <span
          title={`Preço base: ${formatMoney(originalBasePrice)}\nAjuste da tabela: ${formatMoney(basePrice)}`}
        >
          <s>{formatMoney(originalBasePrice)}</s>{' '}
          <span data-tone={change > 0 ? 'danger' : 'success'}>
            ({change > 0 && '+'}
            {change.toFixed(0)}%)
          </span>
        </span>
      )}
      {item.estoqueDisponivel !== undefined && <span>Est: {formatNumber(item.estoqueDisponivel, 3)}</span>}
      {lastPdvStock && (
        <span
          className={styles.badge}
          title={`Estoque no PDV: ${formatNumber(lastPdvStock.quantidade_estoque, 3)}\nRegistrado em ${formatDate(lastPdvStock.data_registro)}`}
        >
          PDV: {formatNumber(lastPdvStock.quantidade_estoque, 3)}
        </span>
      )}
    </div>
  );
}
