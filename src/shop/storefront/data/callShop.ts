/*
 * Posts a JSON body to a shop function and returns the parsed answer, whose shape is not checked.
 * Timeouts, error statuses and unreadable bodies share one message; other network failures pass
 * through unchanged.
 */
import { anonKey, functionsUrl } from '@/backend/env';

/**
 * Also covers reading the body.
 */
const LONGEST_MS = 30_000;

/** Edge functions for people without a login of this system. */
export async function callShop<Answer>(
  name: 'vitrine-auth' | 'vitrine-orders',
  body: object,
): Promise<Answer> {
  const silent = 'A loja não respondeu. Tente novamente.';
  const answer = await fetch(`${functionsUrl}/${name}`, {
    method: 'POST',
    headers: { apikey: anonKey, Authorization: `Bearer ${anonKey}`, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(LONGEST_MS),
  }).catch((cause) => {
    throw cause.name === 'TimeoutError' ? new Error(silent, { cause }) : cause;
  });
  if (!answer.ok) throw new Error(silent);
  return answer.json().catch((cause) => {
    // Broken off on the way.
    throw new Error(silent, { cause });
  });
}
