/*
 * Runs the sign-in, joining, hierarchy and settings calls against one test backend that the whole
 * run shares. `beforeEach` brings the line up and signs the administrator in, so a test about
 * somebody else changes the session itself. Lost answers and refusals come from switching
 * `company.network.isUp` or replacing the global `fetch`; results are checked in the return values
 * and often in the tables too. Rows stay from one test to the next, and some tests build on them,
 * so the order matters.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { asVendedorId, newId, type VendedorId } from '@/shared/ids';
import { authErrorText } from '../rules/authErrors';
import { signIn, signUp } from './authCalls';
import { lookupCliente } from './clienteLookup';
import { saveEmpresaConfig } from './companySettings';
import { fetchTeamIds } from './hierarchy';
import { linkSuperior, moveVendedor } from './hierarchyWrites';
import { joinPendingCompany, pendingJoin } from './joining';
import { fetchSellerScope } from './sellerScope';

let company: Awaited<ReturnType<typeof openTestBackend>>;
/**
 * Backs the stubbed `sessionStorage`. Tests put pending keys in directly and look here for what
 * joining has removed. Nothing empties it between tests, so a check for size 0 also needs the
 * earlier tests to have left no key.
 */
const stored = new Map<string, string>();

beforeAll(async () => {
  vi.stubGlobal('sessionStorage', {
    // A missing key has to read as null, as in a browser; the map alone would give undefined.
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
  company = await openTestBackend();
  await company.addMember('admin@exemplo.com.br', { isAdmin: true });
});
afterAll(() => company.close());
beforeEach(async () => {
  // Comes before the sign-in, which needs the line. The test about the unreadable team ends with
  // it down, and so would one that fails halfway.
  company.network.isUp = true;
  const { error } = await supabase.auth.signInWithPassword({
    email: 'admin@exemplo.com.br',
    password: company.password,
  });
  expect(error).toBeNull();
});

/**
 * Inserts by SQL, past the app's own writes. `$2` fills both `codigo` and `nome`, so the name is
 * also the code.
 */
async function addVendedor(nome: string, cargo: string): Promise<VendedorId> {
  const { rows } = await company.db.query<{ id: string }>(
    'insert into vendedores (tenant_id, codigo, nome, cargo) values ($1, $2, $2, $3) returning id',
    [company.tenantId, nome, cargo],
  );
  return asVendedorId(rows[0]!.id);
}

test('a team follows its links, a move never leaves a person without superior, and circles are refused', async () => {
  const [ana, bia, caio] = [
    await addVendedor('Ana', 'gerente'),
    await addVendedor('Bia', 'coordenador'),
    await addVendedor('Caio', 'vendedor'),
  ];
  await linkSuperior({ vendedorId: bia, superiorId: ana });
  await linkSuperior({ vendedorId: caio, superiorId: bia, tipoVinculo: 'projeto' });
  // The own id comes first, then the levels below: Bia directly, Caio through Bia.
  expect(await fetchTeamIds({ id: ana, cargo: 'gerente' })).toEqual([ana, bia, caio]);

  // Caio answers to Bia and Bia to Ana, so Ana under Caio would close the circle.
  await expect(linkSuperior({ vendedorId: ana, superiorId: caio })).rejects.toThrow(
    'já responde a este vendedor',
  );

  await moveVendedor({ vendedorId: caio, novoSuperiorId: ana, superioresAtuais: [bia] });
  // Asks for Bia, not for Ana again: team answers stay fresh for ten seconds per superior, and
  // Ana's was read before the move.
  expect(await fetchTeamIds({ id: bia, cargo: 'coordenador' })).toEqual([bia]);

  // Back under the former superior: the old link returns as the kind that it was.
  await moveVendedor({ vendedorId: caio, novoSuperiorId: bia, superioresAtuais: [ana] });
  // False sorts before true, so the ended link to Ana is the first row. Exactly two rows show that
  // the return to Bia revived the old row instead of adding a third.
  const links = await company.db.query(
    'select superior_id, tipo_vinculo, ativo from hierarquia_comercial where vendedor_id = $1 order by ativo',
    [caio],
  );
  expect(links.rows).toEqual([
    { superior_id: ana, tipo_vinculo: 'direto', ativo: false },
    { superior_id: bia, tipo_vinculo: 'projeto', ativo: true },
  ]);
});

test('a leader whose team cannot be read is told so, and gets nothing of half a team', async () => {
  const dora = { isAdmin: false, me: { id: await addVendedor('Dora', 'gerente'), cargo: 'gerente' } };
  company.network.isUp = false;
  await expect(fetchSellerScope(dora)).rejects.toThrow();
  // The line is still down here, so neither of these two answers may depend on reading a team.
  expect(await fetchSellerScope({ ...dora, isAdmin: true })).toBeNull();
  expect(await fetchSellerScope({ isAdmin: false, me: null })).toEqual([]);
});

test('company settings stay one row, also when looking for it fails once', async () => {
  await saveEmpresaConfig(company.tenantId, { nome_fantasia: 'Serra Azul' });
  company.network.isUp = false;
  await expect(saveEmpresaConfig(company.tenantId, { cidade: 'Campinas' })).rejects.toThrow();
  company.network.isUp = true;
  // Sends only `cidade` and the tenant. The row is matched by `tenant_id`, so the name from the
  // first save has to survive.
  await saveEmpresaConfig(company.tenantId, { cidade: 'Campinas' });
  const { rows } = await company.db.query('select nome_fantasia, cidade from empresa_configuracoes');
  expect(rows).toEqual([{ nome_fantasia: 'Serra Azul', cidade: 'Campinas' }]);
});

test('a new salesperson still joins the company when the first try got no answer', async () => {
  const { data } = await supabase.auth.signUp({ email: 'novo@exemplo.com.br', password: company.password });
  const userId = data.user!.id;
  stored.set(pendingJoin.companyCode, 'distribuidora');

  company.network.isUp = false;
  expect(await joinPendingCompany(userId)).toEqual({ joined: false });
  // The code must outlive the failed try, because the next one reads it from here.
  expect(stored.has(pendingJoin.companyCode)).toBe(true);

  company.network.isUp = true;
  // The page may start the steps twice at once; the company must be asked only once.
  const [first, second] = [joinPendingCompany(userId), joinPendingCompany(userId)];
  // `toBe` compares the promises themselves, so the second call must hand out the very promise of
  // the first, not an equal result.
  expect(first).toBe(second);
  expect(await first).toEqual({ joined: true });
  expect(stored.size).toBe(0);
  const { rows } = await company.db.query('select tenant_id from tenant_members where user_id = $1', [
    userId,
  ]);
  expect(rows).toEqual([{ tenant_id: company.tenantId }]);
});

test('a request for the portal whose answer was lost is filed once', async () => {
  const userId = await company.addMember('comprador@exemplo.com.br');
  await supabase.auth.signInWithPassword({ email: 'comprador@exemplo.com.br', password: company.password });
  const { rows } = await company.db.query<{ id: string }>(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, 'C0002', 'Padaria Sol') returning id`,
    [company.tenantId],
  );
  stored.set(pendingJoin.b2bCliente, rows[0]!.id);

  const send = fetch;
  // The request does reach the backend and only its answer is dropped. The caller can't tell this
  // from a request that never arrived, so it has to try again.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    await send(...request);
    throw new TypeError('Failed to fetch');
  });
  await joinPendingCompany(userId);
  expect(stored.has(pendingJoin.b2bCliente)).toBe(true);

  // Put back by hand, since `vi.unstubAllGlobals` would remove the `sessionStorage` stub as well.
  vi.stubGlobal('fetch', send);
  await joinPendingCompany(userId);
  expect(stored.has(pendingJoin.b2bCliente)).toBe(false);
  const requests = await company.db.query('select status from solicitacoes_b2b where user_id = $1', [userId]);
  expect(requests.rows).toEqual([{ status: 'pendente' }]);
});

test('a buyer joins the company only once the request for the portal is filed', async () => {
  const { data } = await supabase.auth.signUp({
    email: 'mercado@exemplo.com.br',
    password: company.password,
  });
  const userId = data.user!.id;
  // Any customer will do; the one inserted by the test before this makes sure there is one.
  const { rows } = await company.db.query<{ id: string }>('select id from clientes limit 1');
  stored.set(pendingJoin.companyCode, 'distribuidora');
  stored.set(pendingJoin.b2bCliente, rows[0]!.id);
  const membership = async () =>
    (await company.db.query('select id from tenant_members where user_id = $1', [userId])).rows.length;

  const send = fetch;
  // Only the portal request is refused. Everything else goes through, so a membership count of 0
  // afterwards means that joining was held back, not that it failed too.
  vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) =>
    String(request[0]).includes('solicitacoes_b2b')
      ? Promise.resolve(Response.json({ message: 'falha' }, { status: 400 }))
      : send(...request),
  );
  expect(await joinPendingCompany(userId)).toEqual({ joined: false });
  expect(await membership()).toBe(0);

  vi.stubGlobal('fetch', send);
  expect(await joinPendingCompany(userId)).toEqual({ joined: true });
  expect(await membership()).toBe(1);
  expect(stored.size).toBe(0);
});

// Case and punctuation don't matter, but the value must be whole: `c0001` finds `C0001`, and
// `12.345.678/0001-95` finds the stored `12345678000195`, while its first eight digits find
// nobody.
test.each([
  ['c0001', true],
  ['12.345.678/0001-95', true],
  ['12.345.678', false],
  ["' or true --", false],
])('somebody without a login who types %s finds the customer: %s', async (query, found) => {
  // Runs again for each case on the same database, hence `on conflict do nothing`.
  await company.db.query(
    `insert into clientes (tenant_id, codigo, razao_social, cnpj_cpf)
     values ($1, 'C0001', 'Mercado Boa Vista Ltda', '12345678000195') on conflict do nothing`,
    [company.tenantId],
  );
  // Drops the administrator's session from `beforeEach`, so that the lookup is made without a
  // login.
  await supabase.auth.signOut();
  const { data } = await supabase.functions.invoke('lookup-cliente-b2b', { body: { query } });
  expect(data.found).toBe(found);
});

test('a customer whom two companies know is that of the company whose code was typed', async () => {
  // One statement creates a second company and gives it a customer with the code `C0001`, which
  // the first company already uses since the cases above.
  const { rows } = await company.db.query<{ id: string }>(
    `with other as (insert into tenants (name, slug) values ('Vizinha', 'vizinha') returning id)
     insert into clientes (tenant_id, codigo, razao_social) select id, 'C0001', 'Outra Loja' from other returning id`,
  );
  expect((await lookupCliente('C0001', 'Vizinha'))?.id).toBe(rows[0]?.id);
  expect((await lookupCliente('C0001', ''))?.razao_social).toBe('Mercado Boa Vista Ltda');
});

test('a person whose sign-up was answered to nobody is let in by the next try', async () => {
  // `signUp` builds its redirect address from `window.location.origin`.
  vi.stubGlobal('window', { location: { origin: 'http://app' } });
  const send = fetch;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    await send(...request);
    throw new TypeError('Failed to fetch');
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const register = () => signUp('perdida@exemplo.com.br', company.password, 'Perdida');
  // The account is created but the answer is lost, so `signUp` remembers the address. The second
  // call is told that it is taken, signs in with the same password and forgets the address. The
  // third finds nothing remembered, and the refusal stands.
  expect((await register()).error).not.toBeNull();
  vi.stubGlobal('fetch', send);
  expect(await register()).toEqual({ error: null });
  expect((await register()).error?.message).toBe('User already registered');
});

test('where e-mails are confirmed a taken address is told, but who has signed up here gets in once confirmed', async () => {
  vi.stubGlobal('window', { location: { origin: 'http://app' } });
  const email = 'ana@exemplo.com.br';
  await company.addMember(email);
  const send = fetch;
  // Answers the sign-up itself, with the given identities; called without any, it sends an empty
  // list, which `signUp` takes for a taken address. Other requests pass, so the sign-in that may
  // follow is a real one.
  const register = async (...identities: object[]) => {
    vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) =>
      String(request[0]).includes('/signup')
        ? Promise.resolve(Response.json({ id: newId(), email, identities }))
        : send(...request),
    );
    const { error } = await signUp(email, company.password, 'Ana');
    vi.stubGlobal('fetch', send);
    return error?.message;
  };
  // Nothing is remembered yet, so the taken address is told. The next call gets an identity but no
  // session, which leaves the sign-up open; the third, taken again, therefore signs in and closes
  // it; the fourth is refused like the first.
  expect(await register()).toBe('User already registered');
  expect(await register({ provider: 'email' })).toBeUndefined();
  expect(await register()).toBeUndefined();
  expect(await register()).toBe('User already registered');
});

/**
 * Pairs the status with a body in the shape of the auth server's errors. `as const` keeps it a
 * tuple, so the test can take status and body apart.
 */
const refusal = (error_code: string, msg: string) => [422, { code: 422, error_code, msg }] as const;
test.each([
  ['a gateway without an answer', [502, 'Bad gateway'] as const, /não respondeu/],
  ['a weak password', refusal('weak_password', 'Password should be at least 10 characters.'), /^Senha curta/],
  ['an address', refusal('email_address_invalid', 'Email address "a@b.c" is invalid'), /^Este email não/],
  ['a banned login', refusal('user_banned', 'User is banned'), /bloqueado/],
])('%s is told in words for people', async (_name, [status, body], told) => {
  const send = fetch;
  vi.stubGlobal('fetch', async () => Response.json(body, { status }));
  const { error } = await signIn('a@exemplo.com.br', company.password);
  // Restored before the expectation: if that failed first, the sign-in in the next `beforeEach`
  // would still get the stubbed answer.
  vi.stubGlobal('fetch', send);
  expect(authErrorText(error!.message, true)).toMatch(told);
});
