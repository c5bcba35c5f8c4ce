/*
 * Turns rows of four tables into events of one shape, then groups such events by day. timelineOf
 * maps each source, joins them, sorts by time and cuts the list; byDay expects that sorted list.
 * Nothing here reads the database, so it can be tested with plain objects.
 */
import type { Row } from '@/backend/types';
import { dayKeyOf } from '@/shared/dates';
import { formatNumber } from '@/shared/numbers';

export type TimelineEvent = {
  id: string;
  tipo: string;
  titulo: string;
  descricao: string | null;
  created_at: string;
  metadata: Record<string, unknown>;
};

/**
 * Only events must be given; a source left out counts as empty.
 */
export type TimelineSources = {
  events: Pick<Row<'crm_timeline'>, 'id' | 'tipo' | 'titulo' | 'descricao' | 'created_at' | 'metadata'>[];
  activities?: Pick<
    Row<'crm_activities'>,
    'id' | 'title' | 'description' | 'type' | 'completed_at' | 'created_at'
  >[];
  deals?: Pick<Row<'crm_opportunities'>, 'id' | 'title' | 'value' | 'status' | 'created_at'>[];
  messages?: Pick<Row<'crm_messages'>, 'id' | 'content' | 'is_from_contact' | 'created_at'>[];
};

const LONGEST_MESSAGE = 100;
/**
 * Applies to the merged list, not to each source.
 */
const SHOWN = 50;

/**
 * A text of exactly 100 characters stays whole; one of 150 becomes its first 100 plus three dots.
 */
const shortened = (text: string) =>
  text.length > LONGEST_MESSAGE ? `${text.slice(0, LONGEST_MESSAGE)}...` : text;

/** One line of time out of everything that the CRM keeps, the newest first. */
export function timelineOf({
  events,
  activities = [],
  deals = [],
  messages = [],
}: TimelineSources): TimelineEvent[] {
  // The prefixes keep ids from different tables apart, as 'opp-7' and 'msg-7', while timeline rows
  // keep their own. A null value is shown as 0 and null content as an empty text. Sorting comes
  // before the cut, or newer messages at the end would be lost to older events; events of the same
  // instant keep the order of the sources.
  return [
    ...events.map(({ metadata, ...event }) => ({
      ...event,
      metadata: (metadata ?? {}) as Record<string, unknown>,
    })),
    ...activities.map(({ id, title, description, type, completed_at, created_at }) => ({
      id: `activity-${id}`,
      tipo: 'atividade',
      titulo: title,
      descricao: description,
      created_at,
      metadata: { type, completed_at },
    })),
    ...deals.map(({ id, title, value, status, created_at }) => ({
      id: `opp-${id}`,
      tipo: 'oportunidade',
      titulo: title,
      descricao: `Valor: R$ ${formatNumber(value ?? 0, 3)} • Status: ${status}`,
      created_at,
      metadata: { value, status },
    })),
    ...messages.map(({ id, content, is_from_contact, created_at }) => ({
      id: `msg-${id}`,
      tipo: 'mensagem',
      titulo: is_from_contact ? 'Mensagem recebida' : 'Mensagem enviada',
      descricao: shortened(content ?? ''),
      created_at,
      metadata: { is_from_contact },
    })),
  ]
    .sort((a, b) => Date.parse(b.created_at) - Date.parse(a.created_at))
    .slice(0, SHOWN);
}

/** Events that are already in order, under their local days. */
export function byDay(events: readonly TimelineEvent[]) {
  const days: { day: string; events: TimelineEvent[] }[] = [];
  for (const event of events) {
    const day = dayKeyOf(new Date(event.created_at));
    // Only the latest group is compared, which is why the events must come in order: unsorted ones
    // could open the same day twice. On the first event last is undefined, so a group is opened.
    const last = days.at(-1);
    if (last?.day === day) last.events.push(event);
    else days.push({ day, events: [event] });
  }
  return days;
}
