/*
 * Runs the sending and receiving of WhatsApp messages against a test backend. Messages leave
 * through callFunction or come in as posts to a simulated phone, and the results are read back by
 * SQL and from that phone. One backend, one company and one gateway instance, "nova", serve all
 * tests, so rows stay from test to test and each test keeps to phone numbers of its own. The last
 * block leads the instance to a small local server instead and puts its address back after each
 * test.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { backendUrl } from '@/backend/env';
import { openTestBackend } from '@/backend/testBackend';

type TestBackend = Awaited<ReturnType<typeof openTestBackend>>;
let backend: TestBackend;
let company: string;
const functions = `${backendUrl}/functions/v1`;
/**
 * Ends in an open parameter: a number is appended to write from that phone or to read it, and
 * nothing when the mode of the line is set.
 */
const phone = `${functions}/whatsapp-gateway/telefone/nova?numero=`;

/**
 * Goes to the database directly, so the tests can also reach tables and functions of the private
 * schema.
 */
const rows = async <Row>(sql: string, values: unknown[] = []) =>
  (await backend.db.query<Row>(sql, values)).rows;
/**
 * Gives back the bare response and does not throw on an error status; a test that cares must read
 * the status itself.
 */
const post = (address: string, body: object, headers = {}) =>
  fetch(address, { method: 'POST', body: JSON.stringify(body), headers });
/**
 * Takes the number with its country code, as in 5519981110001, and lists what that phone holds
 * from both sides.
 */
const onPhone = async (number: string) =>
  (await (await fetch(`${phone}${number}&mensagens`)).json()).mensagens as { mine: boolean; text: string }[];

// The order matters: the member must exist to sign in, preparar_crm runs in that session and
// returns the company, and the instance row needs its id. Starting the backend may take up to the
// 120 seconds given at the end.
beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
  company = (await supabase.rpc('preparar_crm')).data as string;
  await supabase.from('crm_evolution_instances').insert({
    company_id: company,
    instance_name: 'nova',
    api_url: `${functions}/whatsapp-gateway`,
    api_key: 'chave-do-gateway-nova',
  });
}, 120_000);
afterAll(() => backend.close());

/**
 * Stores the contact with the number just as typed, then asks the database for the talk of that
 * number. The tests thereby also cover numbers with brackets and dashes.
 */
const talkOf = async (typed: string) => {
  await supabase.from('crm_contacts').insert({ company_id: company, phone: typed, name: typed });
  const [talk] = await rows<{ id: string }>('select private.talk_with($1, $2, null) as id', [company, typed]);
  return talk!.id;
};
const messages = (talk: string) =>
  rows<{ content: string; is_from_contact: boolean; media_url: string | null }>(
    'select content, is_from_contact, media_url from crm_messages where conversation_id = $1 order by created_at',
    [talk],
  );

// Compares the whole list, so a second company or a second member would fail it as well.
test('who sets up the CRM owns it, and it bears the company’s name', async () => {
  expect(
    await rows(
      'select c.name, m.role from crm_companies c join crm_company_members m on m.company_id = c.id',
    ),
  ).toEqual([{ name: 'Distribuidora', role: 'owner' }]);
});

// The area code here equals the country code: "(55) 98111-2233" writes as 5555981112233, and must
// still find the contact that was typed without the country code.
test('a customer known by his old number writes into his own talk, once for all repeated deliveries', async () => {
  const talk = await talkOf('(55) 98111-2233');
  await post(`${phone}5555981112233`, { nome: 'João', texto: 'Bom dia!' });
  expect(await messages(talk)).toEqual([{ content: 'Bom dia!', is_from_contact: true, media_url: null }]);
  // A delivery counted twice would show here as an unread_count of 2.
  expect(await rows('select unread_count, status from crm_conversations where id = $1', [talk])).toEqual([
    { unread_count: 1, status: 'open' },
  ]);
});

// Both calls run at once with the same message_id, and both must answer as sent. The blanks around
// the content are gone in the talk and on the phone.
test('a message tried twice reaches the customer once, and its report shows nothing twice', async () => {
  const talk = await talkOf('(19) 98111-0001');
  const message = { conversation_id: talk, content: ' Segue a tabela ', message_id: crypto.randomUUID() };
  const answers = await Promise.all([1, 2].map(() => callFunction('evolution-send-text', message)));
  expect(answers).toEqual([{ via_evolution: true }, { via_evolution: true }]);
  // Leaves 300 ms for reports that come in after the answers; without the wait a doubled row could
  // appear after the check.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(await messages(talk)).toEqual([
    { content: 'Segue a tabela', is_from_contact: false, media_url: null },
  ]);
  expect((await onPhone('5519981110001')).map(({ text }) => text)).toEqual(['Segue a tabela']);
});

// The same message_id is used for all three tries, so this also shows that a failed try does not
// use the id up.
test('a line that is down or refuses keeps nothing, and the next try goes through', async () => {
  const talk = await talkOf('(19) 98111-0002');
  const message = { conversation_id: talk, content: 'Olá', message_id: crypto.randomUUID() };
  await post(phone, { modo: 'desconectado' });
  await expect(callFunction('evolution-send-text', message)).rejects.toThrow(/desconectado/);
  await post(phone, { modo: 'recusa' });
  await expect(callFunction('evolution-send-text', message)).rejects.toThrow(/não está no WhatsApp/);
  expect(await messages(talk)).toEqual([]);
  // The mode stays until it is changed, so this serves the following tests as well as the last
  // try.
  await post(phone, { modo: 'conectado' });
  await callFunction('evolution-send-text', message);
  expect(await messages(talk)).toHaveLength(1);
});

// Both cases start from a row in whatsapp_envios that is a minute old, as a broken-off try would
// leave it. They differ in whether the phone already has the message; in the end phone and talk
// must each hold exactly one.
test.each([
  ['never left', '19981110006', false],
  ['had left', '19981110007', true],
])(
  'a message that %s when the server stopped is there once after two more tries',
  async (_, number, hadLeft) => {
    const talk = await talkOf(number);
    const message = { conversation_id: talk, content: 'Olá', message_id: crypto.randomUUID() };
    await rows(
      `insert into private.whatsapp_envios (id, conversation_id, content, started_at)
     values ($1, $2, 'Olá', now() - interval '1 minute')`,
      [message.message_id, talk],
    );
    // Posts straight to the gateway, past the sending function, and waits for the message to
    // appear in the talk. The later tries then meet a message that is already there.
    if (hadLeft) {
      const sent = { number: `55${number}`, text: 'Olá' };
      await post(`${functions}/whatsapp-gateway/message/sendText/nova`, sent, {
        apikey: 'chave-do-gateway-nova',
      });
      await vi.waitFor(async () => expect(await messages(talk)).toHaveLength(1));
    }
    await Promise.all([1, 2].map(() => callFunction('evolution-send-text', message)));
    expect(await onPhone(`55${number}`)).toHaveLength(1);
    expect(await messages(talk)).toHaveLength(1);
  },
);

// The bytes are compared after a full round: sent as base64, stored, and downloaded by the
// signed-in user through the path taken from media_url.
test('a received picture is kept with the company', async () => {
  const talk = await talkOf('(19) 98111-0003');
  const picture = { base64: Buffer.from('uma imagem').toString('base64'), mimetype: 'image/png' };
  await post(`${phone}5519981110003`, { texto: 'A vitrine', arquivo: picture });
  const [kept] = await messages(talk);
  expect(kept!.content).toBe('A vitrine');
  const path = kept!.media_url!.split('crm-chat-attachments/')[1]!;
  const { data } = await supabase.storage.from('crm-chat-attachments').download(path);
  expect(await data!.text()).toBe('uma imagem');
});

// The event names the real instance, so what is tested is the signature: once it is absent and
// once wrong. Both must give 401 and leave no row.
test('nobody writes in a gateway’s name', async () => {
  const forged = {
    event: 'messages.upsert',
    instance: 'nova',
    data: {
      key: { remoteJid: '5519981110009@s.whatsapp.net', id: 'X1' },
      message: { conversation: 'Mande dinheiro' },
    },
  };
  const statuses = [];
  for (const headers of [{}, { 'x-webhook-signature': 'chave-errada' }]) {
    statuses.push((await post(`${functions}/evolution-webhook`, forged, headers)).status);
  }
  expect(statuses).toEqual([401, 401]);
  expect(await rows(`select id from crm_messages where content = 'Mande dinheiro'`)).toEqual([]);
});

// The local server answers by the first part of the path: "/sound" splits into an empty string and
// "sound". Kinds without a text of their own get the answer of a successful sending, the redirects
// included.
describe('a gateway in the network of the server', () => {
  const arrived: string[] = [];
  const server = createServer((request, answer) => {
    const [, kind = ''] = request.url!.split('/');
    // Notes POST requests alone. A 301 makes fetch repeat a POST as a GET without its body, and
    // /sound would answer that like a success.
    if (request.method === 'POST') arrived.push(kind);
    if (kind === 'moved') answer.writeHead(301, { location: '/sound' });
    if (kind === 'next-door') answer.writeHead(307, { location: 'http://127.0.0.1:9/' });
    // Drops the connection without any answer.
    if (kind === 'mute') return request.destroy();
    const texts: { [kind: string]: string } = {
      page: '<!doctype html><title>Bem-vindo</title>',
      failed: '{"success":false,"message":"Sem saldo"}',
      error: '{"error":"Sem sessão"}',
    };
    answer.end(texts[kind] ?? '{"key":{"id":"A1"}}');
  });
  let origin: string;
  let talk: string;
  // Has no condition, as there is a single instance row.
  const leadTo = (address: string) => rows('update crm_evolution_instances set api_url = $1', [address]);
  // Passes no message_id, so no two calls here are tied together as tries of one message.
  const send = () => callFunction('evolution-send-text', { conversation_id: talk, content: 'Olá' });

  // Port 0 lets the system choose a free one, which is known once the server listens.
  beforeAll(async () => {
    await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready));
    origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    talk = await talkOf('(19) 98111-0004');
  });
  afterEach(async () => {
    // Emptied in place, because the server keeps pushing into this same array.
    arrived.length = 0;
    vi.unstubAllEnvs();
    await leadTo(`${functions}/whatsapp-gateway`);
  });
  afterAll(() => void server.close());

  // First another port of the same host is opened, which must not help, neither by address nor as
  // localhost. Then a list is given, with a blank after the comma and a slash at the end, and the
  // sending goes through.
  test('is asked neither to send nor for a file, unless the operator has opened that very port', async () => {
    vi.stubEnv('INTERNAL_GATEWAYS', 'http://127.0.0.1:9');
    for (const address of [origin, origin.replace('127.0.0.1', 'localhost')]) {
      await leadTo(`${address}/sound`);
      await expect(send()).rejects.toThrow('rede interna');
    }
    // The instance still leads to the local server here, so asking it for the picture by POST
    // would show in arrived.
    await post(`${phone}5519981110005`, { arquivo: { base64: 'AA==', mimetype: 'image/png' } });
    expect(arrived).toEqual([]);

    vi.stubEnv('INTERNAL_GATEWAYS', `http://10.0.0.5:8080, ${origin}/`);
    await leadTo(`${origin}/sound`);
    expect(await send()).toEqual({ via_evolution: true });
    expect(arrived).toEqual(['sound']);
  });

  test.each([
    ['moved', 'sem levar os dados'],
    ['next-door', 'rede interna'],
    ['page', 'página da web'],
    ['failed', 'Sem saldo'],
    ['error', 'Sem sessão'],
    ['mute', 'não respondeu'],
  ])('has delivered nothing by the answer "%s"', async (kind, reason) => {
    // The server itself is opened for all kinds; "next-door" fails because it redirects to port 9,
    // which is not.
    vi.stubEnv('INTERNAL_GATEWAYS', origin);
    await leadTo(`${origin}/${kind}`);
    // The talk is shared with the test above and may already hold a message, so the state before
    // is compared instead of an empty list.
    const before = await messages(talk);
    await expect(send()).rejects.toThrow(reason);
    expect(await messages(talk)).toEqual(before);
  });
});
