import { supabase } from '@/backend/client';
import { functionsUrl } from '@/backend/env';
import { parseJsonLeniently } from '@/shared/json';
import type { ChatMessage } from '../rules/chat';

const REFUSALS: Readonly<Record<number, string>> = {
  402: 'Créditos de IA esgotados.',
  429: 'Limite de requisições excedido. Aguarde alguns segundos.',
};

const END = '[DONE]';
type Chunk = { choices?: { delta?: { content?: unknown } }[] } | null;

/** What one line of the stream adds to the answer. A broken one costs its own words, not the rest of the answer. */
function pieceOf(line: string): string {
  if (!line.startsWith('data: ')) return '';
  const content = parseJsonLeniently<Chunk>(line.slice('data: '.length).trim())?.choices?.[0]?.delta?.content;
  return typeof content === 'string' ? content : '';
}

/** Asks with the whole talk, and hands over the answer as far as it has come, each time it has grown. */
export async function askAssistant(messages: readonly ChatMessage[], onAnswer: (answer: string) => void) {
  const { data } = await supabase.auth.getSession();
  if (!data.session) throw new Error('Você precisa estar logado para usar o assistente.');
  const reply = await fetch(`${functionsUrl}/docs-chat`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${data.session.access_token}` },
    body: JSON.stringify({ messages }),
  });
  if (!reply.ok) {
    const refusal = parseJsonLeniently<{ error?: unknown }>(await reply.text())?.error;
    const usual = REFUSALS[reply.status] ?? 'Erro ao processar sua pergunta';
    throw new Error(typeof refusal === 'string' && refusal ? refusal : usual);
  }
  let answer = '';
  for await (const line of linesOf(reply.body)) {
    if (line.trim() === `data: ${END}`) break;
    const piece = pieceOf(line);
    if (!piece) continue;
    answer += piece;
    onAnswer(answer);
  }
  if (!answer) throw new Error('Resposta vazia');
}

async function* linesOf(body: ReadableStream<Uint8Array> | null) {
  if (!body) return;
  const reader = body.getReader();
  const decoder = new TextDecoder();
  let rest = '';
  try {
    while (true) {
      const { done, value } = await reader.read();
      rest += done ? decoder.decode() : decoder.decode(value, { stream: true });
      const lines = rest.split(/\r?\n/);
      // The last one may go on in the next chunk.
      rest = done ? '' : lines.pop()!;
      yield* lines;
      if (done) return;
    }
  } finally {
    // A stream that has failed refuses even this.
    reader.cancel().catch(() => {});
  }
}
