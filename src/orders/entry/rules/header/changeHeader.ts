import type { OrderDraft } from '../draft';
import type { DraftEvent } from '../events';
import { isGift } from '../lineKinds';
import type { Market, OrderCustomer } from '../market';
import { allowedPriceTables, only } from './choices';
import { sellerFor } from './customer';

type EventOf<Type extends DraftEvent['type']> = Extract<DraftEvent, { type: Type }>;

/** Every line that follows the price table is priced anew as soon as the table's prices are there. */
function withPriceTable(draft: OrderDraft, priceTableId: string): OrderDraft {
  if (priceTableId === draft.priceTableId) return draft;
  const items = draft.items.map((line) =>
    line.comboId || line.hasComboPrice || isGift(line) ? line : { ...line, awaitsPrice: true },
  );
  return { ...draft, priceTableId, items };
}

export function choosePriceTable(
  draft: OrderDraft,
  { priceTableId }: EventOf<'priceTableChosen'>,
): OrderDraft {
  if (priceTableId === draft.priceTableId) return draft;
  const next = withPriceTable(draft, priceTableId);
  return draft.market.company?.condicao_pag_vinculada_tabela ? { ...next, paymentConditionId: '' } : next;
}

/** The id, while the office still offers its row. */
export const inUse = (rows: readonly { id: string }[], id: string | null) =>
  rows.some((row) => row.id === id) ? id : null;

/** What the office has retired since is not sold by: the form could not even show it. */
const agreedWith = (customer: OrderCustomer, { tables, conditions, methods }: Market) => ({
  priceTableId: inUse(tables, customer.tabela_preco_id),
  paymentConditionId: inUse(conditions, customer.condicao_pagamento_id),
  paymentMethodId: inUse(methods, customer.forma_pagamento_id),
});

/** The branch that sold to this customer last, or to anybody. */
export function usualBranch({ lastBranches, branches }: Market, clientId: string): string {
  if (!lastBranches || !clientId) return '';
  const { byCustomer, latest } = lastBranches;
  return inUse(branches, byCustomer[clientId] ?? null) ?? inUse(branches, latest) ?? '';
}

/** Takes over what is agreed with the customer. */
export function chooseCustomer(draft: OrderDraft, clientId: string): OrderDraft {
  if (clientId === draft.clientId) return draft;
  const { market } = draft;
  const customer = market.customers.get(clientId);
  const next: OrderDraft = {
    ...draft,
    clientId,
    usualTableId: '',
    vendedorIdOverride: sellerFor(market, clientId) ?? '',
    filialId: usualBranch(market, clientId) || draft.filialId,
  };
  if (!customer) return next;
  const agreed = agreedWith(customer, market);
  const priceTableId = agreed.priceTableId || only(allowedPriceTables(next))?.id || '';
  return {
    ...withPriceTable(next, priceTableId),
    paymentConditionId: agreed.paymentConditionId || only(market.conditions)?.id || '',
    paymentMethodId: agreed.paymentMethodId || only(market.methods)?.id || '',
  };
}

/**
 * The customer for whom the form was opened: only what he has agreed is filled in. Where that leaves no question, the
 * products come next.
 */
export function takePreselectedCustomer(draft: OrderDraft): OrderDraft {
  const customer = draft.preselectedClientId && draft.market.customers.get(draft.preselectedClientId);
  if (!customer || draft.itemsLoaded) return draft;
  const agreed = agreedWith(customer, draft.market);
  const isAgreed = agreed.priceTableId && agreed.paymentConditionId && agreed.paymentMethodId;
  return {
    ...withPriceTable(draft, agreed.priceTableId || draft.priceTableId),
    tab: isAgreed ? 'itens' : draft.tab,
    preselectedClientId: null,
    clientId: customer.id,
    paymentConditionId: agreed.paymentConditionId || draft.paymentConditionId,
    paymentMethodId: agreed.paymentMethodId || draft.paymentMethodId,
  };
}
