import { Refusal } from './shared/companyAdmins';
import { forOperator, requiredId } from './shared/platformConsole';
import { workspaceActions } from './shared/workspaceActions';

export const isOpen = true;

/** What the operator mends in one company. Every action is given its company, and touches no row of another. */
export default forOperator(async (call) => {
  const { action, tenant_id, data } = call.body;
  const run =
    typeof action === 'string' && Object.hasOwn(workspaceActions, action)
      ? workspaceActions[action]
      : undefined;
  if (!run) throw new Refusal(400, 'Ação desconhecida.');
  const tenantId = requiredId(tenant_id);
  const [company] = await call.asService('select from tenants where id = $1', [tenantId]);
  if (!company) throw new Refusal(404, 'A empresa não existe mais.');
  return run({ ...call, tenantId, data: (data ?? {}) as Record<string, unknown> });
});
