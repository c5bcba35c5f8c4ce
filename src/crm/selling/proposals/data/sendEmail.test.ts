/*
 * Checks against a test backend that an e-mail leaves only once, that a proposal is marked as sent
 * only after reaching its contact, and that wrong addresses and outsiders are refused. The tests
 * share one database and build on each other in order: the e-mail sent by the first is set back by
 * the second and counted by the last. The last one also changes who is signed in, so a test added
 * after it would run as the colleague.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
let company_id: string;

// The order matters: the member must exist before signing in, and preparar_crm is called as the
// signed-in admin. The limit of 120,000 ms leaves two minutes for the backend to start.
beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  await backend.addMember('colega@exemplo.com.br');
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
  company_id = (await supabase.rpc('preparar_crm')).data as string;
}, 120_000);
afterAll(() => backend.close());

/**
 * The fixed message_id makes repeated calls count as tries of one and the same e-mail.
 */
const email = () => ({
  company_id,
  message_id: '00000000-0000-4000-8000-000000000001',
  to_email: 'ana@loja.com.br',
  subject: 'Proposta',
  body_html: 'Olá<br>Ana',
});
const sent = async () => (await backend.db.query('select to_email, status from crm_emails')).rows;

test('an e-mail leaves once, however often it is tried', async () => {
  expect(await callFunction('send-crm-email', email())).toEqual({ success: true });
  expect(await callFunction('send-crm-email', email())).toEqual({ success: true });
  expect(await sent()).toEqual([{ to_email: 'ana@loja.com.br', status: 'sent' }]);
});

test('an e-mail that a stop of the server broke off leaves at a later try, once', async () => {
  // The call to console.info stands for an e-mail going out, so counting those calls counts the
  // sendings.
  const posted = vi.spyOn(console, 'info').mockImplementation(() => undefined);
  await backend.db.exec(`update crm_emails set status = 'pending'`);
  // A pending e-mail that was taken up just now is refused, as its first try may still be running.
  await expect(callFunction('send-crm-email', email())).rejects.toThrow('ainda está sendo enviado');
  // Moves the start of the work one minute back, so that the e-mail counts as abandoned and may be
  // taken up again.
  await backend.db.exec(`update crm_emails set working_since = now() - interval '1 minute'`);
  // Two tries race for it. One of them may be rejected, so allSettled is used where Promise.all
  // would fail the test.
  await Promise.allSettled([1, 2].map(() => callFunction('send-crm-email', email())));
  expect(posted).toHaveBeenCalledTimes(1);
  expect(await sent()).toEqual([{ to_email: 'ana@loja.com.br', status: 'sent' }]);
  posted.mockRestore();
});

test('only what reached its contact is marked as sent', async () => {
  const contact = (
    await supabase
      .from('crm_contacts')
      .insert({ company_id, name: 'Ana', phone: '11999990000' })
      .select()
      .single()
  ).data!;
  const offer = { company_id, title: 'Mix', contact_id: contact.id };
  const proposal = (await supabase.from('crm_proposals').insert(offer).select().single()).data!;
  // Returns the error code, or undefined when the marking went through.
  const mark = async (p_message_id: string) =>
    (await supabase.rpc('mark_crm_proposal_sent', { p_proposal_id: proposal.id, p_message_id })).error?.code;
  const status = async () =>
    (await supabase.from('crm_proposals').select('status').eq('id', proposal.id).single()).data?.status;

  const forged = await supabase.from('crm_proposals').update({ status: 'accepted' }).eq('id', proposal.id);
  // 42501 is the PostgreSQL code for insufficient privilege: even the admin cannot set the status
  // by a plain update.
  expect(forged.error?.code).toBe('42501');
  // This one went to somebody else.
  expect(await mark(email().message_id)).toBe('42501');
  expect(await status()).toBe('draft');

  const message_id = '00000000-0000-4000-8000-000000000002';
  // Unlike the first e-mail, this one names the contact of the proposal, which lets the marking
  // succeed.
  await callFunction('send-crm-email', { ...email(), message_id, contact_id: contact.id });
  expect(await mark(message_id)).toBeUndefined();
  expect(await status()).toBe('sent');
  // Removes this test's own e-mail, since the last test expects exactly one row.
  await backend.db.query('delete from crm_emails where id = $1', [message_id]);
});

test('nothing leaves to a wrong address, nor for who is no member', async () => {
  // Without the shared message_id these calls cannot pass for repeats of the e-mail already sent.
  const other = { ...email(), message_id: undefined };
  await expect(callFunction('send-crm-email', { ...other, to_email: 'ana@loja' })).rejects.toThrow(
    'E-mail inválido',
  );
  await supabase.auth.signInWithPassword({ email: 'colega@exemplo.com.br', password: backend.password });
  // The address is valid this time, so the refusal comes from who is asking.
  await expect(callFunction('send-crm-email', other)).rejects.toThrow('Empresa não encontrada');
  expect(await sent()).toHaveLength(1);
});
