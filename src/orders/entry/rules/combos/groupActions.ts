/*
 * Turns what happens to combo groups into a new draft: a group's discount goes onto lines already
 * in the order, its products come in as new lines, or the group is taken apart again. The
 * functions share appliedComboGroupIds, promptedComboGroupIds and comboGroupPrefill, and lines
 * belong to a group through their comboGrupoId. None of them alters the draft it is given; where
 * there is nothing to do, the same object comes back. undoUnearnedGroups checks the applied groups
 * against the order and the customer's market, and offerComboGroup picks the next group to propose
 * from those not yet applied.
 */
import { formatMoneyPoint } from '@/shared/money';
import { toNumber } from '@/shared/toNumber';
import type { OrderDraft } from '../draft';
import type { DraftEvent, Turn } from '../events';
import { changed, isGift, mapLines, quantityOf } from '../lineKinds';
import { agreedOrder, isAgreedOffer } from '../opening/agreed';
import type { OrderFormItem } from '../orderLine';
import { ceilingsFor } from '../pricing/addProduct';
import { hasPortalCombo } from '../pricing/portalDiscount';
import { arePricesRead } from '../pricing/tablePrice';
import { volumeDiscount } from '../pricing/volumeDiscount';
import { appliedComboGroups, comboGroupSuggestions, groupOf, hasOwnPriceInGroup } from './groupCombos';

type EventOf<Type extends DraftEvent['type']> = Extract<DraftEvent, { type: Type }>;

/**
 * Keeps the ids free of duplicates: an id already in the list gives back the same array.
 */
const withId = (ids: readonly string[], id: string) => (ids.includes(id) ? ids : [...ids, id]);
const withoutId = (ids: readonly string[], id: string) => ids.filter((other) => other !== id);

/** Goods that came with a group have no reference price; without it they cost what the table says. */
const withTablePrice = (line: OrderFormItem) =>
  !line.precoReferencia && !isGift(line) && { hasComboPrice: false, awaitsPrice: true };

/**
 * Works on lines that are in the order already, found by the line ids in itensElegiveis and not by
 * product. Quantities stay as they are; the discount and the group's id and name are written over
 * what the line had.
 */
export function applyComboGroup(
  draft: OrderDraft,
  { suggestion }: EventOf<'comboGroupApplied'>,
  { tell }: Turn,
): OrderDraft {
  const { comboGrupoId, comboGrupoNome, descontoPercentual, itensElegiveis, economia } = suggestion;
  const items = mapLines(draft.items, (line) =>
    itensElegiveis.includes(line.id)
      ? changed(line, {
          discountPercent: descontoPercentual,
          comboGrupoId,
          comboGrupoNome,
          ...withTablePrice(line),
        })
      : line,
  );
  tell('success', `${comboGrupoNome} aplicado! Economia de ${formatMoneyPoint(economia)}`);
  return {
    ...draft,
    items,
    comboGroupPrompt: null,
    appliedComboGroupIds: withId(draft.appliedComboGroupIds, comboGrupoId),
  };
}

/**
 * Unlike applyComboGroup this creates lines, one for each chosen item, even if the order holds the
 * product already.
 */
export function addComboGroup(
  draft: OrderDraft,
  { offer, chosen }: EventOf<'comboGroupPicked'>,
  { tell, newId }: Turn,
): OrderDraft {
  const { comboGrupoId, comboGrupoNome, descontoPercentual, quantidadeMaximaItem: highest } = offer;
  // An empty pick must not mark the group as applied, since it would have no lines.
  if (chosen.length === 0) return draft;
  // The limit holds for each chosen entry, not for their sum, and one entry above it refuses the
  // whole pick. With a limit of 5, quantities 5 and 5 pass, while 2 and 6 add nothing. A null
  // limit skips the check.
  if (highest && chosen.some(({ quantidade }) => quantidade > highest)) {
    tell('error', `Máximo de ${highest} unidades por item neste combo`);
    return draft;
  }
  const added = chosen.map((item): OrderFormItem => {
    // A line with the group's own price doesn't wait for the table; the others do as long as the
    // table's prices haven't been read.
    const hasComboPrice = hasOwnPriceInGroup(draft.market, comboGrupoId, item.produtoId);
    const product = draft.market.products.get(item.produtoId);
    const line: OrderFormItem = {
      id: newId(),
      productId: item.produtoId,
      productName: item.produtoNome,
      productCode: item.produtoCodigo,
      quantity: item.quantidade,
      price: item.precoUnitario,
      basePrice: item.precoUnitario,
      // Another table starts from the catalog's price: this one holds a table's adjustment already.
      originalBasePrice: product?.preco_base ?? item.precoUnitario,
      discountPercent: descontoPercentual,
      maxDiscount: descontoPercentual,
      finalValue: 0,
      estoqueDisponivel: toNumber(product?.estoque_disponivel),
      comboGrupoId,
      comboGrupoNome,
      hasComboPrice,
      // The picker may have opened before the table's prices had come.
      awaitsPrice: !hasComboPrice && !arePricesRead(draft),
      campanhaOperacao: item.operacao ?? undefined,
    };
    return changed(line, {});
  });
  // The quantities kept by reopenComboGroup are used up once the group is picked. The rest pattern
  // copies the record without this group, so other groups keep theirs and the old draft stays
  // intact.
  const { [comboGrupoId]: _used, ...comboGroupPrefill } = draft.comboGroupPrefill;
  tell('success', `${comboGrupoNome}: ${quantityOf(added)} un. adicionadas ao pedido`);
  return {
    ...draft,
    items: [...added, ...draft.items],
    appliedComboGroupIds: withId(draft.appliedComboGroupIds, comboGrupoId),
    comboGroupPrefill,
  };
}

/** Takes an applied group apart; its picker opens again with the same quantities. */
export function reopenComboGroup(
  draft: OrderDraft,
  event: EventOf<'comboGroupReopened'>,
  { tell }: Turn,
): OrderDraft {
  const { comboGrupoId, comboGrupoNome } = event.group;
  // Membership goes by the id on the line, so loose lines of the same products are neither counted
  // nor removed.
  const lines = draft.items.filter((line) => line.comboGrupoId === comboGrupoId);
  const isOnItems = event.tab === 'itens';
  // The first pass changes nothing but the question. Its yes carries the same event with confirmed
  // set, and that one goes on to the part below.
  if (!event.confirmed) {
    const products = `${lines.length} ${lines.length === 1 ? 'produto' : 'produtos'}`;
    const where = isOnItems ? 'no seletor (aba Combos)' : 'no seletor abaixo';
    const text = `Alterar os ${products} do combo "${comboGrupoNome}"?\n\nAs quantidades atuais ficarão pré-preenchidas ${where} para você editar.`;
    return { ...draft, question: { text, yes: { ...event, confirmed: true } } };
  }
  const quantities: Record<string, number> = {};
  for (const { productId, quantity } of lines) {
    // The prefill has one number for each product, so lines of the same product are added up: 3
    // and 2 become 5.
    quantities[productId] = (quantities[productId] ?? 0) + quantity;
  }
  const where = isOnItems ? ' na aba Combos' : '';
  tell('success', `${comboGrupoNome}: quantidades pré-preenchidas${where} para edição.`);
  // With its id out of appliedComboGroupIds the group appears in comboGroupPickers again, and the
  // quantities wait there under the group's id.
  return {
    ...draft,
    items: draft.items.filter((line) => line.comboGrupoId !== comboGrupoId),
    appliedComboGroupIds: withoutId(draft.appliedComboGroupIds, comboGrupoId),
    // Whoever changes it need not be told that it exists.
    promptedComboGroupIds: withId(draft.promptedComboGroupIds, comboGrupoId),
    comboGroupPrefill: { ...draft.comboGroupPrefill, [comboGrupoId]: quantities },
    tab: 'combos',
  };
}

/** A stored order keeps what was agreed for its own customer. */
const areGroupsAgreed = (draft: OrderDraft) =>
  draft.market.combosFor !== draft.clientId || !!agreedOrder(draft);

/** Groups that were applied for another customer. */
const foreignGroups = (draft: OrderDraft) =>
  areGroupsAgreed(draft)
    ? []
    : draft.appliedComboGroupIds.filter((id) => !draft.market.groupCombos.some((group) => group.id === id));

/** Goods that the office has taken out of their group. */
const foreignGoods = (draft: OrderDraft) =>
  areGroupsAgreed(draft)
    ? []
    : draft.items.filter((line) => line.comboGrupoId && !groupOf(draft.market, line));

/** A group that no longer holds its minimum, or that the customer doesn't get, gives its discount back. */
export function undoUnearnedGroups(draft: OrderDraft, { tell }: Turn): OrderDraft {
  // Exactly the minimum is enough: with a minimum of 10, 10 units stay and 9 lose the group. An
  // applied group without lines counts 0 units, so it goes too if it has a minimum above 0. Agreed
  // offers are spared.
  const incomplete = appliedComboGroups(draft).filter(
    (group) => group.quantidadeAtual < group.quantidadeMinima && !isAgreedOffer(draft, group.comboGrupoId),
  );
  const foreign = foreignGroups(draft);
  // Lines of foreign groups turn up here as well, because groupOf finds no group for them either;
  // the notices below leave those out so that nothing is told twice.
  const goods = foreignGoods(draft);
  // Returning the same object keeps what the perDraft selectors have worked out for it.
  if (incomplete.length === 0 && foreign.length === 0 && goods.length === 0) return draft;
  const undone = new Set([...incomplete.map((group) => group.comboGrupoId), ...foreign]);
  for (const id of foreign) {
    // The market doesn't hold a foreign group, so its name can only come from a line. Without such
    // a line the id is dropped silently.
    const name = draft.items.find((line) => line.comboGrupoId === id)?.comboGrupoNome;
    if (name) tell('info', `${name} removido: não disponível para este cliente`);
  }
  for (const line of goods) {
    if (!undone.has(line.comboGrupoId!))
      tell('info', `${line.comboGrupoNome} removido de ${line.productName}: não vale mais para este produto`);
  }
  for (const { comboGrupoNome, quantidadeMinima } of incomplete) {
    tell(
      'info',
      `${comboGrupoNome} removido: quantidade mínima não atingida (${quantidadeMinima} necessário)`,
    );
  }
  const items = mapLines(draft.items, (line) => {
    // A whole group is undone by its id, a single product by the line itself. Goods taken out of a
    // group thus lose its discount while the group's other lines keep theirs.
    if (!line.comboGrupoId || !(undone.has(line.comboGrupoId) || goods.includes(line))) return line;
    // The volume discount for the line's present quantity takes the place of the group's percent,
    // so the line doesn't simply fall back to zero.
    const volume = volumeDiscount(draft, line, line.quantity);
    const product = draft.market.products.get(line.productId);
    // The ceilings are worked out anew because addComboGroup had set maxDiscount to the group's
    // percent. A product that the market doesn't know adds no ceilings here.
    return changed(line, {
      ...volume,
      discountPercent: volume.volumeDiscountPercent,
      comboGrupoId: undefined,
      comboGrupoNome: undefined,
      ...(product && ceilingsFor(draft, product)),
      ...withTablePrice(line),
    });
  });
  return {
    ...draft,
    items,
    appliedComboGroupIds: draft.appliedComboGroupIds.filter((id) => !undone.has(id)),
  };
}

/** Offers each group once, and again only after it has dropped below its minimum. */
export function offerComboGroup(draft: OrderDraft): OrderDraft {
  const reached = comboGroupSuggestions(draft).filter(
    (group) => group.quantidadeAtual >= group.quantidadeMinima && !hasPortalCombo(draft, group.comboGrupoId),
  );
  // A group that is no longer reached is forgotten. With a minimum of 10, going from 12 to 8 and
  // back to 12 units makes it new again, provided this ran at 8.
  const prompted = draft.promptedComboGroupIds.filter((id) =>
    reached.some((group) => group.comboGrupoId === id),
  );
  // One prompt at a time: an open one blocks the next. The suggestions come sorted by discount, so
  // the first match is the highest that hasn't been offered.
  const offer = draft.comboGroupPrompt
    ? undefined
    : reached.find((group) => group.descontoPercentual > 0 && !prompted.includes(group.comboGrupoId));
  if (offer) {
    return {
      ...draft,
      comboGroupPrompt: offer,
      promptedComboGroupIds: [...prompted, offer.comboGrupoId],
    };
  }
  // The filter can only shorten the list, so equal length means equal content and the draft
  // needn't be replaced.
  const isSame = prompted.length === draft.promptedComboGroupIds.length;
  return isSame ? draft : { ...draft, promptedComboGroupIds: prompted };
}
