/*
 * Wraps each CRM page in the check for a company and in the module's frame with menu, bell and
 * person. The gate stands outside the layout, so the menu and the page are not rendered before a
 * company is known. Both guards read the same company context and share one refusal text; they
 * differ in size, one filling the screen with a way home, the other a card within a page that goes
 * on around it.
 */
import { Button } from '@mantine/core';
import { IconBuilding, IconHome } from '@tabler/icons-react';
import type { ComponentProps, ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import { AdminHint } from '@/access/components/AdminHint';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { MessageCard, MessageScreen } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { PageFrame } from '@/kit/page/PageFrame';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { ModulePage } from '@/shell/components/ModulePage';
import { PersonMenu } from '@/shell/components/PersonMenu';
import { moduleLinks } from '@/shell/rules/moduleMenu';
import { CrmNotificationsBell } from './CrmNotificationsBell';
import styles from './CrmPage.module.css';
import { crmMenuEntries } from './crmMenu';

/** A page of the CRM for the members of its company. */
export const CrmPage = (frame: ComponentProps<typeof PageFrame>) => (
  <CrmAccessGate>
    <CrmLayout>
      <PageFrame {...frame} />
    </CrmLayout>
  </CrmAccessGate>
);

/**
 * Spread into both the card and the full screen, so a change of the wording reaches the two guards
 * at once.
 */
const noCompany = {
  icon: IconBuilding,
  title: 'Sem acesso ao CRM',
  text: (
    <>
      Você não está vinculado a nenhuma empresa CRM.{' '}
      <AdminHint
        ask="Solicite ao administrador para adicioná-lo."
        deed="Configurar o CRM"
        to="/admin?section=crm-empresas"
      />
    </>
  ),
};

/** For the part of a page that tells of the CRM, where the rest is for everybody. */
export function CrmCompanyNeeded({ children }: { children: ReactNode }) {
  const { hasCompany, query } = useCrmCompany();
  // Asked before the query is looked at: with a company known, a reload or a failed read does not
  // take away the content that is already there.
  if (hasCompany) return children;
  return <QueryState query={query}>{() => <MessageCard {...noCompany} />}</QueryState>;
}

/** Whoever belongs to no CRM company sees nothing of it; a read that failed is no refusal. */
export function CrmAccessGate({ children }: { children: ReactNode }) {
  const { hasCompany, query } = useCrmCompany();
  // Same order as in CrmCompanyNeeded, and it matters more here, since the spinner covers the
  // whole screen and would unmount the page with whatever was typed into it.
  if (hasCompany) return children;
  return (
    <QueryState query={query} loading={<PageSpinner fullScreen />}>
      {() => (
        <MessageScreen
          {...noCompany}
          actions={
            <Button component={Link} to="/" leftSection={<IconHome size={18} aria-hidden />}>
              Voltar ao início
            </Button>
          }
        />
      )}
    </QueryState>
  );
}

/** The company, the pages that the member may see, and the person. */
export function CrmLayout({ children }: { children: ReactNode }) {
  // Goes with the role into moduleLinks, which makes the links from the entries.
  const { pathname } = useLocation();
  // A phone gets a bar with the name and a bell of its own; otherwise bar is false and nothing is
  // drawn for it.
  const isPhone = useIsPhone();
  const { company, companyRole } = useCrmCompany();
  // One fallback for the written name, the bar and the logo, so that they agree while no company
  // is there.
  const name = company?.name ?? 'CRM';
  return (
    <ModulePage
      name="CRM"
      links={moduleLinks(crmMenuEntries, companyRole, pathname)}
      isWide={!isPhone}
      canFold
      brand={
        <span className={styles.company}>
          <Logo name={name} />
          <strong>{name}</strong>
        </span>
      }
      tools={<CrmNotificationsBell />}
      foot={(isNarrow, close) => (
        <PersonMenu profilePath="/crm/settings" isNarrow={isNarrow} onFollow={close} />
      )}
      bar={
        isPhone && (
          <>
            <strong>{name}</strong>
            <CrmNotificationsBell />
          </>
        )
      }
    >
      {children}
    </ModulePage>
  );
}

/**
 * The letter is hidden from screen readers because the full name stands right beside it.
 */
function Logo({ name }: { name: string }) {
  const logo = useEmpresaConfig().data?.logo_url;
  if (logo) return <img src={logo} alt={name} />;
  return (
    <span className={styles.initial} aria-hidden>
      {name.charAt(0)}
    </span>
  );
}
