/*
 * Turns the backend's sums for a month into shares, averages, a seller ranking and order alerts.
 * In mixIndicators the distribution by line comes first, since the premium share and the adherence
 * to the bands are both read from it. The ranking, scored by iqvOf, and the alerts are worked out
 * apart from it, from the sellers and the recent orders. The functions keep no state and leave
 * their input unchanged, so they can run again on the same cached sums.
 */
import { shareOf } from '@/shared/numbers';
/** The sums that the backend makes of a month. */
export type MixSums = {
  pedidos: number;
  faturamento: number;
  /**
   * The period to compare with; it feeds ticketMedioAnterior and, through that, ticketChange.
   */
  anterior: { pedidos: number; faturamento: number };
  /** Sales by product line, those no longer in use included. */
  linhas: Record<string, number>;
  vendedores: SellerSums[];
  recentes: RecentOrder[];
};

type SellerSums = {
  id: string;
  nome: string | null;
  pedidos: number;
  faturamento: number;
  /** Margins in percent, each times its quantity. */
  margem: number;
  /**
   * Divides margem to give the average margin: 200 over 10 units is 20 %.
   */
  quantidade: number;
  /** Items of any line, and those of a line above the basic one. */
  itens: number;
  premium: number;
};

type RecentOrder = {
  id: string;
  numero: string | null;
  cliente: string | null;
  vendedor: string | null;
  valor: number;
  data: string;
  itens: number;
  /**
   * The part of itens that belongs to the basic line; the two make up the percentage that the
   * alerts test.
   */
  basico: number;
};

type Line = { id: string; nome: string; cor: string | null; ordem: number | null };
type Band = { linha_produto_id: string; percentual_minimo: number; percentual_maximo: number };

export const META_PREMIUM = 55;
/**
 * The average order value that earns the full ticket score; half of it earns 50.
 */
const FULL_TICKET = 2000;
const BASIC_ALERT_PERCENT = 70;
/**
 * Limits the ranking and the alerts alike.
 */
const MOST_SHOWN = 10;

/** The one at place 0, or else the first. */
export const basicLineOf = <L extends Pick<Line, 'ordem'>>(lines: readonly L[]): L | undefined =>
  lines.find(({ ordem }) => ordem === 0) ?? lines[0];

/** In percent, as the company has set them. */
export type IqvWeights = {
  iqv_peso_mix: number | null;
  iqv_peso_ticket: number | null;
  iqv_peso_margem: number | null;
};

/** The seller quality index: a rich mix, large orders and a good margin. */
function iqvOf(
  { id, nome, pedidos, faturamento, margem, quantidade, itens, premium }: SellerSums,
  weights: IqvWeights | null,
) {
  // A weight of 0 is kept, as ?? replaces only null or undefined. The defaults add up to 100, and
  // the index is divided by 100 whatever the sum, so weights set by the company keep the scale
  // only if they add up to 100 too.
  const mix = weights?.iqv_peso_mix ?? 40;
  const ticket = weights?.iqv_peso_ticket ?? 30;
  const margin = weights?.iqv_peso_margem ?? 30;
  // A seller without items gets the middle score of 50, neither punished nor rewarded for a mix
  // that can't be measured.
  const scoreMix = itens > 0 ? Math.min(100, shareOf(premium, itens)) : 50;
  // Math.max keeps a seller without orders from dividing by zero. 90000 over 2 orders is far above
  // the full ticket and still scores 100.
  const scoreTicket = Math.min(100, shareOf(faturamento / Math.max(1, pedidos), FULL_TICKET));
  // Capped at the top only: a loss scores below zero and pulls the index down, as -500 over 10
  // units gives -50.
  const scoreMargem = quantidade > 0 ? Math.min(100, margem / quantidade) : 0;
  return {
    vendedorId: id,
    vendedorNome: nome || 'Vendedor',
    scoreMix,
    scoreTicket,
    scoreMargem,
    iqvTotal: (mix * scoreMix + ticket * scoreTicket + margin * scoreMargem) / 100,
    totalPedidos: pedidos,
  };
}

export function mixIndicators(
  sums: MixSums,
  lines: readonly Line[],
  bands: readonly Band[],
  weights: IqvWeights | null = null,
) {
  // Found by ordem, not by name; it stays undefined when there are no lines, and then there is
  // nothing to share out either.
  const basicLine = basicLineOf(lines)?.id;
  // Adds up whatever was sold, lines without a row included, so the percentages of distribuicao
  // may come to less than 100.
  const total = Object.values(sums.linhas).reduce((sum, value) => sum + value, 0);
  const distribuicao = lines.map(({ id, nome, cor }) => {
    // A line for which no sum came keeps its row, with 0.
    const valor = sums.linhas[id] ?? 0;
    return { linhaId: id, linhaNome: nome, linhaCor: cor, valor, percentual: shareOf(valor, total) };
  });
  // Both bounds belong to the band, and a line without a band counts as adhering.
  const isInBand = ({ linhaId, percentual }: (typeof distribuicao)[number]) => {
    const band = bands.find(({ linha_produto_id }) => linha_produto_id === linhaId);
    return !band || (percentual >= band.percentual_minimo && percentual <= band.percentual_maximo);
  };
  // The ranking is sorted before it is cut, so the lowest scores are the ones dropped; the alerts
  // are filtered before they are cut and keep the order in which the backend sent the orders.
  // Without bands the adherence is 100, and without orders the tickets are 0.
  return {
    kpis: {
      percentualPremium: distribuicao
        .filter(({ linhaId }) => linhaId !== basicLine)
        .reduce((sum, { percentual }) => sum + percentual, 0),
      metaPremium: META_PREMIUM,
      percentualAderente:
        bands.length > 0
          ? shareOf(distribuicao.filter(isInBand).length, Math.max(1, distribuicao.length))
          : 100,
      ticketMedio: sums.pedidos > 0 ? sums.faturamento / sums.pedidos : 0,
      ticketMedioAnterior: sums.anterior.pedidos > 0 ? sums.anterior.faturamento / sums.anterior.pedidos : 0,
      totalPedidos: sums.pedidos,
      totalFaturamento: sums.faturamento,
    },
    distribuicao,
    ranking: sums.vendedores
      .map((seller) => iqvOf(seller, weights))
      .sort((a, b) => b.iqvTotal - a.iqvTotal)
      .slice(0, MOST_SHOWN),
    alertas: sums.recentes
      .map((order) => ({
        pedidoId: order.id,
        pedidoNumero: order.numero || '-',
        clienteNome: order.cliente || 'Cliente',
        vendedorNome: order.vendedor || 'Vendedor',
        percentualBasico: shareOf(order.basico, order.itens),
        valorTotal: order.valor,
        data: order.data,
      }))
      .filter(({ percentualBasico }) => percentualBasico > BASIC_ALERT_PERCENT)
      .slice(0, MOST_SHOWN),
  };
}

export type MixIndicators = ReturnType<typeof mixIndicators>;

/**
 * The change in percent: from 800 to 1000 is 25. Without an earlier ticket there is nothing to
 * divide by, and the answer is 0.
 */
export const ticketChange = ({ ticketMedio, ticketMedioAnterior }: MixIndicators['kpis']) =>
  ticketMedioAnterior > 0 ? ((ticketMedio - ticketMedioAnterior) / ticketMedioAnterior) * 100 : 0;

/** Reached, nearly reached, or not. */
export const toneOfShare = (value: number, good: number, fair: number) =>
  value >= good ? 'success' : value >= fair ? 'warning' : 'danger';
