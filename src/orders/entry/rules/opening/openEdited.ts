/*
 * Rebuilds the form from a saved order, keeping the prices, discounts and totals it was stored
 * with. The header and lines come from the stored rows, while the current market adds stock,
 * product groups and combo names. Each row first becomes a form line of its own; the combo counts
 * follow in a second pass, because they depend on all lines of one combo. A stored draft takes the
 * same path but carries no agreed values, and its lines wait for a new price unless a campaign
 * gave them.
 */
import { conversionFactor, toBaseUnits } from '@/catalog/prices/rules/saleUnits';
import { groupBy } from '@/shared/groupBy';
import { groupOf, hasOwnPriceInGroup } from '../combos/groupCombos';
import { newDraft, type OrderDraft } from '../draft';
import type { DraftEvent, StoredParts } from '../events';
import type { Market, ProductUnit } from '../market';
import type { OrderHeader } from '../orderHeader';
import type { OrderFormItem } from '../orderLine';
import type { StoredLine, StoredOrder } from './storedOrder';

type EventOf<Type extends DraftEvent['type']> = Extract<DraftEvent, { type: Type }>;

/**
 * Both spellings count as a draft; with any other status the order is treated as agreed.
 */
export const isDraftStatus = (status: string) => status === 'draft' || status === 'rascunho';

/**
 * Empty columns become '' because the form's ids and texts are strings; only the delivery date
 * stays null. The date keeps its first ten characters, so '2026-12-30T00:00:00' becomes
 * '2026-12-30'.
 */
export const headerOf = (order: StoredOrder): OrderHeader => ({
  clientId: order.cliente_id ?? '',
  priceTableId: order.tabela_preco_id ?? '',
  paymentConditionId: order.condicao_pagamento_id ?? '',
  paymentMethodId: order.forma_pagamento_id ?? '',
  filialId: order.filial_id ?? '',
  operacaoId: order.operacao_id ?? '',
  vendedorIdOverride: order.vendedor_id ?? '',
  purchaseOrder: order.ordem_compra ?? '',
  observations: order.observacoes ?? '',
  deliveryDate: order.data_entrega?.slice(0, 10) ?? null,
});

/** Puts a stored order into the form as it was sold. */
export function openStoredOrder(draft: OrderDraft, event: EventOf<'storedOrderOpened'>): OrderDraft {
  const { order, lines, parts } = event;
  // Of the draft that was open before, only the market and the tab are taken over.
  const { market } = draft;
  const header = headerOf(order);
  const isDraft = isDraftStatus(order.status);
  // A draft holds no stock back, nor does any order where the setting is false. A missing setting
  // counts as reserving, since only an explicit false switches it off.
  const reserved = isDraft || market.own?.reservar_estoque_pedido === false ? [] : lines;
  const units = groupBy(parts.units, (unit) => unit.produto_id);
  const built = lines.map((line) =>
    lineOf(line, units.get(line.produto_id ?? ''), reserved, market, isDraft, parts.flexCosts),
  );
  // The built lines must all exist before this step, which compares lines of the same combo with
  // each other.
  const items = withComboCounts(built, parts);
  // The spread order matters: the empty draft comes first, then the header, then the fields that
  // differ in edit mode. A stored draft gets no usual table and no agreed lines, so nothing in it
  // is held to earlier terms.
  return {
    ...newDraft(market),
    ...header,
    mode: 'edit',
    tab: draft.tab,
    keepAsDraft: isDraft,
    items,
    itemsLoaded: true,
    usualTableId: isDraft ? '' : header.priceTableId,
    editedOrder: {
      id: order.id,
      changedAt: order.updated_at,
      numero: order.numero,
      status: order.status,
      clientId: header.clientId,
      clientCode: order.cliente_codigo,
      clientName: order.cliente_nome,
      clientUf: order.cliente_uf,
      clientCalculaST: order.cliente_calcula_st,
      priceTableId: header.priceTableId,
      paymentConditionId: header.paymentConditionId,
      operacaoId: header.operacaoId,
      sellerId: order.vendedor_id,
      latitude: order.latitude,
      longitude: order.longitude,
      observations: header.observations,
      agreedLines: isDraft ? [] : items,
      portalOffers: parts.portalOffers,
    },
    appliedComboGroupIds: [
      ...new Set(items.flatMap((line) => (line.comboGrupoId ? [line.comboGrupoId] : []))),
    ],
    followed: {
      ...newDraft().followed,
      surcharge: null,
      // The stored payment method was chosen for this order: its condition doesn't bring another one.
      methodOf: header.paymentConditionId,
      conditionMethods: market.conditionMethods ?? [],
    },
  };
}

/**
 * Turns one stored row into a form line. It takes the reserved rows of the whole order, not just
 * its own, because one product may stand in several lines.
 */
function lineOf(
  line: StoredLine,
  units: readonly ProductUnit[] | undefined,
  reserved: readonly StoredLine[],
  market: Market,
  isDraft: boolean,
  flexCosts: StoredParts['flexCosts'],
): OrderFormItem {
  const productId = line.produto_id ?? '';
  // May be undefined when the product has left the catalog; the line then lives on its stored
  // name, code and prices, with only the order's own stock.
  const product = market.products.get(productId);
  const fatorConversao = conversionFactor(line);
  const comboGrupoId = line.combo_grupo_id ?? undefined;
  // Lines that came with their group have no reference price: the group may have named a price of its own.
  const isGiven = line.is_bonificado || !!line.campanha_id;
  const isComposed = !!line.combo_grupo_id && !line.preco_referencia && !isGiven;
  // Another unit would bring the table's price, which combos and gifts don't have.
  const hasTablePrice = !isComposed && !line.combo_id && !isGiven;
  // A reference of zero counts as missing too, and the sold price takes its place.
  const reference = line.preco_referencia || line.preco_unitario;
  // Stored prices are per sale unit, the base price per base unit: a box of 12 at 126 gives 10.5.
  const basePrice = reference / fatorConversao;
  // What the order itself holds back is free for its own lines.
  const own = reserved
    .filter(({ produto_id }) => produto_id === line.produto_id)
    .reduce((sum, other) => sum + toBaseUnits(other.quantidade, other), 0);
  // The allowed flexibility is never less than the discount already hidden in the price: 90
  // against a reference of 100 gives at least 10 percent. In the agreed part, a line without an
  // entry in flexCosts cost 0, but without flexCosts at all the cost stays unknown.
  return {
    id: line.id,
    productId,
    productName: line.produto_nome,
    productCode: line.produto_codigo,
    quantity: line.quantidade,
    price: line.preco_unitario,
    finalValue: line.valor_total,
    basePrice,
    originalBasePrice: product?.preco_base ?? basePrice,
    precoReferencia: isComposed ? undefined : reference,
    discountPercent: line.percentual_desconto,
    maxDiscount: 100,
    unidadeId: line.unidade_id ?? undefined,
    unidadeCodigo: line.unidade_codigo || 'UN',
    fatorConversao,
    availableUnits: hasTablePrice && units?.length ? units : undefined,
    estoqueDisponivel: (product?.estoque_disponivel ?? 0) + own,
    grupoId: product?.grupo_id,
    // The price may have been below its reference without the form knowing.
    percentualFlexibilidade: Math.max(
      line.percentual_flexibilidade ?? 0,
      hasTablePrice && reference > 0 ? (1 - line.preco_unitario / reference) * 100 : 0,
    ),
    comboId: line.combo_id ?? undefined,
    comboCodigo: line.combo_codigo ?? undefined,
    comboOrigem: line.combo_nome ?? undefined,
    comboQuantidade: line.combo_id ? (line.combo_quantidade ?? undefined) : undefined,
    // A combo's goods cost no FLEX.
    isOutsideKit: (!!line.combo_id && !!flexCosts?.[line.id]) || undefined,
    comboGrupoId,
    comboGrupoNome: market.groupCombos.find(({ id }) => id === comboGrupoId)?.nome,
    campanhaId: line.campanha_id ?? undefined,
    campanhaOperacao: line.campanha_operacao ?? undefined,
    hasComboPrice:
      isComposed &&
      (!groupOf(market, { comboGrupoId, productId }) || hasOwnPriceInGroup(market, comboGrupoId!, productId)),
    isBonificado: line.is_bonificado,
    comboMixBonusId: line.combo_mix_bonus_id ?? undefined,
    comboMixBonusNome: market.mixBonusCombos.find(({ id }) => id === line.combo_mix_bonus_id)?.nome,
    hasUnknownOrigin: (line.is_bonificado && !line.combo_mix_bonus_id) || undefined,
    // What a draft was typed by holds no more.
    awaitsPrice: isDraft && !line.campanha_id,
    agreed: isDraft
      ? undefined
      : {
          quantity: line.quantidade,
          price: line.preco_unitario,
          discountPercent: line.percentual_desconto,
          unidadeId: line.unidade_id ?? undefined,
          comboGrupoId,
          flexCost: flexCosts && (flexCosts[line.id] ?? 0),
          hasOwnPrice: hasTablePrice && !line.preco_referencia && line.preco_unitario > 0,
        },
  };
}

/** How much of each product one fixed combo holds, and how many combos that makes where it wasn't stored. */
function withComboCounts(
  items: readonly OrderFormItem[],
  { combos, comboItems }: StoredParts,
): OrderFormItem[] {
  // Lines are matched to definitions by code, since the combo id in a stored line need not be the
  // id of the definition.
  const idOf = new Map(combos.map((combo) => [combo.codigo, combo.id]));
  const withBase = items.map((line) => {
    const definition = line.comboCodigo && idOf.get(line.comboCodigo);
    // Parts with a quantity of zero are passed over, because the quantity is a divisor further
    // down.
    const part = comboItems.find(
      (item) => item.combo_id === definition && item.produto_id === line.productId && item.quantidade > 0,
    );
    return line.comboId && part ? { ...line, comboBaseQuantity: part.quantidade } : line;
  });
  // A separate pass, as each line needs the base quantities of its sister lines.
  return withBase.map((line) => {
    if (!line.comboId || line.comboQuantidade) return line;
    const counts = withBase.flatMap((other) =>
      other.comboId === line.comboId && other.comboBaseQuantity
        ? [Math.round(other.quantity / other.comboBaseQuantity)]
        : [],
    );
    // The smallest count wins, as the scarcest product limits how many combos are whole: 6 of 2
    // each and 12 of 4 each give 3, but 4 of 2 each would bring both lines down to 2. It is at
    // least 1, also where no part is known.
    return { ...line, comboQuantidade: counts.length > 0 ? Math.max(1, Math.min(...counts)) : 1 };
  });
}
