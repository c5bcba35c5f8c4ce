import { formatMoneyPoint } from '@/shared/money';
import { toNumber } from '@/shared/toNumber';
import { type OrderDraft, perDraft } from '../draft';
import { roundAsErp } from '../formulas/roundAsErp';
import {
  calcItemFlex,
  type FlexItemInput,
  type FlexItemResult,
  type FlexRuleSettings,
  policyTypeOf,
} from './itemFlex';

export type OrderFlexSummary = {
  totalGenerated: number;
  totalConsumed: number;
  netFlexImpact: number;
  currentBalance: number;
  /** Credits count only once the order is invoiced. */
  projectedBalance: number;
  itemsWithFlex: readonly FlexItemResult[];
  canProceed: boolean;
  blockReason?: string;
  isLoading: boolean;
  flexEnabled: boolean;
  settings: FlexRuleSettings | null;
};

const HALF_A_CENT = 0.005;

export function summarizeOrderFlex(
  inputs: readonly FlexItemInput[],
  {
    settings,
    balance,
    isLoading,
  }: { settings: FlexRuleSettings | null; balance: number; isLoading: boolean },
): OrderFlexSummary {
  const flexEnabled = settings?.flex_enabled === true;
  const itemsWithFlex = flexEnabled ? inputs.map((input) => calcItemFlex(input, settings)) : [];
  const sum = (type: FlexItemResult['flexType']) =>
    itemsWithFlex.reduce((total, item) => (item.flexType === type ? total + item.flexAmount : total), 0);
  const totalGenerated = sum('CREDIT');
  const totalConsumed = sum('DEBIT');
  const projectedBalance = balance - totalConsumed;
  const canProceed = !(totalConsumed > 0 && projectedBalance < -HALF_A_CENT);
  return {
    totalGenerated,
    totalConsumed,
    netFlexImpact: totalGenerated - totalConsumed,
    currentBalance: balance,
    projectedBalance,
    itemsWithFlex,
    canProceed,
    blockReason: canProceed
      ? undefined
      : `Verba FLEX do mês insuficiente. Disponível: ${formatMoneyPoint(balance)}, Consumo: ${formatMoneyPoint(totalConsumed)}, Faltam: ${formatMoneyPoint(Math.abs(projectedBalance))}`,
    isLoading,
    flexEnabled,
    settings,
  };
}

/** The table's own margin counts when it has one; in the form a margin of 0 is none. */
function marginOf({ market }: OrderDraft, productId: string): number | null {
  const inTable = toNumber(market.prices?.byProduct.get(productId)?.margem);
  return inTable > 0 ? inTable : (market.products.get(productId)?.margem ?? null);
}

export const orderFlex = perDraft((draft): OrderFlexSummary => {
  const inputs = draft.clientId
    ? draft.items.map((line): FlexItemInput => {
        const policyType = policyTypeOf(line);
        return {
          productId: line.productId,
          productName: line.productName,
          // Of one sale unit, like the price: that of a base unit would make every box look too dear.
          basePrice: line.precoReferencia || line.price,
          price: line.price,
          quantity: line.quantity,
          // As it is stored, and the budget is charged.
          discountPercent: roundAsErp(line.discountPercent),
          policyType,
          margemProduto: marginOf(draft, line.productId),
          isBonificado: !!line.isBonificado && !line.comboMixBonusId,
        };
      })
    : [];
  return summarizeOrderFlex(inputs, draft.market.flex);
});
