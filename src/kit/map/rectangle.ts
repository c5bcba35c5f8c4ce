/*
 * Turns a drag over the map into a rectangle and hands its bounds to `onDrawn`. Starting it
 * switches off the map's own drag and zoom gestures and listens on the container; a drag runs
 * through `begin`, `stretch` and `end`, which share `from`, and the returned function removes the
 * shape and listeners and enables the gestures.
 */
import { type LatLngBounds, type Map as LeafletMap, latLngBounds, rectangle } from 'leaflet';

/** Long enough to see what was taken. */
const STAYS_MS = 300;

/** Lets mouse, pen or finger draw rectangles in place of moving the map; returns what ends it. */
export function drawRectangles(map: LeafletMap, onDrawn: (bounds: LatLngBounds) => void): () => void {
  const area = map.getContainer();
  const shape = rectangle(latLngBounds([0, 0], [0, 0]), {
    color: '#0369a1',
    weight: 2,
    fillOpacity: 0.15,
    dashArray: '6, 4',
    interactive: false,
  });
  // The corner where the drag began, in map coordinates; null between drags, which makes plain
  // moves and stray releases do nothing.
  let from: ReturnType<typeof map.mouseEventToLatLng> | null = null;
  let removal: ReturnType<typeof setTimeout> | undefined;

  function begin(event: PointerEvent) {
    const isOnControl = (event.target as Element).closest('.leaflet-control, .leaflet-popup');
    if (isOnControl || event.button !== 0 || !event.isPrimary) return;
    // A drag begun within 300 ms of the last one reuses the same shape, which the pending removal
    // would take away midway.
    clearTimeout(removal);
    from = map.mouseEventToLatLng(event);
    shape.setBounds(latLngBounds(from, from)).addTo(map);
    area.setPointerCapture(event.pointerId);
  }
  function stretch(event: PointerEvent) {
    if (from) shape.setBounds(latLngBounds(from, map.mouseEventToLatLng(event)));
  }
  function end(event: PointerEvent) {
    if (!from) return;
    const bounds = latLngBounds(from, map.mouseEventToLatLng(event));
    from = null;
    removal = setTimeout(() => shape.remove(), STAYS_MS);
    // A cancelled pointer ends the drag without reporting bounds.
    if (event.type === 'pointerup') onDrawn(bounds);
  }

  const moves = [map.dragging, map.doubleClickZoom, map.boxZoom, map.touchZoom];
  for (const move of moves) move?.disable();
  area.addEventListener('pointerdown', begin);
  area.addEventListener('pointermove', stretch);
  area.addEventListener('pointerup', end);
  area.addEventListener('pointercancel', end);
  return () => {
    clearTimeout(removal);
    shape.remove();
    for (const move of moves) move?.enable();
    area.removeEventListener('pointerdown', begin);
    area.removeEventListener('pointermove', stretch);
    area.removeEventListener('pointerup', end);
    area.removeEventListener('pointercancel', end);
  };
}
