import type { EdgeFunction } from '../server/functionRoutes';

/** Pressed by several people at once, the work is still done once. */
const running = new Set<string>();

/** Answers at once; the analyses follow, one team after the other, so that nobody's reads wait long. */
const refreshAnalytics: EdgeFunction = async (_request, { asCaller, asService, inBackground }) => {
  const [caller] = await asCaller<{ tenant: string | null; staff: boolean }>(
    'select current_tenant_id() as tenant, is_staff() as staff',
  );
  const tenant = caller?.tenant;
  if (!tenant || !caller.staff) return Response.json({ error: 'Acesso negado' }, { status: 403 });

  async function refreshAll() {
    const sellers = await asService<{ id: string | null }>(
      'select id from vendedores where tenant_id = $1 and ativo order by id',
      [tenant],
    );
    // The company's own comes last: its moment tells that all of them are done.
    for (const { id } of [...sellers, { id: null }]) {
      await asService('select private.refresh_analytics($1, $2)', [tenant, id]);
    }
  }
  if (!running.has(tenant)) {
    running.add(tenant);
    inBackground(refreshAll().finally(() => running.delete(tenant)));
  }
  return Response.json({ started: true });
};
export default refreshAnalytics;
