import { type OrderDraft, perDraft } from '../draft';
import { isCondicaoAntecipada } from '../formulas/advancePayment';
import type { OrderCondition, OrderTable } from '../market';
import { customerOf, isCustomerBlocked } from './customer';

export const only = <T>(items: readonly T[]): T | null => (items.length === 1 ? items[0]! : null);

/** An order keeps the table by which it was sold, also one that is offered no more. */
export const tableOf = ({ market, priceTableId }: OrderDraft): OrderTable | null =>
  market.tables.find((table) => table.id === priceTableId) ??
  (market.retiredTable?.id === priceTableId ? market.retiredTable : null);

export const conditionOf = (draft: OrderDraft): OrderCondition | null =>
  draft.market.conditions.find((condition) => condition.id === draft.paymentConditionId) ?? null;

export const allowedPriceTables = perDraft((draft): readonly OrderTable[] => {
  const { tables, company } = draft.market;
  const customer = customerOf(draft);
  const isRestricted = customer?.restringir_tabela_preco ?? company?.restringir_tabela_preco_cliente;
  if (!customer?.tabela_preco_id || !isRestricted) return tables;
  return tables.filter((table) => table.id === customer.tabela_preco_id);
});

/** Rows that link payment conditions to the chosen table; `null` while they are on their way. */
export function tableTerms(draft: OrderDraft) {
  const code = tableOf(draft)?.codigo;
  // A stored order's own table may still be on its way: without it no surcharge would be known.
  if (!code) return draft.priceTableId && draft.editedOrder?.priceTableId === draft.priceTableId ? null : [];
  const { tableTerms: read } = draft.market;
  return read?.tableCode === code ? read.rows : null;
}

/** The link between the chosen table and the chosen condition. */
export function chosenTerm(draft: OrderDraft, condition = conditionOf(draft)) {
  if (!condition) return null;
  return tableTerms(draft)?.find((row) => row.condicao_pagamento_codigo === condition.codigo) ?? null;
}

const NOTHING_OWED = { vencidos: 0, aVencer: 0, valorTotal: 0 };

/** Just after another customer was chosen, the debts at hand are still those of the one before. */
export const receivablesOf = ({ market, clientId }: OrderDraft) =>
  market.receivables?.customerId === clientId ? market.receivables : NOTHING_OWED;

export const hasOverdueTitles = (draft: OrderDraft) => receivablesOf(draft).vencidos > 0;

/** Overdue titles leave only payment in advance. */
export const isAdvanceOnly = (draft: OrderDraft) => hasOverdueTitles(draft) && !isCustomerBlocked(draft);

export const allowedConditions = perDraft((draft): readonly OrderCondition[] => {
  const { conditions, company } = draft.market;
  const terms = company?.condicao_pag_vinculada_tabela ? (tableTerms(draft) ?? []) : [];
  const linked = new Set(terms.map((row) => row.condicao_pagamento_codigo));
  const offered = linked.size > 0 ? conditions.filter(({ codigo }) => linked.has(codigo)) : conditions;
  return isAdvanceOnly(draft) ? offered.filter(({ descricao }) => isCondicaoAntecipada(descricao)) : offered;
});
