import { createHmac } from 'node:crypto';
import type { Server } from 'node:http';
import { fileURLToPath } from 'node:url';
import { serve } from '@hono/node-server';
import { AuthClient } from '@supabase/supabase-js';
import { Hono, type MiddlewareHandler } from 'hono';
import { cors } from 'hono/cors';
import { createTransport } from 'nodemailer';
import { endFormerPasses } from '../functions/shared/masterPassword';
import { callRegularly } from '../server/callRegularly';
import { type Claims, claimsOfRequest } from '../server/claims';
import type { BackendEnv } from '../server/context';
import type { Database } from '../server/database';
import { hostedLogins } from '../server/functionLogins';
import { type FunctionHost, functionRoutes, functionsFolder, type SendEmail } from '../server/functionRoutes';
import { connectServer } from '../server/serverDatabase';

export type HostedProject = {
  url: string;
  anonKey: string;
  serviceRoleKey: string;
  databaseUrl: string;
  /** As in "smtp://user:password@server:587"; without one, whoever wants to send an e-mail is told so. */
  mailServer?: string;
  mailSender?: string;
  /** Outside databases that companies may reach inside the server's own networks; all others must be public. */
  internalDatabases?: readonly string[];
};

/** Only the project's sign-in service can say whether a token is its own, whichever way it signs them. */
function checkCaller({ url, anonKey, serviceRoleKey }: HostedProject): MiddlewareHandler<BackendEnv> {
  const auth = new AuthClient({
    url: `${url}/auth/v1`,
    headers: { apikey: anonKey },
    persistSession: false,
    autoRefreshToken: false,
  });
  return async (c, next) => {
    const bearer = c.req.header('authorization')?.replace(/^Bearer\s+/i, '');
    const key = c.req.header('apikey') ?? c.req.query('apikey') ?? bearer;
    if (!key) return c.json({ message: 'No API key found in request' }, 401);
    const token = bearer ?? key;
    let claims: Claims | null = null;
    if (token === anonKey) claims = { role: 'anon' };
    else if (token === serviceRoleKey) claims = { role: 'service_role' };
    else {
      const { data, error } = await auth.getClaims(token).catch((error) => ({ data: null, error }));
      if (error?.name === 'AuthRetryableFetchError' || (error?.status ?? 0) >= 500) {
        return c.json({ error: 'O serviço de login não respondeu. Tente novamente.' }, 503);
      }
      // People's tokens never stand for the service, whatever they say.
      if (data?.claims.sub && data.claims.role === 'authenticated') claims = data.claims as unknown as Claims;
    }
    if (!claims) return c.json({ message: 'Invalid JWT' }, 401);
    c.set(
      'claims',
      claimsOfRequest(claims, (name) => c.req.header(name)),
    );
    await next();
  };
}

function mailThrough({ mailServer, mailSender }: HostedProject): SendEmail {
  if (!mailServer || !mailSender) {
    return async () => {
      throw new Error('O envio de e-mails não está configurado neste projeto.');
    };
  }
  const transport = createTransport(mailServer);
  return async (email) => {
    await transport.sendMail({ from: mailSender, ...email });
  };
}

const READER = 'app_reader';

/**
 * The project's own login may become the service, which sees every company: SQL that people typed gets one that can't.
 * Its password follows from the project's key, so that several servers agree on it.
 */
async function openReaders(db: Database, { databaseUrl, serviceRoleKey }: HostedProject): Promise<Database> {
  const password = createHmac('sha256', serviceRoleKey).update(READER).digest('base64url');
  await db.exec(`
    do $$ begin
      if to_regrole('${READER}') is null then create role ${READER} noinherit; end if;
    end $$;
    alter role ${READER} login password '${password}';
    grant authenticated to ${READER};`);
  const address = new URL(databaseUrl);
  // A pooler finds the project by what follows the name, as in "postgres.project".
  address.username = address.username.replace(/^[^.]*/, READER);
  address.password = password;
  return connectServer(address.href, { sessions: 3 });
}

/** The functions of the local backend, answering for a hosted project. */
export async function serveFunctions(project: HostedProject, port: number, hostname?: string) {
  const db = await connectServer(project.databaseUrl);
  const readers = await endFormerPasses(db, project.serviceRoleKey)
    .then(() => openReaders(db, project))
    .catch(async (error) => {
      await db.close();
      throw error;
    });
  const host: FunctionHost = {
    db,
    readers,
    logins: hostedLogins(project.url, project.serviceRoleKey),
    sendEmail: mailThrough(project),
    publicUrl: project.url,
    serviceRoleKey: project.serviceRoleKey,
    checkCaller: checkCaller(project),
    signFor: async (c) => c.req.header('authorization')?.replace(/^Bearer\s+/i, '') ?? '',
    folders: [fileURLToPath(new URL('./functions', import.meta.url)), functionsFolder],
    hasStandIns: false,
    mayReachInside: (name) => project.internalDatabases?.includes(name.toLowerCase()) ?? false,
  };
  const app = new Hono({ strict: false });
  app.use(cors({ origin: '*', maxAge: 86_400 }));
  app.get('/', (c) => c.json({ ready: true }));
  app.route('/functions/v1', functionRoutes(host));
  const server = await new Promise<Server>((resolve, reject) => {
    const starting = serve({ fetch: app.fetch, port, hostname }, () => resolve(starting)) as Server;
    starting.once('error', reject);
  });
  const endCalls = callRegularly({ fetch: app.fetch, url: project.url, key: project.serviceRoleKey });
  return {
    close: async () => {
      endCalls();
      server.closeAllConnections();
      await new Promise((done) => server.close(done));
      await Promise.all([db.close(), readers.close()]);
    },
  };
}
