/*
 * Gathers the rules by which leads are shown and handed on: labels and tones for status, mode,
 * score, credit and time since the last purchase, the notes a deal inherits, and the CSV export.
 * Lookups fall back to a neutral or literal value when a code is unknown, so an unexpected one
 * doesn't break a screen. The remaining helper merges a new choice in a filtered list with the
 * choices that the filter hides.
 */
import { csvText } from '@/shared/csv';
import { dayKeyOf, daysBetween, formatDate, toDate, todayKey } from '@/shared/dates';
import { formatMoney } from '@/shared/money';

export const leadStatusLabels: Record<string, { label: string; tone: string }> = {
  NOVO: { label: 'Novo', tone: 'info' },
  EM_CONTATO: { label: 'Em Contato', tone: 'warning' },
  CONVERTIDO: { label: 'Convertido', tone: 'success' },
  PERDIDO: { label: 'Perdido', tone: 'danger' },
};
/**
 * Follows the order in which the labels are written above, so moving an entry there also moves it
 * in lists of options.
 */
export const leadStatuses = Object.entries(leadStatusLabels).map(([value, { label }]) => ({ value, label }));
/**
 * An unknown status gets an empty label, which also leaves its column blank in the export.
 */
export const leadStatus = (status: string) => leadStatusLabels[status] ?? { label: '', tone: 'neutral' };

const modes: Record<string, string> = {
  itens_alvo: 'Itens Alvo',
  inativos: 'Inativos',
  automatico: 'Automático',
  ia: 'IA',
};
export const leadModeLabel = (mode: string) => modes[mode] ?? mode;

export const scoreBands = [
  { value: 'alto', label: 'Alto (70+)', from: 70, tone: 'success' },
  { value: 'medio', label: 'Médio (40-69)', from: 40, tone: 'warning' },
  { value: 'baixo', label: 'Baixo (<40)', from: Number.NEGATIVE_INFINITY, tone: 'danger' },
] as const;
/**
 * The first band whose floor is reached wins, so the bands must stay sorted from high to low: 70
 * is "alto", 69.5 is "medio", 39 is "baixo". The last floor of minus infinity takes all lower
 * numbers, and the fallback covers NaN, which no comparison accepts.
 */
export const bandOf = (score: number) => scoreBands.find(({ from }) => score >= from) ?? scoreBands[2];

const creditTones: Record<string, string> = { OK: 'success', ALERTA: 'warning', BLOQUEADO: 'danger' };
export const creditTone = (status: string) => creditTones[status] ?? 'neutral';

/** How long ago somebody bought, and how grave that is. */
export function daysWithoutPurchase(last: string | null | undefined, now = new Date()) {
  const date = toDate(last);
  if (!date) return null;
  // Both ends are day keys, so calendar days count rather than spans of 24 hours. A purchase dated
  // after today gives 0 and not a negative number.
  const days = Math.max(0, daysBetween(dayKeyOf(date), todayKey(now)));
  // Tested from the longest gap down: 95 days is "danger", 60 is "orange", 59 is "warning" and 29
  // is "success".
  const tone = days >= 90 ? 'danger' : days >= 60 ? 'orange' : days >= 30 ? 'warning' : 'success';
  return { days, tone };
}

export const REGULARIZE = 'regularizar_credito';

export type ScoreParts = Partial<Record<'recencia' | 'frequencia' | 'ticket' | 'credito', number>>;
/**
 * The maxima equal the usual weights in generation.ts and add up to 100; a change of weights in
 * the stored configuration doesn't reach them.
 */
export const scoreParts = [
  { key: 'recencia', label: 'Recência', most: 30 },
  { key: 'frequencia', label: 'Frequência', most: 20 },
  { key: 'ticket', label: 'Ticket', most: 20 },
  { key: 'credito', label: 'Crédito', most: 30 },
] as const;

type Reasons = { motivo: string | null; score: number; valor_sugerido: number | null };

/** The deal keeps why it was begun: the lead is gone by then. */
export const dealNotes = ({ motivo, score, valor_sugerido }: Reasons, observations: string | null) =>
  [
    'Oportunidade gerada automaticamente pelo módulo de Leads Inteligentes.',
    '',
    `Motivo: ${motivo ?? ''}`,
    `Score: ${score}`,
    `Valor sugerido: ${formatMoney(valor_sugerido ?? 0)}`,
    ...(observations === null ? [] : ['', observations]),
  ].join('\n');

type ExportedLead = Omit<Reasons, 'motivo'> & {
  cliente: { razao_social: string; codigo: string } | null;
  motivo: string | null;
  tipo: string | null;
  status: string;
  disponivel: number | null | undefined;
  ultima_compra: string | null | undefined;
};

/** Read by other programs, which expect no mark of its encoding at the beginning. */
export const leadsCsv = (leads: readonly ExportedLead[]) =>
  csvText(
    [
      ...['Cliente', 'Código', 'Score', 'Motivo', 'Tipo', 'Status'],
      ...['Valor Sugerido', 'Crédito Disponível', 'Última Compra'],
    ],
    leads.map((lead) => [
      lead.cliente?.razao_social,
      lead.cliente?.codigo,
      lead.score,
      lead.motivo,
      lead.tipo,
      leadStatus(lead.status).label,
      lead.valor_sugerido?.toFixed(2) ?? '0',
      lead.disponivel?.toFixed(2) ?? '0',
      lead.ultima_compra ? formatDate(dayKeyOf(new Date(lead.ultima_compra))) : '',
    ]),
  ).replace(/^\uFEFF/, '');

export const leadsFileName = (now = new Date()) => `leads-${todayKey(now)}.csv`;

/** A list chooses among those in sight; what filters hide keeps its choice. */
export function withHidden(selected: readonly string[], shown: readonly string[], chosen: readonly string[]) {
  // With a and b selected, b and c in sight and only c chosen, a is kept as hidden, b is dropped
  // as unticked, and the result is a, c.
  const inSight = new Set(shown);
  return [...new Set([...selected.filter((id) => !inSight.has(id)), ...chosen])];
}
