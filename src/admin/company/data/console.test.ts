/*
 * Runs the company console's data functions and several database functions against a test backend.
 * One database, one admin and one customer are made before the tests and shared by them, so what a
 * test leaves behind is there for the next. Setup and most checks use SQL directly, while the rpc
 * calls go through the supabase client after the admin has signed in.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { saveEmpresaConfig } from '@/access/data/companySettings';
import { fetchClienteAccess } from '@/access/data/roles';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { findColleague, linkClienteUsuario, unlinkClienteUsuario } from '../../portal/data/clientesUsuarios';
import { mergeModulos } from './modules';

let company: Awaited<ReturnType<typeof openTestBackend>>;
let adminId: string;
let clienteId: string;
const rows = async (sql: string, values: unknown[] = []) => (await company.db.query(sql, values)).rows;

// The order counts: the member must exist before the update can make it an owner, and before
// anybody can sign in with its address.
beforeAll(async () => {
  company = await openTestBackend();
  adminId = await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  await company.db.query(`update tenant_members set role = 'owner' where user_id = $1`, [adminId]);
  const [cliente] = (await rows(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, '1', 'Mercado') returning id`,
    [company.tenantId],
  )) as { id: string }[];
  clienteId = cliente!.id;
  await supabase.auth.signInWithPassword({ email: 'admin@exemplo.com.br', password: company.password });
});
afterAll(() => company.close());

test('a new company is led to all that its first order needs', async () => {
  const id = company.tenantId;
  // The name column differs by table: two of the callers pass descricao. The code '1' can be used
  // again because each call fills another table.
  const add = (table: string, name = 'nome') =>
    company.db.query(`insert into ${table} (tenant_id, codigo, ${name}) values ($1, '1', 'Um')`, [id]);
  // Each key is the answer expected from get_proximo_passo, and its function does what that answer
  // asks for. The order of the keys is part of the test: after vendedores is followed, the next
  // answer must be tabelas.
  const steps = {
    empresa: () => company.db.query('insert into empresa_configuracoes (tenant_id) values ($1)', [id]),
    vendedores: () => add('vendedores'),
    tabelas: () => add('tabelas_preco'),
    condicoes: () => add('condicoes_pagamento', 'descricao'),
    formas: () => add('formas_pagamento', 'descricao'),
    produtos: () => add('produtos'),
    carteira: () =>
      company.db.exec(`insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id)
        select '${id}', c.id, v.id from clientes c, vendedores v`),
    metas: () => company.db.exec('delete from empresa_configuracoes'),
  };
  for (const [name, follow] of Object.entries(steps)) {
    // Asked before the step is followed, so the answer must name what is still lacking at that
    // moment.
    expect((await supabase.rpc('get_proximo_passo')).data).toBe(name);
    await follow();
  }
  // The unjoined pair of tables gives one row only when there is exactly one branch and one
  // operation; two branches would give two. No step inserts either by itself, and both outlast the
  // company's row, which the last step deleted.
  expect(await rows('select f.codigo, o.codigo from filiais f, operacoes o')).toHaveLength(1);
  // Whoever has a branch and an operation, as from an ERP, can sell without them.
  expect((await supabase.rpc('get_proximo_passo')).data).toBe('metas');
  // The database is shared, so the salesperson made here is removed for the tests that follow. The
  // links go first because they refer to the salesperson.
  await company.db.exec('delete from clientes_vendedores; delete from vendedores');
});

test('a login linked to a customer keeps its rank, and a link that failed halfway can be made again', async () => {
  await linkClienteUsuario({ clienteId, email: 'admin@exemplo.com.br' });
  expect(await rows('select role, ativo from tenant_members where user_id = $1', [adminId])).toEqual([
    { role: 'owner', ativo: true },
  ]);

  const buyer = await company.addMember('compras@exemplo.com.br');
  const link = () => linkClienteUsuario({ clienteId, email: 'compras@exemplo.com.br' });
  // Makes the insert into clientes_usuarios fail with a known message, so that linking breaks off
  // at that point.
  await company.db.exec(`
    create function refuse() returns trigger language plpgsql as 'begin raise exception ''cheio''; end';
    create trigger refuse before insert on clientes_usuarios execute function refuse();`);
  await expect(link()).rejects.toThrow('cheio');
  await company.db.exec('drop trigger refuse on clientes_usuarios');
  await link();
  // Exactly one role row is expected after two attempts, so the failed one must not have left a
  // second.
  expect(await rows('select role from user_roles where user_id = $1', [buyer])).toEqual([
    { role: 'cliente' },
  ]);
  // With the link in place, the same pair is refused. This differs from the retry above, where the
  // first attempt had left no link.
  await expect(link()).rejects.toThrow('já está vinculado');

  const second = (await rows(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, '2', 'Filial') returning id`,
    [company.tenantId],
  )) as { id: string }[];
  // One login may buy for two customers. The access read back still names the first customer
  // linked.
  await linkClienteUsuario({ clienteId: second[0]!.id, email: 'compras@exemplo.com.br' });
  expect(await fetchClienteAccess(buyer)).toEqual({ isCliente: true, clienteId });
});

test('a salesperson who no longer buys for a customer is no customer any more', async () => {
  const rafael = await company.addMember('rafael@exemplo.com.br');
  await company.db.query(
    `insert into vendedores (tenant_id, user_id, codigo, nome) values ($1, $2, '9', 'Rafael')`,
    [company.tenantId, rafael],
  );
  // Capitals and a trailing space are there on purpose: the member was added in small letters
  // without the space and must still be found.
  expect(await findColleague('Rafael@exemplo.com.br ')).toBe('Rafael');
  await linkClienteUsuario({ clienteId, email: 'Rafael@exemplo.com.br ' });
  const [link] = (await rows('select id, user_id from clientes_usuarios where user_id = $1', [rafael])) as {
    id: string;
    user_id: string;
  }[];
  // The link was the sole reason for the customer role, so no role row may remain after it is
  // removed.
  await unlinkClienteUsuario(link!);
  expect(await rows('select role from user_roles where user_id = $1', [rafael])).toEqual([]);
});

test('the stock switch leaves every other module as the platform has it now', async () => {
  // Both modules get known values first, so that a merge which overwrote the whole map would show
  // as a missing b2b.
  await company.db.exec(`update tenants set modulos_permitidos = '{"b2b": false, "estoque": true}'`);
  await mergeModulos(company.tenantId, { estoque: false });
  expect(await rows('select modulos_permitidos as m from tenants')).toEqual([
    { m: { b2b: false, estoque: false } },
  ]);
});

test('the CRM is made once, and gets the stages that it lacks', async () => {
  const first = await supabase.rpc('preparar_crm');
  // Leaves the CRM itself but takes its stages away. The second call must return the same CRM and
  // fill it again; the third must add nothing, so that five stages are counted and not ten.
  await company.db.exec('delete from crm_pipeline_stages');
  const second = await supabase.rpc('preparar_crm');
  await supabase.rpc('preparar_crm');
  expect(first.data).toBeTruthy();
  expect(second.data).toBe(first.data);
  expect(await rows('select name from crm_pipeline_stages order by position')).toHaveLength(5);
});

test('order rules hold for everybody, whoever joins later included, and orders find a branch', async () => {
  const seller = await company.addMember('vendedor@exemplo.com.br');
  // No salesperson is named in this insert. The check below expects the rule on a row for the
  // seller who was already there and on one for the member added afterwards.
  const written = await supabase
    .from('configuracoes')
    .insert({ tenant_id: company.tenantId, exigir_geolocalizacao_pedido: true } as never);
  expect(written.error).toBeNull();
  const later = await company.addMember('novo@exemplo.com.br');
  expect(
    await rows(
      'select exigir_geolocalizacao_pedido as rule from configuracoes where vendedor_id = any ($1::uuid[])',
      [[seller, later]],
    ),
  ).toEqual([{ rule: true }, { rule: true }]);

  // The first test ended with one branch, one operation and no company row. Saving the company
  // must therefore leave one of each, not a second pair.
  await saveEmpresaConfig(company.tenantId, { razao_social: 'Nova' });
  expect(await rows('select nome from filiais')).toEqual([{ nome: 'Matriz' }]);
  expect(await rows('select descricao from operacoes')).toEqual([{ descricao: 'Venda' }]);
});
