/*
 * Calls the whole backend as seven different callers and compares what each one gets with the
 * expected rights, for server functions and for storage buckets. Setup fills one sample database,
 * signs a token for each caller and collects ids of one company, which the tests then send along.
 * Requests go straight to the backend's fetch. The tests share the database, so what one of them
 * writes is still there for the next, and some of them reset rows before they start.
 */
import { readdirSync } from 'node:fs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { fillSample } from '../sample';
import { type Backend, createBackend } from '../server/app';
import type { Database } from '../server/database';
import { functionsFolder } from '../server/functionRoutes';
import { createTestDatabase } from '../server/testDatabase';
import { signToken } from '../server/tokens';
import { bucketRights, functionRights } from './rights.matrix';

const url = 'http://backend.test';
/** In the order of the matrix, where a visitor with the public key comes first. */
const people = ['novo@exemplo.com.br', 'admin@outra.com.br', 'cliente@exemplo.com.br'].concat(
  ['vendedor', 'lider', 'admin'].map((name) => `${name}@exemplo.com.br`),
);

let db: Database;
let backend: Backend;
/**
 * Seven entries: the public key at 0, then people in their order, so a person's token is at his
 * index plus one. The letters in the matrix and the check on places below 3 depend on this order.
 */
const tokens: string[] = [];
/** What a forger may know: ids of a company's rows, under every name that functions ask for. */
let known: { [field: string]: string };
/** Of the same company's rows, which nobody else is told. */
let customers: string[];

beforeAll(async () => {
  vi.stubEnv('SUPER_ADMIN_PASSWORD', 'master');
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  db = await createTestDatabase({ fill: fillSample });
  backend = await createBackend({ db, secret: 's'.repeat(32), publicUrl: url });
  // Signed up with the company's code, and not yet approved.
  await db.exec(`
    insert into auth.users (id, email) values (gen_random_uuid(), '${people[0]}');
    insert into tenant_members (tenant_id, user_id)
    select t.id, u.id from tenants t, auth.users u where t.slug = 'serra-azul' and u.email = '${people[0]}'`);
  // Read only after the new login was inserted, or loginOf would not find it and would throw.
  const { rows } = await db.query<{ id: string; email: string }>('select id, email from auth.users');
  const loginOf = (email: string) => rows.find((login) => login.email === email)!.id;
  tokens.push(backend.context.anonKey);
  for (const email of people)
    tokens.push(await signToken(backend.context.secret, { role: 'authenticated', sub: loginOf(email) }));

  // Each lookup gives null when the sample has no such row. The left join keeps the company's row
  // even without an attachment, so that a gap shows up as a null field and not as an empty result.
  const found = await db.query<{ known: typeof known; customers: string[] }>(`
    select jsonb_build_object(
      'tenantId', t.id, 'tenant_id', t.id,
      'cliente_id', (select id from clientes where tenant_id = t.id and status = 'ativo' order by codigo limit 1),
      'chamado_id', (select id from chamados_operacionais where tenant_id = t.id limit 1),
      'company_id', crm.id,
      'conversation_id', (select id from crm_conversations where company_id = crm.id limit 1),
      'campaign_send_id', (select id from crm_campaign_sends where company_id = crm.id limit 1),
      'api_source_id', (select id from api_data_sources where tenant_id = t.id limit 1),
      'prospect', (select id from clientes_prospeccao p where tenant_id = t.id and status = 'aprovado' limit 1),
      'job_id', gen_random_uuid(),
      'attachment_id', a.id, 'expense_id', a.expense_id) as known,
      array(select id from clientes where tenant_id = t.id) as customers
    from tenants t join crm_companies crm on crm.tenant_id = t.id
    left join lateral (select a.id, a.expense_id from expense_attachments a join supervisor_expenses e on e.id = a.expense_id
      where e.tenant_id = t.id limit 1) a on true
    where t.slug = 'serra-azul'`);
  ({ known, customers } = found.rows[0]!);
  // A missing id would make functions refuse for the wrong reason and look like a matching right,
  // so setup stops here and names the empty fields.
  expect(Object.entries(known).filter(([, id]) => id === null)).toEqual([]);
  // The job_id was made up in the query above; only this insert gives it a row in the queue, tied
  // to the company's own source.
  await db.query(
    `insert into sync_queue (id, tenant_id, source_type, source_id, source_name)
     select $1, tenant_id, 'api', id, nome from api_data_sources where id = $2`,
    [known.job_id, known.api_source_id],
  );
  known.userId = loginOf('vendedor@exemplo.com.br');
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await db?.close();
});

/**
 * The apikey header is the public key for every caller; only the bearer token tells them apart.
 * Without a body no content type is sent.
 */
const ask = (token: string, path: string, method: string, body?: BodyInit, type = 'application/json') =>
  backend.fetch(
    new Request(`${url}${path}`, {
      method,
      body,
      headers: {
        apikey: backend.context.anonKey,
        authorization: `Bearer ${token}`,
        ...(body && { 'content-type': type }),
      },
    }),
  );

/** Some functions tell a refusal in words only. */
const REFUSED = /Empresa não encontrada|Entre novamente|não está mais na fila|"results":\[\]|"valid":false/;

test('each function serves whom the matrix names, and tells nobody else of the company', async () => {
  const found: { [name: string]: string } = {};
  // Takes names with a single dot, so lookup.ts would pass while lookup.test.ts and plain folders
  // are left out.
  for (const file of readdirSync(functionsFolder).filter((name) => /^[^.]+\.ts$/.test(name))) {
    const { isOpen, isStandIn } = await import(/* @vite-ignore */ `${functionsFolder}/${file}`);
    // An outside service that only runs here.
    if (isOpen && isStandIn) continue;
    const name = file.replace('.ts', '');
    // One body serves all functions, each of which takes the fields it knows. The email carries
    // the function's name, so that an account made by one does not stand in the way of the next.
    const body = JSON.stringify({
      ...known,
      clienteId: known.cliente_id,
      prospeccao_ids: [known.prospect],
      nome: 'Nome',
      email: `${name}@exemplo.com.br`,
      newPassword: 'segredo-1',
      content: 'Oi',
      messages: [{ role: 'user', content: 'Oi' }],
    });
    const letters: string[] = [];
    for (const [place, token] of tokens.entries()) {
      const answer = await ask(token, `/functions/v1/${name}`, 'POST', body);
      const text = await answer.text();
      // A crash must not pass for a refusal, so it fails at once, with the function's name and
      // answer in the message.
      expect(answer.status, `${name}: ${text}`).toBeLessThan(500);
      // A plus means not refused, which is less than success: a 400 for a poor body still counts
      // as plus, unless its text matches REFUSED. The string '----+++' would let in only the last
      // three callers.
      letters.push([401, 403, 404, 405, 429].includes(answer.status) || REFUSED.test(text) ? '-' : '+');
      // The visitor, the unapproved login and the other company's admin may not see any customer's
      // id. The one sent in the body is left out, as an answer may just echo it.
      if (place < 3)
        expect(customers.filter((id) => id !== known.cliente_id && text.includes(id))).toEqual([]);
    }
    found[name] = letters.join('');
  }
  // Compares the names as well, so a new function fails here until the matrix has a line for it.
  expect(found).toEqual(functionRights);
}, 120_000);

test('nobody without a login looks up one customer after the other', async () => {
  // Attempts from the test before would count against the limit and lower the number that gets
  // through.
  await db.exec('delete from private.busca_tentativas');
  const { rows } = await db.query<{ codigo: string }>(
    `select codigo from clientes where tenant_id = $1 order by codigo limit 20`,
    [known.tenantId],
  );
  // All 20 lookups start together, so the limit of 15 has to hold for simultaneous requests too.
  // The sample needs more than 15 customers for this to show anything.
  const found = await Promise.all(
    rows.map(
      async ({ codigo: query }) =>
        (await ask(tokens[0]!, '/functions/v1/lookup-cliente-b2b', 'POST', JSON.stringify({ query }))).ok,
    ),
  );
  expect(found.filter(Boolean)).toHaveLength(15);
});

test('what is no JSON, or no id, is refused as such', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const admin = tokens.at(-1)!;
  // Postgres text cannot hold a zero character and no uuid looks like this, so the value fails
  // wherever it reaches a query unchecked. The admin sends it, so that missing rights do not end
  // the call earlier.
  const nonsense = Object.fromEntries(Object.keys(known).map((field) => [field, 'a\0b']));
  for (const name of Object.keys(functionRights))
    for (const body of ['null', JSON.stringify(nonsense)]) {
      const { status } = await ask(admin, `/functions/v1/${name}`, 'POST', body);
      expect(status, `${name} ${body}`).toBeLessThan(500);
    }
}, 60_000);

test('each bucket is read and written by whom the matrix names', async () => {
  // Folders for buckets whose paths do not begin with the tenant's id. The empty string is a real
  // entry, meaning the top of the bucket, which is why the lookup below uses ?? and not ||.
  const folders: { [bucket: string]: string } = {
    'crm-chat-attachments': `${known.conversation_id}/`,
    'produtos-imagens': '',
    'supervisor-files': `${known.expense_id}/`,
    vitrines: `vitrines/${(await db.query<{ id: string }>(`select id from vitrines order by created_at limit 1`)).rows[0]?.id}/`,
  };
  const { rows: buckets } = await db.query<{ id: string }>('select id from storage.buckets');
  // The eight bytes with which every PNG begins. With latin1 each character becomes one byte;
  // UTF-8 would turn \x89 into two.
  const png = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1');
  const found: { [bucket: string]: string } = {};
  for (const { id } of buckets) {
    const path = (name: string) =>
      `/storage/v1/object/${id}/${folders[id] ?? `${known.tenantId}/`}${name}.png`;
    const upload = (token: string, name: string) => ask(token, path(name), 'POST', png, 'image/png');
    expect((await upload(backend.context.serviceRoleKey, 'a')).status).toBe(200);
    const letters: string[] = [];
    // Everyone reads and deletes the same file a but writes a name of his own, so an earlier
    // caller's upload cannot get in the way. Reading comes before deleting, since a successful
    // delete takes the file away.
    for (const [place, token] of tokens.entries()) {
      const isRead = (await ask(token, path('a'), 'GET')).ok;
      const isWritten = (await upload(token, `b${place}`)).ok;
      // Deleting takes paths inside the bucket, so the route and the bucket's name are cut off.
      const prefixes = [path('a').replace(`/storage/v1/object/${id}/`, '')];
      const removed = await ask(token, `/storage/v1/object/${id}`, 'DELETE', JSON.stringify({ prefixes }));
      // An ok answer with an empty list means that nothing was removed, so the status alone would
      // report a right that is not there.
      const isDeleted = removed.ok && (await removed.json()).length > 0;
      // Put back with the service key, or the next caller would find nothing to read or delete.
      if (isDeleted) await upload(backend.context.serviceRoleKey, 'a');
      letters.push(`${isRead ? 'r' : '-'}${isWritten ? 'w' : '-'}${isDeleted ? 'd' : '-'}`);
    }
    found[id] = letters.join(' ');
  }
  expect(found).toEqual(bucketRights);
});

test('an upload may be repeated, until what it shows was decided or the link has long been sent', async () => {
  const leader = tokens[people.indexOf('lider@exemplo.com.br') + 1]!;
  const { rows } = await db.query<{ id: string }>(`
    select e.id from supervisor_expenses e join vendedores v on v.id = e.supervisor_id join auth.users u on u.id = v.user_id
    where u.email = 'lider@exemplo.com.br' limit 1`);
  const expense = rows[0]!.id;
  // The sample's expense may already be decided, and then even the first upload could fail.
  await db.query(`update supervisor_expenses set status = 'draft' where id = $1`, [expense]);
  const png = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1');
  // Each pair holds a path and the statement that closes it: approval for the receipt, an age of
  // two hours for the PDF. The same replacement has to succeed before the statement and fail after
  // it, which shows that the statement made the difference.
  for (const [path, isSettled] of [
    [
      `supervisor-files/${expense}/nota.png`,
      `update supervisor_expenses set status = 'approved' where id = '${expense}'`,
    ],
    [
      `pedidos-pdf/${known.tenantId}/1001-1.pdf`,
      `update storage.objects set created_at = now() - interval '2 hours' where name like '%/1001-1.pdf'`,
    ],
  ] as const) {
    const replace = () => ask(leader, `/storage/v1/object/${path}`, 'PUT', png, 'image/png');
    expect((await ask(leader, `/storage/v1/object/${path}`, 'POST', png, 'image/png')).ok, path).toBe(true);
    expect((await replace()).ok, path).toBe(true);
    await db.exec(isSettled);
    expect((await replace()).ok, path).toBe(false);
  }
});
