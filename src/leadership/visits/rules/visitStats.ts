/*
 * Turns a chosen period into first and last days, and raw visit counts into totals and rates. The
 * same rate formula serves the whole team and each seller.
 */
import type { DayKey } from '@/shared/dates';
import type { LoginId } from '@/shared/ids';
import { shareOf } from '@/shared/numbers';
import { monthAround } from '../../frame/rules/month';
import { sumOf } from '../../team/rules/performance';

/**
 * Offsets in months from the current one, both ends included. In May, -2 to 0 runs from the first
 * of March to the last of May.
 */
export const visitPeriods = {
  mes_atual: { label: 'Mês Atual', from: 0, to: 0 },
  mes_passado: { label: 'Mês Passado', from: -1, to: -1 },
  ultimos_3_meses: { label: 'Últimos 3 Meses', from: -2, to: 0 },
} as const;
export type VisitPeriod = keyof typeof visitPeriods;

export function periodDays(period: VisitPeriod, today: DayKey) {
  // The period may be an unknown key at run time despite its type; it then counts as the current
  // month.
  const { from, to } = visitPeriods[period] ?? visitPeriods.mes_atual;
  return { inicio: monthAround(today, from).primeiro, fim: monthAround(today, to).ultimo };
}

/** Per cent from which a rate is a good one. */
export const GOOD_VISIT_RATE = 80;
export const GOOD_CONVERSION_RATE = 60;

type Counts = { programadas: number; realizadas: number; comVenda: number };
export type ReasonCount = [reason: string, count: number];

export type VisitSums = {
  porVendedor: (Counts & { vendedorId: LoginId; vendedorNome: string; naoRealizadas: number })[];
  porDia: (Counts & { data: DayKey })[];
  /** The most frequent first. */
  motivosNaoVisita: ReasonCount[];
  motivosSemVenda: ReasonCount[];
};

/**
 * Stands in for an answer when there is nobody to ask about, so the page can still show zeros.
 */
export const noVisits: VisitSums = { porVendedor: [], porDia: [], motivosNaoVisita: [], motivosSemVenda: [] };

const ratesOf = ({ programadas, realizadas, comVenda }: Counts) => ({
  taxaVisitacao: shareOf(realizadas, programadas),
  taxaConversao: shareOf(comVenda, realizadas),
});

/** A visit is made, with or without a sale, or not made; one that is still open only counts as planned. */
export function teamVisitStats(sums: VisitSums) {
  const { porVendedor } = sums;
  // Team rates are taken from summed counts, not averaged over sellers: 1 of 1 and 5 of 10 visits
  // made give 6 of 11, about 55 per cent, not 75.
  const total = {
    programadas: sumOf(porVendedor, ({ programadas }) => programadas),
    realizadas: sumOf(porVendedor, ({ realizadas }) => realizadas),
    comVenda: sumOf(porVendedor, ({ comVenda }) => comVenda),
  };
  return {
    totalProgramadas: total.programadas,
    totalRealizadas: total.realizadas,
    totalComVenda: total.comVenda,
    totalSemVenda: total.realizadas - total.comVenda,
    totalNaoRealizadas: sumOf(porVendedor, ({ naoRealizadas }) => naoRealizadas),
    ...ratesOf(total),
    motivosNaoVisita: sums.motivosNaoVisita,
    motivosSemVenda: sums.motivosSemVenda,
    visitasPorVendedor: porVendedor.map((seller) => ({ ...seller, ...ratesOf(seller) })),
    visitasPorDia: sums.porDia,
  };
}

export type TeamVisitStats = ReturnType<typeof teamVisitStats>;
