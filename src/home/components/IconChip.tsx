/*
 * Draws a small icon in a chip coloured by tone, hidden from screen readers as mere decoration.
 */
import type { TablerIcon } from '@tabler/icons-react';
import { toneClass } from '@/kit/marks/tones';
import styles from './IconChip.module.css';

export const IconChip = ({ icon: Icon, tone }: { icon: TablerIcon; tone: string }) => (
  <span className={`${styles.chip} ${toneClass(tone)}`}>
    <Icon size={20} stroke={1.8} aria-hidden />
  </span>
);
