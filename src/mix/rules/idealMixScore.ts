/**
 * Scores an order against the lines and products marked `BASE` for a type of customer. Items with
 * a quantity above zero are matched to each mandatory line by line id and to each mandatory
 * product by product id; an entry is met as soon as one item matches. The share of met entries
 * becomes the percentage, and the percentage decides the status. Lines and products weigh the
 * same.
 */
export type ScoredItem = {
  produto_id: string;
  produto_nome: string;
  linha_produto_id?: string | null;
  quantidade: number;
};

type LineEntry = { linha_produto_id: string | null; tipo_item: string };
type ProductEntry = { produto_id: string; tipo_item: string; produto: { nome: string } | null };

export type MixEntry = {
  id: string;
  tipo: 'linha' | 'produto';
  nome: string;
  atendido: boolean;
  itensNoPedido: { produto_id: string; nome: string; quantidade: number }[];
};

export type MixIdealScore = {
  percentual: number;
  status: 'VERDE' | 'AMARELO' | 'VERMELHO';
  itensBaseAtendidos: number;
  itensBaseFaltantes: number;
  totalBase: number;
  detalhes: MixEntry[];
};

/**
 * Compared with the rounded percentage, so 79.5 already counts as 80. The limits themselves belong
 * to the better status.
 */
const GOOD_PERCENT = 80;
const FAIR_PERCENT = 50;

/** How much of what a type of customer must have the order holds; `null` where nothing is mandatory. */
export function idealMixScore(
  items: readonly ScoredItem[],
  lines: readonly LineEntry[],
  products: readonly ProductEntry[],
  lineNames: ReadonlyMap<string, string>,
): MixIdealScore | null {
  const counted = items.filter((item) => item.quantidade > 0);
  // An item without a name shows its product id under a line, where several products may stand
  // together; under a product entry the name stays empty, as the entry bears the name itself.
  const entry = (
    tipo: MixEntry['tipo'],
    id: string,
    nome: string,
    held: readonly ScoredItem[],
  ): MixEntry => ({
    id,
    tipo,
    nome,
    atendido: held.length > 0,
    itensNoPedido: held.map(({ produto_id, produto_nome, quantidade }) => ({
      produto_id,
      nome: produto_nome || (tipo === 'linha' ? produto_id : ''),
      quantidade,
    })),
  });
  // Lines come first, then products, each in the order given. A line without an id stays in the
  // total but can match no item.
  const detalhes = [
    ...lines
      .filter((line) => line.tipo_item === 'BASE')
      .map(({ linha_produto_id: id }) =>
        entry(
          'linha',
          id ?? '',
          lineNames.get(id ?? '') ?? 'Linha desconhecida',
          counted.filter((item) => !!id && item.linha_produto_id === id),
        ),
      ),
    ...products
      .filter((product) => product.tipo_item === 'BASE')
      .map(({ produto_id: id, produto }) =>
        entry(
          'produto',
          id,
          produto?.nome ?? 'Produto desconhecido',
          counted.filter((item) => item.produto_id === id).slice(0, 1),
        ),
      ),
  ];
  // Nothing mandatory means no score, which also keeps the division below from 0 / 0.
  if (detalhes.length === 0) return null;
  const itensBaseAtendidos = detalhes.filter(({ atendido }) => atendido).length;
  const percentual = Math.round((itensBaseAtendidos / detalhes.length) * 100);
  return {
    percentual,
    status: percentual >= GOOD_PERCENT ? 'VERDE' : percentual >= FAIR_PERCENT ? 'AMARELO' : 'VERMELHO',
    itensBaseAtendidos,
    itensBaseFaltantes: detalhes.length - itensBaseAtendidos,
    totalBase: detalhes.length,
    detalhes,
  };
}
