import type { ComboWithItens } from '@/catalog/combos/rules/combo';
import type { PortalOffers } from '@/catalog/discounts/rules/portalDiscounts';
import type { VendedorId } from '@/shared/ids';
import type {
  BonusProductOffer,
  Chosen,
  ComboGrupoOffer,
  ComboGrupoSuggestion,
  GroupProductOffer,
  MixBonusSuggestion,
} from './combos/records';
import type { Market, OrderProduct, ProductUnit } from './market';
import type { KeptDraft } from './opening/keptRecord';
import type { StoredLine, StoredOrder } from './opening/storedOrder';
import type { OrderHeader } from './orderHeader';

export type OrderTab = 'capa' | 'itens' | 'combos';

export type ProductSuggestion = { quantidadeSugerida: number; suggestionRunId?: string };

/** Sale units of the products of a stored order, and what its fixed combos consist of. */
export type StoredParts = {
  units: readonly (ProductUnit & { produto_id: string })[];
  combos: readonly { id: string; codigo: string }[];
  comboItems: readonly { combo_id: string; produto_id: string; quantidade: number }[];
  /** What each line has cost the budget, by its id; those that cost nothing may be missing. */
  flexCosts: Readonly<Record<string, number>> | null;
  /** What has given a customer's own order the discount on its total. */
  portalOffers?: PortalOffers;
};

/** Everything that can happen to the order form. The rules that follow from it run by themselves. */
export type DraftEvent =
  | { type: 'marketRead'; market: Market }
  | { type: 'customerPreselected'; clientId: string }
  | { type: 'storedOrderOpened'; order: StoredOrder; lines: readonly StoredLine[]; parts: StoredParts }
  | {
      type: 'storedOrderCopied';
      order: StoredOrder;
      lines: readonly StoredLine[];
      parts: Pick<StoredParts, 'units'>;
      otherProducts: readonly OrderProduct[];
    }
  | { type: 'positionCaptured'; lat: number; lng: number }
  | { type: 'formCleared' }
  /** Typed before the app ended unexpectedly. */
  | { type: 'draftRestored'; kept: KeptDraft }
  // Header
  | { type: 'customerChosen'; clientId: string }
  /** The answer to a look-up; a seller chosen meanwhile stays. */
  | { type: 'sellerFound'; clientId: string; vendedorId: VendedorId }
  | { type: 'priceTableChosen'; priceTableId: string }
  | { type: 'headerChanged'; changes: Partial<Omit<OrderHeader, 'clientId' | 'priceTableId'>> }
  | { type: 'draftKept'; keep: boolean }
  // Lines
  | {
      type: 'productAdded';
      product: OrderProduct;
      units: readonly ProductUnit[];
      quantity?: number;
      suggestion?: ProductSuggestion;
    }
  | { type: 'bonusProductAdded'; product: OrderProduct }
  | { type: 'quantityEntered'; lineId: string; quantity: number }
  | { type: 'priceEntered'; lineId: string; price: number }
  | { type: 'discountEntered'; lineId: string; percent: number }
  | { type: 'unitChosen'; lineId: string; unidadeId: string }
  | { type: 'lineRemoved'; lineId: string }
  | { type: 'generalDiscountEntered'; text: string; overwrite?: boolean }
  // Combos
  | { type: 'fixedComboAdded'; combo: ComboWithItens }
  | { type: 'fixedComboCounted'; comboId: string; count: number }
  | { type: 'comboGroupApplied'; suggestion: ComboGrupoSuggestion }
  | { type: 'comboGroupPicked'; offer: ComboGrupoOffer; chosen: readonly Chosen<GroupProductOffer>[] }
  | { type: 'comboGroupReopened'; group: ComboGrupoSuggestion; tab: OrderTab; confirmed?: boolean }
  | { type: 'comboGroupOfferDeclined' }
  | {
      type: 'mixBonusPicked';
      suggestion: MixBonusSuggestion;
      chosen: readonly Chosen<BonusProductOffer>[];
    }
  // What is open on the screen
  | { type: 'tabShown'; tab: OrderTab }
  | { type: 'lineOpened'; lineId: string | null }
  | { type: 'questionAnswered'; yes: boolean }
  | { type: 'replicationReportClosed' };

export type DraftNotice = { kind: 'success' | 'info' | 'warning' | 'error'; text: string };

/** What a rule may use besides the draft: somewhere to tell the user, new ids and the moment. */
export type Turn = {
  tell: (kind: DraftNotice['kind'], text: string) => void;
  newId: () => string;
  now: Date;
};
