import { ActionIcon } from '@mantine/core';
import { IconMenu2, IconWifi, IconWifiOff } from '@tabler/icons-react';
import { useState } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import styles from './AppHeader.module.css';
import { NavigationSheet } from './NavigationSheet';
import { NotificationsBell } from './NotificationsBell';
import { SimulationBanner, SimulationPicker } from './SimulationPicker';
import { UserMenuSheet } from './UserMenuSheet';

type Props = { title: string; subtitle?: string };

export function AppHeader({ title, subtitle }: Props) {
  const [menuOpen, setMenuOpen] = useState(false);
  const logo = useEmpresaConfig().data?.logo_url;
  return (
    <header className={styles.header}>
      <div className={styles.band}>
        <ActionIcon onClick={() => setMenuOpen(true)} aria-label="Abrir menu">
          <IconMenu2 size={22} aria-hidden />
        </ActionIcon>
        {logo && <img src={logo} alt="Logo" className={styles.logo} />}
        <div className={styles.titles}>
          <h1 className={styles.title}>{title}</h1>
          {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
        </div>
        <ConnectionPill />
        <SimulationPicker />
        <NotificationsBell />
        <UserMenuSheet />
      </div>
      <SimulationBanner />
      <NavigationSheet opened={menuOpen} onClose={() => setMenuOpen(false)} />
    </header>
  );
}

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
