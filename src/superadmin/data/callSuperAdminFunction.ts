/*
 * Sends one request to the tenants or users function with the console's token in a header, and
 * returns the parsed reply or throws.
 */
import { functionsUrl } from '@/backend/env';
import { getSuperAdminToken } from './consoleSession';

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

const PATIENCE_MS = 60_000;

/** One request to the functions that keep companies and their people. */
export async function callSuperAdminFunction<Answer = unknown>(
  resource: 'tenants' | 'users',
  method: Method,
  body?: object,
  query: Record<string, string> = {},
): Promise<Answer> {
  // Reading the token closes the console if its time is over, so an expired session fails here
  // before any request leaves.
  const token = getSuperAdminToken();
  if (!token) throw new Error('Sessão Super Admin expirada. Faça login novamente.');
  const address = new URL(`${functionsUrl}/super-admin-${resource}`);
  for (const [name, value] of Object.entries(query)) address.searchParams.set(name, value);
  const answer = await fetch(address, {
    method,
    headers: { 'Content-Type': 'application/json', 'x-super-admin-token': token },
    body: body && JSON.stringify(body),
    signal: AbortSignal.timeout(PATIENCE_MS),
  });
  // Parsed before the status is checked, because a refusal carries its message in the body.
  const reply = await answer.json();
  if (!answer.ok) throw new Error(reply?.error || 'Erro na operação');
  return reply as Answer;
}
