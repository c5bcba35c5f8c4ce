import { toNumber } from '@/shared/toNumber';
import type { OrderDraft } from '../draft';
import { roundAsErp } from '../formulas/roundAsErp';
import { changed, isGift, isPlainLine, mapLines } from '../lineKinds';
import type { OrderFormItem } from '../orderLine';
import { arePricesRead, conditionSurcharge, priced, unitOfLine } from './tablePrice';
import { volumeDiscount } from './volumeDiscount';

/** Prices carry the surcharge of the payment condition, so a new one scales them. */
export function followSurcharge(draft: OrderDraft): OrderDraft {
  const surcharge = conditionSurcharge(draft);
  const { followed, editedOrder, items } = draft;
  if (surcharge === null || surcharge === followed.surcharge) return draft;
  if (followed.surcharge === null) {
    // Stored prices hold the surcharge under which they were sold: it is not added a second time.
    const stored = editedOrder
      ? conditionSurcharge({ ...draft, paymentConditionId: editedOrder.paymentConditionId })
      : surcharge;
    return stored === null ? draft : { ...draft, followed: { ...followed, surcharge: stored } };
  }
  const factor = (1 + surcharge / 100) / (1 + followed.surcharge / 100);
  return {
    ...draft,
    followed: { ...followed, surcharge },
    items: Number.isFinite(factor) ? mapLines(items, (line) => scaled(line, factor)) : items,
  };
}

function scaled(line: OrderFormItem, factor: number): OrderFormItem {
  if (isGift(line)) return line;
  const basePrice = line.basePrice * factor;
  // A unit with a price of its own is sold at that price under every condition.
  if (toNumber(unitOfLine(line)?.preco)) return { ...line, basePrice };
  const scale = (price: number) => exactPrice(line, price) * factor;
  return changed(line, {
    basePrice,
    price: scale(line.price),
    precoReferencia: line.precoReferencia && scale(line.precoReferencia),
  });
}

/** What was rounded to this price: scaled itself, a cheap product would drift with every change of the condition. */
function exactPrice({ basePrice, fatorConversao = 1 }: OrderFormItem, price: number): number {
  const exact = basePrice * fatorConversao;
  return roundAsErp(exact) === price ? exact : price;
}

/** Lines that were added or moved to another table before its prices had been read. */
export function priceWaitingLines(draft: OrderDraft): OrderDraft {
  if (!draft.items.some((line) => line.awaitsPrice) || !arePricesRead(draft)) return draft;
  const items = mapLines(draft.items, (line) =>
    line.awaitsPrice ? changed(line, priced(draft, line)) : line,
  );
  return { ...draft, items };
}

/** Another customer has other volume discounts; a discount typed by hand stays. */
export function followPolicies(draft: OrderDraft): OrderDraft {
  const { followed, clientId, market } = draft;
  if (!market.policies || (followed.policies === market.policies && followed.policiesFor === clientId))
    return draft;
  const items = mapLines(draft.items, (line) => {
    if (!isPlainLine(line)) return line;
    const volume = volumeDiscount(draft, line, line.quantity);
    if (volume.volumeDiscountPercent === line.volumeDiscountPercent) return line;
    // Otherwise the value stays, too: that of a stored order was settled in cents.
    if (line.discountPercent !== line.volumeDiscountPercent) return { ...line, ...volume };
    return changed(line, { ...volume, discountPercent: volume.volumeDiscountPercent });
  });
  return {
    ...draft,
    items,
    followed: { ...followed, policies: market.policies, policiesFor: clientId },
  };
}

export const ceilingOf = (draft: OrderDraft, productId: string): number | undefined =>
  draft.market.sellerCeilings?.customerId === draft.clientId
    ? draft.market.sellerCeilings.byProduct[productId]
    : undefined;

export function followCeilings(draft: OrderDraft): OrderDraft {
  const { sellerCeilings } = draft.market;
  if (!sellerCeilings || draft.followed.ceilings === sellerCeilings) return draft;
  const items = mapLines(draft.items, (line) => {
    const maxDiscount = ceilingOf(draft, line.productId) ?? line.productMaxDiscount ?? 100;
    return isPlainLine(line) && maxDiscount !== line.maxDiscount ? { ...line, maxDiscount } : line;
  });
  return { ...draft, items, followed: { ...draft.followed, ceilings: sellerCeilings } };
}
