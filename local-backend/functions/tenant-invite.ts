import { forCompanyAdmins, Refusal } from './shared/companyAdmins';

/** A link that lets one person into the company within seven days; with an e-mail, only that person. */
export default forCompanyAdmins(async ({ asCaller, claims, tenantId, body, request }) => {
  const [member] = await asCaller<{ role: string }>(
    'select role from tenant_members where user_id = $1 and tenant_id = $2 and ativo',
    [claims.sub, tenantId],
  );
  // A platform operator who has entered the company is no member of it.
  if (!claims.headers && member?.role !== 'owner' && member?.role !== 'admin') {
    throw new Refusal(403, 'Somente os responsáveis pela empresa podem convidar');
  }
  const email = typeof body.email === 'string' ? body.email.trim().toLowerCase() || null : null;
  const role = body.inviteRole === 'admin' ? 'admin' : 'user';
  const [invitation] = await asCaller<{ token: string }>(
    'insert into tenant_invitations (tenant_id, email, role) values ($1, $2, $3) returning token',
    [tenantId, email, role],
  );
  const site = request.headers.get('Origin') ?? '';
  return { success: true, inviteUrl: `${site}/auth?invite=${invitation?.token}` };
});
