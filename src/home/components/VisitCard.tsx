/*
 * Draws one visit as a single large button with its number, customer, status, address, time and
 * phone. The status looks up a text and a tone in one table, and the card does no formatting of
 * its own.
 */
import { IconChevronRight, IconClock, IconPhone, IconShoppingCartOff } from '@tabler/icons-react';
import { toneClass } from '@/kit/marks/tones';
import rows from './DayRow.module.css';
import styles from './VisitCard.module.css';

/**
 * The keys are the statuses the card accepts: a new entry here widens the type below.
 */
const chips = {
  pending: { text: 'Pendente', tone: 'neutral' },
  completed: { text: 'Concluída', tone: 'success' },
  'in-progress': { text: 'Em andamento', tone: 'accent' },
  missed: { text: 'Não realizada', tone: 'danger' },
  'no-sale': { text: 'Sem venda', tone: 'warning' },
} as const;

type VisitCardStatus = keyof typeof chips;

type Props = {
  clientName: string;
  address: string;
  /**
   * Shown as given, so the caller must have shortened it and filled any gap.
   */
  time: string;
  phone: string;
  status: VisitCardStatus;
  sequence: number;
  onClick: () => void;
};

export function VisitCard({ clientName, address, time, phone, status, sequence, onClick }: Props) {
  const { text, tone } = chips[status];
  // A pending visit has a neutral chip but an accented number. data-pulsing is undefined for the
  // other statuses, so that React leaves the attribute out.
  return (
    <button type="button" className={rows.row} onClick={onClick}>
      <span className={`${styles.sequence} ${toneClass(status === 'pending' ? 'accent' : tone)}`}>
        {sequence}
      </span>
      <span className={rows.body}>
        <span className={rows.head}>
          <strong>{clientName}</strong>
          <span
            className={`${styles.chip} ${toneClass(tone)}`}
            data-pulsing={status === 'in-progress' || undefined}
          >
            {status === 'no-sale' ? <IconShoppingCartOff size={13} aria-hidden /> : <i aria-hidden />}
            {text}
          </span>
        </span>
        <span className={rows.line}>
          <span className={rows.cut}>{address}</span>
        </span>
        <span className={rows.line}>
          <IconClock size={14} aria-hidden /> {time}
          <IconPhone size={14} aria-hidden /> {phone}
        </span>
      </span>
      <IconChevronRight size={18} className={rows.chevron} aria-hidden />
    </button>
  );
}
