import { ActionIcon, CloseButton } from '@mantine/core';
import { IconLayoutSidebarLeftCollapse, IconLayoutSidebarLeftExpand, IconMenu2 } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { OnScreen } from '@/backend/queries';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { BackButton } from '@/kit/page/BackButton';
import { EnteredCompanyBanner } from './EnteredCompanyBanner';
import { type MenuLink, MenuLinks } from './MenuLinks';
import styles from './ModulePage.module.css';
import { SimulationBanner } from './SimulationBanner';

type Props = {
  /** What the module is called by assistive technology. */
  name: string;
  links: readonly MenuLink[];
  /** The menu stands beside the page; otherwise it slides in over it. */
  isWide: boolean;
  /** Name and picture of the module, at the top of its menu. */
  brand: ReactNode;
  /** What is left of it where the menu shows icons alone. */
  brandMark?: ReactNode;
  /** Beside the brand while the menu stands beside the page. */
  tools?: ReactNode;
  /** Below the links; told whether there is room for icons alone, and how the menu closes. */
  foot?: (isNarrow: boolean, close?: () => void) => ReactNode;
  /** Beside the page, the menu can be folded to its icons. */
  canFold?: boolean;
  /** Stands above the page, beginning with its title; on a narrow screen after the button of the menu. */
  bar?: ReactNode;
  /** On a narrow screen in place of the menu. */
  backTo?: string;
  /** Leaves room for a `BottomBar` among the children. */
  hasBottomBar?: boolean;
  children: ReactNode;
};

/** A page of a module that has its own menu, from one list of entries. */
export function ModulePage({ isWide, bar, backTo, hasBottomBar, children, ...menu }: Props) {
  return (
    <OnScreen value={false}>
      <div
        className={styles.page}
        data-wide={isWide || undefined}
        data-bar={!isWide || !!bar || undefined}
        data-bottom-bar={hasBottomBar || undefined}
      >
        {isWide && <Sidebar {...menu} />}
        <div className={styles.content}>
          {(!isWide || bar) && (
            <header className={styles.bar}>
              {!isWide && (backTo ? <BackButton back={backTo} /> : <MenuButton {...menu} />)}
              {bar}
            </header>
          )}
          <EnteredCompanyBanner />
          <SimulationBanner />
          <OnScreen value={true}>{children}</OnScreen>
        </div>
      </div>
    </OnScreen>
  );
}

type MenuProps = Pick<Props, 'name' | 'links' | 'brand' | 'brandMark' | 'tools' | 'foot' | 'canFold'>;

function Sidebar({ name, links, brand, brandMark, tools, foot, canFold }: MenuProps) {
  const [isNarrow, setIsNarrow] = useState(false);
  const FoldIcon = isNarrow ? IconLayoutSidebarLeftExpand : IconLayoutSidebarLeftCollapse;
  return (
    <aside className={`${styles.sidebar} ${styles.menu}`} data-narrow={isNarrow || undefined}>
      <div className={styles.head}>
        {isNarrow ? brandMark : <div className={styles.brand}>{brand}</div>}
        {tools}
        {canFold && (
          <ActionIcon
            aria-label={isNarrow ? 'Expandir menu' : 'Recolher menu'}
            onClick={() => setIsNarrow(!isNarrow)}
          >
            <FoldIcon size={21} stroke={1.7} aria-hidden />
          </ActionIcon>
        )}
      </div>
      <MenuLinks label={name} links={links} isNarrow={isNarrow} />
      {foot?.(isNarrow)}
    </aside>
  );
}

function MenuButton({ name, links, brand, foot }: MenuProps) {
  const [opened, setOpened] = useState(false);
  const close = () => setOpened(false);
  return (
    <>
      <ActionIcon aria-label="Abrir menu" onClick={() => setOpened(true)}>
        <IconMenu2 size={22} aria-hidden />
      </ActionIcon>
      <PlainDialog
        side="left"
        opened={opened}
        onClose={close}
        size={290}
        withCloseButton={false}
        attributes={{ content: { 'aria-label': `Menu: ${name}` } }}
        classNames={{ content: styles.sheet, body: `${styles.sheetBody} ${styles.menu}` }}
      >
        <div className={styles.head}>
          <div className={styles.brand}>{brand}</div>
          <CloseButton size={44} aria-label="Fechar menu" onClick={close} />
        </div>
        <MenuLinks label={name} links={links} onFollow={close} />
        {foot?.(false, close)}
      </PlainDialog>
    </>
  );
}
