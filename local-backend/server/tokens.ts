import type { MiddlewareHandler } from 'hono';
import { errors, jwtVerify, SignJWT } from 'jose';
import { type Claims, claimsOfRequest, type DatabaseRole, databaseRoles } from './claims';
import type { BackendEnv, Context } from './context';

/** Without `lifetimeSeconds` the token never ends: that is how the project's own keys are made. */
export function signToken(secret: Uint8Array, claims: Claims, lifetimeSeconds?: number): Promise<string> {
  const token = new SignJWT(claims).setProtectedHeader({ alg: 'HS256', typ: 'JWT' });
  if (lifetimeSeconds !== undefined) {
    const now = Math.floor(Date.now() / 1000);
    token.setIssuedAt(now).setExpirationTime(now + lifetimeSeconds);
  }
  return token.sign(secret);
}

/** Throws an error of `jose` when the token was not signed here, has ended, or names no known role. */
export async function verifyToken(secret: Uint8Array, token: string): Promise<Claims> {
  const { payload } = await jwtVerify(token, secret, { algorithms: ['HS256'] });
  if (!databaseRoles.includes(payload.role as DatabaseRole)) throw new errors.JWTInvalid('Unknown role');
  return payload as Claims;
}

/**
 * Lets a request pass that carries one of the project's keys, and keeps the claims of its login (or of the
 * key itself) in `c.var.claims`. Browsers cannot set headers on sockets, so the key may stand in the address.
 */
export function checkTokens(context: Context): MiddlewareHandler<BackendEnv> {
  return async (c, next) => {
    const bearer = c.req.header('authorization')?.replace(/^Bearer\s+/i, '');
    const apiKey = c.req.header('apikey') ?? c.req.query('apikey') ?? bearer;
    if (!apiKey) {
      return c.json(
        { message: 'No API key found in request', hint: 'No `apikey` request header was found.' },
        401,
      );
    }
    try {
      const keyClaims = await verifyToken(context.secret, apiKey);
      const claims = bearer && bearer !== apiKey ? await verifyToken(context.secret, bearer) : keyClaims;
      c.set(
        'claims',
        claimsOfRequest(claims, (name) => c.req.header(name)),
      );
    } catch (error) {
      const message = error instanceof errors.JWTExpired ? 'JWT expired' : 'Invalid JWT';
      return c.json({ code: 'PGRST301', message, details: null, hint: null }, 401);
    }
    await next();
  };
}
