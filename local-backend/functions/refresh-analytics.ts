/*
 * Lets staff start `refreshCompany` for their own company, which the database tells and not the
 * request.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { refreshCompany } from './shared/refreshCompany';

/** Answers at once; the analyses follow. */
const refreshAnalytics: EdgeFunction = async (_request, context) => {
  const [caller] = await context.asCaller<{ tenant: string | null; staff: boolean }>(
    'select current_tenant_id() as tenant, is_staff() as staff',
  );
  const tenant = caller?.tenant;
  // A caller without a company is refused like one who isn't staff.
  if (!tenant || !caller.staff) return Response.json({ error: 'Acesso negado' }, { status: 403 });
  context.inBackground(refreshCompany(context, tenant));
  return Response.json({ started: true });
};
export default refreshAnalytics;
