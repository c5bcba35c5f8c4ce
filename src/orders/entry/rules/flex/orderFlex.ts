import { formatMoneyPoint } from '@/shared/money';
import { toNumber } from '@/shared/toNumber';
import { isInKit } from '../combos/fixedCombos';
import { isGroupDiscount } from '../combos/groupCombos';
import { type OrderDraft, perDraft } from '../draft';
import { roundAsErp } from '../formulas/roundAsErp';
import { responsibleSellerOf } from '../header/customer';
import type { Market } from '../market';
import { agreedOrder, isAgreed } from '../opening/agreed';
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
  /** Null when it could not be read: the backend then decides alone. */
  currentBalance: number | null;
  /** Credits count only once the order is invoiced. */
  projectedBalance: number | null;
  itemsWithFlex: readonly FlexItemResult[];
  canProceed: boolean;
  blockReason?: string;
  isLoading: boolean;
  flexEnabled: boolean;
  settings: FlexRuleSettings | null;
};

export function summarizeOrderFlex(
  inputs: readonly FlexItemInput[],
  { settings, balance: ofMonth, paidEarlier = 0, paidEarlierBeyond = 0, isLoading }: Market['flex'],
  /** Booked already for the order that is changed: it is short only of what it costs more. */
  booked = 0,
): OrderFlexSummary {
  const flexEnabled = settings?.flex_enabled === true;
  const itemsWithFlex = flexEnabled ? inputs.map((input) => calcItemFlex(input, settings)) : [];
  // In the cents in which each line is booked.
  const sum = (type: FlexItemResult['flexType']) =>
    itemsWithFlex.reduce(
      (total, item) => (item.flexType === type ? total + roundAsErp(item.flexAmount) : total),
      0,
    );
  const totalGenerated = sum('CREDIT');
  const totalConsumed = sum('DEBIT');
  const covered = Math.min(paidEarlier, Math.max(0, totalConsumed - paidEarlierBeyond));
  const balance = ofMonth === null ? null : ofMonth + covered;
  const projectedBalance = balance === null ? null : roundAsErp(balance - totalConsumed);
  const canProceed =
    totalConsumed <= booked ||
    balance === null ||
    projectedBalance === null ||
    projectedBalance >= 0 ||
    !!settings?.flex_allow_negative_balance;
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

/** A margin of 0 in the table is none, in the product it is one. */
const marginOf = ({ market }: OrderDraft, productId: string): number | null =>
  toNumber(market.prices?.byProduct.get(productId)?.margem) ||
  (market.products.get(productId)?.margem ?? null);

export const orderFlex = perDraft((draft): OrderFlexSummary => {
  const inputs = draft.clientId
    ? draft.items.map((line): FlexItemInput => {
        const isOutsideKit = line.isOutsideKit && !isInKit(draft, line);
        const policyType = isOutsideKit ? null : policyTypeOf(line, isGroupDiscount(draft, line));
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
          agreedCost: isAgreed(draft, line) ? line.agreed?.flexCost : null,
        };
      })
    : [];
  const order = agreedOrder(draft);
  // Whoever the order is handed to has paid nothing of it.
  const isHandedOn = !!order?.sellerId && order.sellerId !== responsibleSellerOf(draft);
  const agreed = order && !isHandedOn ? order.agreedLines : [];
  const booked = agreed.reduce((sum, line) => sum + (line.agreed?.flexCost ?? 0), 0);
  return summarizeOrderFlex(inputs, draft.market.flex, booked);
});
