/*
 * Fetches a receipt with its expense and the company's rules, has readReceipt derive a reading
 * from that row, and turns the reading into a verdict that is both stored on the attachment and
 * returned.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { type PicturedReceipt, readReceipt } from './shared/readReceipt';

export const isStandIn = true;

type Receipt = PicturedReceipt & { enabled: boolean; needs_document: boolean };

/** Stands in for the service that reads pictures of receipts: passes most, doubts some and refuses what is forbidden. */
const validateReceipt: EdgeFunction = async (request, { asCaller, asService }) => {
  const { attachment_id: id, expense_id: expenseId } = await bodyOf(request);
  // Both ids must belong together, or no row comes back. A company without a configuration still
  // gets one: validation on, a document required and no prohibited terms.
  const [receipt] = await asCaller<Receipt>(
    `select a.file_name, a.size_bytes, e.amount::float as amount, e.expense_date::text as expense_date,
       c.codigo as category, coalesce(v.validation_enabled, true) as enabled,
       coalesce(v.require_valid_document, true) as needs_document, coalesce(v.prohibited_terms, '{}') as terms
     from expense_attachments a join supervisor_expenses e on e.id = a.expense_id
     left join expense_categories c on c.id = e.category_id
     left join expense_validation_config v on v.tenant_id = e.tenant_id
     where a.id = $1 and e.id = $2`,
    [id, expenseId],
  );
  if (!receipt) return Response.json({ error: 'Comprovante não encontrado' }, { status: 404 });
  // With validation switched off the answer is empty and nothing is written, so an earlier
  // analysis stays as it was.
  if (!receipt.enabled) return Response.json({});

  const { document_type, items, found, total, date, cnpj } = readReceipt(receipt);
  const isDocument = document_type !== 'nao_fiscal';
  // One prohibited item fails any receipt. With none found, a nao_fiscal one passes only if
  // needs_document is false.
  const passed = found.length === 0 && (isDocument || !receipt.needs_document);
  const analysis = {
    is_valid_document: isDocument,
    document_type,
    detected_items: items,
    prohibited_items_found: found,
    total_value_detected: total,
    date_detected: date,
    cnpj_detected: cnpj,
    validation_passed: passed,
    validation_message:
      found.length > 0
        ? `Itens proibidos encontrados: ${found.join(', ')}`
        : isDocument
          ? 'Documento fiscal válido, sem itens proibidos.'
          : 'Não foi possível identificar um documento fiscal na imagem.',
    analyzed_at: new Date().toISOString(),
  };
  // This write uses the service's rights, so it must stay behind the lookup made with the
  // caller's.
  await asService('update expense_attachments set ai_analysis = $2 where id = $1', [
    id,
    JSON.stringify(analysis),
  ]);
  return Response.json({ analysis });
};

export default validateReceipt;
