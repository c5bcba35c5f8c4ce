/** How far the order's lines are from a combo group, or what an applied one gives. */
export type ComboGrupoSuggestion = {
  comboGrupoId: string;
  comboGrupoNome: string;
  descontoPercentual: number;
  quantidadeMinima: number;
  quantidadeAtual: number;
  /** Ids of order lines. */
  itensElegiveis: readonly string[];
  economia: number;
};

export type GroupProductOffer = {
  produtoId: string;
  produtoCodigo: string;
  produtoNome: string;
  precoUnitario: number;
  operacao: string | null;
};

/** A combo group to be composed from its products. */
export type ComboGrupoOffer = {
  comboGrupoId: string;
  comboGrupoNome: string;
  descontoPercentual: number;
  quantidadeMinima: number;
  quantidadeMaximaItem: number | null;
  itensDisponiveis: readonly GroupProductOffer[];
};

export type BonusProductOffer = Omit<GroupProductOffer, 'operacao'>;

/** The bonus tier that the order has reached. */
export type MixBonusSuggestion = {
  comboId: string;
  comboNome: string;
  operacao: string | null;
  faixaId: string;
  qtdVendaMinima: number;
  qtdVendaAtual: number;
  qtdBonusMaxima: number;
  proximaFaixaQtd: number | null;
  itensDisponiveis: readonly BonusProductOffer[];
};

export type Chosen<Offer> = Offer & { quantidade: number };

/** A fixed combo as the order holds it. */
export type ComboSummary = {
  comboId: string;
  comboOrigem: string;
  comboQuantidade: number;
  valorOriginal: number;
  valorComDesconto: number;
  economia: number;
  itens: readonly {
    productName: string;
    productCode: string;
    quantity: number;
    baseQuantity: number;
    estoqueDisponivel: number;
  }[];
};
