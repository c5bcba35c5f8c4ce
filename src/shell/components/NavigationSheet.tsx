/*
 * Shows the app's page links in a dialog that slides in from the left; its parent holds the open
 * state. The links come from the menu rules, get an icon by path and a mark when they match the
 * current location, and following one closes the sheet. The foot offers to install the app and,
 * outside the native app, to update it. An update first makes sure that version information can be
 * fetched, then runs the version check and reopens the page.
 */
import { Button } from '@mantine/core';
import {
  IconBuildingStore,
  IconChartBar,
  IconClipboardList,
  IconLayoutDashboard,
  IconPackages,
  IconReceipt,
  IconRefresh,
  IconRoute,
  IconTarget,
  IconUserSearch,
  type TablerIcon,
} from '@tabler/icons-react';
import { useState } from 'react';
import { useLocation } from 'react-router';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { useModulos } from '@/access/data/useModulos';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { formatDateTime } from '@/shared/dates';
import { isNativeApp } from '@/shared/device';
import { notice } from '@/shared/notices';
import { InstallAppButton } from '../install/components/InstallAppButton';
import { isCurrentLink, sideNavLinks } from '../rules/menu';
import {
  appBuildTime,
  checkAppVersion,
  fetchVersionInfo,
  reloadToVersion,
  tellUpdateUnavailable,
} from '../update/data/appVersion';
import { MenuLinks } from './MenuLinks';
import styles from './NavigationSheet.module.css';

/**
 * Keyed by the exact path of a link from `sideNavLinks`, so a path renamed there must be renamed
 * here too. A link without an entry still works and gets the dashboard icon.
 */
const icons: Record<string, TablerIcon> = {
  '/': IconLayoutDashboard,
  '/clientes': IconBuildingStore,
  '/clientes/prospeccao': IconUserSearch,
  '/pedidos': IconReceipt,
  '/operacoes': IconClipboardList,
  '/roteiro': IconRoute,
  '/estoque': IconPackages,
  '/metas': IconTarget,
  '/relatorios': IconChartBar,
};

type Props = { opened: boolean; onClose: () => void };

export function NavigationSheet({ opened, onClose }: Props) {
  const { pathname } = useLocation();
  const { data: company } = useEmpresaConfig();
  const { estoquePermitido } = useModulos();
  return (
    <PlainDialog
      side="left"
      opened={opened}
      onClose={onClose}
      size={300}
      title={
        <span className={styles.company}>
          {company?.logo_url && <img src={company.logo_url} alt="Logo" />}
          {company?.nome_fantasia || 'Força de Vendas'}
        </span>
      }
      classNames={{ body: styles.body, content: styles.content }}
    >
      <MenuLinks
        label="Páginas"
        onFollow={onClose}
        links={sideNavLinks(estoquePermitido).map((link) => ({
          ...link,
          icon: icons[link.path] ?? IconLayoutDashboard,
          isCurrent: isCurrentLink(link.path, pathname),
        }))}
      />
      <div className={styles.foot}>
        <InstallAppButton onAfterInstall={onClose} />
        {!isNativeApp() && <UpdateButton />}
        <p className={styles.version}>Versão: {formatDateTime(appBuildTime)}</p>
      </div>
    </PlainDialog>
  );
}

/**
 * Both notices of an update carry this id, so the success message takes the place of the loading
 * one instead of standing beside it.
 */
const NOTICE = 'app-update';
/** Long enough to read that the page is about to reopen. */
const PAUSE_BEFORE_RELOAD_MS = 350;

function UpdateButton() {
  // Disables the button from the click on, so that a second update can't start while one is under
  // way.
  const [running, setRunning] = useState(false);

  async function update() {
    setRunning(true);
    // Asked first: without a network the purge would leave a page that cannot open again.
    if (!(await fetchVersionInfo())) {
      // Nothing has been cleared at this point, so the button can be offered again at once.
      setRunning(false);
      return tellUpdateUnavailable();
    }
    notice.loading('Limpando a versão antiga...', { id: NOTICE });
    const check = await checkAppVersion(true);
    if (check.status === 'unavailable') return;
    notice.success('Nova versão instalada. Reabrindo...', { id: NOTICE });
    // `running` stays true through the pause and keeps the button disabled until the page goes.
    // Unmounting the sheet doesn't cancel the timer: closed within these 350 ms, it still ends in
    // the reload.
    setTimeout(() => reloadToVersion(check.info), PAUSE_BEFORE_RELOAD_MS);
  }

  return (
    <Button
      variant="subtle"
      color="gray"
      fullWidth
      disabled={running}
      onClick={update}
      leftSection={<IconRefresh size={18} className={running ? styles.turning : undefined} aria-hidden />}
    >
      {running ? 'Atualizando...' : 'Atualizar versão do app'}
    </Button>
  );
}
