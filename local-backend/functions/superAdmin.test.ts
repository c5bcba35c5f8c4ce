/*
 * Tests the operator's console by requests to a test backend: master password, tokens, companies,
 * members, records, imports and passes. beforeAll opens the backend with its own company and adds
 * a second one, other; many cases name a row under the wrong one of the two and expect 404. ask
 * and act send the operator's token, which beforeEach renews. The signed-in session and the data
 * are not reset between tests, so several of them clean up after themselves and the order of
 * sign-ins matters.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { anonKey, backendUrl } from '@/backend/env';
import { openTestBackend } from '@/backend/testBackend';
import { addErpConnection, moveErp, serveErp } from '../sample/erp';
import { endFormerPasses } from './shared/masterPassword';
import { workspaceActions } from './shared/workspaceActions';

/**
 * The spaces at both ends let a test show that the password is compared as it stands, untrimmed.
 */
const MASTER = ' chave com espaços ';
let backend: Awaited<ReturnType<typeof openTestBackend>>;
let token: string;
const other = randomUUID();

/**
 * A token left out means the current one, null means no token header at all: a default value steps
 * in for undefined only. Whoever is signed in to supabase is sent along.
 */
async function ask(name: string, options: { method?: string; body?: object; token?: string | null } = {}) {
  const { method = 'POST', body, token: sent = token } = options;
  const { session } = (await supabase.auth.getSession()).data;
  const answer = await fetch(`${backendUrl}/functions/v1/${name}`, {
    method,
    headers: {
      'Content-Type': 'application/json',
      ...(sent && { 'x-super-admin-token': sent }),
      ...(session && { apikey: anonKey, Authorization: `Bearer ${session.access_token}` }),
    },
    body: body && JSON.stringify(body),
  });
  return { status: answer.status, body: await answer.json() };
}
/**
 * Names the backend's own company unless told otherwise, which is how the tests reach for rows of
 * other under the wrong company.
 */
const act = (action: string, data?: object, tenant_id = backend.tenantId) =>
  ask('super-admin-workspace', { body: { action, tenant_id, data } });
const verify = async (password: string) =>
  (await supabase.functions.invoke('verify-master-password', { body: { password } })).data;
const members = async (tenantId: string) =>
  (await ask(`super-admin-users?tenant_id=${tenantId}`, { method: 'GET' })).body;

beforeAll(async () => {
  vi.stubEnv('SUPER_ADMIN_PASSWORD', MASTER);
  backend = await openTestBackend();
  await backend.db.query(`insert into tenants (id, name, slug) values ($1, 'Outra', 'outra')`, [other]);
});
beforeEach(async () => {
  // Comes before the token is fetched, because a test may have left the clock nine hours ahead.
  vi.useRealTimers();
  ({ token } = await verify(MASTER));
});
afterAll(() => backend.close());

test('only the master password opens the console, and strangers who guess close it to themselves alone', async () => {
  // Gives closed for status 429, otherwise whether the password was right. The header begins with
  // operador in each call, so if the first entry counted, all these callers would share one tally.
  const from = async (address: string, password = 'palpite') => {
    const answer = await fetch(`${backendUrl}/functions/v1/verify-master-password`, {
      method: 'POST',
      // What a caller makes up stands before what the proxy adds.
      headers: { apikey: anonKey, 'x-forwarded-for': `operador, ${address}` },
      body: JSON.stringify({ password }),
    });
    return answer.status === 429 ? 'closed' : (await answer.json()).valid;
  };
  expect(await from('operador', MASTER.trim())).toBe(false);
  expect(await from('operador', MASTER)).toBe(true);

  // Sent at once, so the limit has to hold for parallel guesses too: of ten, six are judged false
  // and the other four get no such answer. Afterwards even the right password is refused to this
  // address, while colega still gets in.
  const guesses = await Promise.all(Array.from({ length: 10 }, () => from('estranho')));
  expect(guesses.filter((answer) => answer === false)).toHaveLength(6);
  expect(await from('estranho', MASTER)).toBe('closed');
  expect(await from('colega', MASTER)).toBe(true);

  // Each address guesses once, so a limit per address would not stop them; one over all of them
  // has to, after at most 18 of the 30. From then on a new address is closed out even with the
  // right password, but operador, who got in before, is not.
  const changing = await Promise.all(Array.from({ length: 30 }, (_, place) => from(`proxy ${place}`)));
  expect(changing.filter((answer) => answer === false).length).toBeLessThanOrEqual(18);
  expect(await from('mais um', MASTER)).toBe('closed');
  expect(await from('operador', MASTER)).toBe(true);

  // Ages the tally by 16 minutes instead of waiting, after which the closed address is open again.
  await backend.db.query(`update private.console_tentativas set desde = now() - interval '16 minutes'`);
  expect(await from('estranho', MASTER)).toBe(true);
});

test('nothing answers without a token, with a forged one or after its end', async () => {
  // The actions are taken from workspaceActions itself, so one that is added later is tested here
  // without further work.
  const calls = [
    ['super-admin-tenants', 'GET'],
    ['super-admin-tenants', 'POST', { name: 'Invasora' }],
    [`super-admin-tenants?id=${other}`, 'PUT', { name: 'Invasora' }],
    [`super-admin-tenants?id=${other}`, 'DELETE'],
    [`super-admin-users?tenant_id=${other}`, 'GET'],
    ['super-admin-users', 'POST', { action: 'generate_invite', tenant_id: other, role: 'owner' }],
    ...Object.keys(workspaceActions).map((action) => [
      'super-admin-workspace',
      'POST',
      { action, tenant_id: other, data: {} },
    ]),
  ] as [string, string, object?][];
  // Only the leading digit differs from the token that was issued: the rest, correct as it is,
  // must not be enough.
  const forged = token.replace(/^\d/, '9');
  const isRefused = async (sent: string | null) => {
    for (const [name, method, body] of calls) {
      expect(await ask(name, { method, body, token: sent }), name).toMatchObject({ status: 401 });
    }
  };
  await isRefused(null);
  await isRefused(forged);
  // Only Date is faked, nine hours ahead, so the timers that requests may need go on running. The
  // token was issued before the jump.
  vi.useFakeTimers({ now: Date.now() + 9 * 60 * 60_000, toFake: ['Date'] });
  await isRefused(token);
});

test('a company is made once, with its code and what its first order needs', async () => {
  const id = randomUUID();
  const company = { id, name: 'Água & Pão São João', razao_social: 'São João' };
  expect(await ask('super-admin-tenants', { body: company })).toMatchObject({ status: 200 });
  expect(await ask('super-admin-tenants', { body: company })).toMatchObject({ status: 200 });
  // Without an id this is a new company, so three requests make two. The repeated one stored
  // nothing, which leaves the slug ending in -2 free for this one.
  await ask('super-admin-tenants', { body: { name: company.name } });
  const { body } = await ask('super-admin-tenants', { method: 'GET' });
  const made = body.filter(({ name }: { name: string }) => name === company.name);
  expect(made.map(({ slug }: { slug: string }) => slug).sort()).toEqual([
    'agua-pao-sao-joao',
    'agua-pao-sao-joao-2',
  ]);
  // create writes no branch itself: it has to follow from the settings row.
  const { rows } = await backend.db.query('select from filiais where tenant_id = $1', [id]);
  expect(rows).toHaveLength(1);
  expect(await ask(`super-admin-tenants?id=${id}`, { method: 'PUT', body: { slug: 'outra' } })).toMatchObject(
    { status: 400, body: { error: 'Já existe uma empresa com este código.' } },
  );
});

test('an invited owner administers his company until he is demoted', async () => {
  const email = 'dona@outra.com.br';
  const invitation = { action: 'generate_invite', tenant_id: other, role: 'owner' };
  const { invite_url } = (await ask('super-admin-users', { body: invitation })).body;
  await supabase.auth.signUp({ email, password: backend.password });
  await supabase.auth.signInWithPassword({ email, password: backend.password });
  // Without an Origin header the link is only a path, so backendUrl serves as its base.
  const accepted = await supabase.rpc('accept_tenant_invitation', {
    invitation_token: new URL(invite_url, backendUrl).searchParams.get('invite')!,
  });
  expect(accepted.data).toEqual({ success: true });
  const isAdmin = async () => (await supabase.rpc('is_admin')).data;
  expect(await isAdmin()).toBe(true);

  const [owner] = await members(other);
  const demotion = { member_id: owner.id, role: 'user' };
  // Named under another company, the same row is out of reach.
  expect(await act('update_user_role', demotion)).toMatchObject({ status: 404 });
  expect(await act('toggle_user_active', { ...demotion, ativo: false })).toMatchObject({ status: 404 });
  const removal = `super-admin-users?tenant_id=${backend.tenantId}&member_id=${owner.id}`;
  expect(await ask(removal, { method: 'DELETE' })).toMatchObject({ status: 404 });
  expect(await isAdmin()).toBe(true);
  // Named under its own company the demotion works, and the running session loses the admin right
  // without a new sign-in.
  expect(await act('update_user_role', demotion, other)).toMatchObject({ status: 200 });
  expect(await isAdmin()).toBe(false);
});

test('a link lets one person in, within its seven days', async () => {
  const link = async () => {
    const body = { action: 'generate_invite', tenant_id: other, role: 'user' };
    const { invite_url } = (await ask('super-admin-users', { body })).body;
    return new URL(invite_url, backendUrl).searchParams.get('invite')!;
  };
  const [used, old] = [await link(), await link()];
  // Instead of waiting, the end is moved back by the link's whole term, so that it lies in the
  // past.
  await backend.db.query(
    `update tenant_invitations set expires_at = expires_at - interval '7 days' where token = $1`,
    [old],
  );
  const accept = async (email: string, invitation_token: string) => {
    await supabase.auth.signUp({ email, password: backend.password });
    await supabase.auth.signInWithPassword({ email, password: backend.password });
    return (await supabase.rpc('accept_tenant_invitation', { invitation_token })).data;
  };
  expect(await accept('primeira@outra.com.br', used)).toEqual({ success: true });
  expect(await accept('segunda@outra.com.br', used)).toEqual({ error: 'Este convite já foi utilizado' });
  expect(await accept('segunda@outra.com.br', old)).toEqual({ error: 'Este convite expirou' });
});

const register = (email: string) =>
  ask('super-admin-users', {
    body: { tenant_id: other, role: 'user', nome: 'Ana', email, password: 'outra12345' },
  });
/**
 * Leaves that person signed in when it succeeds, and the rpc calls after it rely on this.
 */
const canSignIn = async (email: string, password: string) =>
  (await supabase.auth.signInWithPassword({ email, password })).error === null;

test('who has left a company is registered in another, and sells there', async () => {
  const { db, tenantId } = backend;
  const email = 'saiu@exemplo.com.br';
  // The membership is deleted first and the old salesperson link set afterwards, so that it is
  // left to the registration to undo that link.
  const left = await backend.addMember(email, { isAdmin: true });
  await db.query('delete from tenant_members where user_id = $1', [left]);
  await db.query(
    `insert into vendedores (tenant_id, codigo, nome, email, user_id)
     values ($1, '1', 'Ana', null, $3), ($2, '1', 'Ana', $4, null)`,
    [tenantId, other, left, email],
  );
  expect(await register(' Saiu@Exemplo.com.br ')).toMatchObject({ status: 200 });
  expect(await canSignIn(email, 'outra12345')).toBe(true);
  expect((await supabase.rpc('current_tenant_id')).data).toBe(other);
  expect((await supabase.rpc('is_admin')).data).toBe(false);
  // The old company's salesperson has lost the login, and the one in other, entered with the same
  // email, has received it.
  const { rows } = await db.query(
    'select tenant_id, p.nome from vendedores v join profiles p on p.id = user_id where p.id = $1',
    [left],
  );
  expect(rows).toEqual([{ tenant_id: other, nome: 'Ana' }]);
  await db.query('delete from tenant_members where user_id = $1', [left]);
});

/**
 * Only the start of a statement: it makes a customer, whose id the buyer and the applicant then
 * take.
 */
const asCustomer = `with customer as (
  insert into clientes (tenant_id, codigo, razao_social) values ($1, gen_random_uuid(), 'Bar') returning id)`;
// Each row holds one tie that is enough to keep a login from being registered anew. All the
// statements mention $1 and $2, since both values are passed to each; that is why former-buyer and
// signing-up read from tenants.
test.each([
  ['member', 'insert into tenant_members (tenant_id, user_id) values ($1, $2)'],
  ['switched-off', 'insert into tenant_members (tenant_id, user_id, ativo) values ($1, $2, false)'],
  [
    'buyer',
    `${asCustomer} insert into clientes_usuarios (tenant_id, user_id, cliente_id, ativo) select $1, $2, id, false from customer`,
  ],
  [
    'applicant',
    `${asCustomer} insert into solicitacoes_b2b (tenant_id, user_id, cliente_id) select $1, $2, id from customer`,
  ],
  ['former-buyer', `insert into user_roles (user_id, role) select $2, 'cliente' from tenants where id = $1`],
  ['signing-up', 'update profiles set aprovado = false from tenants t where t.id = $1 and profiles.id = $2'],
  [
    'operator',
    `insert into private.passes_empresa (hash, user_id, tenant_id, valido_ate) values ('x', $2, $1, now() + interval '1 hour')`,
  ],
])('the login of a %s is never taken over', async (who, tie) => {
  const email = `${who}@exemplo.com.br`;
  const id = await backend.addMember(email);
  // The membership that addMember gave goes first, so that the tie inserted next is what decides.
  await backend.db.query('delete from tenant_members where user_id = $1', [id]);
  await backend.db.query(tie, [backend.tenantId, id]);
  expect(await register(email.toUpperCase())).not.toMatchObject({ status: 200 });
  expect(await canSignIn(email, backend.password)).toBe(true);
  await backend.db.query('delete from auth.users where id = $1', [id]);
});

test('whoever was switched off gets in again by his administrator or by a new invitation', async () => {
  const [email, boss] = ['volta@exemplo.com.br', 'chefe@exemplo.com.br'];
  const userId = await backend.addMember(email);
  await backend.addMember(boss, { isAdmin: true });
  // Signs in as the person asked about and leaves him signed in; the calls below depend on who was
  // asked last.
  const companyOf = async (person: string) => {
    await supabase.auth.signInWithPassword({ email: person, password: backend.password });
    return (await supabase.rpc('current_tenant_id')).data;
  };
  // The login itself goes on working: the person signs in, but belongs to no company and reads his
  // profile as inactive.
  const switchOff = async () => {
    const own = (await members(backend.tenantId)).find(
      ({ profile }: { profile: { email: string } }) => profile.email === email,
    );
    await act('toggle_user_active', { member_id: own.id, ativo: false });
    expect(await companyOf(email)).toBeNull();
    expect((await supabase.from('profiles').select('ativo').eq('id', userId)).data).toEqual([
      { ativo: false },
    ]);
  };
  await switchOff();
  expect(await companyOf(boss)).toBe(backend.tenantId);
  // Runs as boss, whom the line before signed in, so it is the administrator's right that is
  // tested.
  await supabase.from('profiles').update({ ativo: true }).eq('id', userId);
  expect(await companyOf(email)).toBe(backend.tenantId);

  await switchOff();
  const invitation = { action: 'generate_invite', tenant_id: other, role: 'user' };
  const { invite_url } = (await ask('super-admin-users', { body: invitation })).body;
  // switchOff has left the switched-off person signed in, so he accepts the invitation himself.
  await supabase.rpc('accept_tenant_invitation', {
    invitation_token: new URL(invite_url, backendUrl).searchParams.get('invite')!,
  });
  expect(await companyOf(email)).toBe(other);
  await backend.db.query('delete from tenant_members where user_id = $1', [userId]);
});

test.each([
  ['external_db', 'external_db', { nome: 'ERP', host: 'erp', database_name: 'erp', username: 'leitor' }],
  ['custom_sql', 'custom_sqls', { name: 'Clientes', sql: 'select 1' }],
  ['api_source', 'api_sources', { nome: 'API', url: 'https://api.exemplo.com.br' }],
  ['webhook', 'webhooks', { nome: 'Pedidos' }],
])('a record of kind %s is made once, and only under its own company changed', async (one, all, record) => {
  const id = randomUUID();
  // Sending is_new with the same id twice must neither fail nor double the record: the list of
  // other further down holds just one.
  for (const _ of [1, 2]) {
    const sent = await act(`save_${one}`, { id, is_new: true, ...record }, other);
    expect(sent).toMatchObject({ status: 200 });
  }
  // Under the first company neither changing nor deleting finds the record, and the list of other
  // then still shows its old values.
  for (const action of ['save', 'delete']) {
    const changed = Object.fromEntries(Object.keys(record).map((name) => [name, 'de outra']));
    expect(await act(`${action}_${one}`, { id, ...changed })).toMatchObject({ status: 404 });
  }
  expect((await act(`list_${all}`)).body).toEqual([]);
  expect((await act(`list_${all}`, undefined, other)).body).toMatchObject([{ id, ...record }]);
  expect(await act(`delete_${one}`, { id }, other)).toMatchObject({ status: 200 });

  // Whoever sends no id leaves it to the server.
  await act(`save_${one}`, record, other);
  const { body } = await act(`list_${all}`, undefined, other);
  expect(body).toMatchObject([record]);
  await act(`delete_${one}`, { id: (body as { id: string }[])[0]!.id }, other);
});

test('mappings, tables and schedules are those of the company that is named', async () => {
  const mapping = (source_table: string) => ({
    table_name: 'clientes',
    source_table,
    field_mappings: { codigo: 'cod' },
  });
  await act('save_sync_mapping', mapping('cad_clientes'), other);
  await act('save_sync_custom_table', { table_key: 'boletos', table_label: 'Boletos' }, other);
  await backend.db.query('insert into sync_schedule_config (tenant_id, enabled) values ($1, true)', [other]);
  const lists = ['list_sync_mappings', 'list_sync_custom_tables', 'list_sync_schedule'];
  // The answers keep the order of lists, whichever arrives first, so before can be taken apart by
  // place.
  const read = (tenantId: typeof other) =>
    Promise.all(lists.map(async (action) => (await act(action, undefined, tenantId)).body));
  const before = await read(other);
  expect(before).toMatchObject([
    [{ table_name: 'clientes' }],
    [{ table_key: 'boletos' }],
    [{ enabled: true }],
  ]);
  const [[{ id }], , [schedule]] = before;

  expect(await act('delete_sync_mapping', { id })).toMatchObject({ status: 404 });
  expect(await act('save_sync_schedule', { id: schedule.id, enabled: false })).toMatchObject({ status: 404 });
  // The same key under the first company must not remove the table of other; the comparison with
  // before shows it.
  await act('delete_sync_custom_table', { table_key: 'boletos' });
  // The request's id and company decide nothing: it becomes a mapping of the company's own.
  await act('save_sync_mapping', { ...mapping('roubada'), id, tenant_id: other });
  expect(await read(other)).toEqual(before);
  const [[own]] = await read(backend.tenantId);
  expect(await act('delete_sync_mapping', { id: own.id })).toMatchObject({ status: 200 });
});

test('an import follows the stored mapping, and tells when nothing came', async () => {
  const { db, tenantId } = backend;
  const erp = await serveErp();
  await addErpConnection(db, tenantId);
  await moveErp(db, erp.port);
  await backend.addMember('dono@exemplo.com.br', { isAdmin: true });
  const mapping = { table_name: 'tipos_cliente', source_table: 'cad_tipos_cliente', upsert_key: 'codigo' };
  // fieldMappings is empty, so the columns have to come from a stored mapping: the same request
  // fails before one is saved and succeeds after.
  const sync = { tables: ['tipos_cliente'], fieldMappings: {} };
  expect((await act('trigger_sync', sync)).body.error).toMatch('Configure o mapeamento');
  await act('save_sync_mapping', {
    ...mapping,
    field_mappings: { codigo: 'codigo', descricao: 'descricao' },
  });
  expect((await act('trigger_sync', sync)).body).toMatchObject({ results: [{ errors: [] }] });
  // An import that brought nothing could also report no errors, so the rows themselves are
  // counted.
  const { rows } = await db.query('select from tipos_cliente where tenant_id = $1', [tenantId]);
  expect(rows.length).toBeGreaterThan(0);
  expect((await act('list_sync_logs')).body).toMatchObject([
    { status: 'success', target_table: 'tipos_cliente' },
  ]);
  expect((await act('execute_custom_sql', { sql: 'delete from cad_tipos_cliente' })).status).toBe(400);
  await erp.close();
});

test('what an operator reads and writes belongs to the company that he has entered', async () => {
  await backend.addMember('operador@plataforma.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({
    email: 'operador@plataforma.com.br',
    password: backend.password,
  });
  let { pass } = (await act('enter_company', undefined, other)).body;
  // Both calls carry the given pass and run as whoever is signed in at that moment.
  const within = (sent: string) => ({
    add: (codigo: string) =>
      supabase
        .from('grupos_produtos')
        .insert({ codigo, nome: codigo } as never)
        .setHeader('x-company-pass', sent),
    read: () =>
      supabase.from('grupos_produtos').select('codigo, tenant_id').setHeader('x-company-pass', sent),
  });
  expect((await within(pass).add('A')).error).toBeNull();
  // The insert named no company: the pass put the row into other. Without the pass the same person
  // finds nothing in his own.
  expect((await within(pass).read()).data).toEqual([{ codigo: 'A', tenant_id: other }]);
  expect((await supabase.from('grupos_produtos').select('codigo')).data).toEqual([]);

  await backend.addMember('colega@plataforma.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'colega@plataforma.com.br', password: backend.password });
  // A pass holds only for the person who fetched it.
  expect((await within(pass).read()).error?.message).toMatch('terminou');
  await supabase.auth.signInWithPassword({
    email: 'operador@plataforma.com.br',
    password: backend.password,
  });
  // A second pass of the same operator: leaving with it ends that one, and the first goes on
  // working.
  const left = (await act('enter_company', undefined, other)).body.pass;
  await supabase.rpc('leave_entered_company').setHeader('x-company-pass', left);
  expect((await within(left).read()).error?.message).toMatch('terminou');
  expect((await within(pass).read()).data).toHaveLength(1);
  // A restart ends no pass, one with another master password ends all.
  await endFormerPasses(backend.db, backend.serviceRoleKey);
  expect((await within(pass).read()).data).toHaveLength(1);
  const { pass: former } = (await act('enter_company', undefined, other)).body;
  // The password is changed only while endFormerPasses runs and then put back, or the next
  // beforeEach would get no token; former stays ended all the same.
  vi.stubEnv('SUPER_ADMIN_PASSWORD', 'outra');
  await endFormerPasses(backend.db, backend.serviceRoleKey);
  vi.stubEnv('SUPER_ADMIN_PASSWORD', MASTER);
  expect((await within(former).read()).error?.message).toMatch('terminou');

  ({ pass } = (await act('enter_company', undefined, other)).body);
  await backend.db.query(`update private.passes_empresa set valido_ate = now() - interval '1 second'`);
  // A pass past its end and one that never existed are refused alike, for reading and for writing.
  for (const sent of [pass, 'inventado']) {
    expect((await within(sent).read()).error?.message).toMatch('terminou');
    expect((await within(sent).add('B')).error?.message).toMatch('terminou');
  }
});
