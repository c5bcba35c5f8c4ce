import { saleUnitPrice } from '@/catalog/prices/rules/saleUnits';
import { priceInTable } from '@/catalog/prices/rules/tablePrice';
import { toNumber } from '@/shared/toNumber';
import { mixBonusPrice } from '../combos/mixBonus';
import type { OrderDraft } from '../draft';
import { chosenTerm, conditionOf, tableOf, tableTerms } from '../header/choices';
import type { OrderFormItem } from '../orderLine';

/** What the payment condition adds to the table's prices, in percent; `null` while its terms are being read. */
export function conditionSurcharge(draft: OrderDraft): number | null {
  if (!conditionOf(draft)) return 0;
  if (!tableTerms(draft)) return null;
  return toNumber(chosenTerm(draft)?.pr_acrescimo);
}

const surchargeInPrices = (draft: OrderDraft) => draft.followed.surcharge ?? conditionSurcharge(draft) ?? 0;

export const surchargeFactor = (draft: OrderDraft) => 1 + surchargeInPrices(draft) / 100;

export const arePricesRead = (draft: OrderDraft) =>
  !!draft.priceTableId &&
  draft.market.prices?.tableId === draft.priceTableId &&
  draft.followed.surcharge !== null &&
  conditionSurcharge(draft) !== null;

/** Price of one base unit in the chosen table, with the condition's surcharge. */
export function resolveTablePrice(
  draft: OrderDraft,
  productId: string,
  basePrice: number | null | undefined,
): number {
  const { prices } = draft.market;
  const row = prices?.tableId === draft.priceTableId ? prices.byProduct.get(productId) : undefined;
  // A row without a price is no price: such a line must not be sold at the base price.
  const inTable = priceInTable(basePrice, row && toNumber(row.preco), tableOf(draft)?.percentual_ajuste);
  return inTable * surchargeFactor(draft);
}

export const unitOfLine = (line: OrderFormItem) =>
  line.availableUnits?.find((unit) => unit.unidade_id === line.unidadeId) ?? null;

/** What a combo asks for its goods today. One that is over leaves them as they are, and somebody looks at them. */
export function pricedByCombo(draft: OrderDraft, line: OrderFormItem): Partial<OrderFormItem> {
  const { fixedCombos, groupCombos, combosFor } = draft.market;
  const isRead = line.comboId ? fixedCombos !== null : combosFor === draft.clientId;
  if (!isRead || !arePricesRead(draft)) return { awaitsPrice: true };
  const isGood = ({ produto_id }: { produto_id: string }) => produto_id === line.productId;
  const kit = line.comboId && fixedCombos?.find(({ codigo }) => codigo === line.comboCodigo);
  const group = groupCombos.find(({ id }) => id === line.comboGrupoId);
  const goods = kit
    ? kit.itens.find((item) => isGood(item) && (item.unidade_id ?? undefined) === line.unidadeId)
    : group?.combos_grupo_produtos?.find(isGood);
  const combo = line.comboId ? kit : group;
  const price = toNumber(goods?.preco_unitario) * surchargeFactor(draft);
  return {
    ...(price > 0 && { price }),
    ...(combo && { discountPercent: toNumber(combo.desconto_percentual) }),
    awaitsPrice: false,
  };
}

/** What a gift costs today, by its combo or the table of bonuses. */
function pricedAsGift(draft: OrderDraft, line: OrderFormItem): Partial<OrderFormItem> {
  const { bonusPrices, combosFor } = draft.market;
  if (combosFor !== draft.clientId) return { awaitsPrice: true };
  const price = line.comboMixBonusId
    ? mixBonusPrice(draft, line)
    : toNumber(bonusPrices.get(line.productId)?.preco) || undefined;
  return { ...(price !== undefined && { price, basePrice: price }), awaitsPrice: false };
}

/** The line at today's price of its table and unit, standing at its reference. */
export function priced(draft: OrderDraft, line: OrderFormItem): Partial<OrderFormItem> {
  if (line.isBonificado) return pricedAsGift(draft, line);
  if (line.comboId || line.hasComboPrice) return pricedByCombo(draft, line);
  const basePrice = resolveTablePrice(draft, line.productId, line.originalBasePrice);
  const unit = unitOfLine(line) ?? { fator_conversao: line.fatorConversao ?? 1, preco: null };
  const price = saleUnitPrice(basePrice, unit);
  return {
    basePrice,
    price,
    precoReferencia: price,
    percentualFlexibilidade: 0,
    awaitsPrice: !arePricesRead(draft),
  };
}
