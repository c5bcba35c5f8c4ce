/*
 * Draws a labelled list of horizontal bars, each as wide as its size compared with the largest in
 * the same list.
 */
import type { ReactNode } from 'react';
import styles from './reports.module.css';

/**
 * `size` sets only the width; the figures people read come ready-made in `text` and `end`.
 */
export type StageBar = {
  id: string;
  name: string;
  color: string;
  size: number;
  text: ReactNode;
  end?: ReactNode;
};

/** Stages in their own colours, which the charts' tones don't know. */
export function StageBars({ label, bars }: { label: string; bars: readonly StageBar[] }) {
  // The floor of 1 avoids dividing by zero when the list is empty or all sizes are 0. Sizes 4 and
  // 10 give widths of 40% and 100%.
  const most = Math.max(1, ...bars.map(({ size }) => size));
  return (
    <ol className={styles.bars} aria-label={label}>
      {bars.map(({ id, name, color, size, text, end }) => (
        <li key={id}>
          <div className={styles.barHead}>
            <span className={styles.dotted}>
              <i style={{ background: color }} />
              {name}
            </span>
            <span className={styles.quiet}>{text}</span>
          </div>
          <div className={styles.barLine}>
            <span className={styles.track}>
              <span
                style={{
                  background: color,
                  width: `${(size / most) * 100}%`,
                  minWidth: size > 0 ? '2.5rem' : undefined,
                }}
              />
            </span>
            {end && <span className={styles.share}>{end}</span>}
          </div>
        </li>
      ))}
    </ol>
  );
}
