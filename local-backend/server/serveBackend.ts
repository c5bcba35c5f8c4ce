/*
 * Starts the backend's HTTP server on a port, attaches the realtime service to that same server,
 * and hands back one function that stops both.
 */
import type { Server } from 'node:http';
import { serve } from '@hono/node-server';
import type { Backend } from './app';
import { serveRealtime } from './realtimeServer';

/** Answers on the loopback address only: the sample's passwords are known to everybody. */
export async function serveBackend(backend: Backend, port: number): Promise<{ close: () => Promise<void> }> {
  const server = await new Promise<Server>((resolve, reject) => {
    const options = { fetch: backend.fetch, port, hostname: '127.0.0.1' };
    const starting = serve(options, () => resolve(starting)) as Server;
    starting.once('error', reject);
  });
  const realtime = await serveRealtime(server, backend.context);
  return {
    async close() {
      await realtime.close();
      // Connections that are still open would hold back the callback of close, so they are cut
      // first.
      server.closeAllConnections();
      await new Promise((done) => server.close(done));
    },
  };
}
