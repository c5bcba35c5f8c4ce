import { bonusTierFor, type MixBonusCombo } from '@/catalog/combos/rules/combo';
import { toNumber } from '@/shared/toNumber';
import { type OrderDraft, perDraft } from '../draft';
import type { DraftEvent, Turn } from '../events';
import { changed, mapLines, quantityOf } from '../lineKinds';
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

/** A gift that stayed although so much was taken out of the order that it is no longer earned. */
export const hasUnearnedGift = (draft: OrderDraft) =>
  draft.items.some(({ comboMixBonusId, comboMixBonusFaixaId }) => {
    const combo = draft.market.mixBonusCombos.find(({ id }) => id === comboMixBonusId);
    const tier = combo?.faixas.find(({ id }) => id === comboMixBonusFaixaId);
    return !!combo && !!tier && bonusTierFor(combo, soldLines(draft)).bought < tier.qtd_venda_minima;
  });

const HALF_A_CENT = 0.005;

/**
 * A stored order doesn't name the mix combos that gave its bonus lines. Taken for ordinary ones they would spend the
 * salesperson's budget, and the combo would be offered once more.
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
        comboMixBonusFaixaId: tier.id,
        comboMixBonusNome: nome,
      };
    }
    return line;
  });
  return items === draft.items ? draft : { ...draft, items };
}

/** What the line's tier still gives beside its other lines; without the tier at hand nothing is known of a limit. */
export function mostOfGift({ market, items }: OrderDraft, line: OrderFormItem): number {
  const combo = market.mixBonusCombos.find(({ id }) => id === line.comboMixBonusId);
  const tier = combo?.faixas.find(({ id }) => id === line.comboMixBonusFaixaId);
  if (!tier) return Number.POSITIVE_INFINITY;
  const others = items.filter(
    ({ id, comboMixBonusId }) => id !== line.id && comboMixBonusId === line.comboMixBonusId,
  );
  return tier.qtd_bonus_maxima - quantityOf(others);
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
      comboMixBonusFaixaId: suggestion.faixaId,
      comboMixBonusNome: suggestion.comboNome,
    };
    return changed(line, {});
  });
  tell('success', `${suggestion.comboNome}: ${quantityOf(added)} un. bonificadas adicionadas`);
  return { ...draft, items: [...added, ...draft.items] };
}
