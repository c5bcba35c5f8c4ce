/*
 * Draws the map with `count` customers whose places follow from their numbers, so each run shows
 * the same picture.
 */
import { createRoot } from 'react-dom/client';
import { KitProvider } from '@/kit/look/KitProvider';
import { MapView } from '@/kit/map/MapView';
import type { MapMarker } from '@/kit/map/mapThings';

const COLORS = ['#3b82f6', '#10b981', '#f59e0b', '#8b5cf6', '#ef4444'];

/** Customers around one city, thicker in its middle. */
const markersOf = (count: number): MapMarker[] =>
  Array.from({ length: count }, (_, n) => {
    // Degrees from the middle, between 0.002 and about 0.247. Squaring pulls the markers inwards:
    // number 48, halfway through the 97 steps, lies only 0.063 away.
    const far = 0.25 * ((n % 97) / 97) ** 2 + 0.002;
    const position = { latitude: -22.9 + far * Math.sin(n), longitude: -47.06 + far * Math.cos(n) };
    return { id: String(n), position, color: COLORS[n % 5] as string, text: 1 + (n % 40) };
  });

export function show(count: number) {
  const root = document.body.appendChild(document.createElement('div'));
  createRoot(root).render(
    <KitProvider>
      <MapView label="Clientes" height={700} markers={markersOf(count)} />
    </KitProvider>,
  );
}
