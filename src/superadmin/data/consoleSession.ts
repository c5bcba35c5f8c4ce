/*
 * Holds the super admin session in tab storage and tells React whether it is open. Opening checks
 * the password on the server, stores token and expiry and then notifies the listeners; closing
 * wipes both the storage and the console's cached queries. Expiry is noticed whenever the token is
 * read, be it by a request, a render or the timer.
 */
import { useSyncExternalStore } from 'react';
import { callFunction } from '@/backend/callFunction';
import { useWrite } from '@/backend/useWrite';
import { queryClient } from '@/offline/queries/queryClient';
import { tabText } from '@/shared/textStorage';

const VERIFIED = 'super_admin_verified';
const TOKEN = 'super_admin_token';
const EXPIRES = 'super_admin_expires';

const listeners = new Set<() => void>();
const tell = () => {
  for (const listener of listeners) listener();
};

/** Names, e-mails and credentials of every company: none of it outlives the console. */
const isOfConsole = ([head]: readonly unknown[]) =>
  typeof head === 'string' && /^(super-admin-|workspace-|mapping-names$)/.test(head);

/**
 * The stored keys go first: listeners that ask again during `tell` then find no token, so closing
 * does not start over. Running queries are cancelled before their entries are removed.
 */
export function closeConsole() {
  for (const key of [VERIFIED, TOKEN, EXPIRES]) tabText.remove(key);
  void queryClient.cancelQueries({ predicate: ({ queryKey }) => isOfConsole(queryKey) });
  queryClient.removeQueries({ predicate: ({ queryKey }) => isOfConsole(queryKey) });
  tell();
}

/**
 * More than a getter: an expired token closes the console. With an expiry of 1000, a call at 1000
 * still returns the token and one at 1001 closes. Unreadable text parses to NaN, fails the
 * comparison and closes too.
 */
export function getSuperAdminToken(now = Date.now()): string | null {
  const token = tabText.read(TOKEN);
  const expires = tabText.read(EXPIRES);
  if (!token || expires === null) return null;
  if (now <= Number.parseInt(expires, 10)) return token;
  closeConsole();
  return null;
}

const isOpen = () => tabText.read(VERIFIED) === 'true' && getSuperAdminToken() !== null;

/** An open console closes by itself when its time is over. */
const CHECK_EVERY_MS = 15_000;

/**
 * Each subscriber runs its own timer, cleared when it unsubscribes. The timer needs only to read
 * the token, since that read does the closing and notifying.
 */
function listen(listener: () => void) {
  listeners.add(listener);
  const timer = setInterval(getSuperAdminToken, CHECK_EVERY_MS);
  return () => {
    clearInterval(timer);
    listeners.delete(listener);
  };
}

export const useIsConsoleOpen = () => useSyncExternalStore(listen, isOpen);

type Check = { valid?: boolean; token?: string; expires_at?: number };

/** Answers whether the console is open now. */
export async function openConsole(password: string): Promise<boolean> {
  const { valid, token, expires_at } =
    (await callFunction<Check>('verify-master-password', { password })) ?? {};
  if (valid !== true || !token) return false;
  // Without its end the token would count as expired at once, behind a notice that tells of success.
  if (typeof expires_at !== 'number') throw new Error('A resposta do servidor está incompleta.');
  tabText.write(EXPIRES, String(expires_at));
  tabText.write(TOKEN, token);
  tabText.write(VERIFIED, 'true');
  // Comes after all three writes, because listeners check them at once.
  tell();
  return true;
}

export const useOpenConsole = () =>
  useWrite({
    write: openConsole,
    // A wrong password is a completed write that answers false, so its notice is chosen here and
    // not through `failureTitle`.
    success: (isRight) =>
      isRight ? { title: 'Acesso autorizado' } : { title: 'Senha incorreta', variant: 'destructive' },
    failureTitle: 'Erro ao verificar senha',
    changes: [],
  });
