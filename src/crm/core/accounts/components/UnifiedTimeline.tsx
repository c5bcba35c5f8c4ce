/*
 * Draws the events of an account or a contact as a scrolling timeline, grouped under day headings.
 * The query result goes through `byDay`, and each event then looks up its icon, tone and label by
 * its type. Loading and the empty message are left to `QueryState`.
 */
import {
  IconActivity,
  IconArrowsExchange,
  IconBriefcase,
  IconCircleCheckFilled,
  IconFileText,
  IconMessage,
  IconNote,
  IconPhone,
  IconTicket,
  type TablerIcon,
} from '@tabler/icons-react';
import { QueryState } from '@/kit/lists/QueryState';
import { type Tone, toneClass } from '@/kit/marks/tones';
import { formatLongDay, formatTime } from '@/shared/dates';
import { useUnifiedTimeline } from '../data/timeline';
import { byDay, type TimelineEvent } from '../rules/timeline';
import styles from './UnifiedTimeline.module.css';

/**
 * Keyed by the event's `tipo`. A new type works without an entry, but then appears with the
 * fallback look.
 */
const timelineEventKinds: Record<string, { icon: TablerIcon; tone: Tone; label: string }> = {
  mensagem: { icon: IconMessage, tone: 'info', label: 'Mensagem' },
  atividade: { icon: IconActivity, tone: 'purple', label: 'Atividade' },
  oportunidade: { icon: IconBriefcase, tone: 'success', label: 'Oportunidade' },
  documento: { icon: IconFileText, tone: 'orange', label: 'Documento' },
  ticket: { icon: IconTicket, tone: 'danger', label: 'Ticket' },
  nota: { icon: IconNote, tone: 'warning', label: 'Nota' },
  ligacao: { icon: IconPhone, tone: 'info', label: 'Ligação' },
  oportunidade_criada: { icon: IconArrowsExchange, tone: 'success', label: 'Oportunidade Criada' },
  oportunidade_mudou_estagio: { icon: IconArrowsExchange, tone: 'accent', label: 'Mudança de Estágio' },
};

/**
 * Both ids are optional and go to the query as given. `maxHeight` limits the box, beyond which its
 * content scrolls.
 */
type Props = { accountId?: string; contactId?: string; maxHeight?: number };

/** All that ever happened with a company or a person, day by day. */
export function UnifiedTimeline({ accountId, contactId, maxHeight = 400 }: Props) {
  const query = useUnifiedTimeline({ account_id: accountId, contact_id: contactId });
  return (
    <QueryState query={query} empty={{ icon: IconNote, title: 'Nenhum evento registrado ainda' }}>
      {(events) => (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard
        <section className={styles.box} style={{ maxHeight }} aria-label="Timeline" tabIndex={0}>
          {byDay(events).map(({ day, events: those }) => (
            <div key={day}>
              <h3 className={styles.day}>{formatLongDay(day)}</h3>
              <ul className={styles.events}>
                {those.map((event) => (
                  <Event key={event.id} event={event} />
                ))}
              </ul>
            </div>
          ))}
        </section>
      )}
    </QueryState>
  );
}

/**
 * Within this module the name hides the browser's global `Event` type.
 */
function Event({ event }: { event: TimelineEvent }) {
  // An unknown type such as `visita` gets the note icon, a neutral tone and `visita` itself as
  // label. `as const` keeps the tone a literal, since a plain string would not fit `Tone`.
  const {
    icon: Icon,
    tone,
    label,
  } = timelineEventKinds[event.tipo] ?? { icon: IconNote, tone: 'neutral' as const, label: event.tipo };
  // The day stands in the heading above, so just the time is shown here, while `dateTime` keeps
  // the full timestamp. Any filled `completed_at` in the metadata adds the check mark, whatever
  // the event's type.
  return (
    <li className={`${styles.event} ${toneClass(tone)}`}>
      <span className={styles.dot} aria-hidden>
        <Icon size={15} />
      </span>
      <div className={styles.texts}>
        <small>
          <span className={styles.kind}>{label}</span>
          {Boolean(event.metadata.completed_at) && (
            <IconCircleCheckFilled size={14} className={styles.done} role="img" aria-label="Concluída" />
          )}
          <time dateTime={event.created_at}>{formatTime(event.created_at)}</time>
        </small>
        <strong>{event.titulo}</strong>
        {event.descricao && <p>{event.descricao}</p>}
      </div>
    </li>
  );
}
