import { dayKeyOf } from '@/shared/dates';
import type { OrderDraft } from '../draft';
import type { Turn } from '../events';
import { isGift } from '../lineKinds';
import type { KeptDraft } from './keptRecord';

export const keptPartOf = (draft: OrderDraft): KeptDraft => ({
  mode: draft.mode,
  clientId: draft.clientId,
  priceTableId: draft.priceTableId,
  paymentConditionId: draft.paymentConditionId,
  paymentMethodId: draft.paymentMethodId,
  filialId: draft.filialId,
  operacaoId: draft.operacaoId,
  vendedorIdOverride: draft.vendedorIdOverride,
  purchaseOrder: draft.purchaseOrder,
  observations: draft.observations,
  deliveryDate: draft.deliveryDate,
  keepAsDraft: draft.keepAsDraft,
  items: draft.items,
  itemsLoaded: draft.itemsLoaded,
  editedOrder: draft.editedOrder,
  usualTableId: draft.usualTableId,
  appliedComboGroupIds: draft.appliedComboGroupIds,
  promptedComboGroupIds: draft.promptedComboGroupIds,
  comboGroupPrefill: draft.comboGroupPrefill,
  surcharge: draft.followed.surcharge,
});

const NOTHING_AGREED = { agreedLines: [], observations: '' };

export function restoreDraft(
  draft: OrderDraft,
  { surcharge, ...kept }: KeptDraft,
  { now }: Turn,
): OrderDraft {
  const isDayGone = !!kept.deliveryDate && kept.deliveryDate <= dayKeyOf(now);
  // Prices may have changed since; those of a stored order stay as they were agreed.
  const items =
    kept.mode === 'edit'
      ? kept.items
      : kept.items.map((line) =>
          line.comboId || line.hasComboPrice || isGift(line) ? line : { ...line, awaitsPrice: true },
        );
  return {
    ...draft,
    ...kept,
    // Earlier versions of the app kept less of a stored order.
    editedOrder: kept.editedOrder && { ...NOTHING_AGREED, ...kept.editedOrder },
    usualTableId: kept.usualTableId ?? '',
    items,
    // Typed days ago, the order would be promised for yesterday.
    deliveryDate: kept.mode !== 'edit' && isDayGone ? null : kept.deliveryDate,
    preselectedClientId: null,
    copiedOrder: null,
    replicationDiscards: null,
    tab: items.length > 0 ? 'itens' : 'capa',
    followed: {
      ...draft.followed,
      surcharge,
      policies: null,
      ceilings: null,
      // The payment method was chosen already: the condition must not bring its usual one again.
      methodOf: kept.paymentConditionId,
      conditionMethods: draft.market.conditionMethods ?? [],
    },
  };
}
