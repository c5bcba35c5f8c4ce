import { followCampaigns } from './campaigns/followCampaigns';
import { offerComboGroup, undoUnearnedGroups } from './combos/groupActions';
import { recognizeMixBonus, removeForeignGifts } from './combos/mixBonus';
import type { OrderDraft } from './draft';
import type { Turn } from './events';
import { takePreselectedCustomer } from './header/changeHeader';
import { fillHeader, followCondition, insistOnAdvancePayment } from './header/headerRules';
import { buildCopiedLines, settleCopiedTable } from './opening/copyOrder';
import {
  followCeilings,
  followOwnPrices,
  followPolicies,
  followSurcharge,
  priceReopenedCombos,
  priceWaitingLines,
} from './pricing/priceRules';

type Rule = (draft: OrderDraft, turn: Turn) => OrderDraft;

/**
 * The rules that run by themselves, until none of them changes anything. That ends, because
 * - header rules read only the header and what was read from the backend: they fill what is empty, and what one
 *   of them takes away no other puts back;
 * - pricing rules note what they have followed, and follow each thing once;
 * - no rule applies a combo group, so that groups are undone at most once each;
 * - campaigns depend on the purchase alone, which their own gifts don't change; a typed gift leaves it only once.
 */
const RULES: readonly Rule[] = [
  takePreselectedCustomer,
  settleCopiedTable,
  fillHeader,
  insistOnAdvancePayment,
  followCondition,
  followSurcharge,
  priceWaitingLines,
  followOwnPrices,
  priceReopenedCombos,
  buildCopiedLines,
  followPolicies,
  followCeilings,
  recognizeMixBonus,
  removeForeignGifts,
  undoUnearnedGroups,
  followCampaigns,
  offerComboGroup,
];

export function settle(draft: OrderDraft, turn: Turn): OrderDraft {
  if (!draft.market.isReady) return draft;
  let settled = draft;
  for (let before: OrderDraft | null = null; before !== settled; ) {
    before = settled;
    for (const rule of RULES) settled = rule(settled, turn);
  }
  return settled;
}
