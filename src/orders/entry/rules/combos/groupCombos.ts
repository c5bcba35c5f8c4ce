/*
 * Works out from the draft and its market which combo groups are within reach, which are applied
 * and what they save, and which can be composed from their products. Before a group is applied,
 * lines are matched by product; afterwards they are matched by the comboGrupoId they carry. The
 * three lists are remembered for each draft object through perDraft, so a draft must be replaced
 * and never changed in place. The remaining functions answer for a single line or product whether
 * the group, its price or its discount holds.
 */
import type { GroupCombo, GroupComboProduct } from '@/catalog/combos/rules/combo';
import { toNumber } from '@/shared/toNumber';
import { type OrderDraft, perDraft } from '../draft';
import { exceeds, isWithinRounding, reductionOf } from '../formulas/reduction';
import { quantityOf, totalValueOf } from '../lineKinds';
import type { Market } from '../market';
import type { OrderFormItem } from '../orderLine';
import { resolveTablePrice, surchargeFactor } from '../pricing/tablePrice';
import type { ComboGrupoOffer, ComboGrupoSuggestion } from './records';

/**
 * Keyed by the group object, so each set is built once and goes when the group does. Changing a
 * group's products in place would leave an outdated set here.
 */
const productIds = new WeakMap<GroupCombo, ReadonlySet<string>>();

function productIdsOf(group: GroupCombo) {
  let ids = productIds.get(group);
  if (!ids) {
    // A group without a product list gets an empty set and so matches no line.
    ids = new Set((group.combos_grupo_produtos ?? []).map(({ produto_id }) => produto_id));
    productIds.set(group, ids);
  }
  return ids;
}

const described = (group: GroupCombo, lines: readonly OrderFormItem[], economia: number) => ({
  comboGrupoId: group.id,
  comboGrupoNome: group.nome,
  descontoPercentual: toNumber(group.desconto_percentual),
  quantidadeMinima: toNumber(group.quantidade_minima),
  quantidadeAtual: quantityOf(lines),
  itensElegiveis: lines.map((line) => line.id),
  economia,
});

const isApplied = (draft: OrderDraft, { id }: GroupCombo) => draft.appliedComboGroupIds.includes(id);

/** Groups of which the order holds products, the highest discount first. */
export const comboGroupSuggestions = perDraft((draft): readonly ComboGrupoSuggestion[] =>
  draft.market.groupCombos
    .filter((group) => !isApplied(draft, group))
    .flatMap((group) => {
      const ids = productIdsOf(group);
      // Lines with a comboId are left out, so their units don't help to reach the minimum. The
      // minimum itself isn't checked here: a group with a single matching line is listed too.
      const lines = draft.items.filter((line) => !line.comboId && ids.has(line.productId));
      // An estimate of what applying would save: lines worth 200 at 15 percent give 30.
      const saved = (totalValueOf(lines) * toNumber(group.desconto_percentual)) / 100;
      return lines.length > 0 ? described(group, lines, saved) : [];
    })
    .sort((a, b) => b.descontoPercentual - a.descontoPercentual),
);

export const appliedComboGroups = perDraft((draft): readonly ComboGrupoSuggestion[] =>
  draft.appliedComboGroupIds.flatMap((id) => {
    // An applied id that the market doesn't hold yields no entry; undoUnearnedGroups finds such
    // ids by itself.
    const group = draft.market.groupCombos.find((each) => each.id === id);
    if (!group) return [];
    const lines = draft.items.filter((line) => line.comboGrupoId === id);
    // The saving is the gap between quantity times price and the lines' total: 10 units at 5.00
    // make 50, and with a total of 45 the saving is 5. Without lines it is 0.
    const full = lines.reduce((sum, line) => sum + line.quantity * line.price, 0);
    return described(group, lines, full - totalValueOf(lines));
  }),
);

/** Groups that can be composed from their products. */
export const comboGroupPickers = perDraft((draft): readonly ComboGrupoOffer[] =>
  draft.market.groupCombos
    .filter((group) => !isApplied(draft, group))
    .flatMap((group) => {
      // Entries without product data can't be shown with a name or code; a group left with none of
      // them gets no picker.
      const products = (group.combos_grupo_produtos ?? []).filter(({ produtos }) => produtos);
      if (products.length === 0) return [];
      return {
        comboGrupoId: group.id,
        comboGrupoNome: group.nome,
        descontoPercentual: toNumber(group.desconto_percentual),
        quantidadeMinima: toNumber(group.quantidade_minima),
        quantidadeMaximaItem: toNumber(group.quantidade_maxima_item) || null,
        itensDisponiveis: products.map((product) => ({
          produtoId: product.produto_id,
          produtoCodigo: product.produtos?.codigo ?? '',
          produtoNome: product.produtos?.nome ?? '',
          precoUnitario: groupPrice(draft, product),
          operacao: product.operacao ?? null,
        })),
      };
    }),
);

/** Its own price in the group, else that of the order's table. */
function groupPrice(draft: OrderDraft, { produto_id, preco_unitario }: GroupComboProduct): number {
  // A price of zero counts as no price of its own, just as in hasOwnPriceInGroup; the two must
  // agree, or a line would be marked with the wrong kind of price. With a factor of 1.02, an own
  // price of 20 becomes 20.40.
  if (toNumber(preco_unitario)) return toNumber(preco_unitario) * surchargeFactor(draft);
  const product = draft.market.products.get(produto_id);
  // A product that the market doesn't know is offered at 0.
  return product ? resolveTablePrice(draft, produto_id, product.preco_base) : 0;
}

export const hasOwnPriceInGroup = ({ groupCombos }: Market, groupId: string, productId: string) =>
  !!groupCombos
    .find(({ id }) => id === groupId)
    ?.combos_grupo_produtos?.some(
      (product) => product.produto_id === productId && toNumber(product.preco_unitario),
    );

/** The group of the line, while it is in force and gives these goods. */
export const groupOf = (
  { groupCombos }: Market,
  { comboGrupoId, productId }: Pick<OrderFormItem, 'comboGrupoId' | 'productId'>,
) => groupCombos.find((group) => group.id === comboGrupoId && productIdsOf(group).has(productId));

/** The discount of the combo group, and nothing typed on top of it. */
export function isGroupDiscount({ market }: OrderDraft, line: OrderFormItem): boolean {
  if (!line.comboGrupoId) return false;
  const group = groupOf(market, line);
  // The group of a stored order may have ended: its discount was agreed.
  if (!group) return true;
  // The group's percent is read from the market, not from the line. A reduction somewhat above it
  // still passes if the excess is mere rounding at the line's price: 10.02 against 10 leaves 0.02
  // to be judged.
  const percent = toNumber(group.desconto_percentual);
  return !exceeds(line, percent) || isWithinRounding(line.price, reductionOf(line) - percent);
}
