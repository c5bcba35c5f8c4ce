/*
 * Runs the shop's account and order functions against a real test backend, through the same client
 * that the storefront uses. One shop with one product is set up once, and the tests share it
 * together with the accounts they register. Their order matters: the first test registers Ana and
 * changes her password, and the last one signs her in with the new one.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { callAccounts } from '@/shop/storefront/data/account';
import { sendOrder } from '@/shop/storefront/data/sending';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
const shop = randomUUID();
const product = randomUUID();
const ana = { nome: 'Ana', telefone: '(19) 99811-2040', email: 'ana@exemplo.com.br', senha: 'pão de queijo' };

/**
 * Puts the shop's id into each request. Refusals come back as ordinary data, so only a failed call
 * throws here and the tests can look at the refusal itself.
 */
async function call(name: string, body: object) {
  const { data, error } = await supabase.functions.invoke(name, { body: { vitrine_id: shop, ...body } });
  if (error) throw error;
  return data;
}
/**
 * Later spreads win, so a test names just the fields that differ from Ana's, such as another cpf.
 */
const register = (more: object = {}) =>
  call('vitrine-auth', { action: 'register', cpf: '52998224725', ...ana, ...more });
const logIn = (identificador: string, senha = ana.senha) =>
  call('vitrine-auth', { action: 'login', identificador, senha });

beforeAll(async () => {
  backend = await openTestBackend();
  const { db, tenantId } = backend;
  const customer = randomUUID();
  await db.query(
    `insert into clientes (id, tenant_id, codigo, razao_social) values ($1, $2, 'L1', 'Padaria')`,
    [customer, tenantId],
  );
  // The shop is inserted without a value for ativo, so registering and signing in here rely on the
  // column's default being active.
  await db.query(
    `insert into vitrines (id, tenant_id, cliente_id, nome_loja) values ($1, $2, $3, 'Padaria')`,
    [shop, tenantId, customer],
  );
  await db.query(
    `insert into vitrine_produtos_externos (id, vitrine_id, tenant_id, nome, preco_venda, estoque)
     values ($1, $2, $3, 'Bolo', 20, 5)`,
    [product, shop, tenantId],
  );
});
afterAll(() => backend.close());

test('an account orders, sees its orders and nobody else does', async () => {
  const { success, cliente, sessao } = await register();
  expect({ success, cliente }).toMatchObject({
    success: true,
    cliente: { nome: 'Ana', telefone_verificado: true },
  });
  // Neither the password's hash nor the CPF may leave the server, under any field name.
  expect(JSON.stringify(cliente)).not.toMatch(/senha|scrypt|cpf/);
  // Sent again after a lost answer.
  expect(await register()).toMatchObject({ success: true, cliente: { id: cliente.id } });
  // The CPF is already registered and all else is equal, but the wrong password fails the repeated
  // sign-in, so no session is given.
  expect(await register({ senha: 'palpite' })).toMatchObject({ success: false });
  // One differing field is enough to make it a new registration that collides with the CPF, not a
  // repeat of the old one.
  expect(await register({ email: 'outra@exemplo.com.br' })).toMatchObject({ success: false });
  // CPF and e-mail are new here. The number is Ana's with the country's code in front, which is
  // cut off before saving, so it must collide.
  const sameNumber = { cpf: '11144477735', email: 'bia@exemplo.com.br', telefone: '+55 (19) 99811-2040' };
  expect(await register(sameNumber)).toMatchObject({ success: false });

  // Two pieces at 20 make the total of 40.
  const pedido = {
    itens: [{ id: product, combo_id: null, quantidade: 2 }],
    total: 40,
    forma_pagamento: 'dinheiro',
  };
  const id = randomUUID();
  const send = (proof: unknown) => call('vitrine-orders', { action: 'send', sessao: proof, id, pedido });
  // An account's id is no proof of being signed in; only the session's proof is.
  expect(await send(cliente.id)).toHaveProperty('sem_sessao');
  expect(await send(sessao)).toMatchObject({ pedido_id: id });

  const list = (proof: unknown) => call('vitrine-orders', { action: 'list', sessao: proof });
  expect(await list(sessao)).toMatchObject({ pedidos: [{ id, total: 40, status: 'pendente' }] });
  const other = await register({ cpf: '11144477735', email: 'bia@exemplo.com.br', telefone: '19 3333-4444' });
  expect(await list(other.sessao)).toEqual({ pedidos: [] });
  // The same order id from another account must be refused and must not hand over Ana's order.
  const foreign = await call('vitrine-orders', { action: 'send', sessao: other.sessao, id, pedido });
  expect(foreign.erro).toMatch('não pode ser enviado');

  const change = (proof: unknown, more: object) =>
    call('vitrine-auth', { action: 'update', cliente_id: cliente.id, sessao: proof, ...more });
  expect(await change(other.sessao, { nome: 'Bia' })).toMatchObject({ success: false });
  // Bia registered in small letters, so this holds that e-mails collide whatever their case.
  expect(await change(sessao, { email: 'BIA@exemplo.com.br' })).toMatchObject({ success: false });
  expect(await change(sessao, { senha: 'nova senha' })).toMatchObject({
    success: true,
    cliente: { nome: 'Ana' },
  });
  // Changing the password ended the old sessions, including the one that asked for the change; its
  // answer carried a new proof, which this test doesn't use.
  expect(await list(sessao)).toHaveProperty('sem_sessao');
  expect(await change(undefined, {})).toMatchObject({ success: false });
  await call('vitrine-auth', { action: 'logout', sessao: other.sessao });
  expect(await list(other.sessao)).toHaveProperty('sem_sessao');
});

test('an order that is sent again after a lost answer is still one', async () => {
  // A Map plays the browser's localStorage, so that what the sending code stores on the device
  // outlasts the first call and is found by the second.
  const device = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => device.get(key) ?? null,
    setItem: (key: string, text: string) => device.set(key, text),
  });
  const caio = { nome: 'Caio', telefone: '19 3222-1010', email: 'caio@exemplo.com.br', senha: 'rosca doce' };
  const { id } = await callAccounts(shop, 'register', { ...caio, cpf: '12345678909' });
  const itens = [{ id: product, combo_id: null, quantidade: 1 }];
  const send = () => sendOrder(id, { itens, total: 20, forma_pagamento: 'dinheiro' });
  const { pedido_id } = await send();
  expect(pedido_id).toBeTruthy();
  // The same content sent twice must give the same order id, not a second order.
  expect((await send()).pedido_id).toBe(pedido_id);
});

test('people sign in by CPF, e-mail or telephone, and a guesser is stopped', async () => {
  // The forms cover a CPF with punctuation, an e-mail in other case, bare digits and the country's
  // code. Each success sets the count of tries back to 0.
  for (const typed of ['529.982.247-25', 'ANA@exemplo.com.br', '19998112040', '+55 19 99811-2040']) {
    expect(await logIn(typed, 'nova senha')).toMatchObject({ success: true, cliente: { nome: 'Ana' } });
  }
  const unknown = await logIn('ninguem@exemplo.com.br');
  // Ten wrong guesses at once bring the count from 0 to exactly 10, which is still within the
  // limit.
  const guesses = await Promise.all(Array.from({ length: 10 }, (_, n) => logIn(ana.email, `palpite ${n}`)));
  // An unknown e-mail and a wrong password must read the same, or the answer would tell which
  // accounts exist.
  expect(new Set([unknown, ...guesses].map(({ error }) => error)).size).toBe(1);
  // This is the eleventh try, so even the right password is refused.
  expect((await logIn(ana.email, 'nova senha')).error).toMatch('Muitas tentativas');
});
