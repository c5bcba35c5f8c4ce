/*
 * Draws one visit as a single large button: its number, client, address, time, phone and a status
 * chip. The chips table decides the wording and tone, and the texts arrive ready to show, so
 * fallbacks for missing values are the caller's work.
 */
import { IconChevronRight, IconClock, IconPhone, IconShoppingCartOff } from '@tabler/icons-react';
import { toneClass } from '@/kit/marks/tones';
import styles from './home.module.css';

/**
 * The const assertion keeps each tone a literal, as toneClass needs, and the keys form the
 * accepted statuses.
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
  time: string;
  phone: string;
  status: VisitCardStatus;
  sequence: number;
  onClick: () => void;
};

export function VisitCard({ clientName, address, time, phone, status, sequence, onClick }: Props) {
  // Only 'in-progress' sets data-pulsing; for the rest, undefined drops the attribute, where false
  // would be written out as "false" and still match a plain attribute selector.
  const chip = chips[status];
  return (
    <button type="button" className={styles.visit} onClick={onClick}>
      <span className={styles.sequence}>{sequence}</span>
      <span className={styles.visitBody}>
        <span className={styles.visitHead}>
          <strong>{clientName}</strong>
          <span
            className={`${styles.chip} ${toneClass(chip.tone)}`}
            data-pulsing={status === 'in-progress' || undefined}
          >
            {status === 'no-sale' ? <IconShoppingCartOff size={13} aria-hidden /> : <i aria-hidden />}
            {chip.text}
          </span>
        </span>
        <span className={styles.visitLine}>{address}</span>
        <span className={styles.visitLine}>
          <IconClock size={14} aria-hidden /> {time}
          <IconPhone size={14} aria-hidden /> {phone}
        </span>
      </span>
      <IconChevronRight size={18} className={styles.chevron} aria-hidden />
    </button>
  );
}
