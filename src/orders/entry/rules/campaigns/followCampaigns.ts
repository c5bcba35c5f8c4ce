import type { OrderDraft } from '../draft';
import type { Turn } from '../events';
import { roundAsErp } from '../formulas/roundAsErp';
import { customerUf, responsibleSellerOf } from '../header/customer';
import { changed, mapLines, totalValueOf } from '../lineKinds';
import { agreedOrder, isPurchaseKept } from '../opening/agreed';
import type { OrderFormItem } from '../orderLine';
import { applyCampanhasComerciais, type CampanhaBonusLine } from './engine';

type Lines = readonly OrderFormItem[];

/** Keeps one line for each campaign that the purchase earns. A gift that the user takes out stays out meanwhile. */
export function followCampaigns(draft: OrderDraft, turn: Turn): OrderDraft {
  const { campaigns } = draft.market;
  // Without a list nothing can be said about the gifts of a stored order.
  if (!campaigns?.length) return draft;
  const purchase = purchaseOf(draft);
  const { followed } = draft;
  if (followed.campaigns === campaigns && followed.purchase === purchase) return draft;

  const earnedBy = (lines: Lines) => {
    const value = roundAsErp(totalValueOf(lines.filter((line) => !line.campanhaId)));
    const sellerCode = draft.market.sellerCodes.get(responsibleSellerOf(draft) ?? '');
    return applyCampanhasComerciais(campaigns, lines, customerUf(draft), sellerCode, value);
  };
  const marked = markTypedGifts(draft.items, earnedBy);
  const items = withGifts(marked, earnedBy(marked), draft, turn);
  return { ...draft, items, followed: { ...followed, campaigns, purchase } };
}

const purchaseOf = (draft: OrderDraft) =>
  [
    customerUf(draft),
    responsibleSellerOf(draft),
    ...draft.items
      .filter((line) => !line.campanhaId)
      .map((line) => [line.productCode, line.quantity, line.finalValue].join(':')),
  ].join();

const hasLine = (lines: Lines, { campanhaId }: CampanhaBonusLine) =>
  lines.some((line) => line.campanhaId === campanhaId);

/**
 * A gift that was typed as an ordinary line becomes the campaign's. Never a larger line, whose other units were
 * sold, and never one that the purchase needs to earn the gift: the campaign would take it away. Nor a bonus line,
 * which the budget pays for.
 */
function markTypedGifts(items: Lines, earnedBy: (lines: Lines) => CampanhaBonusLine[]): Lines {
  let lines = items;
  for (const gift of earnedBy(items)) {
    if (hasLine(lines, gift)) continue;
    const alike = lines.filter(
      (line) =>
        !line.campanhaId &&
        !line.isBonificado &&
        !line.comboId &&
        !line.comboGrupoId &&
        line.productCode === gift.productCode &&
        Math.abs(line.price - gift.price) <= 0.0001 &&
        line.quantity <= gift.quantity,
    );
    const typed = alike.find((line) => line.quantity === gift.quantity) ?? alike[0];
    if (!typed) continue;
    const marks = { campanhaId: gift.campanhaId, campanhaOperacao: gift.operacao };
    const next = lines.map((line) => (line === typed ? { ...line, ...marks } : line));
    if (hasLine(next, gift) && earnedBy(next).some(({ campanhaId }) => campanhaId === gift.campanhaId))
      lines = next;
  }
  return lines;
}

/** Other goods than its campaign gives now, which stay as they were given. Stored goods that the catalog lacks have no code. */
export const isFormerGift = (line: OrderFormItem, givenCode: string | null | undefined) =>
  line.productCode !== '' && line.productCode !== givenCode?.trim();

/** What a campaign gave that is over: it stays as it was agreed, as long as the purchase does. */
const formerGifts = (draft: OrderDraft): Lines =>
  isPurchaseKept(draft)
    ? agreedOrder(draft)!.agreedLines.filter(
        (line) => line.campanhaId && !draft.market.campaigns?.some(({ id }) => id === line.campanhaId),
      )
    : [];

function withGifts(lines: Lines, earned: CampanhaBonusLine[], draft: OrderDraft, { newId }: Turn): Lines {
  const giftOf = new Map(earned.map((gift) => [gift.campanhaId, gift]));
  const former = formerGifts(draft);
  const kept = lines.filter(
    (line) => !line.campanhaId || giftOf.has(line.campanhaId) || former.some(({ id }) => id === line.id),
  );
  const updated = mapLines(kept.length === lines.length ? lines : kept, (line) => {
    const gift = line.campanhaId && giftOf.get(line.campanhaId);
    return gift && !isFormerGift(line, gift.productCode) && gift.quantity !== line.quantity
      ? changed(line, { quantity: gift.quantity })
      : line;
  });
  const missing = [
    ...former.filter(({ id }) => !updated.some((line) => line.id === id)),
    ...earned.filter((gift) => !hasLine(updated, gift)).map((gift) => giftLine(gift, draft, newId())),
  ];
  return missing.length === 0 ? updated : [...updated, ...missing];
}

function giftLine(gift: CampanhaBonusLine, { market }: OrderDraft, id: string): OrderFormItem {
  const product = market.productsByCode.get(gift.productCode);
  const line: OrderFormItem = {
    id,
    productId: product?.id ?? '',
    productName: product?.nome ?? `Bonificação #${gift.campanhaId}`,
    productCode: gift.productCode,
    quantity: gift.quantity,
    price: gift.price,
    basePrice: gift.price,
    originalBasePrice: gift.price,
    discountPercent: 0,
    maxDiscount: 0,
    finalValue: 0,
    campanhaId: gift.campanhaId,
    campanhaOperacao: gift.operacao,
  };
  return changed(line, {});
}
