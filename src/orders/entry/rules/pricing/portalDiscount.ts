/*
 * Works out what the offers kept with an edited order still save its customer as the lines change.
 * Both the amount taken off the total and the percent shown for a product come from one list of
 * savings, so they rest on the same lines and offers.
 */
import {
  calculateB2BComboDiscount,
  calculateB2BVolumeDiscount,
} from '@/catalog/discounts/rules/portalDiscounts';
import { type OrderDraft, perDraft } from '../draft';
import { roundAsErp } from '../formulas/roundAsErp';
import { isPlainLine, totalValueOf } from '../lineKinds';

/** Another customer was promised nothing. */
const promisedOffers = ({ editedOrder, clientId }: OrderDraft) =>
  editedOrder?.clientId === clientId ? editedOrder.portalOffers : undefined;

/**
 * False, too, when the draft edits no order or its customer has been changed.
 */
export const hasPortalVolume = (draft: OrderDraft, productId: string): boolean =>
  !!promisedOffers(draft)?.policies.some(({ produto_id }) => produto_id === productId);

export const hasPortalCombo = (draft: OrderDraft, comboId: string): boolean =>
  !!promisedOffers(draft)?.combos.some(({ id }) => id === comboId);

/** What a customer's own order reaches of its offers as it stands now. */
const promisedSavings = perDraft((draft) => {
  const offers = promisedOffers(draft);
  if (!offers) return [];
  // The unit price is what remains after the line's own discount: 10 units with a final value of
  // 90 count as 9 each.
  const lines = draft.items.filter(isPlainLine).map(({ productId, quantity, finalValue }) => ({
    produtoId: productId,
    quantidade: quantity,
    precoUnitario: finalValue / quantity,
  }));
  // Each combo is calculated alone, so that its saving can be tied to its own products and
  // percent.
  const combos = offers.combos.flatMap((combo) =>
    calculateB2BComboDiscount(lines, [combo]).appliedCombos.map(({ discount }) => ({
      isVolume: false,
      produtos: combo.produtos,
      percentual: combo.desconto_percentual,
      discount,
    })),
  );
  const bands = lines.map(({ produtoId, quantidade, precoUnitario }) => ({
    isVolume: true,
    produtos: [produtoId],
    ...calculateB2BVolumeDiscount(produtoId, null, null, quantidade, precoUnitario, offers.policies),
  }));
  return [...combos, ...bands];
});

/** What comes off its total. `private.portal_discount` books the same. */
export function portalDiscount(draft: OrderDraft): number {
  // Capped at the value of the plain lines: savings of 120 on goods worth 100 take off 100.
  const discount = promisedSavings(draft).reduce((sum, saving) => sum + saving.discount, 0);
  return roundAsErp(Math.min(discount, totalValueOf(draft.items.filter(isPlainLine))));
}

/** How much of that falls on one product, in percent. */
export function portalPercent(draft: OrderDraft, productId: string): number {
  // Of several volume bands only the highest counts, while combos add up: bands of 5 and 8 with
  // combos of 3 and 2 give 8 + 5 = 13.
  let [volume, combos] = [0, 0];
  for (const { isVolume, produtos, percentual } of promisedSavings(draft)) {
    if (!produtos.includes(productId)) continue;
    if (isVolume) volume = Math.max(volume, percentual);
    else combos += percentual;
  }
  return volume + combos;
}
