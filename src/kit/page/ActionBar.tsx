import type { ReactNode } from 'react';
import styles from './ActionBar.module.css';

type Props = {
  /** A total or a count at the left. */
  summary?: ReactNode;
  /** Buttons, the main one last. */
  children: ReactNode;
};

/** Keeps the page's main deed under the thumb. Put it last inside `PageFrame`. */
export function ActionBar({ summary, children }: Props) {
  return (
    <div className={styles.bar} role="toolbar" aria-label="Ações da página">
      {summary && <div className={styles.summary}>{summary}</div>}
      <div className={styles.actions}>{children}</div>
    </div>
  );
}
