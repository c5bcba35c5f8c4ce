/** Sectors by the words that point to them; the first that fits decides. */
export const sectors = [
  {
    sector: 'financeiro',
    name: 'Financeiro',
    words: /boleto|pagamento|cr[ée]dito|financeir|cobran|vencid|t[íi]tulo|limite/i,
  },
  { sector: 'fiscal', name: 'Fiscal', words: /fiscal|imposto|icms|tribut|cfop|inscri[çc][ãa]o/i },
  { sector: 'faturamento', name: 'Faturamento', words: /nota|fatur|nf-?e|danfe/i },
  {
    sector: 'logistica',
    name: 'Logística',
    words: /entrega|transport|atras|rota|caminh|frete|devolu|avaria|motorista/i,
  },
  { sector: 'estoque', name: 'Estoque', words: /estoque|falta|ruptura|validade|lote|separa[çc]/i },
  { sector: 'cadastro', name: 'Cadastro', words: /cadastr|endere[çc]o|cnpj|telefone|e-?mail/i },
  { sector: 'comercial', name: 'Comercial', words: /pre[çc]o|desconto|tabela|campanha|bonifica|prazo/i },
] as const;

/**
 * Order matters where words overlap: "nota fiscal" fits both fiscal and faturamento, and goes to
 * fiscal, which stands earlier. Text that fits none, even an empty one, goes to suporte.
 */
export const sectorOf = (text: string) =>
  sectors.find(({ words }) => words.test(text)) ?? { sector: 'suporte', name: 'Suporte' };

/**
 * Tests run from most to least pressing, so a pressing word outweighs a mild one: "dúvida sobre a
 * entrega de hoje" is alta, not baixa. Without a known word it is normal.
 */
export function priorityOf(text: string): 'critica' | 'alta' | 'normal' | 'baixa' {
  if (/urgent|parad|imediat|cr[íi]tic|agora/i.test(text)) return 'critica';
  if (/hoje|atras|reclam|bloque/i.test(text)) return 'alta';
  return /d[úu]vida|sugest|quando poss[íi]vel/i.test(text) ? 'baixa' : 'normal';
}
