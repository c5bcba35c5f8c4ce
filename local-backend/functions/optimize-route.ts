/*
 * Puts the waypoints of a route into a short order and estimates its length and duration. The
 * handler has refuseOutsider judge the caller against the posted tenantId, checks the points, lets
 * shortened order them and adds up the legs between neighbours. Taking the nearest stop each time
 * is quick but doesn't promise the shortest route.
 */
import { distanceKm, type Position } from '../../src/shared/geo';
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { DETOUR } from './shared/detour';
import { refuseOutsider } from './shared/ownCompany';

type Waypoint = Position & { id: string };

const KM_PER_HOUR = 40;

const isWaypoint = (point: Waypoint | null) =>
  Number.isFinite(point?.latitude) && Number.isFinite(point?.longitude);

/** Start and end stay where they are; between them the next stop is always the nearest one. */
function shortened(waypoints: readonly Waypoint[]): Waypoint[] {
  const left = [...waypoints];
  const order = left.splice(0, 1);
  // Set aside before the loop, which could otherwise pick the end as a nearest stop. Without the
  // id "__end__" the route ends at whichever point is left last.
  const end = left.at(-1)?.id === '__end__' ? left.splice(-1, 1) : [];
  while (left.length > 0) {
    const from = order.at(-1) as Waypoint;
    const distances = left.map((point) => distanceKm(from, point));
    order.push(...left.splice(distances.indexOf(Math.min(...distances)), 1));
  }
  return [...order, ...end];
}

const optimizeRoute: EdgeFunction = async (request, context) => {
  const { waypoints, tenantId } = await bodyOf<{
    waypoints?: Waypoint[];
    tenantId?: string;
  }>(request);
  const refusal = await refuseOutsider(context, tenantId);
  if (refusal) return refusal;
  if (!Array.isArray(waypoints) || waypoints.length < 2 || !waypoints.every(isWaypoint))
    return Response.json({ error: 'Informe ao menos dois pontos com coordenadas' }, { status: 400 });
  const order = shortened(waypoints);
  const km = order.reduce(
    (sum, point, index) => sum + (index ? distanceKm(order[index - 1] as Waypoint, point) * DETOUR : 0),
    0,
  );
  // At 40 km per hour, 20 km give 20 / 40 * 60 = 30 minutes; time spent at the stops isn't in it.
  return Response.json({
    optimizedOrder: order.map(({ id }) => id),
    totalDistanceKm: km,
    totalDurationMinutes: (km / KM_PER_HOUR) * 60,
  });
};

export default optimizeRoute;
