import { ActionIcon, CloseButton, Drawer, Tooltip } from '@mantine/core';
import { IconMenu2, type TablerIcon } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import { useLayer } from '@/kit/dialogs/layers';
import { useHasScreen } from '@/kit/page/ScreenLink';
import styles from './ModuleMenu.module.css';

export type MenuLink = { label: string; path: string; icon: TablerIcon; isCurrent: boolean };

type LinksProps = {
  /** What the list of links is called by assistive technology. */
  label: string;
  links: readonly MenuLink[];
  /** Icons alone, with their names as tooltips. */
  isNarrow?: boolean;
  onFollow?: () => void;
};

export function MenuLinks({ label: name, links, isNarrow = false, onFollow }: LinksProps) {
  const hasScreen = useHasScreen();
  return (
    <nav className={styles.links} aria-label={name}>
      {links
        .filter(({ path }) => hasScreen(path))
        .map(({ label, path, icon: Icon, isCurrent }) => (
          <Tooltip key={path} label={label} position="right" disabled={!isNarrow}>
            <Link
              to={path}
              onClick={onFollow}
              className={styles.link}
              aria-label={label}
              aria-current={isCurrent ? 'page' : undefined}
            >
              <Icon size={20} stroke={1.7} aria-hidden />
              {!isNarrow && label}
            </Link>
          </Tooltip>
        ))}
    </nav>
  );
}

type MenuProps = { head: ReactNode; foot?: ReactNode } & LinksProps;

/** A module's own menu: its head stays in sight while long lists of links scroll. */
export const ModuleMenu = ({ head, foot, ...links }: MenuProps) => (
  <div className={styles.menu}>
    {head}
    <MenuLinks {...links} />
    {foot}
  </div>
);

/** Keeps the menu in sight beside the page. */
export const MenuSidebar = ({ isNarrow, children }: { isNarrow?: boolean; children: ReactNode }) => (
  <aside className={styles.sidebar} data-narrow={isNarrow || undefined}>
    {children}
  </aside>
);

type ButtonProps = {
  label: string;
  /** The menu, with the button that closes it to place in its head. */
  menu: (close: () => void, closeButton: ReactNode) => ReactNode;
};

/** Where there is no room for a sidebar, the menu slides in over the page. */
export function MenuButton({ label, menu }: ButtonProps) {
  const [opened, setOpened] = useState(false);
  useLayer(opened);
  const close = () => setOpened(false);
  return (
    <>
      <ActionIcon aria-label="Abrir menu" onClick={() => setOpened(true)}>
        <IconMenu2 size={22} aria-hidden />
      </ActionIcon>
      <Drawer
        opened={opened}
        onClose={close}
        size={290}
        withCloseButton={false}
        attributes={{ content: { 'aria-label': label } }}
        classNames={{ content: styles.sheet, body: styles.sheetBody }}
      >
        {menu(close, <CloseButton size={44} aria-label="Fechar menu" onClick={close} />)}
      </Drawer>
    </>
  );
}
