/*
 * Carries out one set of login operations in two ways: with SQL against the `auth` tables of a
 * given database, or through the admin client of a hosted project. Callers hold just the `Logins`
 * shape and need not know which one is behind it. Neither way looks at who is asking.
 */
import { GoTrueAdminApi } from '@supabase/supabase-js';
import type { Database } from './database';
import { changeLogin, createLogin, type LoginChange, LoginRefused } from './logins';

export type Login = { id: string; email: string };
export type NewLogin = { email: string; password: string; metadata?: Record<string, unknown> };

/** People's logins, for functions that have checked their caller. A refusal is thrown as `LoginRefused`. */
export type Logins = {
  /** Confirmed at once. Its profile is there when this answers. */
  create: (login: NewLogin) => Promise<Login>;
  change: (id: string, change: LoginChange) => Promise<void>;
  remove: (id: string) => Promise<void>;
};

export const ownLogins = (db: Database): Logins => ({
  create: (login) => createLogin(db, login),
  // `changeLogin` goes first: when it refuses the new values it throws, and the sessions stay as
  // they were.
  change: async (id, change) => {
    await changeLogin(db, id, change);
    // Whoever else knew the old password is signed out.
    if (change.password !== undefined) await db.query('delete from auth.sessions where user_id = $1', [id]);
  },
  remove: async (id) => {
    await db.query('delete from auth.users where id = $1', [id]);
  },
});

type Answer = { error: { status?: number; code?: string; message: string } | null };

/**
 * The admin client returns a refusal in `error`, so its answers must pass through here before they
 * are used. A 422 without a code becomes `LoginRefused` with 'validation_failed'; a 500, or an
 * error without a status, becomes a plain error that keeps the first one as its cause.
 */
function checkAnswer({ error }: Answer): void {
  if (!error) return;
  const { status, code, message } = error;
  if (status === 400 || status === 422) throw new LoginRefused(status, code ?? 'validation_failed', message);
  throw new Error(`O serviço de login recusou: ${message}`, { cause: error });
}

/** Logins of a hosted project belong to its sign-in service. */
export function hostedLogins(projectUrl: string, serviceRoleKey: string): Logins {
  const headers = { apikey: serviceRoleKey, Authorization: `Bearer ${serviceRoleKey}` };
  const admin = new GoTrueAdminApi({ url: `${projectUrl}/auth/v1`, headers });
  return {
    create: async ({ email, password, metadata }) => {
      const about = { email, password, user_metadata: metadata, email_confirm: true };
      const answer = await admin.createUser(about);
      checkAnswer(answer);
      return { id: answer.data.user!.id, email: answer.data.user!.email! };
    },
    change: async (id, { email, password, metadata }) => {
      // A new address counts as confirmed at once, as in `create`. Without one, neither field is
      // sent, so the present address and its state stay untouched.
      const confirmed = email === undefined ? {} : { email, email_confirm: true };
      checkAnswer(await admin.updateUserById(id, { ...confirmed, password, user_metadata: metadata }));
    },
    remove: async (id) => {
      checkAnswer(await admin.deleteUser(id));
    },
  };
}
