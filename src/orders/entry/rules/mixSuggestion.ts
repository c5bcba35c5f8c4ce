/**
 * Works out how many units of a suggested product to offer, what they are worth and how to label
 * the quantity's origin, with the user's quantities kept apart from the suggestions and looked up
 * by product id.
 */
export type MixSuggestion = {
  produto_id: string;
  codigo: string;
  nome: string;
  preco_venda?: number | null;
  quantidade_sugerida?: number | null;
  score: number | null;
  motivo: string | null;
  tipo_motivo: string;
  base_calculo?: string | null;
};

export type MixReply = { sugestoes: MixSuggestion[]; mensagem?: string };

export type ChosenQuantities = Readonly<Record<string, number>>;

/** What the user chose goes before what the engine proposes. */
export const quantityFor = (suggestion: MixSuggestion, chosen: ChosenQuantities) =>
  Math.max(1, chosen[suggestion.produto_id] || suggestion.quantidade_sugerida || 1);

/**
 * A suggestion without a price counts as 0. At 12.50 with 4 suggested it is worth 50, or 25 once
 * the user chooses 2.
 */
export const suggestionValue = (suggestion: MixSuggestion, chosen: ChosenQuantities) =>
  (suggestion.preco_venda ?? 0) * quantityFor(suggestion, chosen);

const quantityBaseLabels: Readonly<Record<string, string>> = {
  manual: 'Qtd definida manualmente',
  historico: 'Calculado via Up-Sell (histórico + acréscimo)',
  minima: 'Quantidade mínima padrão',
};

/**
 * An absent or unknown base gets the general label.
 */
export const quantityBaseLabel = (base: string | null | undefined) =>
  quantityBaseLabels[base ?? ''] ?? 'Quantidade calculada';
