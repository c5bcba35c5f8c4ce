/*
 * Creates and changes the rows of `auth.users`, on a database or inside a transaction that the
 * caller has opened. Input is checked and the password hashed before any SQL runs, so a refused
 * value leaves the table untouched. A taken address shows itself when the statement fails, and is
 * then turned into a `LoginRefused`, too.
 */
import type { Database, Transaction } from './database';
import { hashPassword } from './passwords';

type Queryable = Pick<Database | Transaction, 'query'>;
type Metadata = Record<string, unknown>;

/**
 * A field that is missing stays as it is in the row.
 */
export type LoginChange = { email?: string; password?: string; metadata?: Metadata };

export type UserRow = {
  id: string;
  email: string;
  encrypted_password: string | null;
  raw_app_meta_data: Metadata;
  raw_user_meta_data: Metadata;
  email_confirmed_at: Date | null;
  last_sign_in_at: Date | null;
  created_at: Date;
  updated_at: Date;
  /**
   * Worked out by `userColumns` at the time of the query; false where `banned_until` is null or
   * already past.
   */
  is_banned: boolean;
};

/** `banned_until` may be infinite, which has no place in a `Date`. */
export const userColumns = `id, email, encrypted_password, raw_app_meta_data, raw_user_meta_data,
  email_confirmed_at, last_sign_in_at, created_at, updated_at, coalesce(banned_until > now(), false) as is_banned`;

const SHORTEST_PASSWORD = 6;
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

/** A refusal that the caller can act on; `code` is what the client library sorts by. */
export class LoginRefused extends Error {
  constructor(
    readonly status: 400 | 401 | 403 | 404 | 422,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

function checkedEmail(email: unknown): string {
  const clean = typeof email === 'string' ? email.trim().toLowerCase() : '';
  if (!EMAIL.test(clean)) {
    throw new LoginRefused(400, 'validation_failed', 'Unable to validate email address: invalid format');
  }
  return clean;
}

/**
 * Not an async function: a weak password is thrown right here, before there is a promise. Callers
 * that `await` it inside an async function see a rejection either way.
 */
function hashChecked(password: unknown): Promise<string> {
  if (typeof password !== 'string' || password.length < SHORTEST_PASSWORD) {
    throw new LoginRefused(
      422,
      'weak_password',
      `Password should be at least ${SHORTEST_PASSWORD} characters.`,
    );
  }
  return hashPassword(password);
}

/**
 * 23505 is the unique violation of Postgres. The constraint is compared as well, because a
 * repeated id, or a trigger that fills another table, can raise the same code.
 */
const isTakenEmail = (error: unknown) =>
  (error as { code?: string; constraint?: string }).code === '23505' &&
  (error as { constraint?: string }).constraint === 'users_email_key';

/** Makes a confirmed login. Rows that belong to it (the profile) are made by triggers on `auth.users`. */
export async function createLogin(
  db: Queryable,
  { id, email, password, metadata }: { id?: string; email: string; password: string; metadata?: Metadata },
): Promise<UserRow> {
  const address = checkedEmail(email);
  const hash = await hashChecked(password);
  try {
    const { rows } = await db.query<UserRow>(
      `insert into auth.users (id, email, encrypted_password, email_confirmed_at, raw_user_meta_data)
       values (coalesce($1::uuid, gen_random_uuid()), $2, $3, now(), $4) returning ${userColumns}`,
      [id ?? null, address, hash, metadata ?? {}],
    );
    return rows[0]!;
  } catch (error) {
    if (isTakenEmail(error)) throw new LoginRefused(422, 'user_already_exists', 'User already registered');
    throw error;
  }
}

/** Metadata is merged; a key set to null disappears. Null when there is no such login. */
export async function changeLogin(
  db: Queryable,
  id: string,
  { email, password, metadata }: LoginChange,
): Promise<UserRow | null> {
  // Null stands for "leave it": `coalesce($2, email)` then keeps the old value. An empty text does
  // not get that far, since it fails the check.
  const address = email === undefined ? null : checkedEmail(email);
  const hash = password === undefined ? null : await hashChecked(password);
  try {
    // Merging goes by top-level keys: {a: 1, b: 2} changed with {b: null, c: 3} gives {a: 1, c:
    // 3}, while a nested object is replaced whole. If no key is left, `jsonb_object_agg` yields
    // null, which becomes an empty object.
    const { rows } = await db.query<UserRow>(
      `update auth.users set
         email = coalesce($2, email),
         encrypted_password = coalesce($3, encrypted_password),
         raw_user_meta_data = (
           select coalesce(jsonb_object_agg(key, value), '{}')
           from jsonb_each(raw_user_meta_data || $4::jsonb) where value <> 'null'),
         updated_at = now()
       where id = $1 returning ${userColumns}`,
      [id, address, hash, metadata ?? {}],
    );
    return rows[0] ?? null;
  } catch (error) {
    if (isTakenEmail(error)) {
      throw new LoginRefused(
        422,
        'email_exists',
        'A user with this email address has already been registered',
      );
    }
    throw error;
  }
}
