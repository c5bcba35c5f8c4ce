/*
 * Turns a chosen period into time bounds and decides which order rows a list shows. The bounds
 * from `periodBounds` can go into `PedidosFilters`, which `fetchPedidos` translates into a query
 * and `matchesFilters` applies to rows in memory, so a change to one of these two needs the same
 * change in the other. Search and origin are no part of that: `shownOrders` applies them
 * afterwards, to rows already read.
 */
import { rightNow } from '@/shared/clock';
import { addDays, type DayKey, toDate, todayKey } from '@/shared/dates';
import { matchesSearch } from '@/shared/text';
import type { PedidoListRow } from './orderRow';

/**
 * A positive code is itself the number of days to go back, which `periodBounds` reads with
 * `Number`; zero and the negative codes each need a case of their own there.
 */
export const periodOptions = [
  { value: '-1', label: 'Hoje' },
  { value: '-2', label: 'Ontem' },
  { value: '7', label: 'Últimos 7 dias' },
  { value: '15', label: 'Últimos 15 dias' },
  { value: '30', label: 'Últimos 30 dias' },
  { value: '45', label: 'Últimos 45 dias' },
  { value: '60', label: 'Últimos 60 dias' },
  { value: '90', label: 'Últimos 90 dias' },
  { value: '0', label: 'Todo período' },
  { value: '-3', label: 'Personalizado' },
] as const;
export type PeriodCode = (typeof periodOptions)[number]['value'];
export const TODAY = '-1' satisfies PeriodCode;
export const WHOLE_TIME = '0' satisfies PeriodCode;
export const CUSTOM = '-3' satisfies PeriodCode;

/**
 * `from` and `to` count only under the code '-3'; `periodBounds` ignores them for the others.
 */
export type Period = { code: PeriodCode; from: DayKey | null; to: DayKey | null };
/** `dateFrom` belongs to the period, `dateTo` no longer does. */
export type PeriodBounds = { dateFrom: string | null; dateTo: string | null };

/** Periods stand in the address, where anybody may have changed them: what is no day limits nothing. */
const midnight = (day: DayKey | null) => toDate(day)?.toISOString() ?? null;

export function periodBounds({ code, from, to }: Period, now = rightNow()): PeriodBounds {
  const today = todayKey(now);
  switch (code) {
    case '-1':
      return { dateFrom: midnight(today), dateTo: null };
    case '-2':
      return { dateFrom: midnight(addDays(today, -1)), dateTo: midnight(today) };
    case '-3':
      // The chosen last day is included: with `to` on the 10th, the bound is midnight of the 11th.
      // A missing end stays null and leaves that side open.
      return { dateFrom: midnight(from), dateTo: midnight(to && addDays(to, 1)) };
    case '0':
      return { dateFrom: null, dateTo: null };
    default:
      // On the 20th, code '7' starts at midnight of the 13th and has no upper bound.
      return { dateFrom: midnight(addDays(today, -Number(code))), dateTo: null };
  }
}

type OrderType = 'all' | 'vendedor' | 'b2b';
export type OrderOrigin = 'all' | 'digitado' | 'importado';

/** What the backend filters by. */
export type PedidosFilters = Partial<PeriodBounds> & {
  type?: OrderType;
  statuses?: readonly string[];
  clienteId?: string | null;
  situacoes?: readonly number[];
};

/** The same filters over rows kept on the device, which were read for other filters. */
export function matchesFilters(row: PedidoListRow, filters: PedidosFilters): boolean {
  const { dateFrom, dateTo, type = 'all', statuses = [], clienteId, situacoes = [] } = filters;
  // Compared as instants, since two texts for the same moment may differ in offset or precision.
  const moment = Date.parse(row.data_pedido);
  if (dateFrom && moment < Date.parse(dateFrom)) return false;
  if (dateTo && moment >= Date.parse(dateTo)) return false;
  // A row without an origin counts as 'vendedor', as it does in the query of `fetchPedidos`.
  if (type !== 'all' && (row.origem === 'b2b') !== (type === 'b2b')) return false;
  if (clienteId && row.cliente_id !== clienteId) return false;
  if (statuses.length > 0 && !statuses.includes(row.status)) return false;
  return situacoes.length === 0 || situacoes.includes(row.situacao_codigo ?? 0);
}

export type ListFilters = {
  type: OrderType;
  origin: OrderOrigin;
  statuses: readonly string[];
  situacoes: readonly number[];
};

export const noFilters: ListFilters = { type: 'all', origin: 'all', statuses: [], situacoes: [] };

/**
 * Each chosen status or situation counts singly: type 'b2b' with two statuses gives 3.
 */
export const countActiveFilters = ({ type, origin, statuses, situacoes }: ListFilters) =>
  Number(type !== 'all') + Number(origin !== 'all') + statuses.length + situacoes.length;

const isFromErp = (row: PedidoListRow) => row.origem === 'afvm';

/** Search and origin work on the rows that are there; newest first. */
export function shownOrders(
  rows: readonly PedidoListRow[],
  search: string,
  origin: OrderOrigin,
): PedidoListRow[] {
  const isFound = (row: PedidoListRow) =>
    matchesSearch([row.cliente_nome, row.cliente_codigo, row.numero, row.numero_pedido_erp], search);
  // `filter` yields a new array, so the in-place `sort` leaves the caller's rows in their order.
  // Under 'digitado' all rows stay whose origin is not 'afvm', those without an origin included.
  return rows
    .filter((row) => origin === 'all' || isFromErp(row) === (origin === 'importado'))
    .filter((row) => search === '' || isFound(row))
    .sort((a, b) => Date.parse(b.data_pedido) - Date.parse(a.data_pedido));
}
