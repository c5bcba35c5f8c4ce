import { weekdaysOf } from '@/customers/scheduling/rules/schedule';
import { addDays, type DayKey, dateOfDay, todayKey } from '@/shared/dates';
import { distanceKm, type Position } from '@/shared/geo';

/** The next service day after today; null for customers without any. */
export function nextServiceDay(codes: readonly string[] | null, today = todayKey()): DayKey | null {
  const weekdays = weekdaysOf(codes);
  if (weekdays.length === 0) return null;
  const week = [1, 2, 3, 4, 5, 6, 7].map((days) => addDays(today, days));
  return week.find((day) => weekdays.includes(dateOfDay(day).getDay())) ?? null;
}

export type ProgrammedVisit = {
  id: string;
  data_programada: DayKey;
  cliente: { id: string; razao_social: string; latitude: number | null; longitude: number | null } | null;
};

/** Of the visits already planned, the one next door: both fit into one trip. */
export function nearestVisit<Visit extends ProgrammedVisit>(
  from: Position,
  visits: readonly Visit[],
): (Visit & { distancia: number }) | null {
  const near = visits.flatMap((visit) => {
    const { latitude = null, longitude = null } = visit.cliente ?? {};
    if (latitude === null || longitude === null) return [];
    return [{ ...visit, distancia: distanceKm(from, { latitude, longitude }) }];
  });
  return near.sort((a, b) => a.distancia - b.distancia)[0] ?? null;
}
