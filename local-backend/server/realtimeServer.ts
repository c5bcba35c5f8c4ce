/*
 * Lets clients listen to database changes over WebSockets that share one change feed. A connection
 * is accepted if the token in its address is valid; from then on `talk` keeps the channels of that
 * socket and handles its frames strictly one after the other. Joining a topic subscribes to the
 * feed, and leaving, joining again or closing the socket ends those subscriptions.
 */
import type { Server } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import { type ChangeFeed, type ChangeType, createChangeFeed, parseFilter } from './changeFeed';
import type { Claims } from './claims';
import type { Context } from './context';
import { verifyToken } from './tokens';

const PATH = '/realtime/v1/websocket';

type Wish = { event: ChangeType | '*'; schema: string; table?: string; filter?: string };
type Frame = [joinRef: string | null, ref: string | null, topic: string, event: string, payload: Payload];
type Payload = { access_token?: string; config?: { postgres_changes?: Wish[] } };
/**
 * `claims` is replaced when the client sends a fresh token, and `joinRef` tells this joining of a
 * topic from an earlier one.
 */
type Channel = { joinRef: string | null; claims: Claims; leave: () => void };

/** The channels of the client library: it joins one topic for each channel, all on the same socket. */
export async function serveRealtime(server: Server, context: Context) {
  const feed = await createChangeFeed(context.db);
  const sockets = new WebSocketServer({ noServer: true });

  server.on('upgrade', async (request, socket, head) => {
    // An 'error' event without a listener would end the process, and the client may vanish while
    // its token is being verified.
    socket.on('error', () => socket.destroy());
    const url = new URL(request.url ?? '/', 'http://backend');
    const claims = await verifyToken(context.secret, url.searchParams.get('apikey') ?? '').catch(() => null);
    // The key counts before the path: a bad key gets 401 even at a wrong address, and 404 is told
    // to holders of a valid key.
    if (url.pathname !== PATH || !claims) {
      socket.end(`HTTP/1.1 ${claims ? '404 Not Found' : '401 Unauthorized'}\r\nConnection: close\r\n\r\n`);
      return;
    }
    sockets.handleUpgrade(request, socket, head, (client) => talk(client, claims, context, feed));
  });

  return {
    async close(): Promise<void> {
      for (const client of sockets.clients) client.terminate();
      sockets.close();
      await feed.close();
    },
  };
}

function talk(client: WebSocket, keyClaims: Claims, context: Context, feed: ChangeFeed): void {
  const channels = new Map<string, Channel>();
  // Counts across all channels of the socket, so that an id in a delivered change points to a
  // single wish.
  let nextId = 1;
  let queue = Promise.resolve();

  const send = (joinRef: string | null, ref: string | null, topic: string, event: string, payload: object) =>
    client.send(JSON.stringify([joinRef, ref, topic, event, payload]));

  async function join(topic: string, joinRef: string | null, { access_token, config }: Payload) {
    // A second join of a topic replaces the first; with both subscribed, changes would arrive
    // twice.
    channels.get(topic)?.leave();
    const claims = access_token ? await verifyToken(context.secret, access_token) : keyClaims;
    const endings: (() => void)[] = [];
    // `endings` is read when `leave` runs, so it covers the subscriptions added after this line,
    // and also a join that stops halfway.
    const channel: Channel = { joinRef, claims, leave: () => endings.forEach((end) => void end()) };
    const accepted: (Wish & { id: number })[] = [];
    try {
      for (const wish of config?.postgres_changes ?? []) {
        // Undefined means that no filter was asked for; null from `parseFilter` refuses the wish.
        const filter = wish.filter ? parseFilter(wish.filter) : undefined;
        if (wish.schema !== 'public' || !wish.table || filter === null) {
          throw new Error(`Cannot listen to ${JSON.stringify(wish)}`);
        }
        const id = nextId++;
        const end = await feed.subscribe({
          table: wish.table,
          event: wish.event,
          filter,
          // Passed as a function, so that a token renewed by `access_token` applies to
          // subscriptions that already run.
          claims: () => channel.claims,
          deliver: (data) => send(null, null, topic, 'postgres_changes', { ids: [id], data }),
        });
        endings.push(end);
        accepted.push({ ...wish, id });
      }
    } catch (error) {
      // A join holds for all of its wishes or none: if the third is refused, the first two are
      // ended again.
      channel.leave();
      throw error;
    }
    channels.set(topic, channel);
    return { postgres_changes: accepted };
  }

  async function answer([joinRef, ref, topic, event, payload]: Frame) {
    const reply = (status: 'ok' | 'error', response: object = {}) =>
      send(joinRef, ref, topic, 'phx_reply', { status, response });
    const channel = channels.get(topic);
    switch (event) {
      case 'heartbeat':
        return reply('ok');
      case 'phx_join':
        try {
          return reply('ok', await join(topic, joinRef, payload));
        } catch (error) {
          return reply('error', { reason: (error as Error).message });
        }
      case 'phx_leave':
        // A late farewell of an earlier channel must not end the one that took its name since.
        if (channel?.joinRef === joinRef) {
          channel.leave();
          channels.delete(topic);
        }
        return reply('ok');
      case 'access_token':
        if (channel && payload.access_token) {
          // If verification fails, the error goes to the log of the queue and the channel keeps
          // its former claims.
          channel.claims = await verifyToken(context.secret, payload.access_token);
        }
        return;
      default:
        if (ref) reply('error', { reason: `Not supported: ${event}` });
    }
  }

  client.on('message', (data) => {
    // Each frame waits for the one before it, so a leave sent right after a join finds the channel
    // registered. The `catch` keeps the chain alive: a frame that is no JSON is logged, and the
    // next one is still answered.
    queue = queue
      .then(() => answer(JSON.parse(String(data)) as Frame))
      .catch((error) => console.error(`[realtime] ${(error as Error).message}`));
  });
  client.on('error', () => client.terminate());
  client.on('close', () => {
    // Waits in the same queue, because a join that is still under way would otherwise register its
    // channel after the clean-up and stay subscribed.
    queue = queue.then(() => {
      for (const channel of channels.values()) channel.leave();
      channels.clear();
    });
  });
}
