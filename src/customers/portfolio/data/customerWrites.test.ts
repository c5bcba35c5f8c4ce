/*
 * These tests run the customer, prospect and portfolio writes against a test backend and check
 * what the database holds afterwards. One company is opened for the whole file and its rows are
 * not cleared between tests, so each test uses its own codes and counts relative to what is
 * already there. Every test starts with the network up and the administrator signed in. The
 * recurring theme is a write that is cut off or repeated: it must leave one consistent result.
 */
import 'fake-indexeddb/auto';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { insertRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import type { Insert } from '@/backend/types';
import { asVendedorId, newId, type VendedorId } from '@/shared/ids';
import { mergeCamposCustom } from '../../customFields/data/customFields';
import { approveProspeccao, createProspeccao, deleteProspeccao } from '../../prospects/data/prospeccoes';
import { emptyProspeccaoForm, type Prospeccao, prospeccaoColumns } from '../../prospects/rules/prospect';
import { moveCliente } from './linkWrites';
import { fetchSemVinculo } from './portfolioLinks';

let company: Awaited<ReturnType<typeof openTestBackend>>;

beforeAll(async () => {
  company = await openTestBackend();
  await company.addMember('admin@exemplo.com.br', { isAdmin: true });
  await company.addMember('vendedor@exemplo.com.br');
});
afterAll(() => company.close());

/**
 * Switches the session of the one shared supabase client, so whatever a test calls next runs as
 * this user until the next signIn.
 */
const signIn = async (email: string) => {
  const { error } = await supabase.auth.signInWithPassword({ email, password: company.password });
  expect(error).toBeNull();
};
// A test may end signed in as the salesperson or with the network down; neither may leak into the
// next one.
beforeEach(async () => {
  company.network.isUp = true;
  await signIn('admin@exemplo.com.br');
});

async function addVendedor(nome: string): Promise<VendedorId> {
  const { rows } = await company.db.query<{ id: string }>(
    'insert into vendedores (tenant_id, codigo, nome) values ($1, $2, $2) returning id',
    [company.tenantId, nome],
  );
  return asVendedorId(rows[0]!.id);
}

/**
 * The id is made here, not by the database, so a test can send the same row twice. The code
 * doubles as the name.
 */
const newRow = (codigo: string) =>
  ({ id: newId(), tenant_id: company.tenantId, codigo, razao_social: codigo }) as Insert<'clientes'> & {
    id: string;
  };

/**
 * Asks the database directly for links still marked ativo; ended links stay in the table and are
 * left out here.
 */
const activeSellers = async (clienteId: string) =>
  (
    await company.db.query<{ vendedor_id: string }>(
      'select vendedor_id from clientes_vendedores where cliente_id = $1 and ativo',
      [clienteId],
    )
  ).rows.map(({ vendedor_id }) => vendedor_id);

/** The signal goes after so many requests. */
function loseNetworkAfter(requests: number) {
  const whole = globalThis.fetch;
  // Counts down per call: with 2, the first two requests pass (left 2, then 1) and the third finds
  // 0 and throws. The function returned puts the earlier fetch back.
  let left = requests;
  vi.stubGlobal('fetch', (...call: Parameters<typeof fetch>) => {
    if (left-- <= 0) throw new TypeError('Failed to fetch');
    return whole(...call);
  });
  return () => vi.stubGlobal('fetch', whole);
}

test('a customer who changes hands is never left without a salesperson, wherever the signal goes', async () => {
  const [ana, bia] = [await addVendedor('Ana'), await addVendedor('Bia')];
  const { id } = await insertRow('clientes', newRow('TROCA'));
  await moveCliente(id, ana);
  // Cuts the move before its first, second and third request in turn. Each attempt starts from
  // whatever the one before left behind, and after each the customer must still have at least one
  // active salesperson.
  for (let requests = 0; requests < 3; requests++) {
    const restore = loseNetworkAfter(requests);
    await expect(moveCliente(id, bia)).rejects.toThrow();
    restore();
    expect(await activeSellers(id)).not.toEqual([]);
  }
  await moveCliente(id, bia);
  expect(await activeSellers(id)).toEqual([bia]);
  // Ana's old link must be revived, not added again: after Ana, Bia and Ana the table holds two
  // rows, one per salesperson.
  await moveCliente(id, ana);
  const { rows } = await company.db.query('select 1 from clientes_vendedores where cliente_id = $1', [id]);
  expect(rows).toHaveLength(2);
});

test('saving a new customer again after a lost answer leaves one, with what was changed since', async () => {
  const row = newRow('CLI001');
  await insertRow('clientes', row);
  // The same id counts as the same customer, so the second send overwrites the name. Below, a new
  // id with the same code is refused as a duplicate.
  expect(await insertRow('clientes', { ...row, razao_social: 'Corrigida' })).toMatchObject({
    id: row.id,
    razao_social: 'Corrigida',
  });
  await expect(insertRow('clientes', { ...row, id: newId() })).rejects.toThrow('duplicate');
});

test('own fields that a form does not show keep their values', async () => {
  const row = { ...newRow('CAMPOS'), campos_custom: { rota: 'A', porte: 'G' } };
  await insertRow('clientes', row);
  const entry = { table: 'clientes', id: row.id, tenantId: company.tenantId } as const;
  // Both merges run at once, each naming one key. If either wrote back the whole object it had
  // read, the other's change would be lost. A null is stored as null, it does not remove the key,
  // and porte, which neither names, stays 'G'.
  await Promise.all([mergeCamposCustom(entry, { rota: null }), mergeCamposCustom(entry, { canal: ['x'] })]);
  const { data } = await supabase.from('clientes').select('campos_custom').eq('id', row.id).single();
  expect(data?.campos_custom).toEqual({ rota: null, porte: 'G', canal: ['x'] });
});

async function addProspect(cnpj: string | null): Promise<Prospeccao> {
  const row = { nome: 'Bar Novo', cnpj } as Insert<'clientes_prospeccao'>;
  const { data, error } = await supabase.from('clientes_prospeccao').insert(row).select().single();
  expect(error).toBeNull();
  return data as Prospeccao;
}

test('only an administrator approves a prospect, once, and hears when the ERP refuses it', async () => {
  const prospect = await addProspect('11.222.333/0001-81');
  await signIn('vendedor@exemplo.com.br');
  await expect(approveProspeccao(prospect)).rejects.toThrow();
  await expect(deleteProspeccao(prospect)).rejects.toThrow('não tem permissão');
  await signIn('admin@exemplo.com.br');
  // Approval resolves to null when all went well and to a message when the ERP refuses. The same
  // prospect object is then used again on purpose: it still carries the state from before the
  // decision.
  expect(await approveProspeccao(prospect)).toBeNull();
  await expect(approveProspeccao(prospect)).rejects.toThrow('mudou desde que foi aberto');
  await expect(deleteProspeccao(prospect)).rejects.toThrow('mudou desde que foi aberto');
  expect(await approveProspeccao(await addProspect(null))).toContain('ERP');
  // Both prospects are called 'Bar Novo', so one row shows that the refused one, without a cnpj,
  // created no customer.
  const { rows } = await company.db.query('select 1 from clientes where razao_social = $1', ['Bar Novo']);
  expect(rows).toHaveLength(1);
});

test('a prospect sent again after a lost answer stays one, and is not taken back from whoever decided', async () => {
  const id = newId();
  // The id is fixed outside, so each call is a resend of the same prospect and not a new one.
  const send = (nome: string) =>
    createProspeccao({ id, columns: prospeccaoColumns({ ...emptyProspeccaoForm, nome }) });
  await send('Mercado Novo');
  await send('Mercado Novo da Vila');
  const read = () => supabase.from('clientes_prospeccao').select('nome, status').eq('id', id).single();
  expect((await read()).data).toEqual({ nome: 'Mercado Novo da Vila', status: 'pendente' });
  // Stands for a decision made elsewhere between two sends; the late resend must fail and leave
  // the status alone.
  await supabase.from('clientes_prospeccao').update({ status: 'aprovado' }).eq('id', id);
  await expect(send('Outro')).rejects.toThrow('mudou desde que foi aberto');
  expect((await read()).data?.status).toBe('aprovado');
});

test('of a large company every customer without a salesperson is found, not the first thousand', async () => {
  // Earlier tests leave customers without a salesperson too, so the expected number is a
  // difference.
  const before = await fetchSemVinculo();
  await company.db.query(
    `insert into clientes (tenant_id, codigo, razao_social)
     select $1, 'SOLTO' || n, 'Solto' from generate_series(1, 1100) n`,
    [company.tenantId],
  );
  // The set drops repeats: a row delivered on two pages cannot make up for one that was missed.
  expect(new Set(await fetchSemVinculo()).size).toBe(before.length + 1100);
});
