/*
 * Draws a Leaflet map and keeps it in step with the React props. One effect creates the map and
 * puts it in state; the effects for markers, shapes, fit, focus and selection wait for that state
 * and then follow their own props. Handlers given to Leaflet once read the current callbacks
 * through `latest`, and `drawn` links marker ids to their layers for presses, updates and
 * selection. A pressed marker can open a popup around an empty element, into which React renders
 * the content through a portal.
 */
import 'leaflet/dist/leaflet.css';
import {
  canvas,
  control,
  map as createMap,
  type Layer,
  type Map as Leaflet,
  latLngBounds,
  type Popup,
  polygon,
  polyline,
  popup,
  tileLayer,
} from 'leaflet';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal, flushSync } from 'react-dom';
import type { Position } from '@/shared/geo';
import { CanvasMarker } from './canvasMarker';
import styles from './MapView.module.css';
import type { MapMarker, MapProps, MapShape } from './mapThings';
import { drawRectangles } from './rectangle';

const tiles = import.meta.env.VITE_MAP_TILES_URL || 'https://tile.openstreetmap.org/{z}/{x}/{y}.png';
const MAX_ZOOM = 19;
/** The middle of the country. */
const USUAL_START = { position: { latitude: -15.78, longitude: -47.93 }, zoom: 10 };
const NO_MARKERS: readonly MapMarker[] = [];
const NO_SHAPES: readonly MapShape[] = [];

const pairOf = ({ latitude, longitude }: Position): [number, number] => [latitude, longitude];
const positionAt = ({ lat, lng }: { lat: number; lng: number }) => ({ latitude: lat, longitude: lng });

function tooltipOf(lines: readonly string[]) {
  const box = document.createElement('div');
  for (const line of lines) box.appendChild(document.createElement('div')).textContent = line;
  return box;
}

function layerOf({ points, color, width = 2, opacity = 1, dash, isArea, ...shape }: MapShape): Layer {
  const look = { color, weight: width, opacity, dashArray: dash, interactive: Boolean(shape.tooltip) };
  const corners = points.map(pairOf);
  const layer = isArea
    ? polygon(corners, { ...look, fillColor: shape.fill ?? color, fillOpacity: shape.fillOpacity ?? 0.15 })
    : polyline(corners, look);
  return shape.tooltip ? layer.bindTooltip(tooltipOf(shape.tooltip), { sticky: true }) : layer;
}

type OpenPopup = { id: string; popup: Popup; box: HTMLElement };

/** The map itself; pages use `MapView`, which loads it. */
export function LeafletMap(props: MapProps) {
  const { markers = NO_MARKERS, shapes = NO_SHAPES, fitKey, focus, isSelecting = false, children } = props;
  const frame = useRef<HTMLDivElement>(null);
  const latest = useRef(props);
  latest.current = props;
  const drawn = useRef(new Map<string, { layer: CanvasMarker; marker: MapMarker }>());
  const [map, setMap] = useState<Leaflet | null>(null);
  const [hasGround, setHasGround] = useState(true);
  const [open, setOpen] = useState<OpenPopup | null>(null);

  useEffect(() => {
    const area = frame.current as HTMLDivElement;
    const { start = USUAL_START, label } = latest.current;
    const made = createMap(area, {
      center: pairOf(start.position),
      zoom: start.zoom,
      zoomControl: false,
      // Room around the view, so that nothing is missing at its edge while the map is dragged.
      renderer: canvas({ padding: 0.4, tolerance: 4 }),
    });
    made.attributionControl.setPrefix(false);
    control.zoom({ zoomInTitle: 'Aproximar', zoomOutTitle: 'Afastar' }).addTo(made);
    tileLayer(tiles, { maxZoom: MAX_ZOOM, attribution: '© OpenStreetMap' })
      .on('tileerror', () => setHasGround(false))
      .on('tileload', () => setHasGround(true))
      .addTo(made);
    made.on('click', ({ latlng }) => latest.current.onMapClick?.(positionAt(latlng)));
    area.setAttribute('role', 'application');
    area.setAttribute('aria-label', label);
    // Leaflet remembers the size of its container; this measures it again and fires the `resize`
    // that a waiting fit depends on.
    const sized = new ResizeObserver(() => made.invalidateSize({ animate: false }));
    sized.observe(area);
    setMap(made);
    return () => {
      sized.disconnect();
      // Emptied because the ref outlives the map: a map created anew would otherwise take the
      // markers as known and leave them on the removed one.
      drawn.current.clear();
      made.remove();
      setMap(null);
      setOpen(null);
    };
  }, []);

  useEffect(() => {
    if (!map) return;
    // Takes only the id and looks the marker up when pressed, so the handler stays right after
    // `change` and the popup stands at the present position. At size 28 the offset lifts it by 14
    // px, to the disc's upper edge.
    const press = (id: string) => {
      const { isSelecting, onMarkerClick, popupOf } = latest.current;
      if (isSelecting) return;
      onMarkerClick?.(id);
      const marker = drawn.current.get(id)?.marker;
      if (!popupOf || !marker) return;
      const box = document.createElement('div');
      const made = popup({
        maxWidth: 260,
        minWidth: 140,
        offset: [0, -(marker.size ?? 28) / 2],
        // Beside the zoom buttons, not under them.
        autoPanPaddingTopLeft: [64, 12],
      })
        .setLatLng(pairOf(marker.position))
        .setContent(box);
      // Opening a popup removes the one before it, which fires this too. The comparison keeps a
      // former popup from clearing the state of its successor.
      made.on('remove', () => {
        setOpen((now) => (now?.popup === made ? null : now));
        latest.current.onPopupClose?.(id);
      });
      made.openOn(map);
      setOpen({ id, popup: made, box });
    };
    const gone = new Set(drawn.current.keys());
    for (const marker of markers) {
      gone.delete(marker.id);
      const known = drawn.current.get(marker.id);
      // Compared by identity: an unchanged object costs nothing, and a marker altered in place
      // would go unseen. `gone` starts with the drawn ids and ends with those missing from the
      // list.
      if (known?.marker === marker) continue;
      if (known) known.layer.change(marker);
      const layer = known?.layer ?? new CanvasMarker(marker).on('click', () => press(marker.id)).addTo(map);
      if (marker.isAbove) layer.bringToFront();
      drawn.current.set(marker.id, { layer, marker });
    }
    for (const id of gone) {
      drawn.current.get(id)?.layer.remove();
      drawn.current.delete(id);
    }
  }, [map, markers]);

  useEffect(() => {
    if (!map) return;
    // Each layer is sent to the back, last one first: A, B, C go in the order C, B, A, so A ends
    // lowest and C lies on top of them.
    const layers = shapes.map((shape) => layerOf(shape).addTo(map));
    // Under the markers, and among themselves in the given order.
    for (const layer of layers.toReversed()) (layer as ReturnType<typeof polyline>).bringToBack();
    return () => {
      for (const layer of layers) layer.remove();
    };
  }, [map, shapes]);

  // A step from no points to some asks for a fit, so markers that arrive after the map are brought
  // into view, while later additions don't move it.
  const hasPoints = markers.length > 0 || shapes.length > 0;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `fitKey` asks for it; other changes leave the view where the user has moved it
  useEffect(() => {
    if (!map || !hasPoints) return;
    const { fitPadding = 40, fitMaxZoom = 16, markers = [], shapes = [] } = latest.current;
    const points = [...markers.map(({ position }) => position), ...shapes.flatMap((shape) => shape.points)];
    // A single point gives bounds without extent, and then `maxZoom` alone decides how near the
    // view comes, 16 by default.
    const fit = () =>
      map.fitBounds(latLngBounds(points.map(pairOf)), {
        padding: [fitPadding, fitPadding],
        maxZoom: fitMaxZoom,
        animate: false,
      });
    // A dialog may still be growing.
    if (map.getSize().x > 0 && map.getSize().y > 0) fit();
    else map.once('resize', fit);
    // Drops a fit still waiting for a size, so that an older set of points can't move the view
    // later.
    return () => void map.off('resize', fit);
  }, [map, fitKey, hasPoints]);

  // Numbers serve as dependencies in place of the object: a new `focus` with the same place and
  // zoom leaves the view alone.
  const { latitude, longitude } = focus?.position ?? {};
  const focusZoom = focus?.zoom ?? 0;
  useEffect(() => {
    if (!map || latitude === undefined || longitude === undefined) return;
    // At zoom 12 a focus zoom of 15 goes to 15; at 17 the map stays at 17.
    map.setView([latitude, longitude], Math.max(map.getZoom(), focusZoom));
  }, [map, latitude, longitude, focusZoom]);

  useEffect(() => {
    if (!map || !isSelecting) return;
    map.closePopup();
    return drawRectangles(map, (bounds) => {
      const inside = [...drawn.current.values()].filter(({ layer }) => bounds.contains(layer.getLatLng()));
      latest.current.onSelect?.(
        inside.map(({ marker }) => marker.id),
        (position) => bounds.contains(pairOf(position)),
      );
    });
  }, [map, isSelecting]);

  // What was chosen in the popup counts for whatever is pressed next, such as saving.
  useEffect(() => {
    if (!map || !open) return;
    const leave = ({ target }: MouseEvent) => {
      // Capture runs this before the pressed element's own click handler, and `flushSync` renders
      // the state set by `onPopupClose` at once, so that handler already sees it.
      if (!frame.current?.contains(target as Node)) flushSync(() => map.closePopup());
    };
    document.addEventListener('click', leave, { capture: true });
    return () => document.removeEventListener('click', leave, { capture: true });
  }, [map, open]);

  // Only now does the popup know how much room its text takes.
  useLayoutEffect(() => void open?.popup.update(), [open]);

  return (
    <>
      <div ref={frame} className={styles.map} data-selecting={isSelecting || undefined} />
      {!hasGround && <span className={styles.ground}>Sem o fundo do mapa</span>}
      {children && <div className={styles.over}>{children}</div>}
      {open && createPortal(props.popupOf?.(open.id), open.box)}
    </>
  );
}
