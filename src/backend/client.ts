import { AuthRetryableFetchError, createClient } from '@supabase/supabase-js';
import { isOfflineNow, lookAgainSoon } from '@/offline/connection/monitor';
import { learnServerTime } from '@/shared/clock';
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

/** Who works here, also after the server has ended the session; only signing out forgets it. */
const knowsItsUser = () => hasStoredSession() || deviceText.read('app:lastUserId') !== null;

/** Whoever signs up or in is a stranger still. */
const isAtTheDoor = () => globalThis.location?.pathname.startsWith('/auth') ?? false;

/**
 * With a session that has ended, or has run out on a line too weak to renew it, the client asks as a stranger. The
 * backend then answers that there is nothing, and that would be shown and kept in place of the saved rows; and an
 * order would be refused that can wait on the device until its author has signed in again.
 */
const asksAsStranger = (path: string, init?: RequestInit) =>
  path.includes('/rest/v1/') &&
  new Headers(init?.headers).get('Authorization') === `Bearer ${anonKey}` &&
  (hasStoredSession() || (knowsItsUser() && !isAtTheDoor()));

/**
 * The client compares the end of a session with the device's clock. By the server's own figure a phone that runs an
 * hour fast would renew it many times a second; without it the client counts the session's length from now on.
 */
async function byOwnClock(answer: Response): Promise<Response> {
  if (!answer.ok) return answer;
  const { expires_at: end, ...session } = await answer.json();
  if (end && session.expires_in) learnServerTime((end - session.expires_in) * 1000);
  return Response.json(session, { status: answer.status, headers: answer.headers });
}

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

const SOONEST_RENEWAL_MS = 10_000;
let renewedAt = 0;

/** The device's clock was set back meanwhile: the client believes that the session goes on. */
function renewEndedSession() {
  if (Math.abs(Date.now() - renewedAt) < SOONEST_RENEWAL_MS) return;
  renewedAt = Date.now();
  void supabase.auth.refreshSession();
}

const fetchInTime: typeof fetch = async (input, given) => {
  const address = String(input);
  if (isOfflineNow() && address.includes('/rest/v1/')) {
    // What the device holds can be on the screen at once. Somebody is waiting, though: perhaps the line is back.
    lookAgainSoon();
    throw new TypeError('Failed to fetch: offline');
  }
  if (asksAsStranger(address, given)) throw new TypeError('Failed to fetch: session not renewed');
  const init = withCompanyPass(address, given);
  return inOrderOfWeight(address, init, async (interruption) => {
    const limit = Object.entries(SILENCE_LIMITS_MS).find(([path]) => address.includes(path));
    if (!limit || init?.signal) return fetch(input, init);
    const cancel = new AbortController();
    const stop = () => cancel.abort();
    const timer = setTimeout(stop, limit[1]);
    interruption?.addEventListener('abort', stop);
    try {
      const answer = await fetch(input, { ...init, signal: cancel.signal });
      if (answer.status === 401 && hasStoredSession()) renewEndedSession();
      return address.includes('/auth/v1/token') ? await byOwnClock(answer) : answer;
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

// Renewing a session takes half a minute of attempts, for which every read would wait.
// biome-ignore lint/complexity/useLiteralKeys: only this spelling reaches a private member
const renewSession = supabase.auth['_callRefreshToken'].bind(supabase.auth);
// biome-ignore lint/complexity/useLiteralKeys: only this spelling reaches a private member
supabase.auth['_callRefreshToken'] = async (token: string) =>
  isOfflineNow()
    ? { data: null, error: new AuthRetryableFetchError('Failed to fetch: offline', 0) }
    : renewSession(token);

// biome-ignore lint/complexity/useLiteralKeys: only this spelling reaches a protected member
supabase['functionsUrl'] = new URL(functionsUrl);

/** For signing out without a network: the client itself lets go of a session only when the server agrees. */
export const forgetStoredSession = () => deviceText.remove(SESSION_KEY);

/** False once the server has ended the session; a session that only waits for the network is still there. */
export const hasStoredSession = () => deviceText.read(SESSION_KEY) !== null;

/** Who is signed in, without the wait for a renewed session that the client's own answer may take. */
export const storedUserId = (): string | null =>
  parseJsonLeniently<{ user?: { id?: string } }>(deviceText.read(SESSION_KEY))?.user?.id ?? null;

export { dataOrNone, dataOrThrow, readOrNone } from './answers';
