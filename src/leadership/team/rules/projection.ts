/*
 * Estimates how a month will close by carrying the billed amount per working day so far over the
 * working days left. The team's sums give the summary, while active sellers are projected one by
 * one with the same formula and then graded against their goals. Amounts come from faturado, not
 * vendas, so orders the ERP has not answered for stay out. Both band tables go through one lookup,
 * which depends on their order.
 */
import { type DayKey, daysBetween } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { shareOf } from '@/shared/numbers';
import { type Month, monthAround } from '../../frame/rules/month';
import { type SellerMonth, sumOf } from './performance';

/** Five days of seven; holidays are not known. */
export const workingDays = (calendarDays: number) => Math.round((calendarDays * 5) / 7);

/** From the top down, the share of the goal that a projection must reach. */
const PROBABILITY_BANDS = [
  ['alta', 1.1],
  ['media', 0.95],
  ['baixa', 0.8],
  ['critica', Number.NEGATIVE_INFINITY],
] as const;
/**
 * Bands for a single seller, with lower limits than the team's probability. With a goal of 10000,
 * a projection of 9200 misses 10500 but reaches 9000, so it is 'ritmo'.
 */
const PACE_BANDS = [
  ['acima', 1.05],
  ['ritmo', 0.9],
  ['abaixo', 0.7],
  ['critico', Number.NEGATIVE_INFINITY],
] as const;

/**
 * Takes the first band whose limit is met, so limits must fall from top to bottom. The explicit
 * check for negative infinity is needed because a goal of 0 times it gives NaN, which no
 * comparison meets; it also guarantees a match for the non-null assertion.
 */
const bandOf = <Band extends string>(
  bands: readonly (readonly [Band, number])[],
  projection: number,
  goal: number,
) => bands.find(([, share]) => share === Number.NEGATIVE_INFINITY || projection >= goal * share)![0];

export type GoalProbability = (typeof PROBABILITY_BANDS)[number][0];
export type SellerPace = (typeof PACE_BANDS)[number][0];

export const probabilityBandConfig: Record<GoalProbability, { label: string; tone: string }> = {
  alta: { label: 'Alta', tone: 'success' },
  media: { label: 'Média', tone: 'warning' },
  baixa: { label: 'Baixa', tone: 'orange' },
  critica: { label: 'Crítica', tone: 'danger' },
};

export type SellerProjection = {
  vendedorId: VendedorId;
  vendedorNome: string;
  vendedorCodigo: string;
  meta: number;
  realizado: number;
  percentualMeta: number;
  projecao: number;
  /**
   * Projection minus goal, so a negative gap is the amount expected to be lacking.
   */
  gap: number;
  status: SellerPace;
};

/** Where the month is heading at the pace of the working days that have passed. */
export function monthCloseProjection(team: readonly SellerMonth[], month: Month, today: DayKey) {
  // A closed month is measured up to its last day, which leaves no days to project.
  const reference = today > month.ultimo ? month.ultimo : today;
  const diasUteisTotais = workingDays(daysBetween(month.primeiro, month.ultimo) + 1);
  const diasUteisPassados = workingDays(daysBetween(month.primeiro, reference) + 1);
  const diasUteisRestantes = Math.max(0, diasUteisTotais - diasUteisPassados);
  const paceOf = (sold: number) => (diasUteisPassados > 0 ? sold / diasUteisPassados : 0);
  // On day 10 of a 30-day month, 7 of 21 working days have passed; 7000 billed is 1000 a day, and
  // the 14 left bring it to 21000.
  const projected = (sold: number) => sold + paceOf(sold) * diasUteisRestantes;

  const sellers = team
    .filter(({ ativo }) => ativo)
    .map(({ id, nome, codigo, meta, faturado, pedidosFaturados }) => {
      const projecao = projected(faturado);
      return {
        hasOrders: pedidosFaturados > 0,
        vendedorId: id,
        vendedorNome: nome,
        vendedorCodigo: codigo,
        meta,
        realizado: faturado,
        percentualMeta: shareOf(faturado, meta),
        projecao,
        gap: projecao - meta,
        status: bandOf(PACE_BANDS, projecao, meta),
      };
    });
  // Counts active sellers even without billed orders, although porVendedor leaves those out.
  const count = (...paces: SellerPace[]) => sellers.filter(({ status }) => paces.includes(status)).length;

  // The sums include inactive sellers, so they can exceed what porVendedor adds up to.
  const metaMes = sumOf(team, ({ meta }) => meta);
  const realizadoAtual = sumOf(team, ({ faturado }) => faturado);
  const mediaDiariaAtual = paceOf(realizadoAtual);
  const projecaoFechamento = projected(realizadoAtual);
  // No day is added here, because the end is already the first day of the following month.
  const before = daysBetween(previousFirst(month), month.primeiro);
  const ritmoMesAnterior = sumOf(team, ({ faturadoAnterior }) => faturadoAnterior) / workingDays(before);
  return {
    resumo: {
      metaMes,
      realizadoAtual,
      percentualMeta: shareOf(realizadoAtual, metaMes),
      diasUteisTotais,
      diasUteisPassados,
      diasUteisRestantes,
      mediaDiariaAtual,
      mediaDiariaProjetada: diasUteisRestantes > 0 ? (metaMes - realizadoAtual) / diasUteisRestantes : 0,
      projecaoFechamento,
      gap: projecaoFechamento - metaMes,
      probabilidadeMeta: bandOf(PROBABILITY_BANDS, projecaoFechamento, metaMes),
      ritmoMesAnterior,
      variacaoRitmo: shareOf(mediaDiariaAtual - ritmoMesAnterior, ritmoMesAnterior),
      vendedoresAbaixoRitmo: count('abaixo', 'critico'),
      vendedoresNoRitmo: count('ritmo'),
      vendedoresAcimaRitmo: count('acima'),
    },
    porVendedor: sellers
      .filter(({ hasOrders }) => hasOrders)
      .map(({ hasOrders: _, ...seller }): SellerProjection => seller)
      .sort((a, b) => a.gap - b.gap),
  };
}

const previousFirst = ({ primeiro }: Month) => monthAround(primeiro, -1).primeiro;

export type MonthCloseProjection = ReturnType<typeof monthCloseProjection>;
