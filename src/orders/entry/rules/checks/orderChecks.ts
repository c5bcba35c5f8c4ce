/*
 * Gathers the tests of an order into one record, from which the rest of the code reads whether it
 * may be sent, whether it needs approval and what the user is told. `orderChecks` computes from
 * the draft alone and changes nothing. `isSaveBlocked` joins the tests that forbid sending,
 * `blockMessage` words some of them, and `approvalNotice` explains an approval afterwards.
 * Blocking and approval are separate outcomes: lines below the commercial policy lead to one or
 * the other, depending on the company's setting.
 */
import { formatMoneyPlain } from '@/shared/money';
import { toNumber } from '@/shared/toNumber';
import { type OrderDraft, perDraft } from '../draft';
import { orderFlex } from '../flex/orderFlex';
import { roundAsErp } from '../formulas/roundAsErp';
import {
  allowedConditions,
  chosenTerm,
  conditionOf,
  hasOverdueTitles,
  isAdvanceOnly,
} from '../header/choices';
import { isCustomerBlocked } from '../header/customer';
import { agreedOrder, isAgreed } from '../opening/agreed';
import { conditionSurcharge } from '../pricing/tablePrice';
import { linesOverSellerCeiling, linesOverStateCeiling, linesWithoutPrice, redLines } from './lineChecks';
import { standingReasons } from './standing';
import { orderTotals } from './totals';

/**
 * Fields that must not be empty, with the label shown for each. Missing labels are listed in this
 * order.
 */
const REQUIRED: readonly [keyof OrderDraft, string][] = [
  ['clientId', 'Cliente'],
  ['priceTableId', 'Tabela de Preços'],
  ['paymentConditionId', 'Condição de Pagamento'],
  ['paymentMethodId', 'Forma de Pagamento'],
  ['filialId', 'Filial'],
  ['operacaoId', 'Operação'],
];

/** Every test that an order has to pass, each on its own: the screen explains them where they belong. */
export const orderChecks = perDraft((draft) => {
  const { market, items } = draft;
  const { company, own } = market;
  // In the cents that are saved: sums of exact figures may miss a limit by their last binary digit.
  const orderTotal = roundAsErp(orderTotals(draft).orderTotal);
  const bonusTotal = roundAsErp(orderTotals(draft).bonusTotal);
  const hasLines = items.length > 0;
  // A minimum of zero or less sets no limit, and an order without lines is not called too small. A
  // total equal to the minimum passes.
  const isBelow = (minimum: number) => hasLines && minimum > 0 && orderTotal < minimum;

  const customerBlocked = isCustomerBlocked(draft);
  const overdueTitles = hasOverdueTitles(draft);
  const advanceOnly = isAdvanceOnly(draft);
  const allowed = allowedConditions(draft);

  const condition = conditionOf(draft);
  const instalments = condition?.parcelas ?? 1;
  // Without a chosen condition the total counts as one instalment, and a condition with zero
  // instalments does not divide. A total of 300 in 4 instalments gives 75, which fails a minimum
  // of 80.
  const instalmentValue = roundAsErp(instalments > 0 ? orderTotal / instalments : orderTotal);
  const minimumInstalment = toNumber(condition?.valor_minimo_parcela);
  const conditionMinimumValue = toNumber(chosenTerm(draft)?.vl_faixa_min);

  const flex = orderFlex(draft);
  const bonusLimit = toNumber(company?.valor_maximo_bonificacao_sem_aprovacao);
  const hasRedLines = redLines(draft).length > 0;
  // Until the company's settings are there, approval counts as permitted, so red lines ask for
  // approval and do not block.
  const sendsToApproval = company?.permitir_envio_aprovacao ?? true;
  // Gifts of a mix bonus are left out, as they are in `bonusTotal`. Gifts already agreed do not
  // count as new, so changing an order without adding a gift does not bring up the bonus limit
  // again.
  const hasNewGift = items.some(
    (line) => line.isBonificado && !line.comboMixBonusId && !isAgreed(draft, line),
  );
  const bonusOverLimit =
    !!company?.controle_bonificacao_ativo && bonusLimit > 0 && bonusTotal > bonusLimit && hasNewGift;
  const remarks = draft.observations.trim();
  // Remarks need approval when they differ from those of the agreed order. Without an agreed order
  // there is nothing to equal, so any text that is not blank counts.
  const observationApproval =
    !!company?.aprovacao_pedido_com_observacao &&
    remarks !== '' &&
    remarks !== agreedOrder(draft)?.observations.trim();
  // The seller ceilings must belong to the customer now chosen. Without this comparison, those of
  // the previous customer would pass as loaded right after a change of customer.
  const areCeilingsRead = market.sellerCeilings?.customerId === draft.clientId && market.stateBands !== null;

  // `allowed.includes(condition)` compares object identity, so `conditionOf` and
  // `allowedConditions` must hand out the same objects. Red lines set `approvalDisabled` or
  // `requiresApproval` through `sendsToApproval`, not both by themselves. `rulesLoading` also
  // waits for a surcharge that is still null; a surcharge of 0 is a known value.
  return {
    customerBlocked,
    overdueTitles,
    defaulterBlocked: customerBlocked || (overdueTitles && !!own?.bloquear_cliente_inadimplente),
    advanceOnly,
    noAdvanceCondition: advanceOnly && allowed.length === 0,
    conditionNotAllowed: advanceOnly && !!condition && !allowed.includes(condition),
    typingBlocked: company?.bloquear_digitacao_pedidos === true,
    positionMissing: !!own?.exigir_geolocalizacao_pedido && !positionOf(draft),
    belowMinimumOrder: isBelow(toNumber(company?.valor_minimo_pedido)),
    belowMinimumInstalment:
      hasLines &&
      !!company?.validar_valor_minimo_parcela &&
      minimumInstalment > 0 &&
      instalmentValue < minimumInstalment,
    instalmentValue,
    belowConditionMinimum: !!company?.condicao_pag_vinculada_tabela && isBelow(conditionMinimumValue),
    conditionMinimumValue,
    overSellerCeiling: linesOverSellerCeiling(draft).length > 0,
    overStateCeiling: linesOverStateCeiling(draft).length > 0,
    flexInsufficient: flex.flexEnabled && !flex.isLoading && !flex.canProceed,
    rulesLoading:
      hasLines &&
      ((draft.clientId !== '' && !areCeilingsRead) ||
        items.some((line) => line.awaitsPrice) ||
        // Combos carry the surcharge of the condition, too.
        conditionSurcharge(draft) === null),
    rulesUnread: hasLines && market.unreadPriceRules.length > 0,
    bonusOverLimit,
    observationApproval,
    approvalDisabled: !sendsToApproval && hasRedLines,
    requiresApproval:
      (sendsToApproval && hasRedLines) ||
      bonusOverLimit ||
      observationApproval ||
      standingReasons(draft).length > 0,
    missingHeaderFields: REQUIRED.flatMap(([field, label]) => (draft[field] ? [] : [label])),
    sellerMissing: market.isAdmin && !draft.vendedorIdOverride,
  };
});

/** Where the order was taken. An order that is changed keeps the place where it was first taken. */
export function positionOf({ editedOrder, capturedPosition }: OrderDraft) {
  // Compared with null and not by truth, since 0 is a valid latitude and longitude. Both must be
  // present, otherwise the captured position is used.
  if (editedOrder?.latitude != null && editedOrder.longitude != null) {
    return { lat: editedOrder.latitude, lng: editedOrder.longitude };
  }
  return capturedPosition;
}

export const missingFieldsText = (labels: readonly string[]) =>
  `Preencha os campos obrigatórios da capa: ${labels.join(', ')}.`;

export const BLOCKED_CUSTOMER = 'Cliente bloqueado. Não é possível digitar pedidos para este cliente.';

/** Whether the order may not be sent now; a running save blocks it besides. */
export const isSaveBlocked = perDraft((draft) => {
  // Approval is absent here on purpose of the rule: `requiresApproval` does not stop sending,
  // while `approvalDisabled` does. `customerBlocked` needs no entry of its own because
  // `defaulterBlocked` includes it.
  const checks = orderChecks(draft);
  return (
    draft.items.length === 0 ||
    !draft.deliveryDate ||
    linesWithoutPrice(draft).length > 0 ||
    checks.missingHeaderFields.length > 0 ||
    checks.defaulterBlocked ||
    checks.typingBlocked ||
    checks.positionMissing ||
    checks.belowMinimumOrder ||
    checks.belowMinimumInstalment ||
    checks.belowConditionMinimum ||
    checks.overSellerCeiling ||
    checks.overStateCeiling ||
    checks.approvalDisabled ||
    checks.rulesLoading ||
    checks.rulesUnread ||
    checks.flexInsufficient ||
    checks.noAdvanceCondition ||
    checks.conditionNotAllowed ||
    checks.sellerMissing
  );
});

/** The reason that a refused save tells; the others stand on the screen already. */
export function blockMessage(draft: OrderDraft): string | null {
  // Null does not mean that the order may be saved. A missing delivery date, position or seller,
  // or a total below a minimum, yields no text here although `isSaveBlocked` is true.
  const checks = orderChecks(draft);
  const unpriced = linesWithoutPrice(draft);
  if (unpriced.length > 0) {
    // Names at most three lines: five without a price give three names and "e outros 2".
    const named = unpriced.slice(0, 3).map((line) => line.productCode || line.productName);
    const others = unpriced.length > 3 ? ` e outros ${unpriced.length - 3}` : '';
    return `Sem preço na tabela selecionada: ${named.join(', ')}${others}. Remova o item ou escolha outra tabela de preço.`;
  }
  if (checks.customerBlocked) return BLOCKED_CUSTOMER;
  // Asked before the missing fields, since an empty payment condition cannot be filled while none
  // is available.
  if (checks.noAdvanceCondition) {
    return 'Cliente com títulos vencidos: nenhuma condição de pagamento antecipada está disponível para a tabela de preço selecionada.';
  }
  if (checks.missingHeaderFields.length > 0) return missingFieldsText(checks.missingHeaderFields);
  if (checks.rulesUnread) {
    return `Não foi possível carregar: ${draft.market.unreadPriceRules.join(', ')}. Sem isso o preço pode estar errado: tente novamente ou salve como rascunho.`;
  }
  if (checks.rulesLoading) return 'Aguarde o carregamento das regras comerciais para salvar o pedido.';
  if (checks.flexInsufficient) {
    const { currentBalance, totalConsumed } = orderFlex(draft);
    return `Saldo FLEX insuficiente do vendedor (${formatMoneyPlain(toNumber(currentBalance))}) para o consumo deste pedido (${formatMoneyPlain(totalConsumed)}). Salve como rascunho até que haja saldo suficiente.`;
  }
  if (checks.overStateCeiling) {
    return 'Pedido bloqueado pela regra obrigatória de desconto máximo por estado e faixa de valor.';
  }
  if (checks.overSellerCeiling) return 'Pedido bloqueado por exceder o desconto máximo permitido.';
  if (checks.approvalDisabled) {
    return 'O envio para aprovação está desabilitado. Ajuste os itens para salvar o pedido.';
  }
  return null;
}

/** Told after an order has gone to approval. */
export function approvalNotice(draft: OrderDraft): string {
  // Several causes may hold at once; the first that matches is told. The plain text at the end
  // remains for orders whose cause is among the `standingReasons`.
  const checks = orderChecks(draft);
  if (checks.observationApproval) {
    return 'Pedido enviado para aprovação do supervisor pois contém observações.';
  }
  if (checks.bonusOverLimit) {
    const limit = toNumber(draft.market.company?.valor_maximo_bonificacao_sem_aprovacao);
    return `Pedido enviado para aprovação devido a itens bonificados (total: ${formatMoneyPlain(orderTotals(draft).bonusTotal)} > limite: ${formatMoneyPlain(limit)}).`;
  }
  if (redLines(draft).length > 0) {
    return 'Pedido enviado para aprovação do coordenador devido à flexibilização de preço.';
  }
  return 'Pedido enviado para aprovação';
}
