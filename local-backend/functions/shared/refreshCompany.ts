import type { FunctionContext } from '../../server/functionRoutes';

/** Pressed by several people at once, the work is still done once. */
const running = new Set<string>();

/** Makes a company's analyses anew, one team after the other, so that nobody's reads wait long. */
export async function refreshCompany({ asService }: FunctionContext, tenant: string) {
  if (running.has(tenant)) return;
  running.add(tenant);
  try {
    const sellers = await asService<{ id: string | null }>(
      'select id from vendedores where tenant_id = $1 and ativo order by id',
      [tenant],
    );
    // The company's own comes last: its moment tells that all of them are done.
    for (const { id } of [...sellers, { id: null }]) {
      await asService('select private.refresh_analytics($1, $2)', [tenant, id]);
    }
    await asService('select private.fill_figures($1)', [tenant]);
  } finally {
    running.delete(tenant);
  }
}
