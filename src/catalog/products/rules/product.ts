import type { StockFigures } from '../../stock/rules/stockStatus';

export type Product = StockFigures & {
  id: string;
  codigo: string;
  nome: string;
  descricao: string | null;
  unidade: string | null;
  categoria: string | null;
  preco_base: number | null;
  custo: number | null;
  margem: number | null;
  tolerancia_abaixo: number | null;
  tolerancia_acima: number | null;
  desconto_maximo: number | null;
  grupo_id: string | null;
  linha_produto_id: string | null;
  imagem_url: string | null;
  peso_liquido: number | null;
  peso_bruto: number | null;
  em_promocao: boolean | null;
  descricao_promocao: string | null;
  data_inicio_promocao: string | null;
  data_fim_promocao: string | null;
  visivel_b2b: boolean | null;
  ativo: boolean | null;
  curva_abc?: string | null;
  papel_estrategico?: string | null;
  campos_custom?: Record<string, unknown> | null;
  /** Only online: the device keeps the product's own columns. */
  grupo_nome?: string | null;
  linha_nome?: string | null;
};

/** What lists and pickers need of a product. */
export type ProductLabel = Pick<Product, 'id' | 'codigo' | 'nome'>;

export const unitOf = (product: { unidade?: string | null }) => product.unidade || 'UN';

export const productText = ({ codigo, nome }: { codigo?: string | null; nome: string }) =>
  codigo ? `${codigo} - ${nome}` : nome;

/** The search that the device answers itself: name, code or category contains the text. */
export function searchProducts<T extends Pick<Product, 'nome' | 'codigo' | 'categoria'>>(
  products: readonly T[],
  search: string,
): T[] {
  const term = search.trim().toLowerCase();
  const found = term
    ? products.filter(({ nome, codigo, categoria }) =>
        [nome, codigo, categoria].some((value) => value && String(value).toLowerCase().includes(term)),
      )
    : [...products];
  return found.sort((a, b) => (a.nome ?? '').localeCompare(b.nome ?? ''));
}
