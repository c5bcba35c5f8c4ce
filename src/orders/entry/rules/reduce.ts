/*
 * Turns a draft and one event into the next draft, together with the notices for the user. `step`
 * is the way in: it sets up the turn, lets `apply` pick the handler for the event, and passes the
 * result through `settle`. Handlers that need ids, the time or a way to tell the user something
 * get the turn; the others work from draft and event alone. The cases written out here build a new
 * draft by spreading and leave the given one as it was.
 */
import { newId } from '@/shared/ids';
import { addFixedCombo, countFixedCombo } from './combos/fixedCombos';
import { addComboGroup, applyComboGroup, reopenComboGroup } from './combos/groupActions';
import { addMixBonusLines } from './combos/mixBonus';
import { newDraft, type OrderDraft } from './draft';
import type { DraftEvent, DraftNotice, Turn } from './events';
import { chooseCustomer, choosePriceTable } from './header/changeHeader';
import { copyStoredOrder } from './opening/copyOrder';
import { restoreDraft } from './opening/keptDraft';
import { openStoredOrder } from './opening/openEdited';
import { addBonusProduct, addProduct } from './pricing/addProduct';
import {
  applyGeneralDiscount,
  chooseUnit,
  enterDiscount,
  enterPrice,
  enterQuantity,
  removeLine,
} from './pricing/changeLine';
import { settle } from './settle';

/**
 * The notices belong to this one step. They are collected in a new list each time, so a caller who
 * wants a history has to keep it.
 */
export type Step = { draft: OrderDraft; notices: readonly DraftNotice[] };

/** One event, and every rule that follows from it. What the user is to be told comes back with the new draft. */
export function step(
  draft: OrderDraft,
  event: DraftEvent,
  world: Pick<Turn, 'newId' | 'now'> = { newId, now: new Date() },
): Step {
  const notices: DraftNotice[] = [];
  const turn: Turn = { ...world, tell: (kind, text) => notices.push({ kind, text }) };
  // `settle` runs last and also when `apply` has handed back the same draft. It shares the turn,
  // so its notices follow those of the handler in one list.
  return { draft: settle(apply(draft, event, turn), turn), notices };
}

/**
 * There is no default case: each event type has to return a draft of its own.
 */
function apply(draft: OrderDraft, event: DraftEvent, turn: Turn): OrderDraft {
  switch (event.type) {
    case 'marketRead':
      // The same market object gives back the same draft object, so reading it again makes no new
      // draft at this point.
      return event.market === draft.market ? draft : { ...draft, market: event.market };
    case 'customerPreselected':
      return { ...draft, preselectedClientId: event.clientId };
    case 'storedOrderOpened':
      return openStoredOrder(draft, event);
    case 'storedOrderCopied':
      return copyStoredOrder(draft, event);
    case 'positionCaptured':
      return { ...draft, capturedPosition: { lat: event.lat, lng: event.lng } };
    case 'draftRestored':
      return restoreDraft(draft, event.kept, turn);
    case 'formCleared':
      // The market is carried over, since clearing the form doesn't make what was read about
      // prices and products out of date.
      return newDraft(draft.market);

    case 'customerChosen':
      return chooseCustomer(draft, event.clientId);
    case 'sellerFound':
      // The seller may be found after another customer has been chosen, or after a seller has been
      // set. In both cases the answer is dropped.
      return event.clientId === draft.clientId && !draft.vendedorIdOverride
        ? { ...draft, vendedorIdOverride: event.vendedorId }
        : draft;
    case 'priceTableChosen':
      return choosePriceTable(draft, event);
    case 'headerChanged':
      // Only the header fields are replaced here. What follows from them, such as new prices for
      // another payment condition, is left to `settle`.
      return { ...draft, ...event.changes };
    case 'draftKept':
      return { ...draft, keepAsDraft: event.keep };

    case 'productAdded':
      return addProduct(draft, event, turn);
    case 'bonusProductAdded':
      return addBonusProduct(draft, event, turn);
    case 'quantityEntered':
      return enterQuantity(draft, event, turn);
    case 'priceEntered':
      return enterPrice(draft, event, turn);
    case 'discountEntered':
      return enterDiscount(draft, event);
    case 'unitChosen':
      return chooseUnit(draft, event, turn);
    case 'lineRemoved':
      return removeLine(draft, event.lineId);
    case 'generalDiscountEntered':
      return applyGeneralDiscount(draft, event, turn);

    case 'fixedComboAdded':
      return addFixedCombo(draft, event, turn);
    case 'fixedComboCounted':
      return countFixedCombo(draft, event, turn);
    case 'comboGroupApplied':
      return applyComboGroup(draft, event, turn);
    case 'comboGroupPicked':
      return addComboGroup(draft, event, turn);
    case 'comboGroupReopened':
      return reopenComboGroup(draft, event, turn);
    case 'comboGroupOfferDeclined':
      return { ...draft, comboGroupPrompt: null };
    case 'mixBonusPicked':
      return addMixBonusLines(draft, event, turn);

    case 'tabShown':
      return { ...draft, tab: event.tab, asksQuantity: false };
    case 'lineOpened':
      return { ...draft, editingItemId: event.lineId, asksQuantity: false };
    case 'questionAnswered': {
      // The question is cleared before its event is applied, so that the event may ask a new one
      // without having it wiped out. A yes with no question open, like a no, changes nothing else.
      const asked = { ...draft, question: null };
      return event.yes && draft.question ? apply(asked, draft.question.yes, turn) : asked;
    }
    case 'replicationReportClosed':
      return { ...draft, replicationDiscards: null };
  }
}
