import type { Row } from '@/backend/types';
import { type DayKey, daysBetween, toDate, todayKey } from '@/shared/dates';
import { toNumber } from '@/shared/toNumber';

export type Boleto = Row<'boletos'>;

export type BoletoStatus = 'aberto' | 'a_vencer' | 'vencido' | 'pago' | 'cancelado';

export const boletoStatusStyles = {
  aberto: { label: 'Em Aberto', tone: 'info' },
  a_vencer: { label: 'A Vencer', tone: 'warning' },
  vencido: { label: 'Vencido', tone: 'danger' },
  pago: { label: 'Pago', tone: 'success' },
  cancelado: { label: 'Cancelado', tone: 'neutral' },
} as const satisfies Record<BoletoStatus, { label: string; tone: string }>;

/** Within so many days a due date is worth a word. */
const SOON_DAYS = 7;

/** A bill that is partly paid counts with what is left of it. */
const openValue = ({ valor, valor_saldo }: Pick<Boleto, 'valor' | 'valor_saldo'>) =>
  toNumber(valor_saldo ?? valor);

type Due = Pick<Boleto, 'status' | 'data_vencimento' | 'data_pagamento'>;

/** Below 0 is overdue. Dates come as calendar days, whatever the time zone. */
const daysUntilDue = ({ data_vencimento }: Pick<Boleto, 'data_vencimento'>, today: DayKey) =>
  daysBetween(today, data_vencimento.slice(0, 10));

/** The stored word ages: what was written as open falls due without any write. */
export function boletoStatus({ status, ...bill }: Due, today = todayKey()): BoletoStatus {
  const stored = status.toLowerCase();
  if (stored === 'cancelado') return 'cancelado';
  if (stored === 'pago' || stored === 'baixado' || bill.data_pagamento) return 'pago';
  const days = daysUntilDue(bill, today);
  if (days < 0) return 'vencido';
  return days <= SOON_DAYS ? 'a_vencer' : 'aberto';
}

export type BoletosSummary = { total: number; vencidos: number; aVencer: number; valorTotal: number };

/** Over the bills stored as open or overdue. */
export function summarizeBoletos(
  bills: readonly Pick<Boleto, 'data_vencimento' | 'valor' | 'valor_saldo'>[],
  today = todayKey(),
): BoletosSummary {
  const days = bills.map((bill) => daysUntilDue(bill, today));
  return {
    total: bills.length,
    vencidos: days.filter((left) => left < 0).length,
    aVencer: days.filter((left) => left >= 0 && left <= SOON_DAYS).length,
    valorTotal: bills.reduce((sum, bill) => sum + openValue(bill), 0),
  };
}

export const pendingValue = (bills: readonly Boleto[], today = todayKey()) =>
  bills
    .filter((bill) => !['pago', 'cancelado'].includes(boletoStatus(bill, today)))
    .reduce((sum, bill) => sum + openValue(bill), 0);

export type BoletosVencidosInfo = {
  clienteId: string;
  /** Of the oldest overdue bill. */
  diasAtraso: number;
  valorTotal: number;
  quantidadeBoletos: number;
};

export function summarizeOverdueBoletos(
  bills: readonly Boleto[],
  today = todayKey(),
): Map<string, BoletosVencidosInfo> {
  const found = new Map<string, BoletosVencidosInfo>();
  for (const bill of bills) {
    if (!bill.cliente_id || !toDate(bill.data_vencimento) || boletoStatus(bill, today) !== 'vencido')
      continue;
    const info = found.get(bill.cliente_id);
    found.set(bill.cliente_id, {
      clienteId: bill.cliente_id,
      diasAtraso: Math.max(info?.diasAtraso ?? 0, -daysUntilDue(bill, today)),
      valorTotal: (info?.valorTotal ?? 0) + openValue(bill),
      quantidadeBoletos: (info?.quantidadeBoletos ?? 0) + 1,
    });
  }
  return found;
}
