import { toneClass } from '@/kit/marks/tones';
import type { DisplayState } from '../rules/orderStatus';
import styles from './orders.module.css';
import { stateIcons } from './stateIcons';

/** The kit's tones have no teal, by which shipped goods are known in the ERP. */
export const stateToneClass = (tone: string) => (tone === 'teal' ? styles.teal! : toneClass(tone));

/** An order's state; on a phone a narrow card keeps its icon only. */
export function OrderStatePill({ state, compact }: { state: DisplayState; compact?: boolean }) {
  const Icon = stateIcons[state.key];
  return (
    <span
      className={`${styles.state} ${stateToneClass(state.tone)}`}
      data-compact={compact || undefined}
      title={state.label}
    >
      <Icon size={15} aria-hidden />
      <span className={styles.stateLabel}>{state.label}</span>
    </span>
  );
}
