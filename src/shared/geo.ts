export type Position = { latitude: number; longitude: number };

const EARTH_RADIUS_KM = 6371;
const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** Along a great circle, in kilometres. */
export function distanceKm(from: Position, to: Position): number {
  const latitudes = radians(to.latitude - from.latitude);
  const longitudes = radians(to.longitude - from.longitude);
  const a =
    Math.sin(latitudes / 2) ** 2 +
    Math.cos(radians(from.latitude)) * Math.cos(radians(to.latitude)) * Math.sin(longitudes / 2) ** 2;
  return 2 * EARTH_RADIUS_KM * Math.asin(Math.min(1, Math.sqrt(a)));
}

/** Along a great circle, in whole metres. */
export const distanceMetres = (from: Position, to: Position) => Math.round(distanceKm(from, to) * 1000);

/** The metres from each point (row) to each other one (column), in straight lines. */
export const matrizDistanciasHaversine = (points: readonly Position[]): number[][] =>
  points.map((from) => points.map((to) => distanceKm(from, to) * 1000));

/** Imported customers without a position often carry 0 in both columns; nobody is served at 0, 0. */
export const positionOf = (place: { latitude: number | null; longitude: number | null }): Position | null =>
  place.latitude && place.longitude ? { latitude: place.latitude, longitude: place.longitude } : null;

/** "-23,55" and "-23.550" alike; null for anything that is no number or lies beyond `most`. */
export function readDegrees(text: string, most: number): number | null {
  const clean = text.trim().replace(',', '.');
  if (!/^-?\d+(\.\d*)?$/.test(clean)) return null;
  const degrees = Number(clean);
  return Math.abs(degrees) <= most ? degrees : null;
}

/** "850 m", "1.2 km" */
export function formatDistance(metres: number): string {
  const whole = Math.round(metres);
  return whole < 1000 ? `${whole} m` : formatKm(metres / 1000);
}

/** "12.3 km" */
export const formatKm = (kilometres: number) => `${kilometres.toFixed(1)} km`;

/** "45 min", "1h 5min" */
export function formatTravelTime(seconds: number): string {
  const minutes = Math.round(seconds / 60);
  return minutes < 60 ? `${minutes} min` : `${Math.floor(minutes / 60)}h ${minutes % 60}min`;
}
