/*
 * Draws a labelled row of links, each with its icon, name and optional badge. It keeps no state
 * and does not look at the address: the caller marks the current entry.
 */
import type { TablerIcon } from '@tabler/icons-react';
import type { ComponentType } from 'react';
import { Link } from 'react-router';
import styles from './BottomBar.module.css';

export type BottomBarEntry = {
  label: string;
  /**
   * Also the React key, so two entries may not share a path.
   */
  path: string;
  icon: TablerIcon;
  isCurrent: boolean;
  /**
   * A component and not a number, so that it can read its count by a hook of its own.
   */
  badge?: ComponentType;
};

/** Destinations under the thumb; whoever shows it sets `--bottom-nav-height`. */
export function BottomBar({ label, entries }: { label: string; entries: readonly BottomBarEntry[] }) {
  return (
    <nav className={styles.bar} data-app-bottom-nav aria-label={label}>
      <div className={styles.strip}>
        {entries.map(({ icon: Icon, badge: Badge, ...entry }) => (
          <Link
            key={entry.path}
            to={entry.path}
            className={styles.entry}
            aria-current={entry.isCurrent ? 'page' : undefined}
          >
            <span className={styles.icon}>
              <Icon size={23} stroke={1.7} aria-hidden />
              {Badge && <Badge />}
            </span>
            {entry.label}
          </Link>
        ))}
      </div>
    </nav>
  );
}
