import { createServer } from 'node:net';
import { PGlite } from '@electric-sql/pglite';
import { PGLiteSocketServer } from '@electric-sql/pglite-socket';
import { AuthClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { fillSample, samplePassword } from '../sample';
import { createBackend } from '../server/app';
import type { Database } from '../server/database';
import { serveBackend } from '../server/serveBackend';
import { createTestDatabase } from '../server/testDatabase';
import { serveFunctions } from './functionsServer';

const freePort = () =>
  new Promise<number>((resolve) => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as { port: number };
      probe.close(() => resolve(port));
    });
  });

const closers: (() => Promise<unknown>)[] = [];
let db: Database;
let url: string;
let functionsUrl: string;
let anonKey: string;

/** Behind an address, as a hosted project's database is. */
async function addressOf(database: Database & { address?: string }): Promise<string> {
  if (!(database instanceof PGlite)) return database.address!;
  const port = await freePort();
  const socket = new PGLiteSocketServer({ db: database, port, host: '127.0.0.1', maxConnections: 20 });
  await socket.start();
  closers.push(() => socket.stop());
  return `postgresql://postgres:postgres@127.0.0.1:${port}/postgres?sslmode=disable`;
}

beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  closers.push(() => db.close());
  // As in hosted projects, where anybody may call it.
  await db.exec('grant execute on function set_config to public');
  const databaseUrl = await addressOf(db);
  const port = await freePort();
  url = `http://127.0.0.1:${port}`;
  // Stands in for the project's sign-in service.
  const backend = await createBackend({ db, secret: 's'.repeat(32), publicUrl: url });
  closers.push((await serveBackend(backend, port)).close);
  anonKey = backend.context.anonKey;
  const functionsPort = await freePort();
  functionsUrl = `http://127.0.0.1:${functionsPort}/functions/v1`;
  const { serviceRoleKey } = backend.context;
  const project = { url, anonKey, serviceRoleKey, databaseUrl, internalDatabases: ['127.0.0.2'] };
  closers.push((await serveFunctions(project, functionsPort, '127.0.0.1')).close);
});
afterAll(async () => {
  for (const close of closers.reverse()) await close();
});

async function as(email: string | null, password = samplePassword) {
  const auth = new AuthClient({ url: `${url}/auth/v1`, headers: { apikey: anonKey }, persistSession: false });
  const signedIn = email ? await auth.signInWithPassword({ email, password }) : null;
  if (signedIn?.error) throw signedIn.error;
  const token = signedIn?.data.session?.access_token ?? anonKey;
  return async (name: string, body: object = {}, headers: Record<string, string> = {}) => {
    const answer = await fetch(`${functionsUrl}/${name}`, {
      method: 'POST',
      headers: {
        apikey: anonKey,
        authorization: `Bearer ${token}`,
        'content-type': 'application/json',
        ...headers,
      },
      body: JSON.stringify(body),
    });
    return { status: answer.status, ...(await answer.json()) };
  };
}

test("the local backend's functions work for a hosted project, through its own sign-in service", async () => {
  const admin = await as('admin@exemplo.com.br');
  const person = { nome: 'Nova Pessoa', email: 'nova@exemplo.com.br', password: 'segredo-1' };
  const { user } = await admin('admin-create-user', person);
  expect(user).toMatchObject({ email: person.email });
  expect(await admin('admin-create-user', person)).toMatchObject({
    status: 422,
    error: 'Já existe um usuário com este email',
  });
  const taken = { userId: user.id, email: 'Vendedor@exemplo.com.br' };
  expect(await admin('admin-update-user', taken)).toMatchObject({
    error: 'Já existe um usuário com este email',
  });
  expect(await admin('admin-update-password', { userId: user.id, newPassword: 'segredo-2' })).toEqual({
    status: 200,
    success: true,
  });
  const other = await as(person.email, 'segredo-2');
  expect(await other('tenant-invite')).toMatchObject({ status: 403 });
  expect((await admin('tenant-invite', { email: 'a@exemplo.com.br' })).inviteUrl).toContain('/auth?invite=');
});

test('strangers get the open functions only, and made-up data or unsent e-mails are no success', async () => {
  const stranger = await as(null);
  const { rows } = await db.query<{ codigo: string }>(
    `select codigo from clientes where status = 'ativo' limit 1`,
  );
  expect(await stranger('lookup-cliente-b2b', { query: rows[0]?.codigo })).toMatchObject({ found: true });
  expect(await stranger('tenant-invite')).toMatchObject({ status: 403 });
  const forged = await fetch(`${functionsUrl}/tenant-invite`, { method: 'POST', headers: { apikey: 'x' } });
  expect(forged.status).toBe(401);

  const admin = await as('admin@exemplo.com.br');
  expect(await admin('export-erp-mobiletec', { pedido_ids: ['1'] })).toMatchObject({ status: 400 });
  const { rows: people } = await db.query(
    `select id as "userId" from profiles where email = 'vendedor@exemplo.com.br'`,
  );
  expect(await admin('send-approval-email', people[0] as object)).toMatchObject({ status: 500 });
  expect((await db.query('select * from private.emails_enviados')).rows).toEqual([]);
});

test('companies look for their databases at public addresses, and inside only where the operator opened one', async () => {
  const admin = await as('admin@exemplo.com.br');
  const tryHost = (host: string) =>
    admin('external-db', {
      action: 'test',
      connectionOverride: {
        host,
        port: new URL(url).port,
        database_name: 'a',
        username: 'b',
        password: 'c',
        ssl_mode: 'disable',
      },
    });
  for (const host of ['127.0.0.1', 'localhost', '2130706433', '::1', '10.0.0.9'])
    expect((await tryHost(host)).error, host).toContain('rede interna');
  expect((await tryHost('/var/run/postgresql')).error).toContain('O host deve ser');
  expect((await tryHost('127.0.0.2')).error).not.toContain('rede interna');
});

test('a question becomes SQL without any outside service', async () => {
  const admin = await as('admin@exemplo.com.br');
  const { sql } = await admin('generate-bi-sql', { prompt: 'Total de pedidos por status' });
  expect(await admin('bi-query', { action: 'query', query: sql })).toMatchObject({ success: true });
});

test('typed SQL runs under a login that can take no other role', async () => {
  const admin = await as('admin@exemplo.com.br');
  const count = { action: 'query', query: 'select count(distinct tenant_id) as companies from clientes' };
  expect(await admin('bi-query', count)).toMatchObject({ data: [{ companies: 1 }] });
  const { rows } = await db.query(`select rolname from pg_roles
    where rolname <> 'app_reader' and pg_has_role('app_reader', oid, 'member')`);
  expect(rows).toEqual([{ rolname: 'authenticated' }]);
});

test("the console's pass opens the entered company to its operator alone", async () => {
  vi.stubEnv('SUPER_ADMIN_PASSWORD', 'senha do projeto');
  const admin = await as('admin@exemplo.com.br');
  const { rows } = await db.query<{ id: string }>(`select id from tenants where slug = 'outra'`);
  const { token } = await admin('verify-master-password', { password: 'senha do projeto' });
  const entry = { action: 'enter_company', tenant_id: rows[0]!.id };
  const { pass } = await admin('super-admin-workspace', entry, { 'x-super-admin-token': token });

  const ask = { action: 'query', query: 'select distinct tenant_id from produtos' };
  const within = { 'x-company-pass': pass };
  expect(await admin('bi-query', ask, within)).toMatchObject({ data: [{ tenant_id: rows[0]!.id }] });
  const thief = await as('admin@outra.com.br');
  expect((await thief('bi-query', ask, within)).error).toMatch('terminou');
});
