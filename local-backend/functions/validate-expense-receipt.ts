import { normalizeText } from '../../src/shared/text';
import type { EdgeFunction } from '../server/functionRoutes';

type Receipt = {
  file_name: string | null;
  size_bytes: number | null;
  amount: number;
  expense_date: string;
  category: string | null;
  enabled: boolean;
  needs_document: boolean;
  flags: boolean;
  terms: string[];
};

const itemsOf: { [category: string]: string[] } = {
  COMB: ['Gasolina comum', 'Aditivo'],
  ALIM: ['Refeição por quilo', 'Suco de laranja', 'Café'],
  HOSP: ['Diária de hospedagem', 'Taxa de serviço'],
  EST: ['Estacionamento'],
  PED: ['Tarifa de pedágio'],
};

/** Words in a file's name tell what is on it; otherwise most pictures are plain till receipts. */
function readReceipt({ file_name, size_bytes, amount, expense_date, category, terms }: Receipt) {
  const wordsOf = (text: string) => ` ${normalizeText(text).replace(/[^a-z0-9]+/g, ' ')} `;
  const name = wordsOf(file_name ?? '');
  const named = terms.filter((term) => name.includes(wordsOf(term)));
  const kind = (size_bytes ?? 0) % 10;
  const isPlain = /nota|cupom|recibo|danfe|nfc?e/.test(name);
  const isUnclear = !isPlain && (/selfie|paisagem|borrad|escur/.test(name) || kind === 7);
  if (isUnclear && named.length === 0) {
    return { document_type: 'nao_fiscal', items: [], found: [] };
  }
  const found = named.length > 0 || isPlain || kind !== 9 ? named : terms.slice(0, 1);
  return {
    document_type: /recibo/.test(name) ? 'recibo' : /danfe|nfe/.test(name) ? 'nfe' : 'nfce',
    items: [...(itemsOf[category ?? ''] ?? ['Item diverso']), ...found],
    found,
    total: amount,
    date: expense_date,
    cnpj: '12345678000195',
  };
}

/** Stands in for the service that reads pictures of receipts: passes most, doubts some and refuses what is forbidden. */
const validateReceipt: EdgeFunction = async (request, { asCaller, asService }) => {
  const { attachment_id: id, expense_id: expenseId } = await request.json().catch(() => ({}));
  const [receipt] = await asCaller<Receipt>(
    `select a.file_name, a.size_bytes, e.amount::float as amount, e.expense_date::text as expense_date,
       c.codigo as category, coalesce(v.validation_enabled, true) as enabled,
       coalesce(v.require_valid_document, true) as needs_document, coalesce(v.auto_flag_on_violation, true) as flags,
       coalesce(v.prohibited_terms, '{}') as terms
     from expense_attachments a join supervisor_expenses e on e.id = a.expense_id
     left join expense_categories c on c.id = e.category_id
     left join expense_validation_config v on v.tenant_id = e.tenant_id
     where a.id = $1 and e.id = $2`,
    [id, expenseId],
  );
  if (!receipt) return Response.json({ error: 'Comprovante não encontrado' }, { status: 404 });
  if (!receipt.enabled) return Response.json({});

  const { document_type, items, found, total, date, cnpj } = readReceipt(receipt);
  const isDocument = document_type !== 'nao_fiscal';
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
  await asService('update expense_attachments set ai_analysis = $2 where id = $1', [
    id,
    JSON.stringify(analysis),
  ]);
  if (!passed && receipt.flags) {
    await asService(`update supervisor_expenses set policy_flag = 'outside_policy' where id = $1`, [
      expenseId,
    ]);
  }
  return Response.json({ analysis });
};

export default validateReceipt;
