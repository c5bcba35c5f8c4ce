import type { ComboGrupoSuggestion } from './combos/records';
import type { DraftEvent, OrderTab } from './events';
import { type Market, unreadMarket } from './market';
import type { CopiedOrder, DiscardedLine, EditedOrder } from './opening/storedOrder';
import type { OrderHeader } from './orderHeader';
import type { OrderFormItem } from './orderLine';

/** A yes/no question that an action waits for. */
type DraftQuestion = { text: string; yes: DraftEvent };

export type OrderDraft = OrderHeader & {
  mode: 'new' | 'edit' | 'replicate';
  market: Market;
  keepAsDraft: boolean;
  capturedPosition: { lat: number; lng: number } | null;
  items: readonly OrderFormItem[];
  /** The lines of an edited or copied order have been built. */
  itemsLoaded: boolean;
  editedOrder: EditedOrder | null;
  copiedOrder: CopiedOrder | null;
  /** The price table by which this customer has bought already: he keeps it, also when others may not have it. */
  usualTableId: string;
  /** Chosen by whoever opened the form; taken over once the customers are there. */
  preselectedClientId: string | null;
  appliedComboGroupIds: readonly string[];
  promptedComboGroupIds: readonly string[];
  comboGroupPrompt: ComboGrupoSuggestion | null;
  /** Quantities by product with which a group's picker opens again. */
  comboGroupPrefill: Readonly<Record<string, Readonly<Record<string, number>>>>;
  replicationDiscards: readonly DiscardedLine[] | null;
  question: DraftQuestion | null;
  tab: OrderTab;
  /** The line whose editor is open where only one fits. */
  editingItemId: string | null;
  /** That line was just picked, and nobody has said yet how many. */
  asksQuantity: boolean;
  /** What the lines and the header already follow, so that each change is followed once. */
  followed: {
    /** Surcharge in the lines' prices; `null` until that of a stored order is known. */
    surcharge: number | null;
    policies: Market['policies'];
    policiesFor: string;
    ceilings: Market['sellerCeilings'];
    conditionMethods: Market['conditionMethods'];
    methodOf: string;
    campaigns: Market['campaigns'];
    /** What the campaigns have answered to. */
    purchase: string;
  };
};

export const newDraft = (market: Market = unreadMarket): OrderDraft => ({
  mode: 'new',
  market,
  clientId: '',
  priceTableId: '',
  paymentConditionId: '',
  paymentMethodId: '',
  filialId: '',
  operacaoId: '',
  vendedorIdOverride: '',
  purchaseOrder: '',
  observations: '',
  deliveryDate: null,
  keepAsDraft: false,
  capturedPosition: null,
  items: [],
  itemsLoaded: false,
  editedOrder: null,
  copiedOrder: null,
  usualTableId: '',
  preselectedClientId: null,
  appliedComboGroupIds: [],
  promptedComboGroupIds: [],
  comboGroupPrompt: null,
  comboGroupPrefill: {},
  replicationDiscards: null,
  question: null,
  tab: 'capa',
  editingItemId: null,
  asksQuantity: false,
  followed: {
    surcharge: 0,
    policies: null,
    policiesFor: '',
    ceilings: null,
    conditionMethods: null,
    methodOf: '',
    campaigns: null,
    purchase: '',
  },
});

/** Typed work that would be lost with the form. */
export const isDirty = (draft: OrderDraft) =>
  draft.items.length > 0 ||
  draft.purchaseOrder !== '' ||
  draft.observations !== '' ||
  (draft.mode !== 'edit' && draft.clientId !== '');

/** Remembers what was worked out for a draft: its selectors are asked many times between two changes. */
export function perDraft<T>(select: (draft: OrderDraft) => T): (draft: OrderDraft) => T {
  const known = new WeakMap<OrderDraft, { value: T }>();
  return (draft) => {
    let found = known.get(draft);
    if (!found) {
      found = { value: select(draft) };
      known.set(draft, found);
    }
    return found.value;
  };
}
