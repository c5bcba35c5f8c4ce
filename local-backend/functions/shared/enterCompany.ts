import { createHash, randomBytes } from 'node:crypto';
import type { WorkspaceCall } from './workspaceCall';

/** A pass for this one company, which opens it to a signed-in administrator until the console closes. */
export async function enterCompany({ asService, tenantId, expiresAt }: WorkspaceCall) {
  const pass = randomBytes(32).toString('base64url');
  await asService(
    `with ended as (delete from private.passes_empresa where valido_ate < now())
     insert into private.passes_empresa (hash, tenant_id, valido_ate) values ($1, $2, $3)`,
    [createHash('sha256').update(pass).digest('hex'), tenantId, new Date(expiresAt).toISOString()],
  );
  return { pass };
}
