/*
 * Holds the choices of the customer list's filters and decides for each customer whether it
 * passes. `passesFilters` combines the row itself with `FilterFacts`, the answers that come
 * separately from the backend and may still be undefined. The groups of filters must all be met,
 * while the choices within one group are alternatives.
 */
import { toDate } from '@/shared/dates';
import { clienteCreditState } from './credit';
import type { Cliente } from './customer';

export type CreditFilter = 'ok' | 'warning' | 'blocked' | 'boleto_vencido';
export type ActionsFilter = 'all' | 'pending' | 'none';

export type ClienteFilters = {
  cidades: string[];
  ufs: string[];
  credito: CreditFilter[];
  diasSemCompra: number | null;
  produtosNaoComprados: string[];
  gruposNaoComprados: string[];
  /** Days in which nothing of the two lists above was bought; null looks at the whole history. */
  janelaNaoComprou: number | null;
  acoes: ActionsFilter;
  tiposCliente: string[];
};

export const defaultClienteFilters: ClienteFilters = {
  cidades: [],
  ufs: [],
  credito: [],
  diasSemCompra: null,
  produtosNaoComprados: [],
  gruposNaoComprados: [],
  janelaNaoComprou: null,
  acoes: 'all',
  tiposCliente: [],
};

export const creditFilterLabels: Record<CreditFilter, string> = {
  ok: 'Crédito OK',
  warning: 'Atenção',
  blocked: 'Bloqueado',
  boleto_vencido: 'Boletos vencidos',
};
export const actionsFilterLabels: Record<ActionsFilter, string> = {
  all: 'Todos',
  pending: 'Com ações',
  none: 'Sem ações',
};
export const diasSemCompraOptions = [30, 60, 90, 120, 180];
export const janelaNaoComprouOptions = [30, 60, 90, 180, 365];

/**
 * Counts groups, not single choices: three cities and one state make 2. `janelaNaoComprou` is left
 * out because it only narrows the product and group filters and does nothing alone.
 */
export const countActiveClienteFilters = (filters: ClienteFilters) =>
  [
    filters.cidades.length > 0,
    filters.ufs.length > 0,
    filters.credito.length > 0,
    filters.produtosNaoComprados.length > 0,
    filters.gruposNaoComprados.length > 0,
    filters.tiposCliente.length > 0,
    filters.diasSemCompra !== null,
    filters.acoes !== 'all',
  ].filter(Boolean).length;

export const asksWhatWasNotBought = ({ produtosNaoComprados, gruposNaoComprados }: ClienteFilters) =>
  produtosNaoComprados.length > 0 || gruposNaoComprados.length > 0;

/** Answers of the backend that some filters need. Undefined is not known yet, or not at all. */
export type FilterFacts = {
  /**
   * Only `has` is asked for, so a Set of ids or a Map keyed by id will do.
   */
  overdueIds: { has: (id: string) => boolean } | undefined;
  lastPurchases: ReadonlyMap<string, string> | undefined;
  openActions: { has: (id: string) => boolean } | undefined;
  nonBuyers: ReadonlySet<string> | undefined;
};

const DAY_MS = 24 * 60 * 60_000;

/** A date without a time counts from its start in UTC, as the backend writes it. */
function daysSince(moment: string, now: Date): number {
  const date = /^\d{4}-\d{2}-\d{2}$/.test(moment) ? new Date(`${moment}T00:00:00Z`) : toDate(moment);
  // Counts full periods of 24 hours, so 29 days and 23 hours give 29. A text that yields no date
  // counts as infinitely long ago and thus passes any minimum of days.
  return date ? Math.floor((now.getTime() - date.getTime()) / DAY_MS) : Number.POSITIVE_INFINITY;
}

/**
 * An empty list of choices lets everything through. A null value is compared as empty text, so it
 * fails once real choices are made.
 */
const isIn = (choices: readonly string[], value: string | null) =>
  choices.length === 0 || choices.includes(value ?? '');

export function passesFilters(
  cliente: Cliente,
  filters: ClienteFilters,
  facts: FilterFacts,
  now = new Date(),
): boolean {
  const { credito, diasSemCompra, acoes } = filters;
  if (!isIn(filters.cidades, cliente.cidade) || !isIn(filters.ufs, cliente.uf)) return false;
  if (!isIn(filters.tiposCliente, cliente.tipo_cliente_id)) return false;
  if (credito.length > 0) {
    const state = clienteCreditState(cliente);
    // Overdue bills are one more alternative beside the credit states. With 'ok' and
    // 'boleto_vencido' chosen, a blocked customer still passes if a bill is overdue.
    const isOverdue = credito.includes('boleto_vencido') && facts.overdueIds?.has(cliente.id);
    if (!isOverdue && !credito.includes(state)) return false;
  }
  if (diasSemCompra !== null) {
    const last = facts.lastPurchases?.get(cliente.id);
    // With 30 chosen, a purchase 29 days ago excludes the customer and one 30 days ago does not.
    // No known purchase passes, which also holds while the answers are not there yet.
    if (last && daysSince(last, now) < diasSemCompra) return false;
  }
  if (acoes !== 'all') {
    // Unknown actions count as none: until they are known, 'pending' lets nobody through and
    // 'none' lets everybody through.
    const hasActions = facts.openActions?.has(cliente.id) ?? false;
    if (hasActions !== (acoes === 'pending')) return false;
  }
  // While the answer is unknown this filter is skipped, so the list is not emptied by waiting.
  if (asksWhatWasNotBought(filters) && facts.nonBuyers && !facts.nonBuyers.has(cliente.id)) return false;
  return true;
}

/** Typed days: only a whole number above 0 filters. */
export function readDays(text: string): number | null {
  // `parseInt` reads the leading digits, so "30 dias" gives 30. Text without any gives NaN, which
  // is not above 0 and so becomes null.
  const days = Number.parseInt(text, 10);
  return days > 0 ? days : null;
}

/**
 * Drops null and blank texts and repeats, then sorts by character code, which puts accented
 * capitals after Z.
 */
export const distinctTexts = (values: readonly (string | null)[]): string[] =>
  [...new Set(values.filter((value): value is string => !!value?.trim()))].sort();
