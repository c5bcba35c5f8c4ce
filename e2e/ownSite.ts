import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { test as base } from './test';

export type Site = {
  address: string;
  /**
   * From now on the site serves the next build, or only announces it: a cache still gives out the old one, or the line
   * breaks with anything longer.
   */
  deploy: (how?: 'behindAnOldCache' | 'onABreakingLine') => void;
  /** From now on every request waits for ever, as with one bar of signal. */
  hang: () => void;
};

/** The app under an address of its own, where a later build can take its place: the same one with a later date. */
export const test = base.extend<{ site: Site }>({
  site: async ({ baseURL }, use) => {
    const { buildTime } = await (await fetch(`${baseURL}/version.json`)).json();
    const nextBuildTime = new Date(Date.parse(buildTime) + 60_000).toISOString();
    let renewed = /^never$/;
    let hangs = false;
    let breaks = false;
    const server = createServer(async (request, response) => {
      if (hangs) return;
      if (breaks && !request.url?.startsWith('/version.json')) return void request.destroy();
      const answer = await fetch(`${baseURL}${request.url}`);
      const type = answer.headers.get('content-type') ?? '';
      const body = Buffer.from(await answer.arrayBuffer());
      response.writeHead(answer.status, { 'content-type': type, 'cache-control': 'no-store' });
      response.end(renewed.test(type) ? body.toString().replaceAll(buildTime, nextBuildTime) : body);
    });
    await once(server.listen(0, 'localhost'), 'listening');
    await use({
      address: `http://localhost:${(server.address() as AddressInfo).port}`,
      deploy: (how) => {
        renewed = how ? /json/ : /json|javascript/;
        breaks = how === 'onABreakingLine';
      },
      hang: () => {
        hangs = true;
      },
    });
    server.closeAllConnections();
    server.close();
  },
});
