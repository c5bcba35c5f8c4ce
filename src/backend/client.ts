import { createClient } from '@supabase/supabase-js';
import { enteredCompany } from '@/shared/enteredCompany';
import { parseJsonLeniently } from '@/shared/json';
import { deviceText } from '@/shared/textStorage';
import { anonKey, backendUrl, functionsUrl } from './env';
import { inOrderOfWeight } from './thinLine';
import type { Database } from './types';

const SESSION_KEY = `sb-${new URL(backendUrl).hostname.split('.')[0]}-auth-token`;

/**
 * How long the backend may stay silent. On a dead line a browser waits for many minutes, and all that waits to be
 * sent would wait with it. Procedures may work for a while; files and functions may take their time. The first that
 * fits counts.
 */
const SILENCE_LIMITS_MS = { '/auth/v1/': 20_000, '/rest/v1/rpc/': 120_000, '/rest/v1/': 30_000 };

/**
 * With a session that has run out and a line too weak to renew it, the client asks as a stranger. The backend then
 * answers that there is nothing, and that would be shown and kept in place of the saved rows.
 */
const asksAsStranger = (path: string, init?: RequestInit) =>
  path.includes('/rest/v1/') &&
  new Headers(init?.headers).get('Authorization') === `Bearer ${anonKey}` &&
  hasStoredSession();

/**
 * Then the backend answers for that company alone, or refuses. The sign-in service knows no companies, and a hosted one
 * turns away what carries a header that it doesn't know.
 */
function withCompanyPass(address: string, init?: RequestInit): RequestInit | undefined {
  if (!enteredCompany || address.includes('/auth/v1/')) return init;
  const headers = new Headers(init?.headers);
  headers.set('x-company-pass', enteredCompany.pass);
  return { ...init, headers };
}

const fetchInTime: typeof fetch = async (input, given) => {
  if (asksAsStranger(String(input), given)) throw new TypeError('Failed to fetch: session not renewed');
  const init = withCompanyPass(String(input), given);
  return inOrderOfWeight(String(input), init, async (interruption) => {
    const limit = Object.entries(SILENCE_LIMITS_MS).find(([path]) => String(input).includes(path));
    if (!limit || init?.signal) return fetch(input, init);
    const cancel = new AbortController();
    const stop = () => cancel.abort();
    const timer = setTimeout(stop, limit[1]);
    interruption?.addEventListener('abort', stop);
    try {
      return await fetch(input, { ...init, signal: cancel.signal });
    } finally {
      clearTimeout(timer);
    }
  });
};

export const supabase = createClient<Database>(backendUrl, anonKey, {
  auth: { storageKey: SESSION_KEY },
  global: { fetch: fetchInTime },
});

// Its own repeats keep a lost read waiting for seven seconds, while the saved copy could already be on the screen.
// Whoever reads decides about another try; the option itself is out of reach of `createClient`.
// biome-ignore lint/complexity/useLiteralKeys: only this spelling reaches a protected member
supabase['rest'].retry = false;
// biome-ignore lint/complexity/useLiteralKeys: only this spelling reaches a protected member
supabase['functionsUrl'] = new URL(functionsUrl);

/** For signing out without a network: the client itself lets go of a session only when the server agrees. */
export const forgetStoredSession = () => deviceText.remove(SESSION_KEY);

/** False once the server has ended the session; a session that only waits for the network is still there. */
export const hasStoredSession = () => deviceText.read(SESSION_KEY) !== null;

/** Who is signed in, without the wait for a renewed session that the client's own answer may take. */
export const storedUserId = (): string | null =>
  parseJsonLeniently<{ user?: { id?: string } }>(deviceText.read(SESSION_KEY))?.user?.id ?? null;

export { dataOrNone, dataOrThrow } from './answers';
