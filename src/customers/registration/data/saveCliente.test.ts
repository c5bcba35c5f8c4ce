/*
 * Runs the saving of customers against a test backend and an IndexedDB in memory, with a network
 * that can be switched off. The cases follow a customer through the outbox: a code taken
 * meanwhile, an insert whose answer was lost, an edit made on an old copy and a double code found
 * on the device. All share one database and run in order, so rows of an earlier test are still
 * there in a later one.
 */
import 'fake-indexeddb/auto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { supabase } from '@/backend/client';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import type { Insert } from '@/backend/types';
import { enqueueMutation, replayMutationQueue } from '@/offline/outbox/mutationQueue';
import { writeCatalogReadiness } from '@/offline/store/catalogReadiness';
import { patchOfflineContext } from '@/offline/store/offlineContext';
import { newId } from '@/shared/ids';
import { clienteToForm } from '../rules/clienteForm';
import { saveNewCliente, updateCliente } from './saveCliente';

let company: Awaited<ReturnType<typeof openTestBackend>>;

beforeAll(async () => {
  company = await openTestBackend();
  await company.addMember('vendedor@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'vendedor@exemplo.com.br', password: company.password });
});
afterAll(() => company.close());

/**
 * Gives each call a new id, so two rows with the same code are two customers and collide on the
 * code alone.
 */
const newRow = (codigo: string, razao_social: string) =>
  ({ id: newId(), tenant_id: company.tenantId, codigo, razao_social }) as Insert<'clientes'> & { id: string };

test('a customer registered without signal gets another code when somebody took the proposed one', async () => {
  await insertRow('clientes', newRow('CLI001', 'Registrado por outro'));
  await insertRow('clientes', newRow('ESQUINA', 'Código com sentido'));
  await enqueueMutation({ type: 'insert', table: 'clientes', data: newRow('CLI001', 'Registrado na porta') });
  await enqueueMutation({ type: 'insert', table: 'clientes', data: newRow('ESQUINA', 'Digitado de novo') });

  // Both queued rows meet a taken code. CLI001 looks like a proposed one, so the remedy renumbers
  // it to CLI002 and it goes through; ESQUINA was chosen by a person, gets no remedy and stays out
  // of the table.
  expect(await replayMutationQueue()).toMatchObject({ synced: 1 });
  const { rows } = await company.db.query('select codigo, razao_social from clientes order by codigo');
  expect(rows).toEqual([
    { codigo: 'CLI001', razao_social: 'Registrado por outro' },
    { codigo: 'CLI002', razao_social: 'Registrado na porta' },
    { codigo: 'ESQUINA', razao_social: 'Código com sentido' },
  ]);
});

test('a customer saved as the signal goes waits on the device, and arrives once', async () => {
  const row = newRow('SEMSINAL', 'Registrado no limite do sinal');
  company.network.isUp = false;
  // The caller still believes it is online, so the insert is tried, fails on the network and falls
  // back to the queue; false says that the backend does not have the row.
  expect(await saveNewCliente(row, true)).toBe(false);
  company.network.isUp = true;
  // The first attempt may have arrived, with only its answer lost.
  await insertRow('clientes', row);
  // The replay sends the id that is already there. It has to be taken as arrived, not as a second
  // customer.
  await replayMutationQueue();
  const { rows } = await company.db.query('select id from clientes where codigo = $1', ['SEMSINAL']);
  expect(rows).toEqual([{ id: row.id }]);
});

test('a form saves what was changed in it, and keeps what the office changed meanwhile', async () => {
  const shown = await insertRow('clientes', newRow('LIMITE', 'Mercado'));
  // Written past the copy in shown, which keeps its older limit. The form built from that copy
  // differs from it only in the phone, so the limit is not sent and 900 survives.
  await updateRow('clientes', shown.id, { limite_credito: 900 });
  const input = { ...clienteToForm(shown), telefone: '(19) 3232-1000' };
  expect(await updateCliente({ cliente: shown, input })).toMatchObject({
    limite_credito: 900,
    telefone: '(19) 3232-1000',
  });
  // ESQUINA belongs to a customer from the first test. The backend's duplicate key error comes
  // back as a message that names the code.
  await expect(updateCliente({ cliente: shown, input: { ...input, codigo: 'ESQUINA' } })).rejects.toThrow(
    'O código ESQUINA já é de outro cliente',
  );
});

test('without signal a code that the device knows is refused at the door, not hours later', async () => {
  const { tenantId } = company;
  // The code check takes a failed catalog read for an empty list, so the device first gets a user,
  // a tenant and a completed catalog.
  patchOfflineContext('ana', { tenant: { tenant: { id: tenantId } as never, tenantRole: null } });
  const complete = { completedAt: 1, criticalOk: true, counts: {}, failedSteps: [] };
  writeCatalogReadiness({ userId: 'ana', tenantId, scope: 'carteira', ...complete });
  // Leaves a copy of the row on the device, and the next save finds PORTA there under another id.
  expect(await saveNewCliente(newRow('PORTA', 'Primeiro'), false)).toBe(false);
  await expect(saveNewCliente(newRow('PORTA', 'Segundo'), false)).rejects.toThrow(
    'O código PORTA já é de outro cliente',
  );
});
