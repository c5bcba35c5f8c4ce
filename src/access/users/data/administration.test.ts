/*
 * Tests how logins are managed against a test backend with a real SQL database: who may do it, and
 * what approvals, invitations, portal requests and roles lead to. The tests share one company and
 * one supabase client, so each signs in as the person it needs, and rows written by one test are
 * still there for the next. Preparation and checks often go straight to the database through row
 * and company.db, while the action under test goes through the app's functions or the client.
 * Since data piles up, e-mail addresses and codes must not collide between tests, and the order of
 * the tests matters.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { fetchDadosSensiveis } from '@/access/people/data/dadosSensiveis';
import { linkLogin } from '@/access/people/data/loginLink';
import { documentFields, emptyVendedorForm, vendedorRecordOf } from '@/access/people/rules/vendedorForm';
import { approveRequest, warnOfMissingTerms } from '@/access/requests/data/solicitacoesB2B';
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { asVendedorId, newId } from '@/shared/ids';
import { listenToNotices } from '@/shared/notices';
import { createLogin } from '../../../../local-backend/server/logins';
import { approveUsuario } from './usuarios';

/**
 * Opened once for the whole file and closed at its end.
 */
let company: Awaited<ReturnType<typeof openTestBackend>>;
let sellerId: string;

/**
 * Replaces the session of the shared client, so later calls run as whoever signed in last. Tests
 * that switch people have to sign the administrator in again. A failed login does not throw but
 * returns an error, which some tests look at.
 */
const signIn = (email: string, password = company.password) =>
  supabase.auth.signInWithPassword({ email, password });

/**
 * Returns the first row, or undefined when there is none, which lets a test assert that a row is
 * gone.
 */
async function row<Row>(sql: string, values: unknown[] = []): Promise<Row | undefined> {
  return (await company.db.query<Row>(sql, values)).rows[0];
}

/**
 * Makes a login without adding it to a company. Tests that need a membership insert it themselves
 * or let the code under test create it.
 */
async function addStranger(email: string): Promise<string> {
  return (await createLogin(company.db, { email, password: company.password })).id;
}

// Sets up the people that most tests start from: an administrator who is also owner of the
// company, and a plain member as the seller. The spy keeps console.info out of the test output.
beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  company = await openTestBackend();
  const adminId = await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  await company.db.query(`update tenant_members set role = 'owner' where user_id = $1`, [adminId]);
  sellerId = await company.addMember('vendedor@exemplo.com.br');
});
afterAll(() => company.close());

// Covers two limits: a plain member may call none of the functions, and an administrator may not
// reach beyond the own company.
test('only an active administrator may manage logins, and only those of the own company', async () => {
  const stranger = await addStranger('fora@exemplo.com.br');
  const shared = await company.addMember('dois@exemplo.com.br');
  const other = await row<{ id: string }>(`insert into tenants (name) values ('Outra') returning id`);
  // This login now belongs to two companies. A new password would apply in both, so the
  // administrator of one must not be able to set it.
  await company.db.query('insert into tenant_members (tenant_id, user_id) values ($1, $2)', [
    other?.id,
    shared,
  ]);
  // The bodies name real people and plausible values, so that the refusal comes from the caller's
  // rights and not from the input.
  const calls: [string, object][] = [
    ['admin-create-user', { email: 'x@exemplo.com.br', nome: 'X', password: 'exemplo123' }],
    ['admin-update-user', { userId: sellerId, nome: 'X', email: 'x@exemplo.com.br' }],
    ['admin-update-password', { userId: sellerId, newPassword: 'invadido' }],
    ['send-approval-email', { userId: sellerId }],
    ['tenant-invite', {}],
  ];

  await signIn('vendedor@exemplo.com.br');
  // The name is passed to expect as a message, so a failure tells which function let the seller
  // through.
  for (const [name, body] of calls) {
    await expect(callFunction(name, body), name).rejects.toThrow('Somente administradores ativos');
  }
  await signIn('admin@exemplo.com.br');
  const changePassword = (userId: string) =>
    callFunction('admin-update-password', { userId, newPassword: 'invadido' });
  // The two refusals differ: the first person is not in the company at all, the second is, but not
  // in this company alone.
  await expect(changePassword(stranger)).rejects.toThrow('não encontrado nesta empresa');
  await expect(changePassword(shared)).rejects.toThrow('também pertence a outra empresa');
});

test('a login made by the administrator works at once, and follows its new address and password', async () => {
  await signIn('admin@exemplo.com.br');
  const login = { email: 'nova@exemplo.com.br', nome: 'Nova Pessoa', password: 'primeira1' };
  await callFunction('admin-create-user', login);
  // The same address a second time must be refused and not overwrite the login made a moment ago.
  await expect(callFunction('admin-create-user', login)).rejects.toThrow('Já existe um usuário');
  // The profile is found by its address, which also shows that creating the login filled it in. It
  // has to be approved already, with no separate step.
  const created = await row<{ id: string; aprovado: boolean }>(
    'select id, aprovado from profiles where email = $1',
    [login.email],
  );
  expect(created?.aprovado).toBe(true);
  const userId = created?.id;
  await callFunction('admin-update-user', { userId, nome: 'Nova', email: 'outra@exemplo.com.br' });
  // The first password still works under the new address, which shows that changing the address
  // left the password alone. The session is kept to see what becomes of it later.
  const stolen = (await signIn('outra@exemplo.com.br', login.password)).data.session!;
  await signIn('admin@exemplo.com.br');
  await callFunction('admin-update-password', { userId, newPassword: 'segunda2' });
  // A new password must also end the sessions opened with the old one, or somebody already signed
  // in could go on renewing theirs.
  expect((await supabase.auth.refreshSession(stolen)).error).not.toBeNull();

  // The old pair of address and password must fail and the new pair must work. The first call
  // returns an error instead of throwing, so it can be checked in place.
  expect((await signIn(login.email, login.password)).error).not.toBeNull();
  expect((await signIn('outra@exemplo.com.br', 'segunda2')).error).toBeNull();
});

test('an invitation leads the invited person into the company with the role of the invitation', async () => {
  await signIn('admin@exemplo.com.br');
  // The address is written with a capital letter here, while the login made below has it in lower
  // case. Accepting the invitation must therefore not depend on case.
  const { inviteUrl } = await callFunction<{ inviteUrl: string }>('tenant-invite', {
    email: 'Convidada@exemplo.com.br',
    inviteRole: 'admin',
  });
  // The second argument is a base that URL needs if the answer is a relative path; with an
  // absolute address it is ignored.
  const token = new URL(inviteUrl, 'http://app').searchParams.get('invite') as string;

  // The invited person starts as a login outside the company, so the membership can come from the
  // invitation alone.
  await addStranger('convidada@exemplo.com.br');
  await signIn('convidada@exemplo.com.br');
  const { data } = await supabase.rpc('accept_tenant_invitation', { invitation_token: token });
  expect(data).toEqual({ success: true });
  // Proves the role by using it. The first test shows that this function refuses a plain member,
  // so its success means that the admin role arrived with the invitation.
  await expect(callFunction('tenant-invite', {})).resolves.toMatchObject({ success: true });
});

test('an approval stands when its e-mail fails, and says so', async () => {
  // approveUsuario logs the failed e-mail, which is expected here and would only clutter the
  // output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const waiting = await company.addMember('espera@exemplo.com.br');
  const withoutMail = await company.addMember('semcorreio@exemplo.com.br');
  await company.db.query('update profiles set aprovado = false where id = any ($1)', [
    [waiting, withoutMail],
  ]);
  // A profile without an address makes the sending fail while the approval itself has nothing
  // against it.
  await company.db.query('update profiles set email = null where id = $1', [withoutMail]);

  await signIn('admin@exemplo.com.br');
  expect(await approveUsuario(waiting)).toEqual({ isToldByEmail: true });
  expect(await approveUsuario(withoutMail)).toEqual({ isToldByEmail: false });
  // Counts both people, so the failed e-mail must not have undone the second approval.
  expect(
    await row('select count(*)::int as n from profiles where aprovado and id = any ($1)', [
      [waiting, withoutMail],
    ]),
  ).toEqual({ n: 2 });
  // The stored mail must be the one to the person who has an address.
  expect(await row('select para from private.emails_enviados')).toEqual({ para: 'espera@exemplo.com.br' });
});

test('a portal request opens the customer to its login once, and is decided only once', async () => {
  // The buyer begins with a login alone: no membership and, until the insert further down, no link
  // to the customer.
  const userId = await addStranger('padaria@exemplo.com.br');
  const cliente = await row<{ id: string }>(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, 'C1', 'Padaria') returning id`,
    [company.tenantId],
  );
  const request = await row<{ id: string }>(
    'insert into solicitacoes_b2b (user_id, cliente_id) values ($1, $2) returning id',
    [userId, cliente?.id],
  );
  // Left by an earlier attempt that failed halfway.
  await company.db.query(
    'insert into clientes_usuarios (tenant_id, user_id, cliente_id) values ($1, $2, $3)',
    [company.tenantId, userId, cliente?.id],
  );

  await signIn('admin@exemplo.com.br');
  // The link between login and customer exists already, so the approval has to cope with that row
  // instead of failing on a duplicate. A second decision on the same request must be refused.
  await approveRequest(request?.id as string);
  await expect(approveRequest(request?.id as string)).rejects.toThrow('já foi decidida');

  // Collects the notices raised from here on, so that the number of them can be checked as well as
  // the text.
  const told: unknown[] = [];
  const stop = listenToNotices((event) => told.push(event));
  // The customer was inserted without price table, payment condition or payment form, so the
  // warning has to name all three.
  await warnOfMissingTerms(request?.id as string);
  expect(JSON.stringify(told)).toContain('tabela de preço, condição de pagamento, forma de pagamento.');
  // One statement creates the three missing records and links them to the customer, using the ids
  // that the inserts return.
  await company.db.query(
    `with t as (insert into tabelas_preco (tenant_id, codigo, nome) values ($1, '1', 'Varejo') returning id),
     c as (insert into condicoes_pagamento (tenant_id, codigo, descricao) values ($1, '1', '28 dias') returning id),
     f as (insert into formas_pagamento (tenant_id, codigo, descricao) values ($1, '1', 'Boleto') returning id)
     update clientes set tabela_preco_id = t.id, condicao_pagamento_id = c.id, forma_pagamento_id = f.id
     from t, c, f where clientes.id = $2`,
    [company.tenantId, cliente?.id],
  );
  // With the terms in place the same call must stay silent. The length of 1 counts the first
  // warning, so a second notice would raise it to 2.
  await warnOfMissingTerms(request?.id as string);
  expect(told).toHaveLength(1);
  stop();

  // Signs in as the buyer, so the query runs with the buyer's rights. Exactly one customer may
  // come back, the one named in the request.
  await signIn('padaria@exemplo.com.br');
  const { data: visible } = await supabase.from('clientes').select('razao_social');
  expect(visible).toEqual([{ razao_social: 'Padaria' }]);
});

test('a login belongs to one salesperson', async () => {
  // The second value fills both codigo and nome, so a salesperson called Ana also has the code
  // Ana.
  const add = async (nome: string) => {
    const added = await row<{ id: string }>(
      'insert into vendedores (tenant_id, codigo, nome) values ($1, $2, $2) returning id',
      [company.tenantId, nome],
    );
    return { id: asVendedorId(added?.id as string), nome, codigo: nome, user_id: null };
  };
  const [ana, bia] = [await add('Ana'), await add('Bia')];
  const email = 'vendedor@exemplo.com.br';
  await signIn('admin@exemplo.com.br');
  // Linking the same pair twice must pass. The object still says user_id null the second time, so
  // the call works from a record that is out of date.
  await linkLogin({ vendedor: ana, email });
  await linkLogin({ vendedor: ana, email });
  // The login is taken by now, and the message has to name the salesperson who holds it. An
  // unknown address fails with a different message, so the two cases can be told apart.
  await expect(linkLogin({ vendedor: bia, email })).rejects.toThrow('vinculado ao vendedor "Ana"');
  await expect(linkLogin({ vendedor: bia, email: 'x@x.com' })).rejects.toThrow('Usuário não encontrado');
});

test('a new salesperson is saved from the form, and the documents are kept apart', async () => {
  await signIn('admin@exemplo.com.br');
  const form = { ...emptyVendedorForm, codigo: 'V77', nome: 'Rita', cpf: '111.444.777-35' };
  // Builds the record the way the form does, with all document fields named in the set, so the
  // number typed into the form is part of what gets written.
  const record = { ...vendedorRecordOf(form, new Set(documentFields)), user_id: newId() };
  const { data, error } = await supabase
    .from('vendedores')
    .insert(record as never)
    .select('id, cpf')
    .single();
  expect(error).toBeNull();
  // The document comes back through its own read function, while the column in vendedores is null.
  // Whoever reads that table directly does not get to see it.
  expect(await fetchDadosSensiveis(asVendedorId(data!.id))).toMatchObject({ cpf: '111.444.777-35' });
  expect(await row('select cpf from vendedores where id = $1', [data!.id])).toEqual({ cpf: null });
});

test('an administrator rules over the own company alone, whoever else a login serves', async () => {
  const other = await row<{ id: string }>(`insert into tenants (name) values ('Vizinha') returning id`);
  // Makes a login that belongs to the neighbouring company and not to the one under test.
  const addNeighbour = async (email: string) => {
    const id = await addStranger(email);
    await company.db.query('insert into tenant_members (tenant_id, user_id) values ($1, $2)', [
      other?.id,
      id,
    ]);
    return id;
  };
  // The neighbour's buyer asks this company for access as a customer. That request must not give
  // its administrator power over the person's other membership.
  const buyer = await addNeighbour('vizinho@exemplo.com.br');
  const cliente = await row<{ id: string }>(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, 'C9', 'Vizinha') returning id`,
    [company.tenantId],
  );
  await company.db.query('insert into solicitacoes_b2b (user_id, cliente_id) values ($1, $2)', [
    buyer,
    cliente?.id,
  ]);

  await signIn('admin@exemplo.com.br');
  // To let the buyer in here would also open the neighbour, who has not approved him yet.
  const refusals = await Promise.all([
    supabase.from('profiles').update({ aprovado: true }).eq('id', buyer).select('id'),
    supabase.from('user_roles').insert({ user_id: buyer, role: 'admin' }),
    supabase.from('tenant_members').insert({ user_id: buyer } as never),
    supabase
      .from('tenants')
      .update({ modulos_permitidos: { crm: true } })
      .eq('id', company.tenantId),
  ]);
  // 42501 is PostgreSQL's code for insufficient privilege. The order follows the calls above:
  // approving the profile, granting admin, adding a membership, and switching on a module of the
  // company.
  expect(refusals.map(({ error }) => error?.code)).toEqual(['42501', '42501', '42501', '42501']);
  // The counterpart to the last refusal: the same administrator may write the same column when it
  // switches a module off.
  const stock = { modulos_permitidos: { estoque: false } };
  expect((await supabase.from('tenants').update(stock).eq('id', company.tenantId)).error).toBeNull();
  // The same person who could not be made admin may be given the role of a customer, so the
  // refusal above hangs on the role and not on the person.
  expect((await supabase.from('user_roles').insert({ user_id: buyer, role: 'cliente' })).error).toBeNull();
});

test('who asked for the portal and was let in as a user sees no other customer; a former administrator starts anew', async () => {
  const email = 'mercearia@exemplo.com.br';
  const userId = await addStranger(email);
  // Stands for a role kept from earlier. It is inserted directly, before the person joins the
  // company.
  await company.db.query(`insert into user_roles (user_id, role) values ($1, 'admin')`, [userId]);
  await signIn(email);
  await supabase.rpc('join_tenant_by_code', { tenant_code: 'distribuidora' });
  // Joining by code must clear the old role, or the person would enter the company as an
  // administrator. No row at all may be left.
  expect(await row('select role from user_roles where user_id = $1', [userId])).toBeUndefined();
  // Any customer of the company will do. This test adds none itself, so one has to exist by now.
  const cliente = await row<{ id: string }>('select id from clientes where tenant_id = $1 limit 1', [
    company.tenantId,
  ]);
  await company.db.query('insert into solicitacoes_b2b (user_id, cliente_id) values ($1, $2)', [
    userId,
    cliente?.id,
  ]);

  await signIn('admin@exemplo.com.br');
  // The open portal request makes refuseBuyer stop the approval before the profile is touched. The
  // error has to point to the page where the request is decided.
  await expect(approveUsuario(userId)).rejects.toThrow('Solicitações B2B');
  // An app that is still open from before lets him in all the same.
  await supabase.from('profiles').update({ aprovado: true }).eq('id', userId);
  // Approved by the direct update and signed in, the person still has to get an empty list:
  // approval as a user opens no customers.
  await signIn(email);
  expect((await supabase.from('clientes').select('id')).data).toEqual([]);
});

test('an administrator cannot lock the company out by locking himself out', async () => {
  await signIn('admin@exemplo.com.br');
  const own = (await supabase.auth.getUser()).data.user!.id;
  // Leaves the signed-in administrator as the last one. This removes the admin role of people from
  // earlier tests too, so a test placed after this one cannot count on them.
  await company.db.query(`delete from user_roles where role = 'admin' and user_id <> $1`, [own]);
  const switchedOff = await supabase.from('profiles').update({ ativo: false }).eq('id', own);
  expect(switchedOff.error?.message).toContain('seu próprio acesso');
  // Wrapped in a function because the same delete is tried twice, before and after a second
  // administrator exists.
  const removeOwnRole = () => supabase.from('user_roles').delete().eq('user_id', own).eq('role', 'admin');
  // The first try must fail, since it would leave nobody with the role. Once another administrator
  // has been added, the same delete must raise no error.
  expect((await removeOwnRole()).error?.message).toContain('pelo menos um administrador');
  await company.addMember('segunda@exemplo.com.br', { isAdmin: true });
  expect((await removeOwnRole()).error).toBeNull();
});
