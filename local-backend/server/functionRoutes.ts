import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { type Context as Call, Hono } from 'hono';
import type { Claims } from './claims';
import type { BackendEnv, Context } from './context';
import { type Database, withClaims } from './database';
import { checkTokens, signToken } from './tokens';

/** Runs one statement and gives its rows. */
export type RowsOf = <Row = Record<string, unknown>>(sql: string, values?: unknown[]) => Promise<Row[]>;

export type FunctionContext = {
  db: Database;
  /** Who calls; `sub` is missing when nobody is signed in. */
  claims: Claims;
  /** Sees and changes only what row security grants the caller. */
  asCaller: RowsOf;
  /** Sees and changes everything: check the caller's right first. */
  asService: RowsOf;
  /** For work that goes on after the answer: its failure is logged and harms nobody else. */
  inBackground: (work: Promise<unknown>) => void;
  publicUrl: string;
  /** Opens files and everything else to requests of the function's own. */
  serviceRoleKey: string;
  /** A token with the caller's own rights that ends by itself. */
  signForCaller: (lifetimeSeconds: number) => Promise<string>;
};

export type EdgeFunction = (request: Request, context: FunctionContext) => Response | Promise<Response>;

type FunctionModule = {
  default: EdgeFunction;
  /** Also answers callers that carry none of the project's keys, such as outside services. */
  isOpen?: boolean;
};

export const functionsFolder = fileURLToPath(new URL('../functions', import.meta.url));

export function functionRoutes(context: Context, folder = functionsFolder) {
  const routes = new Hono<BackendEnv>();
  const checkCaller = checkTokens(context);

  async function load(name: string): Promise<FunctionModule | null> {
    const file = join(folder, `${name}.ts`);
    if (!/^[a-z0-9][a-z0-9_-]*$/i.test(name) || !existsSync(file)) return null;
    return import(/* @vite-ignore */ pathToFileURL(file).href);
  }

  async function run(edgeFunction: EdgeFunction, c: Call<BackendEnv>, claims: Claims): Promise<Response> {
    const rowsAs =
      (as: Partial<Claims>, role: Claims['role']): RowsOf =>
      async <Row>(sql: string, values?: unknown[]) =>
        (await withClaims(context.db, as, role, (tx) => tx.query<Row>(sql, values))).rows;
    const answer = await edgeFunction(c.req.raw, {
      db: context.db,
      claims,
      asCaller: rowsAs(claims, claims.role),
      asService: rowsAs({}, 'service_role'),
      inBackground: (work) => {
        work.catch((error) => console.error(`[${c.req.param('name')}]`, error));
      },
      publicUrl: context.publicUrl,
      serviceRoleKey: context.serviceRoleKey,
      signForCaller: (lifetimeSeconds) =>
        signToken(context.secret, { sub: claims.sub, role: claims.role }, lifetimeSeconds),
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
      const refusal = await checkCaller(c, async () => undefined);
      if (refusal && !found.isOpen) return refusal;
      return await run(found.default, c, refusal ? { role: 'anon' } : c.var.claims);
    } catch (error) {
      console.error(`[${name}]`, error);
      return c.json({ error: error instanceof Error ? error.message : String(error) }, 500);
    }
  });
  return routes;
}
