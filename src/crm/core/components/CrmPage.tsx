import { ActionIcon } from '@mantine/core';
import {
  IconBuilding,
  IconLayoutSidebarLeftCollapse,
  IconLayoutSidebarLeftExpand,
} from '@tabler/icons-react';
import { type ComponentProps, type ReactNode, useState } from 'react';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { MessageScreen } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { PageFrame } from '@/kit/page/PageFrame';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { MenuButton, MenuSidebar } from '@/shell/components/ModuleMenu';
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
    <MenuSidebar isNarrow={isNarrow}>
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
    </MenuSidebar>
  );
}

function TopBar() {
  const { company } = useCrmCompany();
  return (
    <header className={styles.bar}>
      <MenuButton
        label="Menu do CRM"
        menu={(close, closeButton) => <CrmMenu onFollow={close} tools={closeButton} />}
      />
      <strong>{company?.name ?? 'CRM'}</strong>
      <CrmNotificationsBell />
    </header>
  );
}
