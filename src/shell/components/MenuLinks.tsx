/*
 * Draws a list whose entries are links where they have a path and buttons where they do not. Both
 * kinds take the same looks and the same click handler, so they differ only in the element and in
 * who changes the view: the router or `onChoose`.
 */
import { Tooltip } from '@mantine/core';
import type { TablerIcon } from '@tabler/icons-react';
import { Link } from 'react-router';
import styles from './MenuLinks.module.css';

/** Leads to an address or, with `onChoose`, to another view of the same page. */
export type MenuLink = { label: string; icon: TablerIcon; isCurrent: boolean } & (
  | { path: string; onChoose?: undefined }
  | { path?: undefined; onChoose: () => void }
);

type Props = {
  /** What the list is called by assistive technology. */
  label: string;
  /**
   * Labels are the React keys, since not every entry has a path, so they must differ within a
   * list.
   */
  links: readonly MenuLink[];
  /** Icons alone, with their names as tooltips. */
  isNarrow?: boolean;
  onFollow?: () => void;
};

export function MenuLinks({ label: name, links, isNarrow = false, onFollow }: Props) {
  return (
    <nav className={styles.links} aria-label={name}>
      {links.map(({ label, icon: Icon, isCurrent, path, onChoose }) => {
        // The label is repeated as `aria-label` because the narrow list shows icons alone, which
        // are hidden from assistive technology.
        const looks = {
          className: styles.link,
          'aria-label': label,
          'aria-current': isCurrent ? ('page' as const) : undefined,
          children: (
            <>
              <Icon size={20} stroke={1.7} aria-hidden />
              {!isNarrow && label}
            </>
          ),
        };
        // The entry's own action comes first, then `onFollow` tells the parent. For an entry with
        // a path only the latter runs.
        const choose = () => {
          onChoose?.();
          onFollow?.();
        };
        return (
          <Tooltip key={label} label={label} position="right" disabled={!isNarrow}>
            {path === undefined ? (
              <button type="button" onClick={choose} {...looks} />
            ) : (
              <Link to={path} onClick={choose} {...looks} />
            )}
          </Tooltip>
        );
      })}
    </nav>
  );
}
