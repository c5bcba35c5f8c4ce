import { vi } from 'vitest';
import { createBackend } from '../../local-backend/server/app';
import { createLogin } from '../../local-backend/server/logins';
import { createTestDatabase } from '../../local-backend/server/testDatabase';
import { anonKey, backendUrl } from './env';
import { watchRepeats } from './testRepeats';

const PASSWORD = 'exemplo123';

/**
 * For tests of the data layer: the app's own client speaks to the real local backend, without a port. Set
 * `network.isUp` to false to lose every request, and close the database at the end.
 */
export async function openTestBackend() {
  const db = await createTestDatabase();
  const backend = await createBackend({ db, secret: 's'.repeat(32), publicUrl: backendUrl });
  const network = { isUp: true };
  const repeats = watchRepeats();
  const repeated: string[] = [];
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    if (!network.isUp) throw new TypeError('Failed to fetch');
    const request = new Request(input, init);
    if (request.headers.get('apikey') === anonKey) request.headers.set('apikey', backend.context.anonKey);
    if (request.headers.get('Authorization') === `Bearer ${anonKey}`) {
      request.headers.set('Authorization', `Bearer ${backend.context.anonKey}`);
    }
    const sent = ['PATCH', 'POST'].includes(request.method) ? await request.clone().text() : '';
    if (sent.startsWith('{') || sent.startsWith('['))
      repeated.push(...repeats.repeatsOf(request.method, request.url, JSON.parse(sent)));
    const answer = await backend.fetch(request);
    if (answer.ok && request.url.includes('/rest/v1/'))
      repeats.read(
        await answer
          .clone()
          .json()
          .catch(() => null),
      );
    return answer;
  });

  const tenantId = crypto.randomUUID();
  await db.query(`insert into tenants (id, name, slug) values ($1, 'Distribuidora', 'distribuidora')`, [
    tenantId,
  ]);

  /** An approved member of the company; gives the login's id. */
  async function addMember(email: string, { isAdmin = false } = {}): Promise<string> {
    const id = crypto.randomUUID();
    await createLogin(db, { id, email, password: PASSWORD });
    await db.query('insert into tenant_members (tenant_id, user_id) values ($1, $2)', [tenantId, id]);
    await db.query('update profiles set aprovado = true where id = $1', [id]);
    if (isAdmin) await db.query(`insert into user_roles (user_id, role) values ($1, 'admin')`, [id]);
    return id;
  }
  async function close() {
    await db.close();
    if (repeated.length > 0) throw new Error(`Sent as it was read: ${[...new Set(repeated)].join('; ')}`);
  }
  const { serviceRoleKey } = backend.context;
  return { db, network, tenantId, addMember, password: PASSWORD, serviceRoleKey, close };
}
