import { CircleMarker } from 'leaflet';
import type { MapMarker } from './mapThings';

const USUAL_SIZE = 28;
const RING = '#0369a1';

/** What the library's canvas offers to its layers; its types leave it out. */
type Renderer = { _drawing: boolean; _ctx: CanvasRenderingContext2D };
type Drawn = { _renderer: Renderer; _point: { x: number; y: number }; _empty: () => boolean };

const sizeOf = ({ size = USUAL_SIZE }: MapMarker) => size;

/** The library makes room for this much around the centre and takes presses there. */
const optionsOf = (marker: MapMarker) => ({
  radius: sizeOf(marker) / 2,
  weight: marker.isMarked ? 10 : 4,
  fill: true,
  bubblingMouseEvents: false,
});

/** A numbered disc on the map's one canvas: thousands of elements of the page would not move smoothly. */
export class CanvasMarker extends CircleMarker {
  private marker: MapMarker;

  constructor(marker: MapMarker) {
    super([marker.position.latitude, marker.position.longitude], optionsOf(marker));
    this.marker = marker;
  }

  get id() {
    return this.marker.id;
  }

  change(marker: MapMarker) {
    const { latitude, longitude } = this.marker.position;
    const hasMoved = latitude !== marker.position.latitude || longitude !== marker.position.longitude;
    this.marker = marker;
    this.setStyle(optionsOf(marker));
    if (hasMoved) this.setLatLng([marker.position.latitude, marker.position.longitude]);
  }

  /** Called by the library for each marker that has to be painted. */
  _updatePath() {
    const { _renderer, _point, _empty } = this as unknown as Drawn;
    if (!_renderer._drawing || _empty.call(this)) return;
    paint(_renderer._ctx, _point, this.marker);
  }
}

function outline(context: CanvasRenderingContext2D, x: number, y: number, half: number, isSquare: boolean) {
  context.beginPath();
  if (isSquare) context.roundRect(x - half, y - half, 2 * half, 2 * half, 7);
  else context.arc(x, y, half, 0, 2 * Math.PI);
}

/** What stands around the disc: its ring, when marked, and its shade. */
const MARGIN = 6;

function drawDisc(context: CanvasRenderingContext2D, marker: MapMarker) {
  const { color, border = '#ffffff', borderWidth = 2, isMarked } = marker;
  const half = sizeOf(marker) / 2;
  const middle = half + MARGIN;
  const isSquare = marker.shape === 'square';
  outline(context, middle, middle + 1, half + 0.75, isSquare);
  context.fillStyle = 'rgb(20 30 30 / 30%)';
  context.fill();
  if (isMarked) {
    outline(context, middle, middle, half + 3.5, isSquare);
    context.strokeStyle = RING;
    context.lineWidth = 3;
    context.stroke();
  }
  outline(context, middle, middle, half - borderWidth / 2, isSquare);
  context.fillStyle = color;
  context.fill();
  context.strokeStyle = border;
  context.lineWidth = borderWidth;
  context.stroke();
}

function drawText(context: CanvasRenderingContext2D, marker: MapMarker) {
  const text = String(marker.text);
  const half = sizeOf(marker) / 2;
  context.fillStyle = '#ffffff';
  context.font = `700 ${Math.round(half * (text.length > 2 ? 0.7 : 0.86))}px system-ui, sans-serif`;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.fillText(text, half + MARGIN, half + MARGIN + 0.5);
}

/**
 * Many markers look alike: each disc and each text is drawn once and stamped from then on. Apart, as every colour
 * with every number would be thousands.
 */
const stamps = new Map<string, HTMLCanvasElement>();
const MOST_STAMPS = 2_000;

function stampOf(look: string, marker: MapMarker, draw: typeof drawDisc): HTMLCanvasElement {
  const scale = window.devicePixelRatio || 1;
  const key = `${look},${sizeOf(marker)},${scale}`;
  const known = stamps.get(key);
  if (known) return known;
  if (stamps.size >= MOST_STAMPS) stamps.clear();
  const stamp = document.createElement('canvas');
  stamp.width = Math.ceil((sizeOf(marker) + 2 * MARGIN) * scale);
  stamp.height = stamp.width;
  const context = stamp.getContext('2d');
  if (context) {
    context.scale(scale, scale);
    draw(context, marker);
  }
  stamps.set(key, stamp);
  return stamp;
}

function paint(context: CanvasRenderingContext2D, { x, y }: { x: number; y: number }, marker: MapMarker) {
  const { color, border, borderWidth, text = '', isMarked, shape } = marker;
  const size = sizeOf(marker) + 2 * MARGIN;
  const [left, top] = [Math.round(x - size / 2), Math.round(y - size / 2)];
  const disc = stampOf(`${color},${border},${borderWidth},${isMarked},${shape}`, marker, drawDisc);
  context.globalAlpha = 1;
  context.drawImage(disc, left, top, size, size);
  if (text !== '') context.drawImage(stampOf(`"${text}"`, marker, drawText), left, top, size, size);
}
