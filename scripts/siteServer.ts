/*
 * Serves a folder of built files over HTTP the way a single-page app needs it. A request passes a
 * method check, path decoding and a containment check before the file is looked up; a path without
 * an extension that names no file gets index.html, so the app's own router can handle it. The
 * content type and compression follow the file that is sent, while caching follows the path that
 * was asked for. Nothing is remembered between requests.
 */
import { createReadStream, type Stats } from 'node:fs';
import { stat } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import { extname, join, resolve, sep } from 'node:path';
import { createGzip } from 'node:zlib';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

/**
 * Tested against the file that is sent, not the address, so index.html answered for /pedidos/12 is
 * compressed as well.
 */
const COMPRESSIBLE = /\.(css|html|js|json|svg)$/;

/**
 * Takes the requested path. The first rule wins, so a .png under /assets/ gets the full year
 * (31536000 s), not the hour. An app address such as /pedidos/12 has no extension and ends at
 * no-store, which also covers the page sent for it.
 */
function cachingOf(path: string): string {
  if (path.startsWith('/assets/')) return 'public, max-age=31536000, immutable';
  // An old picture for an hour harms nobody.
  return extname(path) === '.png' ? 'public, max-age=3600' : 'no-store';
}

/**
 * A failed stat and a folder both give null. That is how "/" reaches index.html: the root exists
 * but is no file, and its path has no extension.
 */
const fileAt = async (path: string): Promise<Stats | null> => {
  const found = await stat(path).catch(() => null);
  return found?.isFile() ? found : null;
};

/** Serves a production build the way a host has to: what an update replaces is never cached. */
export function createSiteServer(folder: string, { compressed = false } = {}): Server {
  const root = resolve(folder);
  return createServer(async (request, response) => {
    const refuse = (status: number) => {
      response.writeHead(status, {
        'content-type': 'text/plain; charset=utf-8',
        'cache-control': 'no-store',
      });
      response.end(request.method === 'HEAD' ? undefined : String(status));
    };
    if (request.method !== 'GET' && request.method !== 'HEAD') return refuse(405);

    let path: string;
    try {
      // Malformed escapes such as "/%zz" make decodeURIComponent throw, which becomes a 400.
      path = decodeURIComponent(new URL(request.url ?? '/', 'http://site').pathname);
    } catch {
      return refuse(400);
    }
    let file = join(root, path);
    // Decoding can bring back "../" from "..%2f", so the joined path is checked, not the address.
    // The separator matters: with root /x/site, the sibling /x/site-old also starts with the
    // root's text.
    if (path.includes('\0') || (file !== root && !file.startsWith(root + sep))) return refuse(400);

    const isAsset = path.startsWith('/assets/');
    let found = await fileAt(file);
    if (!found) {
      // A missing script answered with the page would be stored as a broken script by the browser.
      if (isAsset || extname(path) !== '') return refuse(404);
      file = join(root, 'index.html');
      found = await fileAt(file);
      if (!found) return refuse(404);
    }
    const isCompressed = compressed && COMPRESSIBLE.test(file);
    // The compressed size is unknown before the stream ends, so only an uncompressed answer states
    // its length.
    response.writeHead(200, {
      'content-type': TYPES[extname(file).toLowerCase()] ?? 'application/octet-stream',
      ...(isCompressed ? { 'content-encoding': 'gzip' } : { 'content-length': found.size }),
      'cache-control': cachingOf(path),
      'x-content-type-options': 'nosniff',
    });
    if (request.method === 'HEAD') return response.end();
    // The 200 has already been written when reading fails, so the status can't change; cutting the
    // connection is what shows the client that the body is incomplete.
    const content = createReadStream(file).on('error', () => response.destroy());
    (isCompressed ? content.pipe(createGzip()) : content).pipe(response);
  });
}
