/*
 * Draws one notice whose tone decides its colour, its icon and how a screen reader announces it.
 */
import { IconAlertTriangle, IconInfoCircle } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { toneClass } from '@/kit/marks/tones';
import styles from './totals.module.css';

type Props = { tone: 'danger' | 'warning' | 'neutral'; children: ReactNode };

/** One thing to know about the order, in its place on the form. */
export function OrderAlert({ tone, children }: Props) {
  // Danger and warning share the triangle; what sets danger apart is the `alert` role, announced
  // at once, and the `data-obstacle` mark.
  const Icon = tone === 'neutral' ? IconInfoCircle : IconAlertTriangle;
  return (
    <div
      className={`${styles.alert} ${toneClass(tone)}`}
      role={tone === 'danger' ? 'alert' : 'status'}
      data-obstacle={tone === 'danger' || undefined}
    >
      <Icon size={18} aria-hidden />
      <div>{children}</div>
    </div>
  );
}
