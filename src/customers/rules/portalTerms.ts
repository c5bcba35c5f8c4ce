const terms = {
  tabela_preco_id: 'tabela de preço',
  condicao_pagamento_id: 'condição de pagamento',
  forma_pagamento_id: 'forma de pagamento',
} as const;
type Term = keyof typeof terms;

/** What the customer's record lacks before he can order for himself in the portal. */
export const missingPortalTerms = (cliente: Record<Term, string | null>) =>
  (Object.keys(terms) as Term[]).filter((column) => !cliente[column]).map((column) => terms[column]);
