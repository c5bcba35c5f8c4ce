/*
 * Shows the administration menu as a column that can shrink to icons, with groups that fold. The
 * sections come from useAdminMenu, while groupsAtHand reads the fixed table to choose which groups
 * start open. A change of currentId resets the open groups during render, and only then does the
 * effect scroll to the marked link. Narrowness, open groups and the help dialog are local state,
 * gone when the sidebar unmounts.
 */
import { ActionIcon, UnstyledButton } from '@mantine/core';
import {
  IconBook,
  IconChevronDown,
  IconLayoutSidebarLeftCollapse,
  IconLayoutSidebarLeftExpand,
} from '@tabler/icons-react';
import { useEffect, useRef, useState } from 'react';
import { Link } from 'react-router';
import { HelpCenterDialog } from '@/help/components/centre/HelpCenterDialog';
import { toggled } from '@/shared/toggled';
import { adminSectionGroups } from '../sections';
import styles from './AdminMenu.module.css';
import { useAdminMenu } from './useAdminMenu';

/** The general settings and the group in which somebody works; all of them at once would not fit the screen. */
const groupsAtHand = (currentId: string) =>
  adminSectionGroups
    .filter(({ sections }, place) => place === 0 || sections.some(({ id }) => id === currentId))
    .map(({ label }) => label);

/** The menu of the administration beside its sections. */
export function AdminSidebar({ currentId }: { currentId: string }) {
  const [isNarrow, setIsNarrow] = useState(false);
  // The id for which the open groups were last worked out; it differs from the prop only in the
  // render right after a change of section.
  const [shownId, setShownId] = useState(currentId);
  // Holds group labels. For 'metas' it starts as 'Configurações Gerais' and 'Equipe de Vendas';
  // for 'empresa', or an id that no group has, only the first group is open.
  const [open, setOpen] = useState(() => groupsAtHand(currentId));
  const [isHelpOpen, setIsHelpOpen] = useState(false);
  const menu = useRef<HTMLElement>(null);
  // Set during render and not in an effect, so React renders again before it shows the old groups.
  // The comparison ends the loop, since the second pass finds both ids equal.
  if (shownId !== currentId) {
    setShownId(currentId);
    // Replaces the list, so groups that were opened by hand fold again when the section changes.
    setOpen(groupsAtHand(currentId));
  }
  // Opened by its address, a section far down would be marked out of sight.
  useEffect(() => {
    // By now the group of the current section is unfolded; a link in a hidden group could not be
    // scrolled to. Group heads use data-current, so they do not match the selector. With 'nearest'
    // a link already in view stays where it is, and a section missing from the menu scrolls
    // nothing.
    if (currentId) menu.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
  }, [currentId]);
  const Icon = isNarrow ? IconLayoutSidebarLeftExpand : IconLayoutSidebarLeftCollapse;
  // A narrow sidebar drops the visible text, so the label moves into the tooltip and the
  // accessible name. Spreading undefined adds no attributes when it is wide.
  const titleOf = (label: string) => (isNarrow ? { title: label, 'aria-label': label } : undefined);
  // The `|| undefined` on the data attributes matters: React would write false as the text
  // "false", and a style that asks only whether the attribute exists would still match.
  return (
    <nav ref={menu} className={styles.sidebar} data-narrow={isNarrow || undefined} aria-label="Administração">
      <div className={styles.head}>
        {!isNarrow && <h2>Menu</h2>}
        <ActionIcon
          aria-label={isNarrow ? 'Expandir menu' : 'Recolher menu'}
          onClick={() => setIsNarrow(!isNarrow)}
        >
          <Icon size={21} stroke={1.7} aria-hidden />
        </ActionIcon>
      </div>
      {useAdminMenu().map((group) => (
        <div key={group.label} className={styles.group}>
          <UnstyledButton
            className={styles.groupHead}
            data-current={group.sections.some(({ id }) => id === currentId) || undefined}
            aria-expanded={open.includes(group.label)}
            onClick={() => setOpen(toggled(open, group.label))}
            {...titleOf(group.label)}
          >
            {!isNarrow && group.label}
            <IconChevronDown size={17} aria-hidden />
          </UnstyledButton>
          <div className={styles.links} hidden={!open.includes(group.label)}>
            {group.sections.map(({ id, label, icon: Icon, address, badge }) => (
              <Link
                key={id}
                to={address}
                className={styles.link}
                aria-current={id === currentId ? 'page' : undefined}
                {...titleOf(label)}
              >
                <Icon size={19} aria-hidden />
                {!isNarrow && <span className={styles.label}>{label}</span>}
                {!isNarrow && badge}
              </Link>
            ))}
          </div>
        </div>
      ))}
      <div className={styles.group}>
        <UnstyledButton
          className={styles.link}
          onClick={() => setIsHelpOpen(true)}
          {...titleOf('Central de Ajuda')}
        >
          <IconBook size={19} aria-hidden />
          {!isNarrow && <span className={styles.label}>Central de Ajuda</span>}
        </UnstyledButton>
      </div>
      <HelpCenterDialog open={isHelpOpen} onOpenChange={setIsHelpOpen} />
    </nav>
  );
}
