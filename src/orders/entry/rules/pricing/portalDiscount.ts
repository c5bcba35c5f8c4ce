import {
  calculateB2BComboDiscount,
  calculateB2BVolumeDiscount,
} from '@/catalog/discounts/rules/portalDiscounts';
import type { OrderDraft } from '../draft';
import { roundAsErp } from '../formulas/roundAsErp';
import { isPlainLine, totalValueOf } from '../lineKinds';

/** Another customer was promised nothing. */
const promisedOffers = ({ editedOrder, clientId }: OrderDraft) =>
  editedOrder?.clientId === clientId ? editedOrder.portalOffers : undefined;

export const hasPortalVolume = (draft: OrderDraft, productId: string): boolean =>
  !!promisedOffers(draft)?.policies.some(({ produto_id }) => produto_id === productId);

export const hasPortalCombo = (draft: OrderDraft, comboId: string): boolean =>
  !!promisedOffers(draft)?.combos.some(({ id }) => id === comboId);

/** What comes off the total of a customer's own order as it stands now. `private.portal_discount` books the same. */
export function portalDiscount(draft: OrderDraft): number {
  const offers = promisedOffers(draft);
  if (!offers) return 0;
  const plain = draft.items.filter(isPlainLine);
  const lines = plain.map(({ productId, quantity, finalValue }) => ({
    produtoId: productId,
    quantidade: quantity,
    precoUnitario: finalValue / quantity,
  }));
  const discount = lines.reduce(
    (sum, { produtoId, quantidade, precoUnitario }) =>
      sum +
      calculateB2BVolumeDiscount(produtoId, null, null, quantidade, precoUnitario, offers.policies).discount,
    calculateB2BComboDiscount(lines, offers.combos).totalDiscount,
  );
  return roundAsErp(Math.min(discount, totalValueOf(plain)));
}
