/*
 * Draws one deal as a card with its person, title, value, closing date, chips and actions. The
 * deal and the grip come as props, while the activity states and the handler that opens a deal
 * come from the context of useDealDesk, so the card has to stand inside its provider. The memo
 * spares redraws for unchanged props, but a change of that context still reaches every card. The
 * actions at the foot are left to DealDeeds.
 */
import { IconUser } from '@tabler/icons-react';
import { memo, type ReactNode } from 'react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate, formatShortDate, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { ColorChip } from '../../components/ColorChip';
import { closeDateStatus, type Deal, personOf } from '../rules/deals';
import styles from './DealCard.module.css';
import { DealDeeds } from './DealDeeds';
import { useDealDesk } from './dealContext';

const TAGS_SHOWN = 3;

/**
 * The board passes a grip for cards in a column; the copy that follows the pointer has none.
 */
type Props = { deal: Deal; grip?: ReactNode };

/** One deal on the board. */
export const DealCard = memo(function DealCard({ deal, grip }: Props) {
  const { activities, onOpen } = useDealDesk();
  const activity = activities.get(deal.id);
  // Five tags give 2, shown as '+2' behind the first three chips. Two tags give -1, and the
  // counter is left out.
  const hidden = deal.tags.length - TAGS_SHOWN;
  const person = personOf(deal);
  const { updated_at, expected_close_date, leadStatus } = deal;
  // The title button has no handler of its own: its click, also one made with the keyboard,
  // bubbles to the card and opens the deal. Controls inside the card that do something else must
  // therefore stop their clicks. A deal without a value shows as zero, and the row of chips is
  // dropped when there is no tag, status or activity to fill it.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the title is the button; the rest of the card helps the finger
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same
    <div className={styles.card} data-close={closeDateStatus(deal)} onClick={() => onOpen(deal)}>
      <div className={styles.head}>
        {person && (
          <span className={styles.person}>
            <IconUser size={14} aria-hidden />
            <span>{person}</span>
          </span>
        )}
        {grip}
      </div>
      <button type="button" className={styles.title} title={deal.title}>
        {deal.title}
      </button>
      <div className={styles.figures}>
        <strong data-figures>{formatMoney(deal.value ?? 0)}</strong>
        {expected_close_date && <span className={styles.day}>{formatDate(expected_close_date)}</span>}
      </div>
      {(deal.tags.length > 0 || leadStatus || activity) && (
        <div className={styles.chips}>
          {deal.tags.slice(0, TAGS_SHOWN).map(({ id, name, color }) => (
            <ColorChip key={id} color={color} label={name} />
          ))}
          {hidden > 0 && <span className={styles.more}>+{hidden}</span>}
          {leadStatus && <ColorChip color={leadStatus.cor} label={leadStatus.nome} />}
          {activity && <ActivityPill status={activity} />}
        </div>
      )}
      <div className={styles.foot}>
        <DealDeeds deal={deal} />
        <small>
          Atualizado em: {formatShortDate(updated_at)}&nbsp;{formatTime(updated_at)}
        </small>
      </div>
    </div>
  );
});

/**
 * Anything but 'overdue' is drawn as pending, so a third state would need its own case here.
 */
export const ActivityPill = ({ status }: { status: 'overdue' | 'pending' }) => (
  <StatusPill
    size="sm"
    tone={status === 'overdue' ? 'danger' : 'success'}
    label={status === 'overdue' ? 'Atrasada' : 'Pendente'}
  />
);
