/*
 * Sorts the lines of an earlier order into those that can be copied at a current price and those
 * that cannot, each with a reason. A line is first judged by how it was sold, then by whether its
 * product can be found, is active and has a price. Discarded lines keep a description that can be
 * shown to the user, and they can be gathered by reason afterwards. Nothing here touches the
 * draft; the caller supplies the product indexes and the price.
 */
import { toNumber } from '@/shared/toNumber';
import type { OrderProduct } from '../market';
import type { DiscardedLine, DiscardReason, StoredLine } from './storedOrder';

/**
 * Typed by the reason, so a new reason does not compile until it has a text.
 */
const discardTexts: Record<DiscardReason, string> = {
  combo: 'faz parte de um combo (monte o combo novamente)',
  campanha: 'item de campanha (a campanha precisa estar ativa)',
  bonificado: 'item bonificado (adicione a bonificação novamente)',
  'produto-inativo': 'produto inativado no cadastro',
  'produto-nao-encontrado': 'produto não está mais no catálogo',
  'sem-preco': 'sem preço na tabela deste cliente',
};

export const discardReasonText = (motivo: DiscardReason) => discardTexts[motivo];

export type ReplicatedLine = {
  produto: OrderProduct;
  quantidade: number;
  /**
   * Finite and above zero, since other lines are discarded.
   */
  preco: number;
  unidadeId: string | undefined;
  unidadeCodigo: string;
  fatorConversao: number;
};

/**
 * The required fields decide about the line; the optional ones help to find, describe or measure
 * it and may be absent.
 */
export type SourceLine = Pick<
  StoredLine,
  'combo_id' | 'combo_grupo_id' | 'campanha_id' | 'is_bonificado' | 'produto_id' | 'quantidade'
> &
  Partial<
    Pick<StoredLine, 'produto_codigo' | 'produto_nome' | 'unidade_id' | 'unidade_codigo' | 'fator_conversao'>
  >;

type ProductIndex = ReadonlyMap<string, OrderProduct>;

/**
 * The catalog's name and code go before the stored ones, and empty strings are passed over: code Z
 * and name Antigo give 'Z — Antigo'.
 */
export function describeDiscardedItem(line: SourceLine, product?: OrderProduct | null): string {
  const name = product?.nome || line.produto_nome || 'Produto';
  const code = product?.codigo || line.produto_codigo;
  return code ? `${code} — ${name}` : name;
}

/** Which lines of an order can be sold again today, and why the others can't. */
export function splitReplicableItems({
  itens,
  produtosPorId,
  produtosPorCodigo,
  produtosExtras,
  precoDe,
}: {
  itens: readonly SourceLine[];
  produtosPorId: ProductIndex;
  produtosPorCodigo?: ProductIndex;
  produtosExtras?: ProductIndex;
  /**
   * Zero, a negative number or NaN all mean that there is no price.
   */
  precoDe: (product: OrderProduct, line: SourceLine) => number;
}) {
  const replicados: ReplicatedLine[] = [];
  const descartados: DiscardedLine[] = [];
  // The id is tried first, then the code, which can find a product that now has another id, and
  // last the extra products.
  const findProduct = ({ produto_id, produto_codigo }: SourceLine) =>
    (produto_id && produtosPorId.get(produto_id)) ||
    (produto_codigo && produtosPorCodigo?.get(String(produto_codigo))) ||
    (produto_id && produtosExtras?.get(produto_id)) ||
    null;

  for (const line of itens) {
    // The quantity is told as it was stored, so zero stays zero here.
    const discard = (motivo: DiscardReason, product?: OrderProduct) =>
      descartados.push({
        motivo,
        descricao: describeDiscardedItem(line, product),
        produtoId: line.produto_id ?? null,
        produtoCodigo: line.produto_codigo ?? null,
        quantidade: toNumber(line.quantidade),
      });
    // The first reason that fits is the only one told. Combos come first, so a campaign line
    // inside a combo counts as a combo.
    if (line.combo_id || line.combo_grupo_id) discard('combo');
    else if (line.campanha_id) discard('campanha');
    else if (line.is_bonificado) discard('bonificado');
    else {
      const produto = findProduct(line);
      // Asked before the product is known to be active, so precoDe must cope with inactive ones.
      const preco = produto ? precoDe(produto, line) : 0;
      if (!produto) discard('produto-nao-encontrado');
      else if (produto.ativo === false) discard('produto-inativo', produto);
      else if (!(Number.isFinite(preco) && preco > 0)) discard('sem-preco', produto);
      else {
        // A missing or zero quantity or factor becomes 1, which keeps later multiplications and
        // divisions by the factor meaningful.
        replicados.push({
          produto,
          quantidade: toNumber(line.quantidade) || 1,
          preco,
          unidadeId: line.unidade_id ?? undefined,
          unidadeCodigo: line.unidade_codigo || produto.unidade || 'UN',
          fatorConversao: toNumber(line.fator_conversao) || 1,
        });
      }
    }
  }
  return { replicados, descartados };
}

/** One group for each reason, in the order in which the reasons come up. */
export function groupDiscardedByReason(descartados: readonly DiscardedLine[]) {
  // A Set keeps the order of first appearance, and no group is empty.
  return [...new Set(descartados.map(({ motivo }) => motivo))].map((motivo) => ({
    motivo,
    itens: descartados.filter((line) => line.motivo === motivo),
  }));
}
