import styles from './tones.module.css';

export const statusPillTones = [
  'success',
  'warning',
  'danger',
  'info',
  'purple',
  'orange',
  'neutral',
] as const;
export type StatusPillTone = (typeof statusPillTones)[number];
export type Tone = StatusPillTone | 'accent';

/** Class that sets `--tone`; a name from stored data that is no tone gets the neutral one. */
export const toneClass = (tone: string) => (Object.hasOwn(styles, tone) ? styles[tone]! : styles.neutral!);
