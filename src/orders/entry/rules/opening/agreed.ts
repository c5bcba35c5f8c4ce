import { groupBy } from '@/shared/groupBy';
import { type OrderDraft, perDraft } from '../draft';
import { quantityOf } from '../lineKinds';
import type { OrderFormItem } from '../orderLine';

/** The stored order while it is still for the same customer: another one has agreed nothing. */
export const agreedOrder = ({ editedOrder, clientId }: OrderDraft) =>
  editedOrder?.clientId === clientId && editedOrder.agreedLines.length > 0 ? editedOrder : null;

/** Another table or payment condition makes new prices, even where they come out the same. */
const hasSameTerms = (draft: OrderDraft): boolean => {
  const order = agreedOrder(draft);
  return order?.priceTableId === draft.priceTableId && order.paymentConditionId === draft.paymentConditionId;
};

export const isAgreed = (draft: OrderDraft, line: OrderFormItem): boolean =>
  !!line.agreed &&
  hasSameTerms(draft) &&
  line.agreed.quantity === line.quantity &&
  line.agreed.price === line.price &&
  line.agreed.discountPercent === line.discountPercent &&
  line.agreed.unidadeId === line.unidadeId &&
  line.agreed.comboGrupoId === line.comboGrupoId;

const offerOf = (line: Pick<OrderFormItem, 'comboId' | 'comboGrupoId'>) => line.comboId ?? line.comboGrupoId;

/** A combo was agreed as a whole: one line changed or taken out, and it is judged anew. */
export function isAgreedOffer(draft: OrderDraft, offerId: string): boolean {
  const lines = draft.items.filter((line) => offerOf(line) === offerId);
  const agreed = agreedOrder(draft)?.agreedLines.filter((line) => offerOf(line) === offerId);
  return lines.length === agreed?.length && lines.every((line) => isAgreed(draft, line));
}

const soldUnits = (lines: readonly OrderFormItem[]) =>
  groupBy(
    lines.filter((line) => !line.isBonificado && !line.campanhaId),
    ({ productId, unidadeId }) => `${productId}:${unidadeId}`,
  );

/** Nothing was taken out of the goods that have earned the order's gifts. */
export const isPurchaseKept = perDraft((draft): boolean => {
  const order = agreedOrder(draft);
  if (!order) return false;
  const sold = soldUnits(draft.items);
  return [...soldUnits(order.agreedLines)].every(
    ([key, lines]) => quantityOf(sold.get(key) ?? []) >= quantityOf(lines),
  );
});
