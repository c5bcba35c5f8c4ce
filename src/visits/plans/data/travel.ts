/*
 * Measures distance and travel time for each day's route through a backend function, one day at a
 * time, and remembers the answers during one call of `measureDays`.
 */
import { callFunction } from '@/backend/callFunction';
import type { DayToMeasure, Travel, Waypoint } from '../rules/weekMetrics';

async function measure(waypoints: readonly Waypoint[], tenantId: string | null): Promise<Travel> {
  // Fewer than two points make no route, so no request is sent.
  if (waypoints.length < 2) return { km: 0, minutes: 0 };
  try {
    const answer = await callFunction<{ totalDistanceKm?: number; totalDurationMinutes?: number }>(
      'optimize-route',
      { waypoints, ...(tenantId && { tenantId }) },
    );
    return { km: answer.totalDistanceKm ?? 0, minutes: answer.totalDurationMinutes ?? 0 };
  } catch (error) {
    console.error('Route metrics error:', error);
    // Null marks a day that could not be measured, unlike the zeros of a day without travel.
    return null;
  }
}

/** One day after another; weeks with the same customers are asked for once. */
export async function measureDays(days: readonly DayToMeasure[], tenantId: string | null) {
  const known = new Map<string, Travel>();
  const measured: (DayToMeasure & { travel: Travel })[] = [];
  for (const day of days) {
    // The order counts: a,b and b,a are two routes.
    const key = day.waypoints.map(({ id }) => id).join();
    let travel = known.get(key);
    // Null is a remembered answer as well, so a route that failed is not asked for again in this
    // run.
    if (travel === undefined) {
      travel = await measure(day.waypoints, tenantId);
      known.set(key, travel);
    }
    measured.push({ ...day, travel });
  }
  return measured;
}
