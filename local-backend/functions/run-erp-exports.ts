/*
 * Hands due orders to each company's ERP in the background, so the caller gets its answer at once.
 * A service-role call asks the database which companies are due, passing along those still being
 * sent, and starts one send per company. Each send boils its outcome down to one error or null per
 * order and reports the refused ones in a single call.
 */
import type { EdgeFunction, FunctionContext } from '../server/functionRoutes';
import { OutsideFailure } from './shared/askOutside';
import { AUTOMATIC, sendToErp } from './shared/sendToErp';

/** Nobody waits for another company's slow ERP. */
const underWay = new Set<string>();

type Due = { tenant_id: string; pedidos: string[] };

async function send(context: FunctionContext, { tenant_id, pedidos }: Due) {
  const { asService } = context;
  let failures: (string | null)[];
  try {
    failures = (await sendToErp(context, tenant_id, pedidos, AUTOMATIC)).map(({ error }) => error);
  } catch (error) {
    if (!(error instanceof OutsideFailure)) throw error;
    await asService(
      `insert into erp_export_log (tenant_id, success, executed_mode, error) values ($1, false, $2, $3)`,
      [tenant_id, AUTOMATIC, error.message],
    );
    // A throw leaves no result per order, so each order gets the same message: three orders still
    // count as three refusals below.
    failures = pedidos.map(() => error.message);
  }
  const refused = failures.filter((reason) => reason !== null);
  if (refused.length > 0)
    await asService('select private.tell_erp_failure($1, $2, $3)', [tenant_id, refused.length, refused[0]]);
}

/** Called every few seconds: sends the orders of companies that have chosen "Envio automático" and whose time has come. */
const runErpExports: EdgeFunction = async (_request, context) => {
  if (context.claims.role !== 'service_role')
    return Response.json({ error: 'Não autorizado' }, { status: 403 });
  const due = await context.asService<Due>('select * from private.begin_erp_exports($1)', [[...underWay]]);
  for (const company of due) {
    // Marked before the send starts, so the next call already passes this company along; finally
    // unmarks it even when the send throws.
    underWay.add(company.tenant_id);
    context.inBackground(send(context, company).finally(() => underWay.delete(company.tenant_id)));
  }
  return Response.json({ companies: due.length });
};
export default runErpExports;
