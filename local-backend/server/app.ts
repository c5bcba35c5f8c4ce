import { Hono } from 'hono';
import { cors } from 'hono/cors';
import type { Context } from './context';
import type { Database } from './database';
import { restRoutes } from './restRoutes';
import { signToken } from './tokens';

export type BackendOptions = {
  db: Database;
  /** At least 32 characters. */
  secret: string;
  publicUrl: string;
};

export type Backend = { fetch: (request: Request) => Promise<Response>; context: Context };

/** The whole protocol behind one `fetch`; tests hand it to the client library without opening a port. */
export async function createBackend({ db, secret: secretText, publicUrl }: BackendOptions): Promise<Backend> {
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
  app.route('/rest/v1', restRoutes(context));
  app.notFound((c) => c.json({ message: 'Not found' }, 404));
  app.onError((error, c) => {
    console.error(error);
    return c.json({ message: 'Erro interno do backend local.' }, 500);
  });
  return { fetch: async (request) => app.fetch(request), context };
}
