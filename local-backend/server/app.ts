import { Hono } from 'hono';
import { compress } from 'hono/compress';
import { cors } from 'hono/cors';
import { authRoutes } from './authRoutes';
import type { Context } from './context';
import type { Database } from './database';
import { createMemoryStore, type FileStore } from './fileStore';
import { functionRoutes, functionsFolder, localHost } from './functionRoutes';
import { restRoutes } from './restRoutes';
import { storageRoutes } from './storageRoutes';
import { signToken } from './tokens';

export type BackendOptions = {
  db: Database;
  /** At least 32 characters. */
  secret: string;
  publicUrl: string;
  /** Where uploads are kept; in memory when left out. */
  files?: FileStore;
  functions?: string;
};

/** `env` is what the server knows of the connection. */
export type Backend = { fetch: (request: Request, env?: object) => Promise<Response>; context: Context };

/** The whole protocol behind one `fetch`; tests hand it to the client library without opening a port. */
export async function createBackend({
  db,
  secret: secretText,
  publicUrl,
  files = createMemoryStore(),
  functions = functionsFolder,
}: BackendOptions): Promise<Backend> {
  const secret = new TextEncoder().encode(secretText);
  const context: Context = {
    db,
    secret,
    anonKey: await signToken(secret, { role: 'anon' }),
    serviceRoleKey: await signToken(secret, { role: 'service_role' }),
    publicUrl: publicUrl.replace(/\/$/, ''),
  };

  const app = new Hono({ strict: false });
  app.use(
    cors({
      origin: '*',
      allowMethods: ['GET', 'HEAD', 'POST', 'PUT', 'PATCH', 'DELETE', 'OPTIONS'],
      exposeHeaders: ['Content-Range', 'Content-Type', 'Content-Length', 'Content-Disposition', 'Location'],
      maxAge: 86_400,
    }),
  );
  // As a hosted project answers: on a thin line the same rows would take ten times as long.
  app.use('/rest/v1/*', compress());
  app.use('/functions/v1/*', compress());
  app.route('/rest/v1', restRoutes(context));
  app.route('/auth/v1', authRoutes(context));
  app.route('/storage/v1', storageRoutes(context, files));
  app.route('/functions/v1', functionRoutes(localHost(context, functions)));
  app.notFound((c) => c.json({ message: 'Not found' }, 404));
  app.onError((error, c) => {
    console.error(error);
    return c.json({ message: 'Erro interno do backend local.' }, 500);
  });
  return { fetch: async (request, env) => app.fetch(request, env), context };
}
