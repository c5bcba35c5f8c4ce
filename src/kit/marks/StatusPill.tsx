import type { TablerIcon } from '@tabler/icons-react';
import styles from './StatusPill.module.css';
import { type StatusPillTone, toneClass } from './tones';

type Props = {
  /** One of `statusPillTones`; a name from stored data that is none of them is drawn neutral. */
  tone: StatusPillTone | (string & {});
  label: string;
  size?: 'sm' | 'md';
  /** In place of the dot, where it tells more than the colour. */
  sign?: TablerIcon;
  className?: string;
};

/** A state or priority in one or two words. */
export function StatusPill({ tone, label, size = 'md', sign: Sign, className = '' }: Props) {
  return (
    <span className={`${styles.pill} ${toneClass(tone)} ${className}`} data-size={size}>
      {Sign ? (
        <Sign size={size === 'sm' ? 13 : 15} aria-hidden />
      ) : (
        <span className={styles.dot} aria-hidden />
      )}
      <span className={styles.label}>{label}</span>
    </span>
  );
}
