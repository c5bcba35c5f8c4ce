import type { Position } from './geo';

/**
 * Ways along the roads, told by a routing server (OSRM's protocol) whose address is a setting. Neither call ever
 * throws: without an answer there are only straight lines, and the screens say so.
 */
const server = (import.meta.env.VITE_ROUTING_URL || 'https://router.project-osrm.org').replace(/\/$/, '');

/** Somebody waits for the answer, and a straight line will do. */
const PATIENCE_MS = 10_000;

const pathOf = (points: readonly Position[]) =>
  points.map(({ latitude, longitude }) => `${longitude},${latitude}`).join(';');

async function ask<Answer>(path: string, what: string): Promise<Answer | null> {
  try {
    const answer = await fetch(`${server}${path}`, { signal: AbortSignal.timeout(PATIENCE_MS) });
    if (!answer.ok) {
      console.warn(`OSRM ${what} failed:`, answer.status);
      return null;
    }
    const told = (await answer.json()) as Answer & { code?: string };
    return told.code === 'Ok' ? told : null;
  } catch (error) {
    console.warn(`OSRM ${what} failed:`, error);
    return null;
  }
}

/** The metres from each point (row) to each other one (column); null in a cell where no road leads there. */
export type DistanceMatrix = readonly (readonly (number | null)[])[];

export async function fetchOsrmDistanceMatrix(points: readonly Position[]): Promise<DistanceMatrix | null> {
  if (points.length < 2) return null;
  const path = `/table/v1/driving/${pathOf(points)}?annotations=distance`;
  return (await ask<{ distances?: DistanceMatrix }>(path, 'table request'))?.distances ?? null;
}

export type RoadRoute = {
  points: Position[];
  /** In metres. */
  distance: number;
  /** In seconds. */
  duration: number;
};

type RouteAnswer = {
  routes?: { geometry: { coordinates: [number, number][] }; distance: number; duration: number }[];
};

/** The road that joins the points in their order. */
export async function fetchOsrmRoute(points: readonly Position[]): Promise<RoadRoute | null> {
  if (points.length < 2) return null;
  const path = `/route/v1/driving/${pathOf(points)}?overview=full&geometries=geojson`;
  const route = (await ask<RouteAnswer>(path, 'request'))?.routes?.[0];
  if (!route?.geometry) return null;
  const { geometry, distance, duration } = route;
  return {
    points: geometry.coordinates.map(([longitude, latitude]) => ({ latitude, longitude })),
    distance,
    duration,
  };
}
