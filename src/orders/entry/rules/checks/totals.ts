/*
 * Adds up the lines of an order into the figures that the checks and messages use. Gifts are kept
 * apart from sold lines: they count in `orderTotal`, but not in `soldTotal`, the discounts or the
 * taxes. The portal discount belongs to no line, so it is subtracted once from each of the two
 * totals.
 */
import { comboSummaries } from '../combos/fixedCombos';
import { type OrderDraft, perDraft } from '../draft';
import { lineTaxes, type ProductTax } from '../formulas/taxes';
import { calcPesoTotal, getProdutoPeso } from '../formulas/weight';
import { paysST } from '../header/customer';
import { quantityOf, totalValueOf } from '../lineKinds';
import { portalDiscount } from '../pricing/portalDiscount';

/** Tax rows are keyed by the code as a number. */
export const taxOf = (draft: OrderDraft, productCode: string): ProductTax | null =>
  draft.market.taxes.get(productCode) ?? null;

export const orderTotals = perDraft((draft) => {
  const { items, market } = draft;
  const sold = items.filter((line) => !line.isBonificado);
  const promised = portalDiscount(draft);
  const orderTotal = totalValueOf(items) - promised;
  const grossTotal = sold.reduce((sum, line) => sum + line.price * line.quantity, 0);
  // Discounts on the lines alone. With sold goods of 100 gross and 90 net, gifts of 10 and a
  // portal discount of 5, this is 10, `orderTotal` is 95 and `soldTotal` is 85.
  const discountTotal = grossTotal - totalValueOf(sold);
  const hasST = paysST(draft);
  let st = 0;
  let ipi = 0;
  for (const line of sold) {
    // Taxes are worked out line by line from the final value, before the portal discount is taken
    // off.
    const taxes = lineTaxes(line.finalValue, taxOf(draft, line.productCode), hasST);
    st += taxes.st;
    ipi += taxes.ipi;
  }
  const soldTotal = totalValueOf(sold) - promised;
  return {
    /** Bonus lines included: what the order is saved with. */
    orderTotal,
    soldTotal,
    grossTotal,
    discountTotal,
    /** Beside it, since it stands on no line. */
    portalDiscount: promised,
    discountPercent: grossTotal > 0 ? (discountTotal / grossTotal) * 100 : 0,
    bonusTotal: totalValueOf(items.filter((line) => line.isBonificado && !line.comboMixBonusId)),
    units: quantityOf(items),
    skus: new Set(items.map((line) => line.productId)).size,
    unitLines: items.filter((line) => !line.comboId).length,
    comboLines: items.filter((line) => line.comboId).length,
    comboSavings: comboSummaries(draft).reduce((sum, combo) => sum + combo.economia, 0),
    weight: calcPesoTotal(
      items.map((line) => ({
        produtoId: line.productId,
        quantidade: line.quantity,
        fatorConversao: line.fatorConversao,
      })),
      (id) => getProdutoPeso(market.products.get(id)),
    ),
    paysST: hasST,
    st,
    ipi,
    totalWithTaxes: soldTotal + st + ipi,
  };
});
