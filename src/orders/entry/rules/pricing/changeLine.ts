import { saleUnitPrice } from '@/catalog/prices/rules/saleUnits';
import { formatMoney, roundToCents } from '@/shared/money';
import { formatNumber, roundTo } from '@/shared/numbers';
import { toNumber } from '@/shared/toNumber';
import { mostOfGift } from '../combos/mixBonus';
import type { OrderDraft } from '../draft';
import type { DraftEvent, Turn } from '../events';
import { parseLeadingDecimal } from '../formulas/leadingNumber';
import { roundAsErp } from '../formulas/roundAsErp';
import { changed, isPlainLine, mapLines } from '../lineKinds';
import type { OrderFormItem } from '../orderLine';
import {
  atLeastSmallest,
  freeStock,
  quantityText,
  sellsWithoutStock,
  unitsWithin,
  withinStock,
} from './stock';
import { arePricesRead, resolveTablePrice } from './tablePrice';
import { volumeDiscount } from './volumeDiscount';

type EventOf<Type extends DraftEvent['type']> = Extract<DraftEvent, { type: Type }>;

const NOTICEABLE_PERCENT = 0.001;

function changeLine(
  draft: OrderDraft,
  lineId: string,
  change: (line: OrderFormItem) => Partial<OrderFormItem>,
): OrderDraft {
  const items = mapLines(draft.items, (line) => {
    const changes = line.id === lineId ? change(line) : {};
    return Object.keys(changes).length > 0 ? changed(line, changes) : line;
  });
  return items === draft.items ? draft : { ...draft, items };
}

/** Null where not even one box is there. */
function stockedQuantity(
  draft: OrderDraft,
  line: OrderFormItem,
  quantity: number,
  factor: number,
  turn: Turn,
) {
  if (sellsWithoutStock(draft)) return quantity;
  const free = freeStock(draft, line.productId, line.estoqueDisponivel, ({ id }) => id === line.id);
  const available = unitsWithin(free, factor);
  const allowed = factor > 1 && available < 1 ? null : withinStock(quantity, available);
  if (allowed !== quantity) {
    turn.tell('error', `Quantidade excede o estoque disponível (${quantityText(Math.max(0, available))})`);
  }
  return allowed;
}

/** A tier that is reached replaces the line's discount; a tier that is left takes only its own away. */
function discountForQuantity(
  draft: OrderDraft,
  line: OrderFormItem,
  quantity: number,
): Partial<OrderFormItem> {
  // What a combo, a campaign or a bonus gives was promised for these goods and stands.
  if (!isPlainLine(line)) return {};
  const volume = volumeDiscount(draft, line, quantity);
  const before = line.volumeDiscountPercent ?? 0;
  const isOfVolume = before > 0 && before === line.discountPercent;
  if (volume.volumeDiscountPercent > 0) {
    const replacedDiscount = isOfVolume ? line.replacedDiscount : line.discountPercent;
    return { ...volume, discountPercent: volume.volumeDiscountPercent, replacedDiscount };
  }
  return isOfVolume ? { ...volume, discountPercent: 0 } : volume;
}

export const enterQuantity = (draft: OrderDraft, event: EventOf<'quantityEntered'>, turn: Turn): OrderDraft =>
  changeLine(draft, event.lineId, (line) => {
    // The quantity of a campaign's gift follows the purchase.
    if (line.campanhaId || !Number.isFinite(event.quantity)) return {};
    const asked = atLeastSmallest(Math.min(event.quantity, mostOfGift(draft, line)));
    if (asked < event.quantity)
      turn.tell('error', `Máximo de ${quantityText(asked)} unidades bonificadas neste item`);
    // Fewer boxes than the line has are taken all the same: it may be older than the stock.
    const quantity =
      stockedQuantity(draft, line, asked, line.fatorConversao ?? 1, turn) ?? Math.min(asked, line.quantity);
    return { quantity, ...discountForQuantity(draft, line, quantity) };
  });

const isPriceOpen = (line: OrderFormItem) => !line.campanhaId && !line.isBonificado;

const clamp = (value: number, highest: number) => Math.min(highest, Math.max(0, value));

/** A lower price becomes a discount on the reference, so that one ceiling holds for both; a higher one isn't taken. */
export const enterPrice = (draft: OrderDraft, event: EventOf<'priceEntered'>, turn: Turn): OrderDraft =>
  changeLine(draft, event.lineId, (line) => {
    if (!isPriceOpen(line)) return {};
    const price = Math.max(0, event.price || 0);
    const reference = line.precoReferencia || line.price;
    if (reference <= 0 || price >= reference) {
      if (reference > 0 && roundToCents(price) > roundToCents(reference)) {
        turn.tell('warning', `Preço acima da tabela não é aceito. Fica em ${formatMoney(reference)}.`);
      }
      return { price: reference, discountPercent: 0, percentualFlexibilidade: 0 };
    }
    // Without the last binary digits: a price exactly at a limit must not lie below it.
    const wanted = roundTo(((reference - price) / reference) * 100, 9);
    const highest = line.maxDiscount;
    if (wanted > highest + NOTICEABLE_PERCENT) {
      turn.tell('warning', `Desconto máximo permitido: ${highest.toFixed(2)}%. Preço ajustado ao limite.`);
    }
    return { price: reference, discountPercent: clamp(wanted, highest), percentualFlexibilidade: 0 };
  });

export const enterDiscount = (draft: OrderDraft, event: EventOf<'discountEntered'>): OrderDraft =>
  changeLine(draft, event.lineId, (line) => {
    // The field shows two places: left as it is, it must not round the discount that a typed price has made.
    const isShown = event.percent === roundAsErp(line.discountPercent);
    if (!isPriceOpen(line) || isShown) return {};
    return { discountPercent: clamp(event.percent || 0, line.maxDiscount) };
  });

export const chooseUnit = (draft: OrderDraft, event: EventOf<'unitChosen'>, turn: Turn): OrderDraft =>
  changeLine(draft, event.lineId, (line) => {
    const unit = line.availableUnits?.find(({ unidade_id }) => unidade_id === event.unidadeId);
    if (!unit) return {};
    const fatorConversao = toNumber(unit.fator_conversao) || 1;
    const quantity = stockedQuantity(draft, line, line.quantity, fatorConversao, turn);
    if (quantity === null) return {};
    // A stored line knows only the price of its own unit, from which that of another one can't be told.
    const basePrice = arePricesRead(draft)
      ? resolveTablePrice(draft, line.productId, line.originalBasePrice)
      : line.basePrice;
    const price = saleUnitPrice(basePrice, unit);
    return {
      quantity,
      unidadeId: unit.unidade_id,
      unidadeCodigo: unit.unidade?.codigo,
      fatorConversao,
      basePrice,
      price,
      precoReferencia: price,
      percentualFlexibilidade: 0,
    };
  });

/** One line of a fixed combo takes the whole combo with it. */
export function removeLine(draft: OrderDraft, lineId: string): OrderDraft {
  const removed = draft.items.find((line) => line.id === lineId);
  if (!removed) return draft;
  const items = draft.items.filter((line) =>
    removed.comboId ? line.comboId !== removed.comboId : line.id !== lineId,
  );
  return { ...draft, items, editingItemId: draft.editingItemId === lineId ? null : draft.editingItemId };
}

export function applyGeneralDiscount(
  draft: OrderDraft,
  event: EventOf<'generalDiscountEntered'>,
  turn: Turn,
): OrderDraft {
  const percent = parseLeadingDecimal(event.text);
  if (percent === null || percent < 0 || percent > 100) {
    turn.tell('error', 'Informe um percentual válido entre 0 e 100');
    return draft;
  }
  const eligible = draft.items.filter(isPlainLine);
  if (eligible.length === 0) {
    turn.tell('info', 'Nenhum item de venda para aplicar desconto');
    return draft;
  }
  if (!event.overwrite && eligible.some((line) => line.discountPercent > 0)) {
    const text = 'Existem itens com desconto já lançado. Deseja sobrescrever todos com o desconto geral?';
    return { ...draft, question: { text, yes: { ...event, overwrite: true } } };
  }
  const items = mapLines(draft.items, (line) =>
    isPlainLine(line) ? changed(line, { discountPercent: percent }) : line,
  );
  const count = `${eligible.length} ${eligible.length === 1 ? 'item' : 'itens'}`;
  turn.tell('success', `Desconto de ${formatNumber(percent)}% aplicado a ${count}`);
  return { ...draft, items };
}
