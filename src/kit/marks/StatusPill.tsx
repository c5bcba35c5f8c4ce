import styles from './StatusPill.module.css';
import { type StatusPillTone, toneClass } from './tones';

type Props = {
  /** One of `statusPillTones`; a name from stored data that is none of them is drawn neutral. */
  tone: StatusPillTone | (string & {});
  label: string;
  size?: 'sm' | 'md';
  className?: string;
};

/** A state or priority in one or two words. */
export function StatusPill({ tone, label, size = 'md', className = '' }: Props) {
  return (
    <span className={`${styles.pill} ${toneClass(tone)} ${className}`} data-size={size}>
      <span className={styles.dot} aria-hidden />
      <span className={styles.label}>{label}</span>
    </span>
  );
}
