/*
 * Puts fixed combos into an order, changes how many of each it holds, and sums them up for
 * display. A combo is not stored as such: it exists as order lines that share a `comboId`, and
 * each line carries the quantity for one combo. `addFixedCombo` writes these marks, and
 * `countFixedCombo` and `comboSummaries` rely on them. Refusals leave the draft as it was and are
 * told through the turn.
 */
import { groupBy } from '@/shared/groupBy';
import { toNumber } from '@/shared/toNumber';
import { type OrderDraft, perDraft } from '../draft';
import type { DraftEvent, Turn } from '../events';
import { changed, mapLines } from '../lineKinds';
import type { OrderFormItem } from '../orderLine';
import { ceilingsFor, lineOfProduct } from '../pricing/addProduct';
import { freeStock, quantityText, sellsWithoutStock } from '../pricing/stock';
import { resolveTablePrice, surchargeFactor } from '../pricing/tablePrice';
import type { ComboSummary } from './records';

type EventOf<Type extends DraftEvent['type']> = Extract<DraftEvent, { type: Type }>;

/** Whether the combo of a line holds its goods today. */
export const isInKit = ({ market }: OrderDraft, line: OrderFormItem): boolean =>
  !!market.fixedCombos
    ?.find(({ codigo }) => codigo === line.comboCodigo)
    ?.itens.some(({ produto_id }) => produto_id === line.productId);

/** The fixed combos in the order, in the order in which they first appear. */
export const comboSummaries = perDraft((draft): readonly ComboSummary[] => {
  const named = draft.items.filter((line) => line.comboId && line.comboOrigem);
  return [...groupBy(named, (line) => line.comboId!)].map(([comboId, lines]) => {
    // Price before the combo's discount; the saving is computed from the same product. Six units
    // at 9 with 10% give 54 and 5.40.
    const valorOriginal = lines.reduce((sum, line) => sum + line.quantity * line.price, 0);
    const economia = lines.reduce(
      (sum, line) => sum + (line.quantity * line.price * line.discountPercent) / 100,
      0,
    );
    return {
      comboId,
      comboOrigem: lines[0]!.comboOrigem!,
      comboQuantidade: lines[0]!.comboQuantidade || 1,
      valorOriginal,
      valorComDesconto: valorOriginal - economia,
      economia,
      itens: lines.map((line) => ({
        productName: line.productName,
        productCode: line.productCode,
        quantity: line.quantity,
        baseQuantity: line.comboBaseQuantity || line.quantity,
        estoqueDisponivel: line.estoqueDisponivel ?? 0,
      })),
    };
  });
});

export function addFixedCombo(
  draft: OrderDraft,
  { combo }: EventOf<'fixedComboAdded'>,
  turn: Turn,
): OrderDraft {
  if (combo.itens.length === 0) {
    turn.tell('error', 'Este combo não possui itens');
    return draft;
  }
  // Matched by the combo's code, as `comboId` is new for each adding. More of the same combo comes
  // from the count, not from a second set of lines.
  if (draft.items.some((line) => line.comboCodigo === combo.codigo)) {
    turn.tell(
      'error',
      `O combo "${combo.nome}" já está no pedido. Altere a quantidade se desejar mais unidades.`,
    );
    return draft;
  }
  const comboId = turn.newId();
  const discountPercent = toNumber(combo.desconto_percentual);
  const added: OrderFormItem[] = [];
  for (const item of combo.itens) {
    const product = draft.market.products.get(item.produto_id);
    if (!product) continue;
    // Counts the lines added so far as well, so that a product listed twice in the combo cannot
    // take the same stock twice.
    const withAdded = { ...draft, items: [...draft.items, ...added] };
    const available = freeStock(withAdded, product.id, product.estoque_disponivel);
    const isShort = !sellsWithoutStock(draft) && available < item.quantidade;
    if (isShort) {
      const units = quantityText(Math.max(0, available));
      turn.tell(
        'warning',
        `Produto "${product.nome}" com estoque insuficiente. Adicionado ${units} unidades.`,
      );
    }
    // A short product goes in with what is left: 3 in stock for 5 needed gives a line of 3. With
    // nothing left, the warning is told and the line is omitted.
    const quantity = isShort ? available : item.quantidade;
    if (quantity <= 0) continue;

    const reference = resolveTablePrice(draft, product.id, product.preco_base);
    // The combo's own price bears the surcharge of the payment condition; the table price serves
    // as the reference for comparison.
    const price = item.preco_unitario * surchargeFactor(draft);
    // `comboBaseQuantity` is what was really added, not what the combo asks for, so later counts
    // multiply the shortened quantity. The flexibility percentage is the distance from the table
    // price before the discount: 10 against 9 gives 10, and a dearer combo price gives a negative
    // figure.
    added.push(
      changed(lineOfProduct(product, turn.newId()), {
        quantity,
        price,
        basePrice: reference,
        discountPercent,
        ...ceilingsFor(draft, product),
        unidadeId: item.unidade_id ?? undefined,
        unidadeCodigo: item.unidade?.codigo || product.unidade || 'UN',
        fatorConversao: 1,
        grupoId: product.grupo_id,
        volumeDiscountPercent: 0,
        precoReferencia: reference,
        percentualFlexibilidade: reference > 0 ? ((reference - price) / reference) * 100 : 0,
        comboOrigem: combo.nome,
        comboId,
        comboCodigo: combo.codigo,
        comboQuantidade: 1,
        comboBaseQuantity: quantity,
      }),
    );
  }
  // No line could be added, so no success is told and the draft stays the same object.
  if (added.length === 0) return draft;
  turn.tell('success', `Combo "${combo.nome}" adicionado com ${added.length} item(s)`);
  return { ...draft, items: [...added, ...draft.items] };
}

/** How many of the combo the order holds. */
export function countFixedCombo(
  draft: OrderDraft,
  { comboId, count }: EventOf<'fixedComboCounted'>,
  { tell }: Turn,
): OrderDraft {
  // Written as a negation so that NaN is refused along with counts below 1.
  if (!(count >= 1)) return draft;
  const isOfCombo = (line: OrderFormItem) => line.comboId === comboId;
  if (!sellsWithoutStock(draft)) {
    // Every line is tested before one is changed; a single shortage refuses the whole count, so
    // the combo's lines stay in proportion.
    for (const line of draft.items.filter(isOfCombo)) {
      if (!line.comboBaseQuantity) continue;
      const needed = line.comboBaseQuantity * count;
      // The combo's own lines are exempted, since the new count replaces what they hold. With 7 in
      // stock and 2 per combo, 7 are available, and at most 3 combos fit.
      const available = freeStock(draft, line.productId, line.estoqueDisponivel, isOfCombo);
      if (needed <= available) continue;
      const most = Math.max(1, Math.floor(available / line.comboBaseQuantity));
      tell(
        'error',
        `Estoque insuficiente para "${line.productName}". Disponível: ${quantityText(available)}, Necessário: ${quantityText(needed)}. Quantidade máxima de combos: ${most}`,
      );
      return draft;
    }
  }
  // Multiplies the base quantity and not the present one, so repeated counts do not build up: base
  // 2 counted 3 and then 2 gives 6 and then 4.
  const items = mapLines(draft.items, (line) =>
    isOfCombo(line) && line.comboBaseQuantity
      ? changed(line, { quantity: line.comboBaseQuantity * count, comboQuantidade: count })
      : line,
  );
  return { ...draft, items };
}
