/*
 * Turns monthly rows per seller into one summary and a ranking, without reading anything itself.
 * The summary adds up the counts first and derives the rates from the totals, so sellers with many
 * orders weigh more; the mix score alone is a plain mean over the rows.
 */
import type { Row } from '@/backend/types';
import { shareOf } from '@/shared/numbers';
import { sumOf } from '../../team/rules/performance';

export type KpiRow = Row<'smart_order_kpis'>;

/**
 * The literal tuple also supplies the keys of the summary's type, so a column added here is summed
 * and typed at once.
 */
const SUMMED = [
  'total_pedidos',
  'pedidos_com_sugestao',
  'total_itens_sugeridos',
  'itens_aceitos',
  'itens_editados',
  'itens_zerados',
  'soma_sugerido',
  'soma_comprado',
  'soma_erro_absoluto',
  'total_nbo_exibidos',
  'nbo_aceitos',
] as const;

/** `null` where nobody has figures; a chosen salesperson without any has zeros. */
export function smartOrderSummary(rows: readonly KpiRow[], vendedorId: string | null) {
  if (rows.length === 0) return null;
  // An empty id counts as no choice and keeps all the rows.
  const chosen = vendedorId ? rows.filter((row) => row.vendedor_id === vendedorId) : rows;
  const sums = Object.fromEntries(
    SUMMED.map((column) => [column, sumOf(chosen, (row) => row[column])]),
  ) as Record<(typeof SUMMED)[number], number>;
  const suggested = sums.total_itens_sugeridos;
  // With 200 suggested and an absolute error of 50, the accuracy is 100 - 25 = 75. Divisors of
  // zero give 0, not NaN.
  return {
    ...sums,
    taxaAdocaoPedidos: shareOf(sums.pedidos_com_sugestao, sums.total_pedidos),
    taxaAceitacaoItens: shareOf(sums.itens_aceitos, suggested),
    erroMedioAbsoluto: suggested > 0 ? sums.soma_erro_absoluto / suggested : 0,
    acuracia:
      sums.soma_sugerido > 0 ? Math.max(0, 100 - (sums.soma_erro_absoluto / sums.soma_sugerido) * 100) : 0,
    taxaConversaoNBO: shareOf(sums.nbo_aceitos, sums.total_nbo_exibidos),
    mixScoreMedio: chosen.length > 0 ? sumOf(chosen, (row) => row.mix_score_medio) / chosen.length : 0,
  };
}

const LONGEST_RANKING = 10;

/**
 * Sorting works on the new array made by map, so the caller's rows keep their order. The cut comes
 * last, so it keeps the highest rates.
 */
export const smartOrderRanking = (
  rows: readonly KpiRow[],
  nameOf: (vendedorId: KpiRow['vendedor_id']) => string | undefined,
) =>
  rows
    .map((row) => ({
      ...row,
      vendedor_nome: nameOf(row.vendedor_id) ?? 'Desconhecido',
      taxa_aceitacao: shareOf(row.itens_aceitos, row.total_itens_sugeridos),
      taxa_nbo: shareOf(row.nbo_aceitos, row.total_nbo_exibidos),
    }))
    .sort((a, b) => b.taxa_aceitacao - a.taxa_aceitacao)
    .slice(0, LONGEST_RANKING);

/**
 * Both limits are inclusive: 70 is a success, 69 and 40 are warnings, 39 is a danger.
 */
export const acceptanceTone = (rate: number) => (rate >= 70 ? 'success' : rate >= 40 ? 'warning' : 'danger');
