/*
 * Shows the platform console, or the password gate while the console session is closed. `Console`
 * keeps the id of the current entry, renders that entry's `content` and builds its links from the
 * same `superAdminNavItems`. Switching entries and signing out both ask `mayLeave` first and go on
 * only when it agrees.
 */
import { Button } from '@mantine/core';
import {
  IconBuildingSkyscraper,
  IconChartBar,
  IconLogout,
  IconSettings,
  IconShieldLock,
  IconUsers,
  type TablerIcon,
} from '@tabler/icons-react';
import { type ComponentType, useState } from 'react';
import { useNavigate } from 'react-router';
import { mayLeave } from '@/kit/dialogs/mayLeave';
import { PageFrame } from '@/kit/page/PageFrame';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { ModulePage } from '@/shell/components/ModulePage';
import { MasterPasswordGate } from '../components/MasterPasswordGate';
import { SuperAdminTenantsTab } from '../components/SuperAdminTenantsTab';
import { SuperAdminWorkspaceTab } from '../components/SuperAdminWorkspaceTab';
import { closeConsole, useIsConsoleOpen } from '../data/consoleSession';
import styles from './SuperAdminPage.module.css';

/**
 * `content` is a component type, not a finished element, so a section is mounted only while its
 * entry is the current one.
 */
type Entry = { id: string; label: string; icon: TablerIcon; content: ComponentType };

const superAdminNavItems: readonly Entry[] = [
  {
    id: 'tenants',
    label: 'Tenants (Empresas)',
    icon: IconBuildingSkyscraper,
    content: SuperAdminTenantsTab,
  },
  { id: 'workspace', label: 'Workspace', icon: IconSettings, content: SuperAdminWorkspaceTab },
  {
    id: 'usuarios-plataforma',
    label: 'Usuários da Plataforma',
    icon: IconUsers,
    // The function body runs at render time, which is why it may use `Placeholder`, a const
    // declared further down. An element created here directly would fail while the module loads,
    // because that const has no value yet.
    content: () => (
      <Placeholder
        title="Usuários da Plataforma"
        text="Gerencie usuários com acesso administrativo à plataforma."
      />
    ),
  },
  {
    id: 'metricas',
    label: 'Métricas',
    icon: IconChartBar,
    content: () => (
      <Placeholder
        title="Métricas da Plataforma"
        text="Visualize métricas de uso e performance da plataforma."
      />
    ),
  },
];

const Placeholder = ({ title, text }: { title: string; text: string }) => (
  <PageFrame title={title} subtitle={text}>
    <p className={styles.placeholder}>Em desenvolvimento...</p>
  </PageFrame>
);

/** The platform's own console. It opens by the master password alone, whoever is signed in to the app. */
export const SuperAdminPage = () => (useIsConsoleOpen() ? <Console /> : <MasterPasswordGate />);

function Console() {
  const navigate = useNavigate();
  const isNarrow = useIsBelowDesktop();
  // The first entry is where the console starts; the `!` rests on the list never being empty.
  const [currentId, setCurrentId] = useState(superAdminNavItems[0]!.id);
  // The lookup succeeds as long as `currentId` comes from this same list, and it does: it is set
  // from the first entry or from a chosen link.
  const { content: Content } = superAdminNavItems.find(({ id }) => id === currentId)!;

  async function signOut() {
    if (!(await mayLeave())) return;
    // Comes after the question, so a user who stays keeps the session. Closing it is also what
    // makes `SuperAdminPage` show the gate again, apart from the navigation that follows.
    closeConsole();
    void navigate('/');
  }

  return (
    <ModulePage
      name="Super Admin"
      isWide={!isNarrow}
      brand={
        <span className={styles.brand}>
          <IconShieldLock size={28} stroke={1.6} aria-hidden />
          <span>
            <strong>Super Admin</strong>
            <small>Gestão da Plataforma</small>
          </span>
        </span>
      }
      bar={isNarrow && <strong>Super Admin</strong>}
      links={superAdminNavItems.map(({ id, label, icon }) => ({
        label,
        icon,
        isCurrent: id === currentId,
        // The order of the two conditions matters: choosing the current entry does nothing and
        // must not bring up the question about leaving.
        onChoose: async () => {
          if (id !== currentId && (await mayLeave())) setCurrentId(id);
        },
      }))}
      foot={() => (
        <Button
          className={styles.signOut}
          variant="subtle"
          color="gray"
          leftSection={<IconLogout size={18} aria-hidden />}
          onClick={signOut}
        >
          Encerrar Sessão
        </Button>
      )}
    >
      <Content />
    </ModulePage>
  );
}
