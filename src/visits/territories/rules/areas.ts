import type { Position } from '@/shared/geo';

/** Above 0 where the way from a over b to c turns to the side of growing longitude. */
const turn = (a: Position, b: Position, c: Position) =>
  (b.latitude - a.latitude) * (c.longitude - a.longitude) -
  (b.longitude - a.longitude) * (c.latitude - a.latitude);

/** The smallest area without dents around all points, its corners in one direction and none along an edge. */
export function convexHull(points: readonly Position[]): Position[] {
  if (points.length < 3) return [...points];
  const pivot = points.reduce((best, point) =>
    point.latitude < best.latitude || (point.latitude === best.latitude && point.longitude < best.longitude)
      ? point
      : best,
  );
  const others = points
    .filter((point) => point.latitude !== pivot.latitude || point.longitude !== pivot.longitude)
    .map((point) => {
      const [up, across] = [point.latitude - pivot.latitude, point.longitude - pivot.longitude];
      return { point, angle: Math.atan2(across, up), distance: up * up + across * across };
    })
    .sort((a, b) => a.angle - b.angle || a.distance - b.distance);
  const hull = [pivot];
  for (const { point } of others) {
    while (hull.length > 1 && turn(hull.at(-2)!, hull.at(-1)!, point) <= 0) hull.pop();
    hull.push(point);
  }
  return hull;
}

/** In square degrees, about a square metre: areas that only touch share a line and nothing more. */
const SMALLEST_OVERLAP = 1e-10;

const sizeOf = ([first, ...rest]: readonly Position[]) =>
  rest.slice(1).reduce((sum, corner, place) => sum + turn(first!, rest[place]!, corner) / 2, 0);

function crossing(a: Position, b: Position, from: Position, to: Position): Position {
  const [before, after] = [turn(from, to, a), turn(from, to, b)];
  const part = before / (before - after);
  return {
    latitude: a.latitude + part * (b.latitude - a.latitude),
    longitude: a.longitude + part * (b.longitude - a.longitude),
  };
}

/** What two hulls share, cut edge by edge; null where they do not meet. */
export function overlapOf(one: readonly Position[], other: readonly Position[]): Position[] | null {
  let shared = [...one];
  other.forEach((from, place) => {
    const to = other[(place + 1) % other.length]!;
    const isInside = (point: Position) => turn(from, to, point) >= 0;
    shared = shared.flatMap((point, index) => {
      const before = shared.at(index - 1)!;
      const entering = isInside(point) !== isInside(before) ? [crossing(before, point, from, to)] : [];
      return isInside(point) ? [...entering, point] : entering;
    });
  });
  return shared.length >= 3 && sizeOf(shared) > SMALLEST_OVERLAP ? shared : null;
}
