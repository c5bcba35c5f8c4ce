/*
 * Turns the result of a receipt check into what the screens show: one of four verdicts with its
 * badge, card and viewer texts, a readable document name, and a mark for prohibited items. An
 * absent analysis counts as still waiting, so callers can pass on what they have without checking
 * first.
 */
import { normalizeText } from '@/shared/text';

/** What the check read on a receipt. */
export type ReceiptAnalysis = {
  is_valid_document?: boolean;
  document_type?: string | null;
  detected_items?: string[] | null;
  prohibited_items_found?: string[] | null;
  total_value_detected?: number | null;
  date_detected?: string | null;
  cnpj_detected?: string | null;
  validation_passed?: boolean;
  validation_message?: string | null;
  analyzed_at?: string | null;
};

export type Verdict = 'waiting' | 'passed' | 'prohibited' | 'toCheck';

/**
 * The order decides: a passed validation wins even when prohibited items are listed. Without a
 * pass, one or more found items give 'prohibited', while an empty, null or missing list gives
 * 'toCheck'.
 */
export function verdictOf(analysis: ReceiptAnalysis | null | undefined): Verdict {
  if (!analysis) return 'waiting';
  if (analysis.validation_passed) return 'passed';
  return analysis.prohibited_items_found?.length ? 'prohibited' : 'toCheck';
}

/** What each verdict is called on a badge in the list, on the card and in the viewer. */
export const verdictLooks: Record<Verdict, { tone: string; badge: string; card: string; viewer: string }> = {
  waiting: { tone: 'neutral', badge: 'Não conferido', card: '', viewer: 'Aguardando análise' },
  passed: { tone: 'success', badge: 'IA OK', card: 'Aprovado', viewer: 'Aprovado pela IA' },
  prohibited: {
    tone: 'danger',
    badge: 'Proibido',
    card: 'Violação',
    viewer: 'Itens Proibidos Detectados',
  },
  toCheck: { tone: 'warning', badge: 'Verificar', card: 'Verificar', viewer: 'Documento não identificado' },
};

/**
 * Keys are matched exactly; a type without an entry is shown as its raw key.
 */
const documentTypeLabels: Record<string, string> = {
  nfe: 'NF-e',
  nfce: 'NFC-e',
  sat: 'SAT',
  cupom_fiscal: 'Cupom Fiscal',
  recibo: 'Recibo',
  nota_servico: 'Nota de Serviço',
  outro: 'Outro',
  nao_fiscal: 'Não Fiscal',
};

/**
 * The validity flag comes first, so a type read on an invalid document is ignored. A valid one
 * with a null or empty type becomes 'Outro'.
 */
export function documentNameOf({ is_valid_document, document_type }: ReceiptAnalysis): string {
  if (!is_valid_document) return 'Não identificado como documento fiscal';
  const type = document_type || 'outro';
  return documentTypeLabels[type] ?? type;
}

/**
 * The item has to contain the found term, not the other way round.
 */
export const isProhibitedItem = (item: string, { prohibited_items_found }: ReceiptAnalysis) =>
  (prohibited_items_found ?? []).some((found) => normalizeText(item).includes(normalizeText(found)));
