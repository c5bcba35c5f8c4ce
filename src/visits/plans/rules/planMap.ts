/*
 * Prepares what the plan's map shows: stops with a position, a route for each day, the numbers on
 * the pins and the frequency text. Customers are first narrowed to a week and a day by shownStops;
 * dayRoutes then orders each day's stops, and visitNumbers reads the numbers from those routes.
 * Pass the same filter to both steps, or the numbers will not fit the pins.
 */
import { type Position, positionOf } from '@/shared/geo';
import {
  clienteNoMapaDaSemana,
  type DiaRoteiro,
  diasRoteiro,
  type SemanaDoPlano,
} from '@/visits/rules/schedule';
import { lowestAt } from './kmeans';
import type { ClienteRoteiro } from './plan';

export const dayColors: Record<DiaRoteiro, string> = {
  segunda: '#3b82f6',
  terca: '#10b981',
  quarta: '#f59e0b',
  quinta: '#8b5cf6',
  sexta: '#ef4444',
  sabado: '#ec4899',
};
export const SEVERAL_DAYS = '#6366f1';
export const WITHOUT_DAY = '#94a3b8';

type MapStop = { cliente: ClienteRoteiro; position: Position; dias: readonly DiaRoteiro[] };

export type DayFilter = DiaRoteiro | 'todos';

export const shownStops = (
  clientes: readonly ClienteRoteiro[],
  daysOf: ReadonlyMap<string, readonly DiaRoteiro[]>,
  week: SemanaDoPlano,
  filter: DayFilter,
): MapStop[] =>
  clientes.flatMap((cliente) => {
    const position = positionOf(cliente);
    const dias = daysOf.get(cliente.id) ?? [];
    // Without a position there is no pin, even if the customer is visited in this week.
    if (!position || !clienteNoMapaDaSemana(cliente, week)) return [];
    return filter === 'todos' || dias.includes(filter) ? [{ cliente, position, dias }] : [];
  });

/**
 * Good only for comparing nearby places: it spares the root and the trigonometry, and counts a
 * degree of longitude like one of latitude.
 */
const squaredDegrees = (from: Position, to: Position) =>
  (from.latitude - to.latitude) ** 2 + (from.longitude - to.longitude) ** 2;

/** From the base, or else from the first stop, to the nearest next one. */
function ordemVizinhoMaisProximo<Stop extends { position: Position }>(
  stops: readonly Stop[],
  base: Position | null,
): Stop[] {
  const left = [...stops];
  const order: Stop[] = [];
  // Without a base the first stop lies at distance zero from itself and wins ties, so it opens the
  // route.
  let from = base ?? stops[0]?.position;
  while (from && left.length > 0) {
    const here: Position = from;
    const [next] = left.splice(
      lowestAt(left, ({ position }) => squaredDegrees(here, position)),
      1,
    ) as [Stop];
    order.push(next);
    from = next.position;
  }
  return order;
}

type DayRoute = { day: DiaRoteiro; stops: MapStop[] };

/**
 * A day without stops still gets its empty route; the routes follow the order of the week.
 */
export const dayRoutes = (stops: readonly MapStop[], filter: DayFilter, base: Position | null): DayRoute[] =>
  diasRoteiro
    .filter(({ value }) => filter === 'todos' || filter === value)
    .map(({ value }) => ({
      day: value,
      stops: ordemVizinhoMaisProximo(
        stops.filter(({ dias }) => dias.includes(value)),
        base,
      ),
    }));

/** The place of each customer in the first of the days that has him. */
export function visitNumbers(routes: readonly DayRoute[]): ReadonlyMap<string, number> {
  const numbers = new Map<string, number>();
  // A customer on Monday and Wednesday keeps his Monday number, unless the routes hold Wednesday
  // alone.
  for (const { stops } of routes)
    for (const [index, { cliente }] of stops.entries())
      if (!numbers.has(cliente.id)) numbers.set(cliente.id, index + 1);
  return numbers;
}

const weekNames: Record<string, string> = { '1': '1ª sem', '2': '2ª sem', '3': '3ª sem', '4': '4ª sem' };

/** "quinzenal (1ª quinzena)", "mensal (3ª sem)" */
export function frequencyText({
  frequencia_atendimento: frequencia,
  quinzena_inicio: inicio,
}: ClienteRoteiro) {
  if (!frequencia) return 'sem frequência';
  if (!inicio) return frequencia;
  // Undefined for anything else, such as the weeks "3" and "4".
  const fortnight = { primeira: 1, '1': 1, segunda: 2, '2': 2 }[inicio];
  if (frequencia === 'quinzenal') return fortnight ? `quinzenal (${fortnight}ª quinzena)` : frequencia;
  // The week is looked up first: "2" gives "2ª sem" directly, while "segunda" gets there through
  // the fortnight. An unknown value is shown as it is.
  if (frequencia === 'mensal')
    return `mensal (${weekNames[inicio] ?? (fortnight ? `${fortnight}ª sem` : inicio)})`;
  // Other frequencies have no starting week to show.
  return frequencia === '21_dias' ? `21 dias (${weekNames[inicio] ?? inicio})` : frequencia;
}
