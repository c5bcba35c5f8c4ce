/*
 * Turns raw sales sums per seller into a quality score, a class and figures for the whole team.
 * qualityScore drops sellers without orders, derives one ticket benchmark from the rest, and has
 * scoreOf rate each seller against it on four parts. The weighted total picks the class, and the
 * sorted results then feed the team's means and class counts. Nothing is stored between calls, and
 * the input is left unchanged.
 */
import type { VendedorId } from '@/shared/ids';

/**
 * The weights add up to 1, so four parts of 100 give a total of 100; change one and another has to
 * give way.
 */
export const qualityScoreWeights = { mix: 0.3, preco: 0.25, margem: 0.25, ticket: 0.2 };

/** From the best down, with the lowest score of each class. */
export const qualityClassConfig = {
  excelente: { from: 80, label: 'Excelente', tone: 'success' },
  bom: { from: 65, label: 'Bom', tone: 'info' },
  regular: { from: 50, label: 'Regular', tone: 'warning' },
  atencao: { from: 35, label: 'Atenção', tone: 'orange' },
  critico: { from: Number.NEGATIVE_INFINITY, label: 'Crítico', tone: 'danger' },
} as const;
export type QualityClass = keyof typeof qualityClassConfig;
/**
 * Relies on the key order of the config, best first, because qualityClassOf takes the first match.
 */
export const QUALITY_CLASSES = Object.keys(qualityClassConfig) as QualityClass[];

/**
 * 65 fails the 80 of excelente and lands in bom; 64.9 falls on to regular. The fallback catches
 * NaN, which fails even the comparison with negative infinity.
 */
export const qualityClassOf = (score: number) =>
  QUALITY_CLASSES.find((name) => score >= qualityClassConfig[name].from) ?? 'critico';

/** How one of the four parts is coloured. */
export const partTone = (score: number) => (score >= 70 ? 'success' : score >= 50 ? 'warning' : 'danger');

/** The best ticket of the team is the measure, but never less than this. */
const LOWEST_BENCHMARK = 1000;

export type QualitySums = {
  id: VendedorId;
  nome: string;
  codigo: string;
  pedidos: number;
  vendas: number;
  itens: number;
  premium: number;
  /** Sums in per cent over the lines that have a price, or a price in the table. */
  margem: number;
  comPreco: number;
  desvio: number;
  comTabela: number;
};

const mean = (values: readonly number[]) =>
  values.length > 0 ? values.reduce((sum, value) => sum + value, 0) / values.length : 0;
/**
 * Divides by pedidos, so sellers without orders must be filtered out first.
 */
const ticketOf = ({ vendas, pedidos }: QualitySums) => vendas / pedidos;

/**
 * Selling at table price gives 50 for price, and 25% above gives 100. Example: 30% premium, table
 * price, 24% margin and a ticket of 800 against 1000 give 60, 50, 60 and 80, in total 18 + 12.5 +
 * 15 + 16 = 61.5, regular. A negative margin has no floor and can pull the total below zero.
 */
function scoreOf(seller: QualitySums, benchmark: number) {
  const mixPremiumPercent = seller.itens > 0 ? (seller.premium / seller.itens) * 100 : 0;
  const margemMedia = seller.comPreco > 0 ? seller.margem / seller.comPreco : 0;
  const precoMedioRelativo = 100 + (seller.comTabela > 0 ? seller.desvio / seller.comTabela : 0);
  const ticketMedio = ticketOf(seller);
  const scoreMix = Math.min(100, 2 * mixPremiumPercent);
  const scorePreco = Math.max(0, Math.min(100, 50 + 2 * (precoMedioRelativo - 100)));
  const scoreMargem = Math.min(100, 2.5 * margemMedia);
  const scoreTicket = Math.min(100, (ticketMedio / benchmark) * 100);
  const weights = qualityScoreWeights;
  const scoreTotal =
    weights.mix * scoreMix +
    weights.preco * scorePreco +
    weights.margem * scoreMargem +
    weights.ticket * scoreTicket;
  return {
    vendedorId: seller.id,
    vendedorNome: seller.nome,
    vendedorCodigo: seller.codigo,
    scoreMix,
    scorePreco,
    scoreMargem,
    scoreTicket,
    scoreTotal,
    detalhes: {
      mixPremiumPercent,
      precoMedioRelativo,
      margemMedia,
      ticketMedio,
      totalPedidos: seller.pedidos,
      totalVendas: seller.vendas,
    },
    classificacao: qualityClassOf(scoreTotal),
  };
}

export type SellerQualityScore = ReturnType<typeof scoreOf>;

/** How the team sells, not how much. */
export function qualityScore(sums: readonly QualitySums[]) {
  const sellers = sums.filter(({ pedidos }) => pedidos > 0);
  // With no sellers the spread is empty and the minimum stands.
  const benchmark = Math.max(LOWEST_BENCHMARK, ...sellers.map(ticketOf));
  const porVendedor = sellers
    .map((seller) => scoreOf(seller, benchmark))
    .sort((a, b) => b.scoreTotal - a.scoreTotal);
  // Each seller weighs the same, whatever the number of orders.
  const meanOf = (figureOf: (entry: SellerQualityScore) => number) => mean(porVendedor.map(figureOf));
  const countOf = (name: QualityClass) =>
    porVendedor.filter(({ classificacao }) => classificacao === name).length;
  return {
    resumo: {
      scoreEquipe: meanOf(({ scoreTotal }) => scoreTotal),
      mixPremiumEquipe: meanOf(({ detalhes }) => detalhes.mixPremiumPercent),
      precoMedioEquipe: porVendedor.length > 0 ? meanOf(({ detalhes }) => detalhes.precoMedioRelativo) : 100,
      margemMediaEquipe: meanOf(({ detalhes }) => detalhes.margemMedia),
      ticketMedioEquipe: meanOf(({ detalhes }) => detalhes.ticketMedio),
      totalVendedores: porVendedor.length,
      distribuicao: {
        excelente: countOf('excelente'),
        bom: countOf('bom'),
        regular: countOf('regular'),
        atencao: countOf('atencao'),
        critico: countOf('critico'),
      } satisfies Record<QualityClass, number>,
    },
    porVendedor,
  };
}
