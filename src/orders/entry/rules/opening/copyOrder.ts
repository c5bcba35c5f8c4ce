/*
 * Turns a stored order into a new draft in three steps that hand over through `copiedOrder`. First
 * the header is copied and the source's lines are set aside, then a price table is settled, and
 * last the lines are built once that table's prices are there. `isTableSettled` tells the second
 * step from the third, and a null `copiedOrder` means that nothing is left to do. The steps can
 * therefore be tried repeatedly: each returns the draft unchanged when it is not its turn.
 */
import { groupBy } from '@/shared/groupBy';
import { toNumber } from '@/shared/toNumber';
import { newDraft, type OrderDraft } from '../draft';
import type { DraftEvent, Turn } from '../events';
import { inUse } from '../header/changeHeader';
import { allowedPriceTables, only } from '../header/choices';
import { customerOf } from '../header/customer';
import { changed } from '../lineKinds';
import type { OrderProduct } from '../market';
import type { OrderFormItem } from '../orderLine';
import { ceilingsFor, lineOfProduct } from '../pricing/addProduct';
import { arePricesRead, priced } from '../pricing/tablePrice';
import { headerOf } from './openEdited';
import { splitReplicableItems } from './replicate';
import type { CopiedOrder } from './storedOrder';

type EventOf<Type extends DraftEvent['type']> = Extract<DraftEvent, { type: Type }>;

/**
 * An order in one of these states does not pass its table on as the usual one.
 */
const NOT_YET_SOLD = new Set(['draft', 'rascunho', 'pending_approval', 'cancelled']);

/** Takes the header over; delivery date and salesperson are found anew. */
export function copyStoredOrder(draft: OrderDraft, event: EventOf<'storedOrderCopied'>): OrderDraft {
  const { order, lines, parts, otherProducts } = event;
  const header = headerOf(order);
  // The order of the spreads matters: the copied header replaces the blank one, and the fields
  // below replace parts of it. The table stays empty here, and its id waits in `copiedOrder` until
  // it is known to be in use.
  return {
    ...newDraft(draft.market),
    ...header,
    priceTableId: '',
    usualTableId: NOT_YET_SOLD.has(order.status) ? '' : header.priceTableId,
    vendedorIdOverride: '',
    deliveryDate: null,
    mode: 'replicate',
    capturedPosition: draft.capturedPosition,
    copiedOrder: {
      priceTableId: header.priceTableId,
      isTableSettled: false,
      lines,
      units: groupBy(parts.units, (unit) => unit.produto_id),
      otherProducts: new Map(otherProducts.map((product) => [product.id, product])),
    },
  };
}

/** The source's table and terms, while they are still in use. */
export function settleCopiedTable(settling: OrderDraft, { tell }: Turn): OrderDraft {
  const { copiedOrder: copied, market } = settling;
  if (!copied || copied.isTableSettled) return settling;
  // Tables, conditions and methods must have been read by now: against empty lists every id would
  // count as retired and be dropped.
  const draft = {
    ...settling,
    paymentConditionId: inUse(market.conditions, settling.paymentConditionId) ?? '',
    paymentMethodId: inUse(market.methods, settling.paymentMethodId) ?? '',
  };
  // Settled even if no table is found below. The step then does not run or warn again, and the
  // lines wait for the user's choice.
  const copiedOrder = { ...copied, isTableSettled: true };
  const isInUse = market.tables.some((table) => table.id === copied.priceTableId);
  if (isInUse) return { ...draft, copiedOrder, priceTableId: copied.priceTableId };

  const allowed = allowedPriceTables(draft);
  const own = customerOf(draft)?.tabela_preco_id;
  // The customer's own table goes first, then a sole allowed one. With t1 and t2 allowed and no
  // table of his own, none is taken and the user must choose.
  const table = allowed.find(({ id }) => id === own) ?? only(allowed);
  // A source that had no table has lost nothing, so there is no warning.
  if (copied.priceTableId) {
    tell(
      'warning',
      table
        ? `A tabela de preço do pedido original não está mais disponível — usando "${table.nome || 'nova tabela'}" e recalculando os preços`
        : 'A tabela de preço do pedido original não está mais disponível — selecione uma tabela para carregar os itens',
    );
  }
  return { ...draft, copiedOrder, priceTableId: table?.id ?? '' };
}

/** Builds the lines at today's prices, as soon as those of the chosen table are there. */
export function buildCopiedLines(draft: OrderDraft, turn: Turn): OrderDraft {
  const { copiedOrder: copied, market } = draft;
  if (!copied?.isTableSettled || !arePricesRead(draft)) return draft;
  const { replicados, descartados } = splitReplicableItems({
    itens: copied.lines,
    produtosPorId: market.products,
    produtosPorCodigo: market.productsByCode,
    produtosExtras: copied.otherProducts,
    // Asks for the price through the same function that builds the line below, so both follow the
    // same pricing.
    precoDe: (product, line) =>
      lineFor(draft, copied, product, line.unidade_id, toNumber(line.fator_conversao)).price,
  });
  // `lineFor` leaves the id blank, and each line gets a fresh one here. Going through `changed`
  // also brings the value up to date with the quantity: 3 at 10.00 without discount make 30.00.
  const items = replicados.map((line) =>
    changed(lineFor(draft, copied, line.produto, line.unidadeId, line.fatorConversao), {
      id: turn.newId(),
      quantity: line.quantidade,
      unidadeCodigo: line.unidadeCodigo,
      ...ceilingsFor(draft, line.produto),
    }),
  );
  if (items.length > 0)
    turn.tell('success', `Pedido replicado com ${items.length} item(ns) — revise e salve`);
  // Clearing `copiedOrder` together with adding the lines keeps a later pass from adding them
  // twice.
  return {
    ...draft,
    // Lines that were added while the prices were on their way stay.
    items: [...draft.items, ...items],
    itemsLoaded: true,
    copiedOrder: null,
    replicationDiscards: descartados.length > 0 ? descartados : null,
    // Today's volume discounts hold for them as for lines added by hand.
    followed: { ...draft.followed, policies: null },
  };
}

/** Priced for the unit in which it was sold. */
function lineFor(
  draft: OrderDraft,
  copied: CopiedOrder,
  product: OrderProduct,
  unitId: string | null | undefined,
  factor: number,
): OrderFormItem {
  const units = copied.units.get(product.id);
  // Unit and factor must be on the line before it is priced, as `priced` is handed this very line.
  // A factor of 0 becomes 1, and an empty list of units counts as none.
  const line: OrderFormItem = {
    ...lineOfProduct(product, ''),
    grupoId: product.grupo_id,
    unidadeId: unitId ?? undefined,
    fatorConversao: factor || 1,
    availableUnits: units?.length ? units : undefined,
    volumeDiscountPercent: 0,
  };
  return changed(line, priced(draft, line));
}
