import { distanceKm, type Position } from '@/shared/geo';
import type { DistanceMatrix } from '@/shared/roads';
import { placeOf, type VisitaRoteiro } from './visita';

const LAST = 9999;

/** By their numbers; a day without any goes from the nearest customer to the farthest. */
export function routeOrder(visits: readonly VisitaRoteiro[], from: Position | null): VisitaRoteiro[] {
  if (visits.some(({ ordem_sequencia }) => (ordem_sequencia ?? 0) > 0))
    return visits.toSorted((a, b) => (a.ordem_sequencia ?? LAST) - (b.ordem_sequencia ?? LAST));
  if (!from) return [...visits];
  const far = (visit: VisitaRoteiro) => {
    const place = placeOf(visit);
    return place ? distanceKm(from, place) : Number.MAX_VALUE;
  };
  return visits.toSorted((a, b) => far(a) - far(b));
}

/**
 * The stops of the map, those still to be made apart: no road leads back through the others. Those without a number
 * come first, before anybody has planned them.
 */
export function mapStops(visits: readonly VisitaRoteiro[]) {
  const stops = visits
    .filter((visit) => placeOf(visit) !== null)
    .toSorted((a, b) => (a.ordem_sequencia ?? 0) - (b.ordem_sequencia ?? 0));
  const isOpen = ({ status }: VisitaRoteiro) => status === 'programada';
  return { ahead: stops.filter(isOpen), behind: stops.filter((visit) => !isOpen(visit)) };
}

/** The new numbers after a visit was dragged from one place to another; only those that change. */
export function renumbered(visits: readonly VisitaRoteiro[], from: number, to: number) {
  const order = [...visits];
  order.splice(to, 0, ...order.splice(from, 1));
  return order
    .map(({ id, ordem_sequencia }, index) => ({ id, before: ordem_sequencia, ordem_sequencia: index + 1 }))
    .filter(({ before, ordem_sequencia }) => before !== ordem_sequencia)
    .map(({ id, ordem_sequencia }) => ({ id, ordem_sequencia }));
}

/** From stop to the nearest next one. Stops to which no road is known keep their order at the end. */
function tour<Stop>(
  stops: readonly Stop[],
  matrix: DistanceMatrix,
  pointOf: (stop: number) => number,
  order: number[],
) {
  const left = new Set(stops.keys());
  for (const stop of order) left.delete(stop);
  let at = order.length > 0 ? pointOf(order[0]!) : 0;
  while (left.size > 0) {
    let nearest = -1;
    let shortest = Number.POSITIVE_INFINITY;
    for (const stop of left) {
      const distance = matrix[at]?.[pointOf(stop)] ?? Number.POSITIVE_INFINITY;
      if (distance >= shortest) continue;
      nearest = stop;
      shortest = distance;
    }
    if (nearest < 0) break;
    order.push(nearest);
    left.delete(nearest);
    at = pointOf(nearest);
  }
  return [...order, ...left].map((stop) => stops[stop]!);
}

/** The matrix begins with where the salesperson is, in row and column 0. */
export const ordenarVizinhoMaisProximo = <Stop>(stops: readonly Stop[], matrix: DistanceMatrix) =>
  tour(stops, matrix, (stop) => stop + 1, []);

/** Begins at the first stop; the matrix holds the stops alone. */
export const ordenarVizinhoMaisProximoSemPosicao = <Stop>(stops: readonly Stop[], matrix: DistanceMatrix) =>
  tour(stops, matrix, (stop) => stop, stops.length > 0 ? [0] : []);
