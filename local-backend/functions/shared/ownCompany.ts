import type { FunctionContext } from '../../server/functionRoutes';

/** Null for a member of the company that the call names, or of any when it names none; else the refusal. */
export async function refuseOutsider(
  { claims, asCaller }: FunctionContext,
  tenantId: unknown,
): Promise<Response | null> {
  const [caller] = claims.sub
    ? await asCaller<{ tenant_id: string | null }>('select current_tenant_id() as tenant_id where is_staff()')
    : [];
  if (caller?.tenant_id && (!tenantId || tenantId === caller.tenant_id)) return null;
  return Response.json({ error: 'Você não tem acesso a esta empresa' }, { status: 403 });
}
