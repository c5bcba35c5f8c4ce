import { createClient } from '@supabase/supabase-js';
import { deviceText } from '@/shared/textStorage';
import { anonKey, backendUrl } from './env';
import type { Database } from './types';

const SESSION_KEY = `sb-${new URL(backendUrl).hostname.split('.')[0]}-auth-token`;

export const supabase = createClient<Database>(backendUrl, anonKey, { auth: { storageKey: SESSION_KEY } });

// Its own repeats keep a lost read waiting for seven seconds, while the saved copy could already be on the screen.
// Whoever reads decides about another try; the option itself is out of reach of `createClient`.
// biome-ignore lint/complexity/useLiteralKeys: only this spelling reaches a protected member
supabase['rest'].retry = false;

/** For signing out without a network: the client itself lets go of a session only when the server agrees. */
export const forgetStoredSession = () => deviceText.remove(SESSION_KEY);

/** False once the server has ended the session; a session that only waits for the network is still there. */
export const hasStoredSession = () => deviceText.read(SESSION_KEY) !== null;

/** Answers carry data and an error side by side; here the error becomes a thrown one with the backend's text. */
export function dataOrThrow<T>(answer: { data: T; error: { message: string } | null }): NonNullable<T> {
  if (answer.error) throw new Error(answer.error.message, { cause: answer.error });
  return answer.data as NonNullable<T>;
}
