/*
 * Streams an answer from the help texts to a signed-in user as server-sent events. The whole
 * answer is known before the stream starts; it is then cut into words that go out one at a time
 * with a pause between them, and [DONE] marks the end. The flag isWanted links the two halves of
 * the stream: cancel clears it, and sending stops.
 */
import type { ChatMessage } from '../../src/help/rules/chat';
import { helpAnswer } from '../../src/help/rules/helpAnswer';
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';

/** As fast as somebody reads along. */
const WORD_MS = 15;
const pause = () => new Promise((resolve) => setTimeout(resolve, WORD_MS));

/**
 * A null entry is read as an empty object, so it fails the check instead of throwing.
 */
const isMessage = (value: unknown): value is ChatMessage => {
  const { role, content } = (value ?? {}) as Record<string, unknown>;
  return (role === 'user' || role === 'assistant') && typeof content === 'string';
};

/** Answers questions about the app from its own help texts, word by word. */
const answerQuestion: EdgeFunction = async (request, { claims }) => {
  if (!claims.sub) return Response.json({ error: 'Entre para usar o assistente.' }, { status: 401 });
  const { messages } = await bodyOf<{ messages?: unknown }>(request);
  if (!Array.isArray(messages) || !messages.every(isMessage) || messages.at(-1)?.role !== 'user') {
    return Response.json({ error: 'Envie uma pergunta.' }, { status: 400 });
  }
  // Each piece keeps the space before its word: "Olá, tudo bem" becomes "Olá,", " tudo" and "
  // bem", which the reader can simply join.
  const words = helpAnswer(messages).match(/\s*\S+/g) ?? [];
  const encoder = new TextEncoder();
  let isWanted = true;
  const body = new ReadableStream<Uint8Array>({
    async start(stream) {
      // Enqueueing into a cancelled stream throws, hence the check before each piece and again
      // before close.
      const send = (data: string) => isWanted && stream.enqueue(encoder.encode(`data: ${data}\n\n`));
      for (const content of words) {
        send(JSON.stringify({ choices: [{ delta: { content } }] }));
        await pause();
      }
      send('[DONE]');
      if (isWanted) stream.close();
    },
    cancel() {
      isWanted = false;
    },
  });
  return new Response(body, {
    headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-cache' },
  });
};
export default answerQuestion;
