import { bonusTierFor, type MixBonusCombo } from '@/catalog/combos/rules/combo';
import { toNumber } from '@/shared/toNumber';
import { type OrderDraft, perDraft } from '../draft';
import type { DraftEvent, Turn } from '../events';
import { changed, mapLines, quantityOf } from '../lineKinds';
import { agreedOrder, isAgreed, isPurchaseKept } from '../opening/agreed';
import type { OrderFormItem } from '../orderLine';
import type { MixBonusSuggestion } from './records';

type EventOf<Type extends DraftEvent['type']> = Extract<DraftEvent, { type: Type }>;

/** Applied is what has lines in the order. */
export const appliedMixBonusIds = perDraft(
  (draft): ReadonlySet<string> =>
    new Set(draft.items.flatMap((line) => (line.comboMixBonusId ? [line.comboMixBonusId] : []))),
);

/** What counts as bought: bonus lines earn no further bonus. */
const soldLines = perDraft((draft) =>
  draft.items
    .filter((line) => !line.isBonificado)
    .map((line) => ({ produtoId: line.productId, quantidade: line.quantity })),
);

const described = (
  combo: MixBonusCombo,
  tier: MixBonusCombo['faixas'][number],
  bought: number,
): MixBonusSuggestion => ({
  comboId: combo.id,
  comboNome: combo.nome,
  operacao: combo.operacao ?? null,
  faixaId: tier.id ?? '',
  qtdVendaMinima: tier.qtd_venda_minima,
  qtdVendaAtual: bought,
  qtdBonusMaxima: tier.qtd_bonus_maxima,
  proximaFaixaQtd: null,
  itensDisponiveis: [],
});

export const mixBonusSuggestions = perDraft((draft): readonly MixBonusSuggestion[] =>
  draft.market.mixBonusCombos.flatMap((combo) => {
    if (appliedMixBonusIds(draft).has(combo.id)) return [];
    const { bought, reached, next } = bonusTierFor(combo, soldLines(draft));
    if (!reached || bought <= 0) return [];
    return {
      ...described(combo, reached, bought),
      proximaFaixaQtd: next?.qtd_venda_minima ?? null,
      itensDisponiveis: reached.itens.map((item) => ({
        produtoId: item.produto_id,
        produtoCodigo: item.produto?.codigo ?? '',
        produtoNome: item.produto?.nome ?? '',
        precoUnitario: item.preco_unitario,
      })),
    };
  }),
);

export const appliedMixBonus = perDraft((draft): readonly MixBonusSuggestion[] =>
  draft.market.mixBonusCombos.flatMap((combo) => {
    if (!appliedMixBonusIds(draft).has(combo.id)) return [];
    const { bought, reached } = bonusTierFor(combo, soldLines(draft));
    const tier = reached ?? combo.faixas[0];
    return tier ? described(combo, tier, bought) : [];
  }),
);

/**
 * The tiers that the purchase reaches give together: each of their products at its price there, and as many as the best
 * of them.
 */
function earnedOf(draft: OrderDraft, combo: MixBonusCombo) {
  const { bought } = bonusTierFor(combo, soldLines(draft));
  const isReached = (tier: MixBonusCombo['faixas'][number]) => tier.qtd_venda_minima <= bought;
  return {
    most: Math.max(0, ...combo.faixas.filter(isReached).map((tier) => tier.qtd_bonus_maxima)),
    /** The tier whose price the gift has must be reached, not just any that holds the product. */
    gives: ({ productId, price }: OrderFormItem) => {
      const offers = combo.faixas.flatMap((tier) =>
        tier.itens
          .filter(({ produto_id }) => produto_id === productId)
          .map((item) => ({ distance: Math.abs(item.preco_unitario - price), isReached: isReached(tier) })),
      );
      const nearest = Math.min(...offers.map(({ distance }) => distance));
      return offers.some((offer) => offer.isReached && offer.distance === nearest);
    },
  };
}

/** What the highest tier that is reached asks for the gift; without one, the first that holds it. */
export function mixBonusPrice(draft: OrderDraft, line: OrderFormItem): number | undefined {
  const combo = draft.market.mixBonusCombos.find(({ id }) => id === line.comboMixBonusId);
  if (!combo) return undefined;
  const { bought } = bonusTierFor(combo, soldLines(draft));
  const isGift = ({ produto_id }: { produto_id: string }) => produto_id === line.productId;
  const tiers = combo.faixas.filter(({ itens }) => itens.some(isGift));
  const tier = tiers.findLast(({ qtd_venda_minima }) => qtd_venda_minima <= bought) ?? tiers[0];
  return tier?.itens.find(isGift)?.preco_unitario;
}

const giftsOf = ({ items }: OrderDraft, comboId: string) =>
  items.filter(({ comboMixBonusId }) => comboMixBonusId === comboId);

/** Gifts that stayed although so much was taken out of the order that it no longer earns them. */
export const unearnedGifts = perDraft((draft): readonly OrderFormItem[] =>
  [...appliedMixBonusIds(draft)].flatMap((id) => {
    const gifts = giftsOf(draft, id);
    if (isPurchaseKept(draft) && gifts.every((line) => isAgreed(draft, line))) return [];
    const combo = draft.market.mixBonusCombos.find((each) => each.id === id);
    // The combo is over; while the list is on its way nothing is known of it.
    if (!combo) return draft.market.combosFor === draft.clientId ? gifts : [];
    const { most, gives } = earnedOf(draft, combo);
    return quantityOf(gifts) > most ? gifts : gifts.filter((line) => !gives(line));
  }),
);

/** Gifts that the customer's combos don't hold, or no more; a stored order keeps what was given to its own. */
export function removeForeignGifts(draft: OrderDraft, { tell }: Turn): OrderDraft {
  const { market, clientId } = draft;
  if (market.combosFor !== clientId || agreedOrder(draft)) return draft;
  const holds = ({ faixas }: MixBonusCombo, productId: string) =>
    faixas.some(({ itens }) => itens.some(({ produto_id }) => produto_id === productId));
  const isForeign = ({ comboMixBonusId, productId }: OrderFormItem) =>
    !!comboMixBonusId &&
    !market.mixBonusCombos.some((combo) => combo.id === comboMixBonusId && holds(combo, productId));
  const foreign = draft.items.filter(isForeign);
  if (foreign.length === 0) return draft;
  for (const name of new Set(foreign.map((line) => line.comboMixBonusNome)))
    tell('info', `${name} removido: não disponível para este cliente`);
  return { ...draft, items: draft.items.filter((line) => !isForeign(line)) };
}

const HALF_A_CENT = 0.005;

/**
 * Orders from before don't name the mix combos that gave their bonus lines. Taken for ordinary ones they would spend
 * the salesperson's budget, and the combo would be offered once more.
 */
export function recognizeMixBonus(draft: OrderDraft): OrderDraft {
  const { mixBonusCombos, bonusPrices } = draft.market;
  if (mixBonusCombos.length === 0 || !draft.items.some((line) => line.hasUnknownOrigin)) return draft;
  const items = mapLines(draft.items, (line) => {
    const costs = (price: number) => Math.abs(price - line.price) <= HALF_A_CENT;
    // At the price of the bonus table it may as well be an ordinary one.
    if (!line.hasUnknownOrigin || costs(toNumber(bonusPrices.get(line.productId)?.preco))) return line;
    for (const { id, nome, operacao, faixas } of mixBonusCombos) {
      const tier = faixas.find(({ itens }) =>
        itens.some((item) => item.produto_id === line.productId && costs(item.preco_unitario)),
      );
      if (!tier || (operacao || undefined) !== line.campanhaOperacao) continue;
      return {
        ...line,
        hasUnknownOrigin: undefined,
        comboMixBonusId: id,
        comboMixBonusNome: nome,
      };
    }
    return line;
  });
  return items === draft.items ? draft : { ...draft, items };
}

/** What the purchase still earns beside the combo's other gifts; a gift that it no longer earns can't grow. */
export function mostOfGift(draft: OrderDraft, line: OrderFormItem): number {
  const combo = draft.market.mixBonusCombos.find(({ id }) => id === line.comboMixBonusId);
  if (!combo) return Number.POSITIVE_INFINITY;
  const others = giftsOf(draft, combo.id).filter(({ id }) => id !== line.id);
  return Math.max(earnedOf(draft, combo).most - quantityOf(others), line.quantity);
}

export function addMixBonusLines(
  draft: OrderDraft,
  { suggestion, chosen }: EventOf<'mixBonusPicked'>,
  { tell, newId }: Turn,
): OrderDraft {
  if (chosen.length === 0) return draft;
  const added = chosen.map((item): OrderFormItem => {
    const line = {
      id: newId(),
      productId: item.produtoId,
      productName: item.produtoNome,
      productCode: item.produtoCodigo,
      quantity: item.quantidade,
      price: item.precoUnitario,
      basePrice: item.precoUnitario,
      originalBasePrice: item.precoUnitario,
      discountPercent: 0,
      maxDiscount: 0,
      finalValue: 0,
      estoqueDisponivel: toNumber(draft.market.products.get(item.produtoId)?.estoque_disponivel),
      isBonificado: true,
      campanhaOperacao: suggestion.operacao ?? undefined,
      comboMixBonusId: suggestion.comboId,
      comboMixBonusNome: suggestion.comboNome,
    };
    return changed(line, {});
  });
  tell('success', `${suggestion.comboNome}: ${quantityOf(added)} un. bonificadas adicionadas`);
  return { ...draft, items: [...added, ...draft.items] };
}
