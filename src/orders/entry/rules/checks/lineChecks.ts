import { findDescontoMaximoUfValor } from '@/catalog/discounts/rules/ceilings';
import { isGroupDiscount } from '../combos/groupCombos';
import { type OrderDraft, perDraft } from '../draft';
import { getFlexColor } from '../formulas/flexColor';
import { exceeds, isVolumeDiscount, reductionOf } from '../formulas/reduction';
import { roundAsErp } from '../formulas/roundAsErp';
import { customerUf } from '../header/customer';
import { isGift, isPlainLine } from '../lineKinds';
import { agreedOrder, isAgreed } from '../opening/agreed';
import type { OrderFormItem } from '../orderLine';
import { portalPercent } from '../pricing/portalDiscount';
import { ceilingOf } from '../pricing/priceRules';

/** Discounts with a rule of their own; what is typed on top of them is judged like any other. */
const isOffered = (draft: OrderDraft, line: OrderFormItem) =>
  !!line.comboId || isGroupDiscount(draft, line) || isVolumeDiscount(line);

const hasOwnRule = (draft: OrderDraft, line: OrderFormItem) =>
  isAgreed(draft, line) || isOffered(draft, line);

const isCapped = (draft: OrderDraft, line: OrderFormItem) => !hasOwnRule(draft, line) && !line.campanhaId;

export type LineOverCeiling = { line: OrderFormItem; reduction: number; ceiling: number };

export const linesOverSellerCeiling = perDraft((draft): readonly LineOverCeiling[] =>
  draft.items.flatMap((line) => {
    const ceiling = ceilingOf(draft, line.productId);
    return ceiling !== undefined && isCapped(draft, line) && exceeds(line, ceiling)
      ? { line, reduction: reductionOf(line), ceiling }
      : [];
  }),
);

/** The highest discount for an order with these lines in the customer's state. */
function stateCeilingFor(draft: OrderDraft, lines: readonly OrderFormItem[]) {
  // In the cents that the backend will add up: just beside a band's end it would find another ceiling.
  const value = lines.reduce(
    (sum, line) => (line.isBonificado ? sum : sum + roundAsErp(line.price) * line.quantity),
    0,
  );
  return findDescontoMaximoUfValor(draft.market.stateBands ?? [], customerUf(draft), roundAsErp(value));
}

export const stateCeiling = perDraft((draft) => stateCeilingFor(draft, draft.items));

export const linesOverStateCeiling = perDraft((draft): readonly LineOverCeiling[] => {
  const ceiling = stateCeiling(draft);
  if (ceiling === null) return [];
  // What a big order has earned is not kept by what is left of it.
  const agreed = stateCeilingFor(draft, agreedOrder(draft)?.agreedLines ?? []);
  const isStricter = ceiling < (agreed ?? 100);
  return draft.items
    .filter((line) => isStricter || !isAgreed(draft, line))
    .filter((line) => !isOffered(draft, line) && !isGift(line) && exceeds(line, ceiling))
    .map((line) => ({ line, reduction: reductionOf(line), ceiling }));
});

const companyLimit = (draft: OrderDraft) => draft.market.company?.limite_flexibilidade_preco ?? 10;

/** The portal's discount is free by itself. With more on top, both count, as a volume discount does. */
export const linesStackedOnPortal = (draft: OrderDraft) =>
  draft.items.filter((line) => {
    const given = isPlainLine(line) && exceeds(line, 0) ? portalPercent(draft, line.productId) : 0;
    if (given === 0 || hasOwnRule(draft, line)) return false;
    const limit = Math.min(
      companyLimit(draft),
      stateCeiling(draft) ?? 100,
      ceilingOf(draft, line.productId) ?? 100,
    );
    return roundAsErp(reductionOf(line) + given) > roundAsErp(limit);
  });

const coloredLines = (
  color: 'red' | 'yellow',
  isJudged: (draft: OrderDraft, line: OrderFormItem) => boolean,
) =>
  perDraft((draft) => {
    const limit = companyLimit(draft);
    return draft.items.filter(
      (line) =>
        isJudged(draft, line) &&
        getFlexColor(line.percentualFlexibilidade ?? 0, limit, line.discountPercent) === color,
    );
  });

export const redLines = coloredLines('red', (draft, line) => !hasOwnRule(draft, line));
export const yellowLines = coloredLines('yellow', isCapped);

/** Gifts may cost nothing; whatever is sold may not. */
export const linesWithoutPrice = perDraft((draft) =>
  draft.items.filter((line) => !line.isBonificado && !line.campanhaId && !(line.price > 0)),
);
