import type { CSSProperties } from 'react';
import styles from './ColorChip.module.css';

type Props = { color: string; label: string };

/** A stage, tag or status in the colour that the company gave it. */
export const ColorChip = ({ color, label }: Props) => (
  <span className={styles.chip} style={{ '--chip': color } as CSSProperties}>
    {label}
  </span>
);
