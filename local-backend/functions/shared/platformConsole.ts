import { createHmac, timingSafeEqual } from 'node:crypto';
import type { EdgeFunction, FunctionContext } from '../../server/functionRoutes';
import { bodyOf } from './bodyOf';
import { answerRefusals, Refusal } from './companyAdmins';
import { isUuid } from './shopAccounts';

/** A working day. */
const LIFETIME_MS = 8 * 60 * 60_000;

export function masterPassword(): string {
  const password = process.env.SUPER_ADMIN_PASSWORD;
  if (!password) throw new Refusal(503, 'A senha master ainda não foi definida neste projeto.');
  return password;
}

export const areEqual = (one: string, other: string) => {
  const [a, b] = [one, other].map((text) => createHmac('sha256', 'length').update(text).digest());
  return timingSafeEqual(a!, b!);
};

/** Signed with the master password, too: once that is changed, nobody's console stays open. */
const tokenUntil = (expiresAt: number, { serviceRoleKey }: FunctionContext) =>
  `${expiresAt}.${createHmac('sha256', `${serviceRoleKey} ${masterPassword()}`).update(`console ${expiresAt}`).digest('base64url')}`;

export function openConsole(context: FunctionContext) {
  const expiresAt = Date.now() + LIFETIME_MS;
  return { token: tokenUntil(expiresAt, context), expires_at: expiresAt };
}

export type ConsoleCall = FunctionContext & {
  request: Request;
  query: URLSearchParams;
  body: Record<string, unknown>;
  /** The console closes then. */
  expiresAt: number;
};

/** A function for the platform's operator, whoever is signed in to the app. */
export const forOperator = (run: (call: ConsoleCall) => Promise<object>): EdgeFunction =>
  answerRefusals(async (request, context) => {
    const token = request.headers.get('x-super-admin-token') ?? '';
    const expiresAt = Number.parseInt(token, 10);
    if (!(expiresAt >= Date.now()) || !areEqual(token, tokenUntil(expiresAt, context))) {
      throw new Refusal(401, 'Sessão Super Admin expirada. Faça login novamente.');
    }
    const query = new URL(request.url).searchParams;
    return run({ ...context, request, query, body: await bodyOf(request), expiresAt });
  });

/** Of a company or a row; anything else finds nothing. */
export function requiredId(value: unknown): string {
  if (!isUuid(value)) throw new Refusal(400, 'O registro indicado não é válido.');
  return value;
}

/** A write that found no row of this company. */
export function refuseMissing(rows: unknown[]): void {
  if (rows.length === 0) throw new Refusal(404, 'O registro não existe mais nesta empresa.');
}

const roles = ['owner', 'admin', 'user'];

export function requiredRole(value: unknown): string {
  if (typeof value !== 'string' || !roles.includes(value)) throw new Refusal(400, 'Papel inválido.');
  return value;
}
