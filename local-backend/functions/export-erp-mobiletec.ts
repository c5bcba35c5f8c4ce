/*
 * Passes an administrator's chosen order ids, turned into strings, to the shared sender; an empty
 * or missing list is refused before anything is sent.
 */
import { OutsideFailure } from './shared/askOutside';
import { forCompanyAdmins, Refusal } from './shared/companyAdmins';
import { sendToErp } from './shared/sendToErp';

/** Sends the orders that an administrator has chosen. */
export default forCompanyAdmins(async ({ tenantId, body, ...context }) => {
  const { mode = 'manual', pedido_ids: ids } = body;
  if (!Array.isArray(ids) || ids.length === 0) throw new Refusal(400, 'Informe os pedidos a enviar');
  try {
    return { ok: true, results: await sendToErp(context, tenantId, ids.map(String), String(mode)) };
  } catch (error) {
    // A failure outside becomes a 400 with its own message; other errors pass on unchanged.
    throw error instanceof OutsideFailure ? new Refusal(400, error.message) : error;
  }
});
