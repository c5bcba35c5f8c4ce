import type { VendedorId } from '@/shared/ids';
import { shareOf } from '@/shared/numbers';

/** What the backend sums up for each salesperson in a month. */
export type SellerMonth = {
  id: VendedorId;
  nome: string;
  codigo: string;
  /** Whoever is switched off keeps what he sold. */
  ativo: boolean;
  vendas: number;
  pedidos: number;
  /** Different customers who bought. */
  clientes: number;
  /** Of the orders, those that the ERP has answered for, up to today and in the month before. */
  faturado: number;
  pedidosFaturados: number;
  faturadoAnterior: number;
  carteira: number;
  programadas: number;
  realizadas: number;
  comVenda: number;
  meta: number;
};

/** The states with which the ERP answers; only these orders carry the month's projection and the quality score. */
export const BILLED_STATUSES = ['confirmed', 'completed', 'sent'];

export const sumOf = <Row>(rows: readonly Row[], figureOf: (row: Row) => number) =>
  rows.reduce((sum, row) => sum + figureOf(row), 0);

export type VendedorPerformance = ReturnType<typeof performanceOf>;

export const performanceOf = (seller: SellerMonth) => ({
  totalVendas: seller.vendas,
  totalPedidos: seller.pedidos,
  ticketMedio: seller.pedidos > 0 ? seller.vendas / seller.pedidos : 0,
  metaValor: seller.meta,
  metaAtingida: shareOf(seller.vendas, seller.meta),
  clientesAtivos: seller.carteira,
  /** Above 100 when customers of other portfolios bought, too. */
  positivacao: shareOf(seller.clientes, seller.carteira),
  visitasProgramadas: seller.programadas,
  visitasRealizadas: seller.realizadas,
  taxaVisitacao: shareOf(seller.realizadas, seller.programadas),
  taxaConversao: shareOf(seller.comVenda, seller.realizadas),
});

export function leadershipStats(team: readonly SellerMonth[]) {
  const totalVendas = sumOf(team, ({ vendas }) => vendas);
  const totalPedidos = sumOf(team, ({ pedidos }) => pedidos);
  const visitasRealizadas = sumOf(team, ({ realizadas }) => realizadas);
  return {
    totalVendas,
    totalPedidos,
    ticketMedio: totalPedidos > 0 ? totalVendas / totalPedidos : 0,
    metaAtingida: shareOf(
      totalVendas,
      sumOf(team, ({ meta }) => meta),
    ),
    visitasRealizadas,
    taxaConversao: shareOf(
      sumOf(team, ({ comVenda }) => comVenda),
      visitasRealizadas,
    ),
    taxaVisitacao: shareOf(
      visitasRealizadas,
      sumOf(team, ({ programadas }) => programadas),
    ),
    vendedoresAtivos: team.filter(({ ativo }) => ativo).length,
  };
}

/** How a share of the goal is marked. */
export const goalTone = (percent: number) =>
  percent >= 100 ? 'success' : percent >= 80 ? 'warning' : 'danger';
