/*
 * Tests askAssistant against a test backend, from the session to the growing answer, and with a
 * replaced fetch whose replies are cut, broken or refused. All tests share one backend and one
 * signed-in session. Their order matters: the last test signs out, so one that needs an answer
 * must stand before it.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { askAssistant } from './askAssistant';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('ana@exemplo.com');
  await supabase.auth.signInWithPassword({ email: 'ana@exemplo.com', password: backend.password });
});
afterAll(() => backend.close());

const ask = async () => {
  const answers: string[] = [];
  await askAssistant([{ role: 'user', content: 'O que é o IQV?' }], (answer) => answers.push(answer));
  return answers;
};

test('the answer grows word by word', async () => {
  const answers = await ask();
  expect(answers[0]).toBe('O');
  expect(answers.at(-1)).toContain('Índice de Qualidade de Venda');
  expect(answers.length).toBeGreaterThan(20);
});

const piece = (content: string) => `data: ${JSON.stringify({ choices: [{ delta: { content } }] })}`;

/** A reply that arrives in these parts, cut wherever the line cuts it. */
const replyIn = (parts: Uint8Array[], failure?: Error) =>
  new Response(
    new ReadableStream({
      // Called whenever the reader wants more, so the failure comes only after all parts were
      // handed over.
      pull(stream) {
        // Empties the array it was given: a list of parts serves for one reply.
        const part = parts.shift();
        if (part) stream.enqueue(part);
        else if (failure) stream.error(failure);
        else stream.close();
      },
    }),
  );
const bytes = (text: string) => new TextEncoder().encode(text);
/**
 * Separates the two bytes of "ç" and of "ã", and "\r" from "\n", so both the decoder and the
 * splitting into lines must carry a remainder over.
 */
const singleBytes = (text: string) => [...bytes(text)].map((byte) => Uint8Array.of(byte));

/** Only the next request gets it. */
const answerWith = (reply: Response) => {
  const real = globalThis.fetch;
  vi.stubGlobal('fetch', async () => {
    vi.stubGlobal('fetch', real);
    return reply;
  });
};

// In the second case one line is cut JSON and one is a valid null; neither may end the answer. In
// the third, "data:x" lacks the space after the colon and is ignored, while the last piece has no
// line break and is only found when the stream ends.
test.each([
  ['cut within letters and lines', `${piece('Ação')}\r\n\r\n${piece(' já')}\n\ndata: [DONE]\n\n`, 'Ação já'],
  ['with a broken line in the middle', `${piece('a')}\ndata: {"choi\ndata: null\n${piece('b')}\n`, 'ab'],
  ['whose last line has no end', `: hello\n${piece('a')}\ndata:x\nevent: y\n${piece('b')}`, 'ab'],
])('an answer %s arrives whole', async (_, text, expected) => {
  answerWith(replyIn(singleBytes(text)));
  expect((await ask()).at(-1)).toBe(expected);
});

test('what had arrived before the line broke is kept, and the failure is told', async () => {
  answerWith(replyIn([bytes(`${piece('Metade')}\n`)], new TypeError('network error')));
  const answers: string[] = [];
  await expect(askAssistant([], (answer) => answers.push(answer))).rejects.toThrow('network error');
  expect(answers).toEqual(['Metade']);
});

// A message in the reply's JSON goes before the usual text for its status; "<html>" can't be
// parsed, so the usual text is used. The last reply succeeds but brings no words.
test.each([
  [new Response('{"error":"Volte amanhã"}', { status: 429 }), 'Volte amanhã'],
  [new Response('<html>', { status: 429 }), 'Limite de requisições excedido. Aguarde alguns segundos.'],
  [new Response(null, { status: 402 }), 'Créditos de IA esgotados.'],
  [new Response(null, { status: 500 }), 'Erro ao processar sua pergunta'],
  [new Response('data: [DONE]\n'), 'Resposta vazia'],
])('a refusal is told in words (%#)', async (reply, text) => {
  answerWith(reply);
  await expect(ask()).rejects.toThrow(text);
});

test('nobody is answered without a session', async () => {
  await supabase.auth.signOut();
  await expect(ask()).rejects.toThrow('Você precisa estar logado para usar o assistente.');
});
