import type { EdgeFunction } from '../server/functionRoutes';
import { cities } from './shared/sampleAddresses';

export const isStandIn = true;

/** Browsers load tiles as plain images. */
export const isOpen = true;

const SIZE = 256;

/** Where a place lies on the whole map of this zoom, in pixels. */
function pixelOf({ latitude, longitude }: { latitude: number; longitude: number }, zoom: number) {
  const scale = SIZE * 2 ** zoom;
  const sine = Math.sin((latitude * Math.PI) / 180);
  return {
    x: ((longitude + 180) / 360) * scale,
    y: (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * scale,
  };
}

/** Streets keep their place on the earth, so that a closer look shows more of them. */
function streets(zoom: number): string {
  if (zoom < 12) return '';
  const apart = zoom < 14 ? 32 : 64;
  const lines = Array.from({ length: SIZE / apart }, (_, index) => index * apart);
  return `<path stroke="#fff" stroke-width="${zoom < 14 ? 2 : 6}" d="${lines
    .map((at) => `M${at} 0V${SIZE}M0 ${at}H${SIZE}`)
    .join('')}"/>`;
}

/** A plain ground for the sample company: its cities, the roads between them, and streets from near. */
const answerTile: EdgeFunction = (request) => {
  const found = /\/(\d+)\/(\d+)\/(\d+)$/.exec(new URL(request.url).pathname);
  if (!found) return Response.json({ message: 'Not found' }, { status: 404 });
  const [zoom, column, row] = found.slice(1).map(Number) as [number, number, number];
  const places = cities.map((city) => {
    const { x, y } = pixelOf(city, zoom);
    return { name: city.name, x: Math.round(x - column * SIZE), y: Math.round(y - row * SIZE) };
  });
  const roads = places
    .slice(1)
    .map(({ x, y }, index) => `M${places[index]?.x} ${places[index]?.y}L${x} ${y}`)
    .join('');
  const names = zoom < 8 ? [] : places.map(({ name, x, y }) => `<text x="${x}" y="${y - 8}">${name}</text>`);
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" viewBox="0 0 ${SIZE} ${SIZE}">
<rect width="${SIZE}" height="${SIZE}" fill="#eef0ea"/>${streets(zoom)}
<path d="${roads}" fill="none" stroke="#f3d9a4" stroke-width="5"/>
<g font-family="sans-serif" font-size="13" fill="#5b6466" text-anchor="middle">${names.join('')}</g></svg>`;
  return new Response(picture, {
    headers: { 'content-type': 'image/svg+xml', 'cache-control': 'public, max-age=86400' },
  });
};

export default answerTile;
