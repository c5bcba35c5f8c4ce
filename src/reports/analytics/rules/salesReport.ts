import type { DayKey } from '@/shared/dates';
import { daysOf, type ReportPeriod } from './reportPeriod';

export type SalesDay = { date: DayKey; total: number; count: number };

/** The sums of a period as the backend answers them: net values, only of days and states with orders. */
export type SalesReport = {
  pendentes: number;
  dias: SalesDay[];
  status: { status: string; value: number; count: number }[];
};

export type SellerLine = { vendedor_id: string; nome: string; totalVendas: number; totalPedidos: number };

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

export const averageTicket = (total: number, orders: number) => (orders > 0 ? total / orders : 0);

export function salesSummary({ dias, pendentes }: SalesReport) {
  const totalVendas = sum(dias.map(({ total }) => total));
  const totalPedidos = sum(dias.map(({ count }) => count));
  return {
    totalVendas,
    totalPedidos,
    ticketMedio: averageTicket(totalVendas, totalPedidos),
    pedidosPendentes: pendentes,
  };
}

/** Every day of the period, also those without a sale. */
export function salesByDay({ dias }: SalesReport, period: ReportPeriod): SalesDay[] {
  const known = new Map(dias.map((day) => [day.date, day]));
  return daysOf(period).map((date) => known.get(date) ?? { date, total: 0, count: 0 });
}

/** In the order of an order's way. States that are not in it, such as a price approval, stand in no slice. */
const STATUS_LABELS = {
  pending: 'Aguardando',
  approved: 'Aprovado',
  shipped: 'Em trânsito',
  processing: 'Em processamento',
  sent_to_erp: 'Enviado ao ERP',
  delivered: 'Entregue',
};

/** What an order is called once the ERP has answered for it. */
const ERP_STATES: Record<string, keyof typeof STATUS_LABELS> = {
  sent: 'sent_to_erp',
  confirmed: 'shipped',
  completed: 'delivered',
};
const stateOf = (status: string) => (Object.hasOwn(ERP_STATES, status) ? ERP_STATES[status]! : status);

export const salesByStatus = ({ status: found }: SalesReport) =>
  Object.entries(STATUS_LABELS).flatMap(([status, name]) => {
    const count = sum(found.filter((bucket) => stateOf(bucket.status) === status).map((each) => each.count));
    return count > 0 ? [{ name, count }] : [];
  });

/** Sales in states without a slice: unnamed, the shares would seem to be of all orders. */
export const salesInOtherStates = ({ status: found }: SalesReport) =>
  sum(found.filter(({ status }) => !Object.hasOwn(STATUS_LABELS, stateOf(status))).map(({ count }) => count));
