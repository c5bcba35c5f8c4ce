/*
 * Draws the top of a page: menu button, way back, logo, titles and a fixed set of tools, with two
 * banners below. Title, subtitle and way back come from the page; tools and banners get no props
 * and find their state themselves. The menu button and the navigation sheet share only `menuOpen`,
 * which one sets and the other clears.
 */
import { ActionIcon } from '@mantine/core';
import { IconMenu2, IconWifi, IconWifiOff } from '@tabler/icons-react';
import { useState } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { BackButton } from '@/kit/page/BackButton';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import styles from './AppHeader.module.css';
import { EnteredCompanyBanner } from './EnteredCompanyBanner';
import { NavigationSheet } from './NavigationSheet';
import { NotificationsBell } from './NotificationsBell';
import { SimulationBanner } from './SimulationBanner';
import { SimulationPicker } from './SimulationPicker';
import { UserMenuSheet } from './UserMenuSheet';

/** Made once: a page may count its hits in the subtitle with every letter typed, and these know nothing of it. */
const tools = (
  <>
    <ConnectionPill />
    <SimulationPicker />
    <NotificationsBell />
    <UserMenuSheet />
  </>
);

type Props = {
  title: string;
  subtitle?: string;
  /** For pages below another one: an address, or what to do. */
  back?: string | (() => void);
};

export function AppHeader({ title, subtitle, back }: Props) {
  const [menuOpen, setMenuOpen] = useState(false);
  // Undefined while there are no settings; the image is then left out, as it is for a company
  // without a logo.
  const logo = useEmpresaConfig().data?.logo_url;
  return (
    <header className={styles.header}>
      <div className={styles.band}>
        <ActionIcon
          onClick={() => setMenuOpen(true)}
          aria-label="Abrir menu"
          className={styles.menu}
          data-beside-back={back ? true : undefined}
        >
          <IconMenu2 size={22} aria-hidden />
        </ActionIcon>
        {back && <BackButton back={back} />}
        {logo && <img src={logo} alt="Logo" className={styles.logo} />}
        <div className={styles.titles}>
          <h1 className={styles.title}>{title}</h1>
          {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
        </div>
        {tools}
      </div>
      <EnteredCompanyBanner />
      <SimulationBanner />
      <NavigationSheet opened={menuOpen} onClose={() => setMenuOpen(false)} />
    </header>
  );
}

/**
 * Redrawn through its own hook alone, since the element in `tools` stays the same. It has to be a
 * function declaration: `tools` names it further up while the module is loading, where a `const`
 * would not be initialised yet and would throw.
 */
function ConnectionPill() {
  const { isOnline } = useOnlineStatus();
  const Icon = isOnline ? IconWifi : IconWifiOff;
  return (
    <span className={styles.connection} data-online={isOnline}>
      <Icon size={17} aria-hidden />
      <span className={styles.connectionText}>{isOnline ? 'Online' : 'Offline'}</span>
    </span>
  );
}
