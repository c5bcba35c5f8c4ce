import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { HttpBindings } from '@hono/node-server';
import { type Context as Call, Hono, type MiddlewareHandler } from 'hono';
import { isPublicAddress } from '../functions/shared/askOutside';
import type { Claims } from './claims';
import type { BackendEnv, Context } from './context';
import { type AtOnce, atOnceAs, type Database, type RowsOf, rowsAs } from './database';
import { type Logins, ownLogins } from './functionLogins';
import { changeAs, type ReadAnswer, readAs } from './reader';
import { checkTokens, signToken } from './tokens';

/** Runs one statement and gives its rows. */
export type { RowsOf };

export type SendEmail = (email: {
  to: string;
  subject: string;
  text: string;
  html?: string;
  /** The project's own sender where it is missing. */
  from?: { name: string; address: string };
  replyTo?: string;
  attachments?: { filename: string; content: string; encoding: 'base64' }[];
}) => Promise<void>;

export type FunctionContext = {
  /** Who calls; `sub` is missing when nobody is signed in. */
  claims: Claims;
  /** Sees and changes only what row security grants the caller. */
  asCaller: RowsOf;
  /** From where the request came, as far as it can be told. */
  callerAddress: string | null;
  /** What `asCaller` is for the caller, for somebody else: work that goes on in his name without him. */
  asPerson: (userId: string) => RowsOf;
  /** The same in one transaction. Meanwhile ask the database in no other way: the local one would wait for its end. */
  atOnceAsPerson: (userId: string) => AtOnce;
  /** One statement that somebody typed and that changes rows, with his rights; it is not let run for long. */
  changeAsPerson: (userId: string, sql: string) => Promise<void>;
  /** One `select` with the caller's rights that can change nothing and is not let run for long. */
  asReader: (sql: string) => Promise<ReadAnswer>;
  /** Sees and changes everything: check the caller's right first. */
  asService: RowsOf;
  /** Makes and changes people's logins: check the caller's right first. */
  logins: Logins;
  sendEmail: SendEmail;
  /** For work that goes on after the answer: its failure is logged and harms nobody else. */
  inBackground: (work: Promise<unknown>) => void;
  /** The project, with its files and tables. */
  publicUrl: string;
  /** Whether people's databases may be looked for there although the address lies in a network around the server. */
  mayReachInside: (host: string) => boolean;
  /** Whether made-up answers may take the place of outside services that are not connected. */
  hasStandIns: boolean;
  /** Opens files and everything else to requests of the function's own. */
  serviceRoleKey: string;
  /** A token with the caller's own rights that ends by itself; a hosted project may end it sooner. */
  signForCaller: (lifetimeSeconds: number) => Promise<string>;
};

export type EdgeFunction = (request: Request, context: FunctionContext) => Response | Promise<Response>;

type FunctionModule = {
  default: EdgeFunction;
  /** Also answers callers that carry none of the project's keys, such as outside services. */
  isOpen?: boolean;
  /** Answers in place of an outside service with made-up data: a hosted project refuses it. */
  isStandIn?: boolean;
};

/** The project that functions work for: the one inside this process, or a hosted one. */
export type FunctionHost = {
  db: Database;
  /** Where typed SQL runs: whatever it tries, its login can take no role above the caller's. */
  readers: Database;
  logins: Logins;
  sendEmail: SendEmail;
  publicUrl: string;
  serviceRoleKey: string;
  checkCaller: MiddlewareHandler<BackendEnv>;
  signFor: (call: Call<BackendEnv>, claims: Claims, lifetimeSeconds: number) => Promise<string>;
  /** Where functions are looked for, one folder after the other. */
  folders: string[];
  hasStandIns: boolean;
  mayReachInside: FunctionContext['mayReachInside'];
};

/** A text that is no id or number, or that no column can hold: nearly always somebody sent it so. */
const NO_SUCH_VALUE = ['22P02', '22021'];

export const functionsFolder = fileURLToPath(new URL('../functions', import.meta.url));

export const localHost = (context: Context, folder = functionsFolder): FunctionHost => ({
  db: context.db,
  readers: context.db,
  logins: ownLogins(context.db),
  sendEmail: async ({ to, subject, text }) => console.info(`[e-mail] ${to} | ${subject}\n${text}`),
  publicUrl: context.publicUrl,
  serviceRoleKey: context.serviceRoleKey,
  checkCaller: checkTokens(context),
  signFor: (_call, { sub, role }, lifetimeSeconds) =>
    signToken(context.secret, { sub, role }, lifetimeSeconds),
  folders: [folder],
  hasStandIns: true,
  // Whoever works here works on his own machine, where the sample's outside database runs, too.
  mayReachInside: () => true,
});

/**
 * Behind a proxy only its header knows: a proxy beside the functions adds whom it saw at the end. What stands before
 * that, and every header of who comes from outside himself, the caller may have made up.
 */
function addressOf(c: Call<BackendEnv>): string | null {
  const { incoming } = (c.env ?? {}) as Partial<HttpBindings>;
  const peer = incoming?.socket.remoteAddress?.replace(/^::ffff:/, '');
  if (peer && isPublicAddress(peer)) return peer;
  const forwarded = c.req.header('x-forwarded-for')?.split(',').at(-1)?.trim().slice(0, 100);
  return forwarded || peer || null;
}

export function functionRoutes(host: FunctionHost) {
  const routes = new Hono<BackendEnv>();

  async function load(name: string): Promise<FunctionModule | null> {
    if (!/^[a-z0-9][a-z0-9_-]*$/i.test(name)) return null;
    const file = host.folders.map((folder) => join(folder, `${name}.ts`)).find(existsSync);
    return file ? import(/* @vite-ignore */ pathToFileURL(file).href) : null;
  }

  async function run(edgeFunction: EdgeFunction, c: Call<BackendEnv>, claims: Claims): Promise<Response> {
    const answer = await edgeFunction(c.req.raw, {
      claims,
      callerAddress: addressOf(c),
      asCaller: rowsAs(host.db, claims, claims.role),
      asPerson: (userId) => rowsAs(host.db, { sub: userId }, 'authenticated'),
      atOnceAsPerson: (userId) => atOnceAs(host.db, { sub: userId }, 'authenticated'),
      changeAsPerson: (userId, sql) => changeAs(host.db, { sub: userId }, sql),
      asReader: (sql) => readAs(host.readers, claims, sql),
      asService: rowsAs(host.db, {}, 'service_role'),
      logins: host.logins,
      sendEmail: host.sendEmail,
      inBackground: (work) => {
        work.catch((error) => console.error(`[${c.req.param('name')}]`, error));
      },
      publicUrl: host.publicUrl,
      mayReachInside: host.mayReachInside,
      hasStandIns: host.hasStandIns,
      serviceRoleKey: host.serviceRoleKey,
      signForCaller: async (lifetimeSeconds) => {
        // Elsewhere the token would open the caller's own company, not the one that he has entered.
        if (claims.headers) throw new Error('Isto só é possível com um usuário da própria empresa.');
        return host.signFor(c, claims, lifetimeSeconds);
      },
    });
    // Answers of `fetch` have locked headers, and CORS still has to be written into them.
    return new Response(answer.body, answer);
  }

  // What follows the name belongs to the function, which reads it from the request's address.
  routes.all('/:name/*', async (c) => {
    const name = c.req.param('name');
    try {
      const found = await load(name);
      if (!found) return c.json({ error: `Função não encontrada: ${name}` }, 404);
      if (found.isStandIn && !host.hasStandIns) {
        return c.json({ error: 'Este serviço ainda não está ligado ao projeto da empresa.' }, 501);
      }
      const refusal = await host.checkCaller(c, async () => undefined);
      if (refusal && !found.isOpen) return refusal;
      return await run(found.default, c, refusal ? { role: 'anon' } : c.var.claims);
    } catch (error) {
      const { code = '' } = error as { code?: string };
      const message = error instanceof Error ? error.message : String(error);
      // The database refused the caller, with a reason of ours: no fault of the function.
      if (code === '42501') {
        if (!c.var.claims?.sub) return c.json({ error: 'Entre no sistema primeiro' }, 401);
        const isOurs = !/^permission denied|row-level security/.test(message);
        if (isOurs) return c.json({ error: message }, 403);
      }
      console.error(`[${name}]`, error);
      if (NO_SUCH_VALUE.includes(code)) return c.json({ error: 'O pedido tem um valor inválido.' }, 400);
      return c.json({ error: message }, 500);
    }
  });
  return routes;
}
