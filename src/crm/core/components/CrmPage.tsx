import { ActionIcon, CloseButton, Drawer } from '@mantine/core';
import {
  IconBuilding,
  IconLayoutSidebarLeftCollapse,
  IconLayoutSidebarLeftExpand,
  IconMenu2,
} from '@tabler/icons-react';
import { type ComponentProps, type ReactNode, useState } from 'react';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { useLayer } from '@/kit/dialogs/layers';
import { MessageScreen } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { PageFrame } from '@/kit/page/PageFrame';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { SimulationBanner } from '@/shell/components/SimulationBanner';
import { CrmMenu } from './CrmMenu';
import { CrmNotificationsBell } from './CrmNotificationsBell';
import styles from './CrmPage.module.css';

/** A page of the CRM for the members of its company. */
export const CrmPage = (frame: ComponentProps<typeof PageFrame>) => (
  <CrmAccessGate>
    <CrmLayout>
      <PageFrame {...frame} />
    </CrmLayout>
  </CrmAccessGate>
);

/** Whoever belongs to no CRM company sees nothing of it; a read that failed is no refusal. */
export function CrmAccessGate({ children }: { children: ReactNode }) {
  const { hasCompany, query } = useCrmCompany();
  if (hasCompany) return children;
  return (
    <QueryState query={query} loading={<PageSpinner fullScreen />}>
      {() => (
        <MessageScreen
          icon={IconBuilding}
          title="Sem acesso ao CRM"
          text="Você não está vinculado a nenhuma empresa CRM. Solicite ao administrador para adicioná-lo."
        />
      )}
    </QueryState>
  );
}

/** The CRM's menu beside the page, on a phone behind a button above it. */
export function CrmLayout({ children }: { children: ReactNode }) {
  const isPhone = useIsPhone();
  return (
    <div className={styles.page}>
      {isPhone ? <TopBar /> : <Sidebar />}
      <div className={styles.content}>
        <SimulationBanner />
        {children}
      </div>
    </div>
  );
}

function Sidebar() {
  const [isNarrow, setIsNarrow] = useState(false);
  const Icon = isNarrow ? IconLayoutSidebarLeftExpand : IconLayoutSidebarLeftCollapse;
  return (
    <aside className={styles.sidebar} data-narrow={isNarrow || undefined}>
      <CrmMenu
        isNarrow={isNarrow}
        tools={
          <>
            <CrmNotificationsBell />
            <ActionIcon
              aria-label={isNarrow ? 'Expandir menu' : 'Recolher menu'}
              onClick={() => setIsNarrow(!isNarrow)}
            >
              <Icon size={21} stroke={1.7} aria-hidden />
            </ActionIcon>
          </>
        }
      />
    </aside>
  );
}

function TopBar() {
  const [opened, setOpened] = useState(false);
  const { company } = useCrmCompany();
  useLayer(opened);
  const close = () => setOpened(false);
  return (
    <header className={styles.bar}>
      <ActionIcon aria-label="Abrir menu" onClick={() => setOpened(true)}>
        <IconMenu2 size={22} aria-hidden />
      </ActionIcon>
      <strong>{company?.name ?? 'CRM'}</strong>
      <CrmNotificationsBell />
      <Drawer
        opened={opened}
        onClose={close}
        size={290}
        withCloseButton={false}
        attributes={{ content: { 'aria-label': 'Menu do CRM' } }}
        classNames={{ content: styles.sheet, body: styles.sheetBody }}
      >
        <CrmMenu
          onFollow={close}
          tools={<CloseButton size={44} aria-label="Fechar menu" onClick={close} />}
        />
      </Drawer>
    </header>
  );
}
