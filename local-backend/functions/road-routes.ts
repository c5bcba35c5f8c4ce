import { distanceMetres, type Position } from '../../src/shared/geo';
import type { EdgeFunction } from '../server/functionRoutes';
import { DETOUR } from './shared/detour';

export const isStandIn = true;

/** Browsers call the routing server without any of the project's keys. */
export const isOpen = true;

const METRES_PER_SECOND = 9;

const along = (from: Position, to: Position) => Math.round(distanceMetres(from, to) * DETOUR);

/** From one point to the next round a corner, as between blocks. */
const roadThrough = (points: readonly Position[]) =>
  points.flatMap((point, index) => {
    const before = points[index - 1];
    return before ? [{ latitude: before.latitude, longitude: point.longitude }, point] : [point];
  });

/** Speaks as the routing server does: distances between all points, or the road through them. */
const answerRoads: EdgeFunction = (request) => {
  const { pathname } = new URL(request.url);
  const [, service, list = ''] = /\/(table|route)\/v1\/driving\/([^/]+)$/.exec(pathname) ?? [];
  const points = decodeURIComponent(list)
    .split(';')
    .map((pair) => pair.split(',').map(Number))
    .map(([longitude = Number.NaN, latitude = Number.NaN]) => ({ latitude, longitude }));
  if (!service || points.length < 2 || points.some((point) => Number.isNaN(point.latitude + point.longitude)))
    return Response.json({ code: 'InvalidQuery' }, { status: 400 });
  if (service === 'table') {
    const distances = points.map((from) => points.map((to) => along(from, to)));
    return Response.json({ code: 'Ok', distances });
  }
  const distance = points.reduce(
    (sum, point, index) => sum + (index ? along(points[index - 1] as Position, point) : 0),
    0,
  );
  const coordinates = roadThrough(points).map(({ longitude, latitude }) => [longitude, latitude]);
  const route = {
    distance,
    duration: Math.round(distance / METRES_PER_SECOND),
    geometry: { type: 'LineString', coordinates },
  };
  return Response.json({ code: 'Ok', routes: [route] });
};

export default answerRoads;
