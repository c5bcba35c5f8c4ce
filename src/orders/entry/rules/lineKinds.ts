import { roundAsErp } from './formulas/roundAsErp';
import type { OrderFormItem } from './orderLine';

/** Sold at the table's price, with a discount of its own. */
export const isPlainLine = (line: OrderFormItem) =>
  !line.comboId && !line.comboGrupoId && !line.comboMixBonusId && !line.campanhaId && !line.isBonificado;

/** Given under conditions of its own: neither the table nor the payment condition changes its price. */
export const isGift = (line: OrderFormItem) =>
  !!line.isBonificado || !!line.comboMixBonusId || !!line.campanhaId;

/** The higher discount that was typed, while the one of the quantity stands in its place. */
export const overriddenDiscount = ({ replacedDiscount = 0, ...line }: OrderFormItem) =>
  line.discountPercent === line.volumeDiscountPercent && replacedDiscount > line.discountPercent
    ? replacedDiscount
    : null;

/**
 * The line with some fields changed and its value brought up to date. Cents are settled here and nowhere later: the
 * form, the stored order and its documents then show the same figures.
 */
export function changed(line: OrderFormItem, changes: Partial<OrderFormItem>): OrderFormItem {
  const next = { ...line, ...changes };
  const price = roundAsErp(next.price);
  return {
    ...next,
    price,
    precoReferencia: next.precoReferencia && roundAsErp(next.precoReferencia),
    finalValue: roundAsErp(next.quantity * price * (1 - next.discountPercent / 100)),
  };
}

/** Keeps every line that the change leaves alone, and the list itself when it leaves all: screens compare them. */
export function mapLines(
  lines: readonly OrderFormItem[],
  change: (line: OrderFormItem) => OrderFormItem,
): readonly OrderFormItem[] {
  const next = lines.map(change);
  return next.every((line, index) => line === lines[index]) ? lines : next;
}

/** Without the last binary digits: 0.1, 8.2 and 1.7 kg make the ten that a combo or campaign asks for. */
export const quantityOf = (lines: readonly Pick<OrderFormItem, 'quantity'>[]) =>
  Math.round(lines.reduce((sum, line) => sum + line.quantity, 0) * 1e6) / 1e6;
export const totalValueOf = (lines: readonly OrderFormItem[]) =>
  lines.reduce((sum, line) => sum + line.finalValue, 0);
