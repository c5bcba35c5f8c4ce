import type { OrderDraft } from '../draft';
import type { DraftEvent } from '../events';
import { isGift } from '../lineKinds';
import { allowedPriceTables, only } from './choices';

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

/** Takes over what is agreed with the customer. */
export function chooseCustomer(draft: OrderDraft, clientId: string): OrderDraft {
  if (clientId === draft.clientId) return draft;
  const { market } = draft;
  const customer = market.customers.get(clientId);
  const next = { ...draft, clientId, vendedorIdOverride: customer?.vendedor_id ?? '' };
  if (!customer) return next;
  const priceTableId = customer.tabela_preco_id || only(allowedPriceTables(next))?.id || '';
  return {
    ...withPriceTable(next, priceTableId),
    paymentConditionId: customer.condicao_pagamento_id || only(market.conditions)?.id || '',
    paymentMethodId: customer.forma_pagamento_id || only(market.methods)?.id || '',
  };
}

/** The customer for whom the form was opened: only what he has agreed is filled in. */
export function takePreselectedCustomer(draft: OrderDraft): OrderDraft {
  const customer = draft.preselectedClientId && draft.market.customers.get(draft.preselectedClientId);
  if (!customer || draft.itemsLoaded) return draft;
  return {
    ...withPriceTable(draft, customer.tabela_preco_id || draft.priceTableId),
    preselectedClientId: null,
    clientId: customer.id,
    paymentConditionId: customer.condicao_pagamento_id || draft.paymentConditionId,
    paymentMethodId: customer.forma_pagamento_id || draft.paymentMethodId,
  };
}
