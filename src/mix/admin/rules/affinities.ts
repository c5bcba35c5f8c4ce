/**
 * Describes how one product can relate to another, and the shape of the suggestions that propose
 * such pairs. The order of the relation types matters, because relationTypeOf falls back to the
 * first entry, cross_sell, for a value it does not find.
 */
export const affinityRelationTypes = [
  {
    value: 'cross_sell',
    label: 'Cross-Sell',
    description: 'Produto complementar (quem compra A, costuma comprar B)',
    example: 'cerveja e copos descartáveis',
    tone: 'info',
  },
  {
    value: 'upsell',
    label: 'Up-Sell',
    description: 'Versão superior ou maior quantidade',
    example: 'café torrado e café gourmet',
    tone: 'success',
  },
  {
    value: 'substituto',
    label: 'Substituto',
    description: 'Produto alternativo quando indisponível',
    example: 'cola de outra marca',
    tone: 'warning',
  },
  {
    value: 'complementar',
    label: 'Complementar',
    description: 'Produto que completa a compra',
    example: 'macarrão e molho de tomate',
    tone: 'purple',
  },
] as const;

/** An unknown stored value counts as the first. */
export const relationTypeOf = (value: string) =>
  affinityRelationTypes.find((type) => type.value === value) ?? affinityRelationTypes[0];

/**
 * A directed pair, from origem to destino. suggested_type is a plain string, not one of the known
 * values, so it needs relationTypeOf before its label or tone can be used.
 */
export type AffinitySuggestion = {
  produto_origem_id: string;
  produto_origem_codigo: string;
  produto_origem_nome: string;
  produto_destino_id: string;
  produto_destino_codigo: string;
  produto_destino_nome: string;
  confidence: number;
  lift: number;
  suggested_type: string;
  suggested_score: number;
};

export type AffinityReply = {
  total_orders: number;
  total_products: number;
  suggestions: AffinitySuggestion[];
};

/**
 * Direction counts: a to b gives "a|b", b to a gives "b|a". The type is not part of the key, so
 * two suggestions for the same directed pair would share it.
 */
export const suggestionKey = ({ produto_origem_id, produto_destino_id }: AffinitySuggestion) =>
  `${produto_origem_id}|${produto_destino_id}`;
