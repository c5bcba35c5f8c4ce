/*
 * Answers the login calls of the client library: signing up and in, renewing, signing out, and
 * changing logins as the user or with the service key. A sign-in creates a session, a short-lived
 * signed access token that names it, and a refresh token for renewal. Deleting the session row is
 * what ends a login, since `currentUser` and `refreshSession` both look for it. Routes registered
 * before `checkTokens` do without it, so `/user` and `/logout` check the token themselves.
 * Refusals are thrown as `LoginRefused` and become answers in `onError`.
 */
import { createHash, randomBytes } from 'node:crypto';
import { type Context as Call, Hono } from 'hono';
import { errors } from 'jose';
import type { BackendEnv, Context } from './context';
import type { Transaction } from './database';
import { changeLogin, createLogin, LoginRefused, type UserRow, userColumns } from './logins';
import { isPasswordRight } from './passwords';
import { checkTokens, signToken, verifyToken } from './tokens';

const SESSION_SECONDS = 3600;
/**
 * How long a spent refresh token is accepted whatever has happened to its successor.
 */
const REUSE_SECONDS = 10;

/**
 * Throws and never returns. Its type `never` lets it stand in a `return` of any type, and a call
 * without `return` stops the handler just the same.
 */
const refuse = (status: LoginRefused['status'], code: string, message: string): never => {
  throw new LoginRefused(status, code, message);
};

/** The user as the client library knows it. */
function toUser(row: UserRow) {
  // Fields are copied by name, not spread, because the row also holds `encrypted_password` and
  // `is_banned`, which the client must not receive.
  return {
    id: row.id,
    aud: 'authenticated',
    role: 'authenticated',
    email: row.email,
    phone: '',
    email_confirmed_at: row.email_confirmed_at,
    confirmed_at: row.email_confirmed_at,
    last_sign_in_at: row.last_sign_in_at,
    app_metadata: row.raw_app_meta_data,
    user_metadata: row.raw_user_meta_data,
    // An empty list would tell the client library that the address was taken already.
    identities: [
      {
        id: row.id,
        identity_id: row.id,
        user_id: row.id,
        provider: 'email',
        identity_data: { sub: row.id, email: row.email },
        created_at: row.created_at,
        updated_at: row.updated_at,
        last_sign_in_at: row.last_sign_in_at,
      },
    ],
    created_at: row.created_at,
    updated_at: row.updated_at,
    is_anonymous: false,
  };
}

const hashToken = (token: string) => createHash('sha256').update(token).digest('hex');

/**
 * Only the hash is stored, so the token itself exists nowhere but in the answer to the client. It
 * takes the caller's transaction so that the token is saved together with the session or the
 * spending that it belongs to.
 */
async function addRefreshToken(tx: Transaction, sessionId: string): Promise<string> {
  const token = randomBytes(24).toString('base64url');
  await tx.query('insert into auth.refresh_tokens (token_hash, session_id) values ($1, $2)', [
    hashToken(token),
    sessionId,
  ]);
  return token;
}

/**
 * `session_id` in the claims ties the access token to its session; without it `currentUser` would
 * find nobody. `expires_at` is in seconds, not milliseconds.
 */
async function answerWithSession(context: Context, user: UserRow, sessionId: string, refreshToken: string) {
  const claims = {
    aud: 'authenticated',
    sub: user.id,
    email: user.email,
    role: 'authenticated',
    user_metadata: user.raw_user_meta_data,
    app_metadata: user.raw_app_meta_data,
    session_id: sessionId,
  } as const;
  return {
    access_token: await signToken(context.secret, claims, SESSION_SECONDS),
    token_type: 'bearer',
    expires_in: SESSION_SECONDS,
    expires_at: Math.floor(Date.now() / 1000) + SESSION_SECONDS,
    refresh_token: refreshToken,
    user: toUser(user),
  };
}

async function startSession(context: Context, userId: string) {
  const { user, sessionId, refreshToken } = await context.db.transaction(async (tx) => {
    // Updated before the row is read for the answer, so `last_sign_in_at` already shows this
    // sign-in.
    const signedIn = await tx.query<UserRow>(
      `update auth.users set last_sign_in_at = now() where id = $1 returning ${userColumns}`,
      [userId],
    );
    const session = await tx.query<{ id: string }>(
      'insert into auth.sessions (user_id) values ($1) returning id',
      [userId],
    );
    const sessionId = session.rows[0]!.id;
    return { user: signedIn.rows[0]!, sessionId, refreshToken: await addRefreshToken(tx, sessionId) };
  });
  return answerWithSession(context, user, sessionId, refreshToken);
}

async function signIn(context: Context, email: unknown, password: unknown) {
  const { rows } = await context.db.query<UserRow>(
    `select ${userColumns} from auth.users where lower(email) = lower(trim($1))`,
    [String(email ?? '')],
  );
  const user = rows[0];
  const isRight = await isPasswordRight(String(password ?? ''), user?.encrypted_password ?? null);
  // An unknown address and a wrong password get the same answer, so it does not reveal which
  // addresses have a login. The ban is checked afterwards and is told only to someone who knows
  // the password.
  if (!user || !isRight) return refuse(400, 'invalid_credentials', 'Invalid login credentials');
  if (user.is_banned) return refuse(400, 'user_banned', 'User is banned');
  return startSession(context, user.id);
}

/**
 * Each refresh token is spent once. A spent one still counts for a moment (two tabs ask together), and for as
 * long as nobody has used its successor (the answer was lost on the way). Anything else is a stolen token.
 */
async function refreshSession(context: Context, token: unknown) {
  const hash = hashToken(String(token ?? ''));
  const outcome = await context.db.transaction(async (tx) => {
    // Say token A was used at 12:00:00 and B was given for it. At 12:00:05 A is still accepted. At
    // 12:05 it is accepted only if no later token of the session has been used; once B has been, A
    // is spent. `now()` stands still within a transaction, so a successor can bear the very moment
    // of `used_at`, hence `>=`.
    const found = await tx.query<UserRow & { session_id: string; is_spent: boolean }>(
      `select session.id as session_id, login.*,
         token.used_at is not null
           and token.used_at < now() - make_interval(secs => $2)
           and exists (select from auth.refresh_tokens later
                       where later.session_id = token.session_id
                         and later.created_at >= token.used_at and later.used_at is not null) as is_spent
       from auth.refresh_tokens token
       join auth.sessions session on session.id = token.session_id
       join (select ${userColumns} from auth.users) login on login.id = session.user_id
       where token.token_hash = $1`,
      [hash, REUSE_SECONDS],
    );
    const user = found.rows[0];
    if (!user) return 'unknown';
    if (user.is_spent || user.is_banned) {
      // Ends the session for whoever holds one of its tokens. The outcome is returned as a word
      // and refused only after the transaction, because an error thrown in here would roll this
      // deletion back.
      await tx.query('delete from auth.sessions where id = $1', [user.session_id]);
      return user.is_banned ? 'banned' : 'spent';
    }
    // `coalesce` keeps the moment of the first use; otherwise each repeat would start the ten
    // seconds anew.
    await tx.query(
      'update auth.refresh_tokens set used_at = coalesce(used_at, now()) where token_hash = $1',
      [hash],
    );
    return { user, refreshToken: await addRefreshToken(tx, user.session_id) };
  });
  if (outcome === 'unknown') {
    return refuse(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
  }
  if (outcome === 'spent') {
    return refuse(400, 'refresh_token_already_used', 'Invalid Refresh Token: Already Used');
  }
  if (outcome === 'banned') return refuse(400, 'user_banned', 'User is banned');
  return answerWithSession(context, outcome.user, outcome.user.session_id, outcome.refreshToken);
}

/** The login behind the call; its session must still be there, because a token outlives a sign-out. */
async function currentUser(context: Context, c: Call): Promise<{ user: UserRow; sessionId: string }> {
  const bearer = c.req.header('authorization')?.replace(/^Bearer\s+/i, '') ?? '';
  // Only an expired token gets 401. Any other bad or missing one becomes null, finds no session
  // below and ends in 403.
  const claims = await verifyToken(context.secret, bearer).catch((error) => {
    // A device whose clock is behind takes an ended token for a good one: it has to renew it, not to sign out.
    if (error instanceof errors.JWTExpired) return refuse(401, 'bad_jwt', 'invalid JWT: token is expired');
    return null;
  });
  const { rows } = await context.db.query<UserRow>(
    `select ${userColumns} from auth.users
     where id = (select user_id from auth.sessions where id = $1 and user_id = $2)`,
    [claims?.session_id ?? null, claims?.sub ?? null],
  );
  if (!rows[0]) {
    return refuse(403, 'session_not_found', 'Session from session_id claim in JWT does not exist');
  }
  // A row was found, so the claims had both a session and a user, and the assertions hold.
  return { user: rows[0], sessionId: claims!.session_id! };
}

type Body = { email?: string; password?: string; data?: Record<string, unknown>; refresh_token?: string };

/**
 * Checks only that the body is an object. Its fields may still have any type despite `Body`, which
 * is why `signIn` and `refreshSession` turn theirs into strings.
 */
const bodyOf = async (c: Call): Promise<Body> => {
  const body: unknown = await c.req.json().catch(() => null);
  if (typeof body !== 'object' || body === null) {
    return refuse(400, 'bad_json', 'Could not parse request body as JSON');
  }
  return body as Body;
};

export function authRoutes(context: Context) {
  const { db } = context;
  const routes = new Hono<BackendEnv>();

  routes.get('/health', (c) => c.json({ name: 'auth' }));
  routes.get('/settings', (c) =>
    c.json({ external: { email: true }, disable_signup: false, mailer_autoconfirm: true }),
  );

  // These two read the login's own token and answer a stale one in a way that ends the client's session.
  routes.get('/user', async (c) => c.json(toUser((await currentUser(context, c)).user)));
  // All refusals come before the first change, so a refused call leaves the login as it was. An
  // address that differs only in case or outer blanks is let through but not saved: `changeLogin`
  // gets just the password and the metadata.
  routes.put('/user', async (c) => {
    const { user, sessionId } = await currentUser(context, c);
    const { email, password, data } = await bodyOf(c);
    if (password && (await isPasswordRight(password, user.encrypted_password))) {
      refuse(422, 'same_password', 'New password should be different from the old password.');
    }
    // Salespeople are known by their address, and nobody here can confirm that a new one is his.
    if (email && email.trim().toLowerCase() !== user.email.toLowerCase()) {
      refuse(422, 'email_address_not_authorized', 'Only an administrator can change the address of a login');
    }
    const changed = await changeLogin(db, user.id, { password, metadata: data });
    if (password) {
      // A new password signs out all other devices and keeps the session that made the change.
      await db.query('delete from auth.sessions where user_id = $1 and id <> $2', [user.id, sessionId]);
    }
    return c.json(toUser(changed!));
  });
  routes.post('/logout', async (c) => {
    const { user, sessionId } = await currentUser(context, c);
    const scope = c.req.query('scope') ?? 'global';
    // Each variant has to mention `$2`, because both values are passed every time. The one for
    // `global` is true for any session, so it removes all of the user's sessions; the cast gives
    // PostgreSQL a type for a parameter that is compared with nothing.
    const condition = { local: 'and id = $2', others: 'and id <> $2' }[scope] ?? 'and $2::uuid is not null';
    await db.query(`delete from auth.sessions where user_id = $1 ${condition}`, [user.id, sessionId]);
    return c.body(null, 204);
  });

  // Applies to the routes registered after it. Moving one across this line changes whether its
  // token is checked here.
  routes.use(checkTokens(context));
  routes.post('/token', async (c) => {
    const { email, password, refresh_token } = await bodyOf(c);
    switch (c.req.query('grant_type')) {
      case 'password':
        return c.json(await signIn(context, email, password));
      case 'refresh_token':
        return c.json(await refreshSession(context, refresh_token));
      default:
        return refuse(400, 'unsupported_grant_type', 'unsupported_grant_type');
    }
  });
  // The new login is signed in at once, without confirming the address, in line with
  // `mailer_autoconfirm` in the settings.
  routes.post('/signup', async (c) => {
    const { email = '', password = '', data } = await bodyOf(c);
    const user = await createLogin(db, { email, password, metadata: data });
    return c.json(await startSession(context, user.id));
  });

  // For servers that hold the service key.
  type AdminBody = Body & { user_metadata?: Record<string, unknown> };
  // Reads the claims that `checkTokens` has stored, so it must stay below it. `refuse` throws
  // before `next` can run.
  routes.use('/admin/*', async (c, next) => {
    if (c.var.claims.role !== 'service_role') refuse(403, 'not_admin', 'User not allowed');
    await next();
  });
  routes.post('/admin/users', async (c) => {
    const { email = '', password = '', user_metadata: metadata } = (await bodyOf(c)) as AdminBody;
    return c.json(toUser(await createLogin(db, { email, password, metadata })));
  });
  routes.put('/admin/users/:id', async (c) => {
    const { email, password, user_metadata: metadata } = (await bodyOf(c)) as AdminBody;
    const change = { email, password, metadata };
    const changed = await changeLogin(db, c.req.param('id'), change).catch((error) => {
      // Hosted projects don't say here that the address is taken.
      throw error.code === 'email_exists' ? new Error('Error updating user') : error;
    });
    return changed ? c.json(toUser(changed)) : refuse(404, 'user_not_found', 'User not found');
  });
  // Answers the same whether or not such a login existed, so a repeated deletion is no error.
  routes.delete('/admin/users/:id', async (c) => {
    await db.query('delete from auth.users where id = $1', [c.req.param('id')]);
    return c.json({});
  });

  // Refusals go out with their own status and code. A weak password also carries its reasons.
  routes.onError((error, c) => {
    if (error instanceof LoginRefused) {
      const weak = error.code === 'weak_password' ? { weak_password: { reasons: ['length'] } } : {};
      return c.json(
        { code: error.status, error_code: error.code, msg: error.message, ...weak },
        error.status,
      );
    }
    // Text that no column can hold, such as one with a null character.
    if (/^22/.test((error as { code?: string }).code ?? '')) {
      return c.json({ code: 400, error_code: 'validation_failed', msg: error.message }, 400);
    }
    // Not the whole error: it carries the values of the statement, passwords' hashes among them.
    console.error(error.stack);
    return c.json(
      { code: 500, error_code: 'unexpected_failure', msg: `Falha no login: ${error.message}` },
      500,
    );
  });
  return routes;
}
