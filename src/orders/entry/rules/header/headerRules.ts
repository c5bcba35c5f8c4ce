import { dayKeyOf } from '@/shared/dates';
import type { OrderDraft } from '../draft';
import type { Turn } from '../events';
import { calcDataEntregaPadrao } from '../formulas/deliveryDate';
import type { OrderHeader } from '../orderHeader';
import { usualBranch } from './changeHeader';
import { allowedConditions, allowedPriceTables, isAdvanceOnly, only } from './choices';

const withHeader = (draft: OrderDraft, changes: Partial<OrderHeader>): OrderDraft =>
  Object.entries(changes).every(([field, value]) => draft[field as keyof OrderHeader] === value)
    ? draft
    : { ...draft, ...changes };

/** Where there is no choice the form makes it; what the user chose stays. */
export function fillHeader(draft: OrderDraft, { now }: Turn): OrderDraft {
  if (draft.mode === 'edit' || isWaitingForCopy(draft)) return draft;
  const { isReady, branches, operations, methods, conditions, company } = draft.market;
  const sale = operations.find(({ descricao }) => descricao.toUpperCase().includes('VENDA'));
  const condition = only(conditions);
  const days = company?.prazo_minimo_entrega ?? 1;
  return withHeader(draft, {
    filialId: draft.filialId || (only(branches)?.id ?? usualBranch(draft.market, draft.clientId)),
    operacaoId: draft.operacaoId || ((only(operations) ?? sale)?.id ?? ''),
    // A condition that the customer may not have would be taken away again at once.
    paymentConditionId:
      draft.paymentConditionId ||
      (condition && allowedConditions(draft).includes(condition) ? condition.id : ''),
    paymentMethodId: draft.paymentMethodId || (only(methods)?.id ?? ''),
    priceTableId: draft.priceTableId || (only(allowedPriceTables(draft))?.id ?? ''),
    deliveryDate: draft.deliveryDate ?? (isReady ? dayKeyOf(calcDataEntregaPadrao(days, now)) : null),
  });
}

/** The copied header comes first: a table filled in here would take the place of the source's. */
const isWaitingForCopy = ({ copiedOrder }: OrderDraft) => copiedOrder !== null && !copiedOrder.isTableSettled;

/** With overdue titles only a condition paid in advance may stand. */
export function insistOnAdvancePayment(draft: OrderDraft): OrderDraft {
  if (!isAdvanceOnly(draft)) return draft;
  const allowed = allowedConditions(draft);
  if (allowed.some((condition) => condition.id === draft.paymentConditionId)) return draft;
  return withHeader(draft, { paymentConditionId: only(allowed)?.id ?? '' });
}

/** Each newly chosen condition brings its usual payment method; afterwards the user may take another one. */
export function followCondition(draft: OrderDraft): OrderDraft {
  const { followed, market, paymentConditionId } = draft;
  const links = market.conditionMethods;
  if (!links || (followed.methodOf === paymentConditionId && followed.conditionMethods === links))
    return draft;
  const next = { ...draft, followed: { ...followed, methodOf: paymentConditionId, conditionMethods: links } };
  // A refreshed list of links is no new choice.
  if (followed.methodOf === paymentConditionId && followed.conditionMethods) return next;
  const [first] = links
    .filter((link) => link.condicao_pagamento_id === paymentConditionId)
    .sort((a, b) => (a.ordem ?? 0) - (b.ordem ?? 0));
  const isActive = market.methods.some(({ id }) => id === first?.forma_pagamento_id);
  return first && isActive ? { ...next, paymentMethodId: first.forma_pagamento_id } : next;
}
