import { useEffect, useState } from 'react';
import type { Position } from '@/shared/geo';
import { fetchOsrmRoute, type RoadRoute } from '@/shared/roads';

export const routeKey = (points: readonly Position[]) =>
  points.map(({ latitude, longitude }) => `${latitude},${longitude}`).join(';');

/**
 * The roads of several days, by `routeKey`: one request after another, as the public service wants it, and only for
 * days that have changed. `null` is a day whose road nobody knows.
 */
export function useDayRoads(routes: readonly (readonly Position[])[]) {
  const [roads, setRoads] = useState<ReadonlyMap<string, RoadRoute | null>>(new Map());
  const wanted = routes.map(routeKey).join('|');
  // biome-ignore lint/correctness/useExhaustiveDependencies: `wanted` stands for the routes; what has arrived must not ask again
  useEffect(() => {
    let isGone = false;
    async function fetchMissing() {
      for (const points of routes) {
        const key = routeKey(points);
        if (roads.has(key)) continue;
        const road = await fetchOsrmRoute(points);
        if (isGone) return;
        setRoads((before) => new Map(before).set(key, road));
      }
    }
    void fetchMissing();
    return () => {
      isGone = true;
    };
  }, [wanted]);
  return roads;
}
