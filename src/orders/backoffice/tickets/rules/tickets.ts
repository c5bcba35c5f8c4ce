/*
 * Holds the rules for tickets as functions without requests or state: when one is late, who is
 * meant by a user id, which causes recur, what the timeline shows and how failures are worded.
 * Screens and queries pass in rows already loaded and get back values ready to display. Labels and
 * the list of closed statuses come from the vocabulary, which the database filters use too.
 */
import { toDate } from '@/shared/dates';
import { CLOSED_STATUSES, chamadoSetores, chamadoStatusLabels, wordOf } from './vocabulary';

type Deadline = { data_limite: string | null; status: string };

/**
 * The deadline itself is not late yet, since the comparison is strict. No deadline or a closed
 * status means not late, however old the ticket is.
 */
export const isChamadoAtrasado = ({ data_limite, status }: Deadline, now = new Date()) => {
  const limit = toDate(data_limite);
  return limit !== null && limit < now && !CLOSED_STATUSES.some((closed) => closed === status);
};

export type Perfil = { id: string; nome: string | null; email: string | null };

export const nomeDoPerfil = (userId: string, profiles: readonly Perfil[]) => {
  const profile = profiles.find(({ id }) => id === userId);
  // Uses || and not ??, so an empty name falls through to the email, and an empty email to the id.
  return profile?.nome || profile?.email || userId;
};

const CAUSE_LENGTH = 60;
const CAUSES_SHOWN = 10;

/** Titles that begin alike count as one cause; the most frequent come first. */
export function topCausas(titles: readonly string[]): { titulo: string; count: number }[] {
  const counts = new Map<string, number>();
  for (const title of titles) {
    // Cut after trimming and lowercasing, so " Boleto " and "BOLETO" both become "boleto", and
    // titles that differ after 60 characters fall together.
    const cause = title.trim().toLowerCase().slice(0, CAUSE_LENGTH);
    if (cause) counts.set(cause, (counts.get(cause) ?? 0) + 1);
  }
  // The sort is stable and the map keeps insertion order, so causes with equal counts stay in the
  // order in which they first appeared.
  return [...counts]
    .map(([titulo, count]) => ({ titulo, count }))
    .sort((a, b) => b.count - a.count)
    .slice(0, CAUSES_SHOWN);
}

export type Movimento = {
  id: string;
  acao: string;
  status_anterior: string | null;
  status_novo: string | null;
  setor_novo: string | null;
  created_at: string;
};
export type Mensagem = { id: string; mensagem: string; visibilidade: string; created_at: string };
export type TimelineEntry =
  | { kind: 'mensagem'; id: string; created_at: string; mensagem: string; isInternal: boolean }
  | { kind: 'movimento'; id: string; created_at: string; text: string };

/**
 * An action without a case of its own is shown by its stored name, so a new kind of movement still
 * appears in the timeline.
 */
function movimentoText({ acao, status_anterior, status_novo, setor_novo }: Movimento): string {
  const status = (value: string | null) => wordOf(chamadoStatusLabels, value, '—');
  switch (acao) {
    case 'mudanca_status':
      return `Status: ${status(status_anterior)} → ${status(status_novo)}`;
    case 'encaminhamento':
      return `Encaminhado para ${wordOf(chamadoSetores, setor_novo)}`;
    case 'abertura':
      return 'Chamado aberto';
    case 'atribuicao':
      return 'Responsável atualizado';
    default:
      return acao;
  }
}

/** Oldest first; of the same moment, what was said comes before what was done. */
export function chamadoTimeline(
  mensagens: readonly Mensagem[],
  movimentos: readonly Movimento[],
  isRequester: boolean,
): TimelineEntry[] {
  const said = mensagens
    // The backend leaves them out as well; a copy saved under another login might not.
    .filter(({ visibilidade }) => !(isRequester && visibilidade === 'interna'))
    .map(({ id, mensagem, visibilidade, created_at }) => ({
      kind: 'mensagem' as const,
      id,
      created_at,
      mensagem,
      isInternal: visibilidade === 'interna',
    }));
  const done = movimentos.map((movimento) => ({
    kind: 'movimento' as const,
    id: movimento.id,
    created_at: movimento.created_at,
    text: movimentoText(movimento),
  }));
  // Messages must be put in first: the stable sort below leaves entries of the same moment in this
  // order.
  const entries: TimelineEntry[] = [...said, ...done];
  // Timestamps are compared as text, which follows time as long as they share one format and time
  // zone. The array is new, so sorting leaves the inputs untouched.
  return entries.sort((a, b) => (a.created_at < b.created_at ? -1 : Number(a.created_at > b.created_at)));
}

/** How a failed call of the language model is told. */
export type AiFailure = { title: string; description?: string };

/**
 * Either the text or the status is enough to recognise a case. The rate limit is tested first, so
 * a text with 'rate_limit' wins even over status 402.
 */
export function describeAiFailure(text: string, status: number | undefined): AiFailure {
  if (text.includes('rate_limit') || status === 429)
    return { title: 'Muitas requisições. Tente novamente em instantes.' };
  if (text.includes('credits_exhausted') || status === 402) {
    return {
      title: 'Créditos de IA esgotados',
      description: 'Adicione créditos em Configurações do Workspace.',
    };
  }
  return { title: 'Erro de IA', description: text };
}

/**
 * Goes by the status alone, unlike describeAiFailure; the text is just passed on as the
 * description of the general case.
 */
export function describeAnalysisFailure(text: string, status: number | undefined): AiFailure {
  if (status === 429)
    return { title: 'Limite de IA atingido', description: 'Tente novamente em alguns instantes.' };
  if (status === 402)
    return { title: 'Créditos de IA esgotados', description: 'Adicione créditos no workspace.' };
  return { title: 'Erro na análise', description: text };
}

const MOST_SLA_HOURS = 9999;

/** Said under the field; empty is the backend's own deadline. */
export function slaFault(typed: string): string | undefined {
  const hours = typed.trim() === '' ? 0 : Number(typed);
  // Text that is no number becomes NaN, which fails both comparisons and is refused. "9999" passes
  // and "10000" does not.
  return hours >= 0 && hours <= MOST_SLA_HOURS ? undefined : `Informe de 0 a ${MOST_SLA_HOURS} horas`;
}
