/*
 * Lets a function run only for the administrator of a company, bound to that company. The wrapper
 * first asks the database, through `asCaller`, which company the caller belongs to and whether he
 * administers it; only then does it read the body and hand both to the work. A `Refusal` or
 * `LoginRefused` thrown on the way becomes a JSON answer with its status, and other errors pass
 * through. Two helpers let the work demand a text field and find a login within the company.
 */
import type { EdgeFunction, FunctionContext } from '../../server/functionRoutes';
import { LoginRefused } from '../../server/logins';
import { bodyOf } from './bodyOf';

/** Told to the caller as it stands. */
export class Refusal extends Error {
  constructor(
    readonly status: 400 | 401 | 403 | 404 | 429 | 503,
    message: string,
  ) {
    super(message);
  }
}

export type AdminCall = FunctionContext & {
  request: Request;
  /** The company that the caller administers. */
  tenantId: string;
  body: Record<string, unknown>;
};

const loginRefusals: Record<string, string> = {
  user_already_exists: 'Já existe um usuário com este email',
  email_exists: 'Já existe um usuário com este email',
  weak_password:
    'Senha curta ou fraca demais. Use uma mais longa, com letras maiúsculas e minúsculas, números e símbolos.',
  validation_failed: 'Email inválido',
  email_address_invalid: 'Email inválido',
};

/**
 * The company comes from the database, not from the request. Without `claims.sub` no query is
 * made, and the caller gets the same 403 as somebody who is no administrator.
 */
async function administeredCompany({ claims, asCaller }: FunctionContext): Promise<string> {
  const [caller] = claims.sub
    ? await asCaller<{ tenant_id: string; is_admin: boolean }>(
        'select current_tenant_id() as tenant_id, is_admin() as is_admin',
      )
    : [];
  if (!caller?.is_admin) throw new Refusal(403, 'Somente administradores ativos podem fazer isso');
  return caller.tenant_id;
}

/** Refusals answer with `error` in words. */
export const answerRefusals =
  (run: (request: Request, context: FunctionContext) => Promise<object>): EdgeFunction =>
  async (request, context) => {
    try {
      return Response.json(await run(request, context));
    } catch (error) {
      if (error instanceof Refusal) return Response.json({ error: error.message }, { status: error.status });
      if (error instanceof LoginRefused) {
        // A code without an entry in `loginRefusals` keeps the message it came with.
        const message = loginRefusals[error.code] ?? error.message;
        return Response.json({ error: message }, { status: error.status });
      }
      throw error;
    }
  };

/** A function for the active administrators of a company. */
export const forCompanyAdmins = (run: (call: AdminCall) => Promise<object>): EdgeFunction =>
  answerRefusals(async (request, context) => {
    const tenantId = await administeredCompany(context);
    // The body stays in a field of its own, so a `tenantId` sent along in it cannot take the place
    // of the checked one.
    return run({ ...context, request, tenantId, body: await bodyOf(request) });
  });

export function requiredText(body: Record<string, unknown>, field: string, missing: string): string {
  const value = body[field];
  // Only the check trims: "  " is refused, but " a " comes back with its spaces.
  if (typeof value !== 'string' || !value.trim()) throw new Refusal(400, missing);
  return value;
}

export type CompanyLogin = { id: string; nome: string | null; email: string | null };

/**
 * The login of somebody of the caller's company. Who also belongs to another company is out of reach: one
 * administrator could otherwise take over a login that opens the other's data.
 */
export async function companyLogin({ asService, tenantId, body }: AdminCall): Promise<CompanyLogin> {
  // The id is compared as text in the query below, so one that is no UUID ends in the 404 and not
  // in a failed cast.
  const userId = requiredText(body, 'userId', 'Informe o usuário');
  const [login] = await asService<CompanyLogin & { is_shared: boolean }>(
    `select p.id, p.nome, p.email, private.belongs_elsewhere(p.id, $2) as is_shared
     from profiles p
     where p.id::text = $1 and p.id in (
       select user_id from tenant_members where tenant_id = $2
       union select user_id from clientes_usuarios where tenant_id = $2
       union select user_id from solicitacoes_b2b where tenant_id = $2)`,
    [userId, tenantId],
  );
  if (!login) throw new Refusal(404, 'Usuário não encontrado nesta empresa');
  if (login.is_shared) throw new Refusal(403, 'Este usuário também pertence a outra empresa');
  return login;
}
