/*
 * Turns the adding of a product, for sale or as a bonus, into a new draft with the line in front
 * and open for editing. A sale first looks for a line that already sells the product, then picks a
 * unit that the stock allows, converts the quantity to it, and only then sets ceilings, price and
 * volume discount. A refusal tells the user why and returns the same draft.
 */
import { conversionFactor, proposedUnit } from '@/catalog/prices/rules/saleUnits';
import { toNumber } from '@/shared/toNumber';
import type { OrderDraft } from '../draft';
import type { DraftEvent, Turn } from '../events';
import { changed } from '../lineKinds';
import type { OrderProduct, ProductUnit } from '../market';
import type { OrderFormItem } from '../orderLine';
import { ceilingOf } from './priceRules';
import { freeStock, quantityText, sellsWithoutStock, unitsWithin, withinStock } from './stock';
import { priced } from './tablePrice';
import { volumeDiscount } from './volumeDiscount';

type EventOf<Type extends DraftEvent['type']> = Extract<DraftEvent, { type: Type }>;

/** Fields that every line of a product has, before it is priced. */
export const lineOfProduct = (product: OrderProduct, id: string): OrderFormItem => ({
  id,
  productId: product.id,
  productName: product.nome,
  productCode: product.codigo,
  quantity: 1,
  price: 0,
  basePrice: 0,
  originalBasePrice: toNumber(product.preco_base),
  discountPercent: 0,
  maxDiscount: 0,
  finalValue: 0,
  estoqueDisponivel: toNumber(product.estoque_disponivel),
});

/** The ceilings of a line that the user may discount. */
export function ceilingsFor(draft: OrderDraft, product: Pick<OrderProduct, 'id' | 'desconto_maximo'>) {
  // Null means no limit of the product's own, while 0 stays 0 and forbids a discount. The
  // salesperson's ceiling replaces this one even where it is higher.
  const productMaxDiscount = product.desconto_maximo ?? 100;
  return { productMaxDiscount, maxDiscount: ceilingOf(draft, product.id) ?? productMaxDiscount };
}

/**
 * Lines of a combo, a bonus or a campaign don't count, so a product that is in the order only as a
 * gift can still be sold.
 */
const soldLineOf = (draft: OrderDraft, productId: string) =>
  draft.items.find(
    (line) =>
      line.productId === productId &&
      !line.comboId &&
      !line.isBonificado &&
      !line.campanhaId &&
      !line.campanhaOperacao,
  );

export function addProduct(draft: OrderDraft, event: EventOf<'productAdded'>, turn: Turn): OrderDraft {
  const { product, units, suggestion } = event;
  const asksQuantity = event.quantity === undefined;
  const existing = soldLineOf(draft, product.id);
  if (existing) {
    turn.tell('info', 'Produto já adicionado — edite a quantidade ou o preço');
    return { ...draft, editingItemId: existing.id, asksQuantity };
  }
  const free = freeStock(draft, product.id, product.estoque_disponivel);
  const limited = !sellsWithoutStock(draft);
  const proposed = proposedUnit(
    units.map((each) => ({ ...each, unidade_padrao: each.unidade_padrao ?? null })),
  );
  // Where selling without stock is allowed every unit fits, so the proposed one is kept and the
  // refusal below can't happen.
  const fits = (unit: ProductUnit | null) => !limited || unitsWithin(free, conversionFactor(unit)) > 0;
  const isThere = fits(proposed);
  // Of less than a box the pieces are sold, or else smaller boxes.
  const unit = isThere ? proposed : (units.find((each) => conversionFactor(each) === 1) ?? units.find(fits));
  if (!isThere && (free <= 0 || !unit)) {
    turn.tell('error', `Produto "${product.nome}" não possui estoque disponível`);
    return draft;
  }

  const fatorConversao = conversionFactor(unit);
  // The quantity was meant in the proposed unit. Two boxes of 12 that have to be sold as pieces
  // become 2 * (12 / 1) = 24, and only then is the stock compared, in the same unit.
  const asked = (event.quantity ?? 1) * (conversionFactor(proposed) / fatorConversao);
  const available = unitsWithin(free, fatorConversao);
  const quantity = limited ? withinStock(asked, available) : asked;
  if (quantity !== asked) {
    turn.tell('warning', `Quantidade ajustada para estoque disponível (${quantityText(available)})`);
  }

  // The order of the spreads matters: quantity and ceilings replace the placeholders of
  // lineOfProduct, and the suggestion comes last so that its fields win.
  const line: OrderFormItem = {
    ...lineOfProduct(product, turn.newId()),
    quantity,
    ...ceilingsFor(draft, product),
    grupoId: product.grupo_id,
    unidadeId: unit?.unidade_id,
    unidadeCodigo: unit?.unidade?.codigo || product.unidade || 'UN',
    fatorConversao,
    availableUnits: units.length > 0 ? units : undefined,
    ...suggestion,
  };
  // Needs the final quantity, after the stock has cut it, or a tier could be granted that the line
  // doesn't reach.
  const volume = volumeDiscount(draft, line, quantity);
  const added = changed(line, {
    ...priced(draft, line),
    ...volume,
    discountPercent: volume.volumeDiscountPercent,
  });
  return { ...draft, items: [added, ...draft.items], editingItemId: added.id, asksQuantity };
}

export function addBonusProduct(
  draft: OrderDraft,
  { product }: EventOf<'bonusProductAdded'>,
  turn: Turn,
): OrderDraft {
  const { company, bonusPrices } = draft.market;
  // The bonus table belongs to the company, so the order's own price table plays no part here.
  if (!company?.tabela_preco_bonificacao_id) {
    turn.tell('error', 'Tabela de preços de bonificação não configurada');
    return draft;
  }
  const price = toNumber(bonusPrices.get(product.id)?.preco);
  if (price <= 0) {
    turn.tell('error', `Produto "${product.nome}" não possui preço na tabela de bonificação`);
    return draft;
  }
  // The line gets no sale unit, so one price serves for the sale unit and the base unit alike. The
  // quantity stays 1 until the user answers the question for it.
  const added = changed(lineOfProduct(product, turn.newId()), {
    price,
    basePrice: price,
    originalBasePrice: price,
    isBonificado: true,
    campanhaOperacao: company.operacao_bonificacao_codigo || undefined,
  });
  return { ...draft, items: [added, ...draft.items], editingItemId: added.id, asksQuantity: true };
}
