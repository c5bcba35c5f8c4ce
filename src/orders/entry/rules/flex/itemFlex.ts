import { toNumber } from '@/shared/toNumber';
import { isVolumeDiscount } from '../formulas/reduction';

export type PolicyType = 'COMBO' | 'MIX' | 'CAMPANHA' | 'ESCALONADO';

type Marked = Parameters<typeof isVolumeDiscount>[0] & {
  comboId?: string | null;
  comboGrupoId?: string | null;
  comboMixBonusId?: string | null;
  campanhaId?: number | null;
  isBonificado?: boolean;
};

/**
 * The commercial policy that a line stands under. What is typed on top of a group's or a volume discount is under none,
 * and neither is a gift that no combo or campaign gives.
 */
export function policyTypeOf(line: Marked, isGroupDiscount = !!line.comboGrupoId): PolicyType | null {
  if (line.comboId) return 'COMBO';
  if (line.comboMixBonusId) return 'MIX';
  if (line.campanhaId) return 'CAMPANHA';
  if (line.isBonificado) return null;
  if (isGroupDiscount) return 'MIX';
  return isVolumeDiscount(line) ? 'ESCALONADO' : null;
}

export type FlexRuleSettings = {
  flex_enabled: boolean | null;
  flex_margin_percent: number | null;
  flex_exclude_items_with_commercial_policy: boolean | null;
  flex_policy_types_excluded: readonly string[] | null;
  flex_generate_credit_above_base: boolean | null;
  flex_allow_negative_balance?: boolean | null;
};

export type FlexItemInput = {
  productId: string;
  productName: string;
  /** Reference price of one sale unit. */
  basePrice: number;
  price: number;
  quantity: number;
  discountPercent?: number | null;
  policyType: PolicyType | null;
  margemProduto: number | null;
  isBonificado?: boolean;
  /** What a line that stands as it was sent has cost. */
  agreedCost?: number | null;
};

export type FlexItemResult = {
  produtoId: string;
  produtoNome: string;
  basePrice: number;
  appliedPrice: number;
  quantity: number;
  flexType: 'NONE' | 'EXCLUDED' | 'CREDIT' | 'DEBIT';
  flexAmount: number;
  marginPercent: number;
  isWithinMargin: boolean;
  excludedReason?: string;
};

/** What one line earns above its reference price, or spends below it once the margin is used up. */
export function calcItemFlex(input: FlexItemInput, settings: FlexRuleSettings | null): FlexItemResult {
  const { basePrice, price, quantity, policyType } = input;
  const marginPercent =
    input.margemProduto === null ? toNumber(settings?.flex_margin_percent) : toNumber(input.margemProduto);
  const none: FlexItemResult = {
    produtoId: input.productId,
    produtoNome: input.productName,
    basePrice,
    appliedPrice: price,
    quantity,
    flexType: 'NONE',
    flexAmount: 0,
    marginPercent,
    isWithinMargin: true,
  };
  const excluded = (excludedReason: string): FlexItemResult => ({
    ...none,
    flexType: 'EXCLUDED',
    excludedReason,
  });
  const debit = (flexAmount: number): FlexItemResult => ({
    ...none,
    flexType: 'DEBIT',
    flexAmount,
    isWithinMargin: false,
  });

  if (settings?.flex_enabled !== true) return none;
  if (input.agreedCost != null) return input.agreedCost > 0 ? debit(input.agreedCost) : none;
  if (policyType && policyType !== 'ESCALONADO') {
    return excluded(`Item de ${policyType.toLowerCase()} não interfere no FLEX`);
  }
  if (input.isBonificado) return debit(price * quantity);
  if (
    policyType &&
    settings.flex_exclude_items_with_commercial_policy &&
    settings.flex_policy_types_excluded?.includes(policyType)
  ) {
    return excluded(`Excluído do FLEX por política comercial (${policyType})`);
  }

  const net = price * (1 - toNumber(input.discountPercent) / 100);
  const floor = basePrice * (1 - marginPercent / 100);
  if (net > basePrice) {
    if (settings.flex_generate_credit_above_base === false) return none;
    return { ...none, flexType: 'CREDIT', flexAmount: (net - basePrice) * quantity };
  }
  return net < floor ? debit((floor - net) * quantity) : none;
}
