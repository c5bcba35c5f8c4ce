/*
 * Describes what the suggestion engine is asked and answers, and holds the rules for showing its
 * suggestions. `pricedSuggestions` replaces each price with that of the order and drops what has
 * none; the result can then be narrowed by tab and search. Quantities typed by the user live apart
 * from the suggestions, in a record by product id, and `suggestedQuantity` joins the two for both
 * the total and the handover to the order.
 */
import { matchesSearch } from '@/shared/text';

export type SmartOrderSuggestion = {
  produto_id: string;
  codigo: string;
  nome: string;
  categoria: string | null;
  preco_venda: number;
  quantidade_sugerida: number;
  quantidade_minima: number;
  tipo_sugestao: string;
  nivel_risco?: 'critico' | 'medio' | 'baixo' | null;
  motivo: string;
  badges: string[];
  consumo_medio_diario: number;
  estoque_atual_pdv: number | null;
  estoque_disponivel?: number | null;
  dias_cobertura: number;
  dias_cobertura_atual: number;
  data_estimada_ruptura: string | null;
  ultima_compra_data: string | null;
  base_calculo: string;
};

export type SmartOrderRequest = {
  cliente_id: string;
  itens_atuais: readonly { produto_id: string; quantidade: number }[];
  tabela_preco_id: string | null;
};

export type SmartOrderReply = {
  sugestoes: SmartOrderSuggestion[];
  resumo?: {
    total_recorrentes: number;
    total_ruptura: number;
    total_mix: number;
    total_nbo: number;
    valor_total_sugerido: number;
  };
  suggestion_run_id: string;
};

export type SmartOrderTab = 'recorrente' | 'ruptura' | 'mix_ideal' | 'nbo' | 'todos';

/**
 * Gets the suggestion's own price as well, so that it can return it where the order knows no
 * other.
 */
export type PriceOf = (productId: string, price: number) => number;

/** At the prices of the order. What has no price anywhere can't be sold. */
export const pricedSuggestions = (
  suggestions: readonly SmartOrderSuggestion[],
  priceOf: PriceOf,
): SmartOrderSuggestion[] =>
  suggestions
    .map((suggestion) => ({
      ...suggestion,
      preco_venda: priceOf(suggestion.produto_id, suggestion.preco_venda),
    }))
    .filter(({ preco_venda }) => preco_venda > 0);

export function isInTab({ tipo_sugestao }: SmartOrderSuggestion, tab: SmartOrderTab): boolean {
  if (tab === 'todos') return true;
  if (tab === 'nbo') return tipo_sugestao.startsWith('nbo_');
  return tipo_sugestao === tab || (tab === 'recorrente' && tipo_sugestao === 'reativacao');
}

export const matchesSuggestion = ({ nome, codigo, categoria }: SmartOrderSuggestion, search: string) =>
  matchesSearch([nome, codigo, categoria], search);

/**
 * Holds entries for edited products; a missing one means that the suggested quantity stands.
 */
export type EditedQuantities = Readonly<Record<string, number>>;

/**
 * An edited 0 stands, because `??` passes over missing entries only. `handedOver` then turns it
 * into `quantidade_minima`, as it does with 0.4, which rounds to 0; 2.6 becomes 3.
 */
export const suggestedQuantity = (suggestion: SmartOrderSuggestion, edited: EditedQuantities) =>
  edited[suggestion.produto_id] ?? suggestion.quantidade_sugerida;

/** What an order takes: whole units, and of a product shown with none the least that can be sold. */
export const handedOver = (suggestion: SmartOrderSuggestion, edited: EditedQuantities) =>
  Math.round(suggestedQuantity(suggestion, edited)) || suggestion.quantidade_minima;

/**
 * Expects suggestions that already bear the prices of the order. With a price of 10 and a
 * suggested 2, an edit to 3 raises the sum from 20 to 30; an empty list gives 0.
 */
export const suggestedTotal = (suggestions: readonly SmartOrderSuggestion[], edited: EditedQuantities = {}) =>
  suggestions.reduce(
    (sum, suggestion) => sum + suggestion.preco_venda * suggestedQuantity(suggestion, edited),
    0,
  );

const baseLabels: Readonly<Record<string, string>> = {
  consumo: 'Baseado no consumo médio',
  mix_ideal: 'Baseado no mix ideal',
  manual: 'Configuração manual',
  minima: 'Quantidade mínima',
};
/**
 * A base without a label yields an empty text instead of undefined.
 */
export const baseLabel = (base: string) => baseLabels[base] ?? '';

const LONGEST_KEYPAD_NAME = 35;

/**
 * A name of 35 characters is shown whole; one of 36 loses its last and gets an ellipsis.
 */
export const keypadTitle = (name: string) =>
  `Quantidade — ${name.length > LONGEST_KEYPAD_NAME ? `${name.slice(0, LONGEST_KEYPAD_NAME)}…` : name}`;
