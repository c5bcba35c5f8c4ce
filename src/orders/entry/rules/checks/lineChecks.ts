import { findDescontoMaximoUfValor } from '@/catalog/discounts/rules/ceilings';
import { toNumber } from '@/shared/toNumber';
import { type OrderDraft, perDraft } from '../draft';
import { getFlexColor } from '../formulas/flexColor';
import { isVolumeDiscount, reductionOf } from '../formulas/reduction';
import { roundAsErp } from '../formulas/roundAsErp';
import { customerUf } from '../header/customer';
import type { OrderFormItem } from '../orderLine';
import { ceilingOf } from '../pricing/priceRules';

/** A line entered exactly at its ceiling may lie above it in the last binary digit. */
const ROUNDING = 1e-9;
const exceeds = (line: OrderFormItem, ceiling: number) => reductionOf(line) > ceiling + ROUNDING;

/** The discount of the combo group, and nothing typed on top of it. */
function isGroupDiscount({ market }: OrderDraft, line: OrderFormItem): boolean {
  if (!line.comboGrupoId) return false;
  const group = market.groupCombos.find(({ id }) => id === line.comboGrupoId);
  // The group of a stored order may have ended: its discount was agreed.
  return !group || !exceeds(line, toNumber(group.desconto_percentual));
}

/** Discounts with a rule of their own; what is typed on top of them is judged like any other. */
const hasOwnRule = (draft: OrderDraft, line: OrderFormItem) =>
  !!line.comboId || isGroupDiscount(draft, line) || isVolumeDiscount(line);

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

/** The highest discount for an order of this value in the customer's state. */
export const stateCeiling = perDraft((draft) => {
  // In the cents that the backend will add up: just beside a band's end it would find another ceiling.
  const value = draft.items.reduce(
    (sum, line) => (line.isBonificado ? sum : sum + roundAsErp(line.price) * line.quantity),
    0,
  );
  return findDescontoMaximoUfValor(draft.market.stateBands ?? [], customerUf(draft), roundAsErp(value));
});

export const linesOverStateCeiling = perDraft((draft): readonly LineOverCeiling[] => {
  const ceiling = stateCeiling(draft);
  if (ceiling === null) return [];
  return draft.items
    .filter((line) => isCapped(draft, line) && exceeds(line, ceiling))
    .map((line) => ({ line, reduction: reductionOf(line), ceiling }));
});

const coloredLines = (
  color: 'red' | 'yellow',
  isJudged: (draft: OrderDraft, line: OrderFormItem) => boolean,
) =>
  perDraft((draft) => {
    const limit = draft.market.company?.limite_flexibilidade_preco ?? 10;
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
