import { distanceKm, type Position } from '@/shared/geo';

export const centreOf = (points: readonly Position[]): Position => {
  const mean = (read: (point: Position) => number) =>
    points.length === 0 ? 0 : points.reduce((sum, point) => sum + read(point), 0) / points.length;
  return { latitude: mean((point) => point.latitude), longitude: mean((point) => point.longitude) };
};

/** The place of the lowest value, the first one on ties; -1 for none. */
export function lowestAt<Item>(items: readonly Item[], measure: (item: Item, index: number) => number) {
  let best = -1;
  let lowest = Number.POSITIVE_INFINITY;
  // Runs once for each pair of customers: an iterator would take several times as long.
  for (let index = 0; index < items.length; index++) {
    const value = measure(items[index] as Item, index);
    if (value >= lowest) continue;
    best = index;
    lowest = value;
  }
  return best;
}

/** Begins with one point at random, and goes on with the one that lies farthest from all chosen so far. */
function seedsOf(points: readonly Position[], count: number, random: () => number): Position[] {
  const seeds = [points[Math.floor(random() * points.length)] as Position];
  const nearest = points.map(() => Number.POSITIVE_INFINITY);
  while (seeds.length < count) {
    const last = seeds.at(-1) as Position;
    for (const [index, point] of points.entries())
      nearest[index] = Math.min(nearest[index] as number, distanceKm(point, last));
    seeds.push(points[lowestAt(nearest, (distance) => -distance)] as Position);
  }
  return seeds;
}

/** Up to `count` groups of points that lie close together; points keep their order inside a group. */
export function kmeans<Point extends Position>(
  points: readonly Point[],
  count: number,
  iterations: number,
  random: () => number,
): Point[][] {
  if (points.length <= count) return points.map((point) => [point]);
  let centres = seedsOf(points, count, random);
  const centreAt = new Int32Array(points.length);
  const groups = () => {
    const found: Point[][] = centres.map(() => []);
    for (const [index, point] of points.entries()) found[centreAt[index] as number]?.push(point);
    return found;
  };
  for (let iteration = 0; iteration < iterations; iteration++) {
    let hasChanged = false;
    for (const [index, point] of points.entries()) {
      const nearest = lowestAt(centres, (centre) => distanceKm(point, centre));
      if (nearest === centreAt[index]) continue;
      centreAt[index] = nearest;
      hasChanged = true;
    }
    if (!hasChanged) break;
    const before = centres;
    centres = groups().map((group, index) =>
      group.length > 0 ? centreOf(group) : (before[index] as Position),
    );
  }
  return groups().filter((group) => group.length > 0);
}
