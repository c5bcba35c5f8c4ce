import { toNumber } from '@/shared/toNumber';
import { isFormerGift } from '../campaigns/followCampaigns';
import { isInKit } from '../combos/fixedCombos';
import { groupOf } from '../combos/groupCombos';
import { unearnedGifts } from '../combos/mixBonus';
import { type OrderDraft, perDraft } from '../draft';
import { isGiftOperation, parseCodeInt } from '../formulas/giftOperation';
import { allowedPriceTables } from '../header/choices';
import { agreedOrder, isAgreed, isAgreedOffer, isPurchaseKept } from '../opening/agreed';
import type { OrderFormItem } from '../orderLine';
import { linesStackedOnPortal } from './lineChecks';

/** A table that is offered no more, or not to this customer; he may have bought by it before. */
export const isTableRetired = (draft: OrderDraft) =>
  draft.priceTableId !== '' &&
  draft.priceTableId !== draft.usualTableId &&
  !allowedPriceTables(draft).some(({ id }) => id === draft.priceTableId);

/** Goods that the office has taken out of use since they were put into the order. */
const retiredGoods = (draft: OrderDraft) =>
  draft.items.filter(
    (line) => line.productId && !draft.market.products.has(line.productId) && !isAgreed(draft, line),
  );

/** What a campaign gave before it ended or got other goods holds only while the order is as it was agreed. */
const formerCampaignGifts = (draft: OrderDraft) =>
  draft.items.filter((line) => {
    const { campaigns } = draft.market;
    if (!campaigns || !line.campanhaId) return false;
    const campaign = campaigns.find(({ id }) => id === line.campanhaId);
    const isFormer = !campaign || isFormerGift(line, campaign.cd_produto_ganha);
    return isFormer && !(isPurchaseKept(draft) && isAgreed(draft, line));
  });

/** The combo's price is that of the whole kit, as often as it is taken, and of nothing else. */
function isWholeKit(draft: OrderDraft, lines: readonly OrderFormItem[]): boolean {
  const combo = draft.market.fixedCombos?.find(({ codigo }) => codigo === lines[0]?.comboCodigo);
  if (lines.some((line) => !isInKit(draft, line))) return false;
  const counts = combo?.itens.map(({ produto_id, quantidade }) => {
    const held = lines.filter(({ productId }) => productId === produto_id);
    return held.reduce((sum, line) => sum + line.quantity, 0) / (toNumber(quantidade) || 1);
  });
  return !!counts && Math.min(...counts) >= Math.max(...counts) - 0.001;
}

/** Combos that are over, or are no longer whole. */
function brokenCombos(draft: OrderDraft): string[] {
  const { market, items, clientId } = draft;
  const kits = new Set(items.flatMap(({ comboId }) => comboId ?? []));
  const groups = new Set(items.flatMap(({ comboGrupoId }) => comboGrupoId ?? []));
  const areGroupsRead = market.combosFor === clientId;
  return [
    ...(market.fixedCombos ? [...kits] : []).filter(
      (id) =>
        !isAgreedOffer(draft, id) &&
        !isWholeKit(
          draft,
          items.filter(({ comboId }) => comboId === id),
        ),
    ),
    ...(areGroupsRead ? [...groups] : []).filter(
      (id) =>
        !isAgreedOffer(draft, id) && items.some((line) => line.comboGrupoId === id && !groupOf(market, line)),
    ),
  ];
}

/** The order's operation, where it gives away what stands in the order as sold and the company controls gifts. */
function givingOperation(draft: OrderDraft) {
  const { market, items, operacaoId } = draft;
  const operation = market.operations.find(({ id }) => id === operacaoId);
  if (!market.company?.controle_bonificacao_ativo || !isGiftOperation(parseCodeInt(operation?.codigo)))
    return null;
  const isSame = agreedOrder(draft)?.operacaoId === operacaoId;
  return items.some((line) => !line.isBonificado && !(isSame && isAgreed(draft, line))) ? operation : null;
}

const named = (lines: readonly OrderFormItem[]) =>
  [...new Set(lines.map((line) => line.productName || line.productCode))].join(', ');

/** Why an approver will look at the order although its prices are within the limits. */
export const standingReasons = perDraft((draft): readonly string[] => {
  const gifts = unearnedGifts(draft);
  const former = formerCampaignGifts(draft);
  const retired = retiredGoods(draft);
  const operation = givingOperation(draft);
  const stacked = linesStackedOnPortal(draft);
  return [
    agreedOrder(draft)?.status === 'pending_approval' && 'O pedido já aguarda aprovação.',
    gifts.length > 0 && `A compra não atinge mais a quantidade do brinde: ${named(gifts)}.`,
    former.length > 0 && `A campanha não dá mais este brinde: ${named(former)}.`,
    brokenCombos(draft).length > 0 && 'Um combo do pedido não vale mais ou não está completo.',
    isTableRetired(draft) && 'A tabela de preço não está mais disponível para este cliente.',
    retired.length > 0 && `Fora de linha: ${named(retired)}.`,
    stacked.length > 0 && `Somado ao do portal, o desconto passa do limite: ${named(stacked)}.`,
    !!operation &&
      `A operação "${operation.descricao}" não cobra os itens, e há itens que não estão marcados como bonificados.`,
  ].filter((reason) => reason !== false);
});
