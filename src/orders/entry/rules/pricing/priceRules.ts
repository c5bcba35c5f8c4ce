import { toNumber } from '@/shared/toNumber';
import type { OrderDraft } from '../draft';
import type { Turn } from '../events';
import { roundAsErp } from '../formulas/roundAsErp';
import { changed, isGift, isPlainLine, mapLines } from '../lineKinds';
import { agreedOrder, isAgreedOffer } from '../opening/agreed';
import type { OrderFormItem } from '../orderLine';
import {
  arePricesRead,
  conditionSurcharge,
  priced,
  pricedByCombo,
  resolveTablePrice,
  unitOfLine,
} from './tablePrice';
import { volumeDiscount } from './volumeDiscount';

const storedSurcharge = (draft: OrderDraft) =>
  conditionSurcharge({ ...draft, paymentConditionId: (draft.editedOrder ?? draft).paymentConditionId });

/** Prices carry the surcharge of the payment condition, so a new one scales them. */
export function followSurcharge(draft: OrderDraft): OrderDraft {
  const surcharge = conditionSurcharge(draft);
  const { followed, items } = draft;
  if (surcharge === null || surcharge === followed.surcharge) return draft;
  if (followed.surcharge === null) {
    // Stored prices hold the surcharge under which they were sold: it is not added a second time.
    const stored = storedSurcharge(draft);
    return stored === null ? draft : { ...draft, followed: { ...followed, surcharge: stored } };
  }
  const factor = (1 + surcharge / 100) / (1 + followed.surcharge / 100);
  return {
    ...draft,
    followed: { ...followed, surcharge },
    items: Number.isFinite(factor) ? mapLines(items, (line) => scaled(draft, line, factor)) : items,
  };
}

function scaled(draft: OrderDraft, line: OrderFormItem, factor: number): OrderFormItem {
  if (isGift(line)) return line;
  const exact = exactBasePrice(draft, line);
  const basePrice = exact * factor;
  // A unit with a price of its own is sold at that price under every condition.
  if (toNumber(unitOfLine(line)?.preco)) return { ...line, basePrice };
  const scale = (price: number) => exactPrice({ ...line, basePrice: exact }, price) * factor;
  return changed(line, {
    basePrice,
    price: scale(line.price),
    precoReferencia: line.precoReferencia && scale(line.precoReferencia),
  });
}

/** A stored line knows only its cents; the table still knows what they were rounded from. */
function exactBasePrice(draft: OrderDraft, line: OrderFormItem): number {
  const { basePrice, fatorConversao = 1, precoReferencia } = line;
  if (!line.agreed || !precoReferencia || !arePricesRead(draft)) return basePrice;
  const inTable = resolveTablePrice(draft, line.productId, line.originalBasePrice);
  return roundAsErp(inTable * fatorConversao) === precoReferencia ? inTable : basePrice;
}

/** What was rounded to this price: scaled itself, a cheap product would drift with every change of the condition. */
function exactPrice({ basePrice, fatorConversao = 1 }: OrderFormItem, price: number): number {
  const exact = basePrice * fatorConversao;
  return roundAsErp(exact) === price ? exact : price;
}

/**
 * Nobody knows of a surcharge in the portal's price or an imported one, so none is taken off. It holds for its customer and
 * table until the terms are dearer, and then the table does.
 */
export function followOwnPrices(draft: OrderDraft): OrderDraft {
  if (!draft.items.some((line) => line.agreed?.hasOwnPrice) || !arePricesRead(draft)) return draft;
  const holds =
    agreedOrder(draft)?.priceTableId === draft.priceTableId &&
    (conditionSurcharge(draft) ?? 0) <= (storedSurcharge(draft) ?? 0);
  const items = mapLines(draft.items, (line) => {
    const { agreed, fatorConversao = 1 } = line;
    if (!agreed?.hasOwnPrice || agreed.unidadeId !== line.unidadeId || isGift(line)) return line;
    const { price } = agreed;
    const next = changed(
      line,
      holds ? { price, precoReferencia: price, basePrice: price / fatorConversao } : priced(draft, line),
    );
    return next.price === roundAsErp(line.price) ? line : next;
  });
  return items === draft.items ? draft : { ...draft, items };
}

/** Lines that were added or moved to another table before its prices had been read. */
export function priceWaitingLines(draft: OrderDraft, { tell }: Turn): OrderDraft {
  if (!draft.items.some((line) => line.awaitsPrice) || !arePricesRead(draft)) return draft;
  const items = mapLines(draft.items, (waiting) => {
    if (!waiting.awaitsPrice) return waiting;
    // The base price may have come with the table's prices.
    const originalBasePrice =
      draft.market.products.get(waiting.productId)?.preco_base ?? waiting.originalBasePrice;
    const line = { ...waiting, originalBasePrice };
    const price = priced(draft, line);
    // Combos may be on their way for longer than the table.
    return price.awaitsPrice ? waiting : changed(line, price);
  });
  if (items === draft.items) return draft;
  const { editedOrder } = draft;
  const isReopened = editedOrder?.agreedLines.length === 0 && editedOrder.priceTableId === draft.priceTableId;
  if (isReopened && items.some((line, index) => line.price !== draft.items[index]!.price)) {
    tell('info', 'Os preços deste rascunho mudaram desde que ele foi salvo e foram atualizados');
  }
  return { ...draft, items };
}

/** A combo that is no longer taken as it was agreed costs what it asks today. */
export function priceReopenedCombos(draft: OrderDraft): OrderDraft {
  const items = mapLines(draft.items, (line) => {
    const offerId = line.comboId ?? (line.hasComboPrice ? line.comboGrupoId : undefined);
    if (!line.agreed || !offerId || isAgreedOffer(draft, offerId)) return line;
    const today = pricedByCombo(draft, line);
    const price = roundAsErp(today.price ?? line.price);
    // On a group's discount somebody may have typed another one.
    const discountPercent = (line.comboId ? today.discountPercent : undefined) ?? line.discountPercent;
    return price === line.price && discountPercent === line.discountPercent
      ? line
      : changed(line, { price, discountPercent });
  });
  return items === draft.items ? draft : { ...draft, items };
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
