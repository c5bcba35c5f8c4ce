import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { test as base } from './test';

const LOST = { onABreakingLine: /^(?!\/version\.json)/, withoutOrders: /\/PedidosPage-/ };
const NEVER = /^never$/;

/** As in a real build, every file has another name. */
const NEXT = 'assets/next/';

export type Site = {
  address: string;
  /**
   * From now on the site serves the next build, or only announces it: a cache still gives out the old one, or the line
   * breaks with anything longer, or with the screen of the orders, or the site lacks that screen.
   */
  deploy: (how?: keyof typeof LOST | 'behindAnOldCache' | 'lackingOrders') => void;
  /** The next request for it fails. */
  lose: (path: string) => void;
  /** From now on each script and style takes that long. */
  slowDown: (ms: number) => void;
  /** From now on every request waits for ever, as with one bar of signal. */
  hang: () => void;
};

/** The app under an address of its own, where a later build can take its place: the same one with a later date. */
export const test = base.extend<{ site: Site }>({
  site: async ({ baseURL }, use) => {
    const { buildTime } = await (await fetch(`${baseURL}/version.json`)).json();
    const nextBuildTime = new Date(Date.parse(buildTime) + 60_000).toISOString();
    let isAnnounced = false;
    let isServed = false;
    let delayMs = 0;
    let hangs = false;
    let lost = NEVER;
    let lacking = NEVER;
    let lostOnce = '';
    const server = createServer(async (request, response) => {
      if (hangs) return;
      const path = request.url ?? '/';
      if (lost.test(path)) return void request.destroy();
      if (lacking.test(path)) return void response.writeHead(404).end();
      // As hosts do that keep their addresses clean.
      if (path === '/index.html') return void response.writeHead(308, { location: '/' }).end();
      if (path === lostOnce) {
        lostOnce = '';
        return void response.writeHead(503).end();
      }
      if (path.startsWith('/assets/')) await new Promise((done) => setTimeout(done, delayMs));
      // A host keeps no file of an earlier build.
      if (isServed && path.startsWith('/assets/') && !path.includes(NEXT))
        return void response.writeHead(404).end();
      const answer = await fetch(`${baseURL}${path.replace(NEXT, 'assets/')}`);
      const type = answer.headers.get('content-type') ?? '';
      const body = Buffer.from(await answer.arrayBuffer());
      response.writeHead(answer.status, { 'content-type': type, 'cache-control': 'no-store' });
      const isNext = path.startsWith('/version.json')
        ? isAnnounced
        : path.includes(NEXT) || (isServed && /html|json/.test(type));
      if (!isNext || !/html|json|javascript/.test(type)) return void response.end(body);
      response.end(body.toString().replaceAll(buildTime, nextBuildTime).replaceAll('assets/', NEXT));
    });
    await once(server.listen(0, 'localhost'), 'listening');
    await use({
      address: `http://localhost:${(server.address() as AddressInfo).port}`,
      deploy: (how) => {
        if (hangs) server.closeAllConnections();
        hangs = false;
        isAnnounced = true;
        isServed = how !== 'behindAnOldCache';
        lost = how === 'onABreakingLine' || how === 'withoutOrders' ? LOST[how] : NEVER;
        lacking = how === 'lackingOrders' ? LOST.withoutOrders : NEVER;
      },
      lose: (path) => {
        lostOnce = path;
      },
      slowDown: (ms) => {
        delayMs = ms;
      },
      hang: () => {
        hangs = true;
      },
    });
    server.closeAllConnections();
    server.close();
  },
});
