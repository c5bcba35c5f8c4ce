/** What a customer bought of the mix that is ideal for its kind of shop. */

export type MixLine = {
  linha_produto_id: string | null;
  /**
   * Null and 0 are both read as 1 by `analyseLine`.
   */
  quantidade_sugerida: number | null;
  linha: { nome: string; cor: string | null } | null;
};
export type MixProduct = {
  produto_id: string | null;
  produto: {
    codigo: string;
    nome: string;
    preco_base: number | null;
    linha: { nome: string } | null;
  } | null;
};
export type BoughtItem = {
  produto_id: string;
  valor_total: number;
  /** Moment of the order. */
  data_pedido: string;
  /**
   * An item without a line counts for no line, yet still marks its product as bought.
   */
  linha_produto_id: string | null;
};

export type ClientMixLinha = {
  linha_id: string;
  linha_nome: string;
  linha_cor: string | null;
  quantidade_sugerida: number;
  /** Different products of the line. */
  produtos_comprados: number;
  valor_comprado: number;
  ultima_compra: string | null;
  atingido: boolean;
};
export type ClientMixProduto = {
  produto_id: string;
  codigo: string;
  nome: string;
  preco_base: number;
  linha_nome: string | null;
  ja_comprou: boolean;
  ultima_compra: string | null;
};
export type ClientMixAnalysis = {
  /**
   * Share of the lines reached, as a whole percentage from 0 to 100. Products do not enter into
   * it.
   */
  cobertura_geral: number;
  linhas: ClientMixLinha[];
  produtos_recomendados: ClientMixProduto[];
  total_linhas_atingidas: number;
  total_linhas_configuradas: number;
};

export const emptyMixAnalysis: ClientMixAnalysis = {
  cobertura_geral: 0,
  linhas: [],
  produtos_recomendados: [],
  total_linhas_atingidas: 0,
  total_linhas_configuradas: 0,
};

/**
 * Compares the dates as text, which follows time only while they share one format with the year
 * first, such as 2026-01-05 before 2026-02-01. Without items the result is null.
 */
const latest = (items: readonly BoughtItem[]) =>
  items.reduce<string | null>(
    (last, { data_pedido }) => (data_pedido > (last ?? '') ? data_pedido : last),
    null,
  );

function analyseLine(
  { linha_produto_id, quantidade_sugerida, linha }: MixLine,
  items: readonly BoughtItem[],
) {
  // The second condition keeps a line without an id from collecting the items without a line, as
  // null equals null.
  const bought = items.filter((item) => item.linha_produto_id === linha_produto_id && linha_produto_id);
  // With a wanted quantity of 0 a line would be reached without any purchase, so the least is 1.
  const wanted = quantidade_sugerida || 1;
  // The Set counts a product once however often it was ordered: p1, p1 and p2 make 2.
  const products = new Set(bought.map(({ produto_id }) => produto_id)).size;
  return {
    linha_id: linha_produto_id ?? '',
    linha_nome: linha?.nome ?? 'Linha desconhecida',
    linha_cor: linha?.cor ?? null,
    quantidade_sugerida: wanted,
    produtos_comprados: products,
    valor_comprado: bought.reduce((sum, { valor_total }) => sum + Number(valor_total), 0),
    ultima_compra: latest(bought),
    atingido: products >= wanted,
  };
}

export function analyseMix(
  lines: readonly MixLine[],
  products: readonly MixProduct[],
  items: readonly BoughtItem[],
): ClientMixAnalysis {
  // Returns before the division below, which would give NaN for zero lines. The recommended
  // products stay empty too, even if some were passed in.
  if (lines.length === 0) return emptyMixAnalysis;
  const linhas = lines.map((line) => analyseLine(line, items));
  const reached = linhas.filter(({ atingido }) => atingido).length;
  return {
    cobertura_geral: Math.round((reached / linhas.length) * 100),
    linhas,
    total_linhas_atingidas: reached,
    total_linhas_configuradas: linhas.length,
    produtos_recomendados: products.map(({ produto_id, produto }) => {
      // Matched by product alone, whatever line the item carries, so a product can be bought
      // without helping its line.
      const bought = items.filter((item) => item.produto_id === produto_id);
      return {
        produto_id: produto_id ?? '',
        codigo: produto?.codigo ?? '',
        nome: produto?.nome ?? '',
        preco_base: produto?.preco_base ?? 0,
        linha_nome: produto?.linha?.nome ?? null,
        ja_comprou: bought.length > 0,
        ultima_compra: latest(bought),
      };
    }),
  };
}

/**
 * Both limits belong to the better tone: 80 is a success, 79 and 50 are warnings, 49 is a danger.
 */
export function coverageTone(percent: number): 'success' | 'warning' | 'danger' {
  if (percent >= 80) return 'success';
  return percent >= 50 ? 'warning' : 'danger';
}
