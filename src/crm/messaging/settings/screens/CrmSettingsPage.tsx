/*
 * Shows the CRM settings as tabs, chosen by the member's role in the company. Everybody gets the
 * profile; an admin role, as isCrmAdminRole judges it, adds stages, lead statuses and WhatsApp and
 * opens on the pipeline. The tabs are drawn inside QueryState on the company query, which comes
 * from the same hook as the role. Profile reads the person's own record separately and offers the
 * way out of the account.
 */
import { Button } from '@mantine/core';
import { useAuth } from '@/access/data/AuthProvider';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { fetchProfiles } from '@/access/data/profiles';
import { useQuery } from '@/backend/queries';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { StatusPill } from '@/kit/marks/StatusPill';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { PageFrame } from '@/kit/page/PageFrame';
import { Section } from '@/kit/page/Section';
import { maySignOut } from '@/shell/components/maySignOut';
import { CrmLayout } from '../../../core/components/CrmPage';
import { isCrmAdminRole } from '../../../core/rules/memberRoles';
import { GatewaySettings } from '../components/GatewaySettings';
import { LeadStatusSettings, StageSettings } from '../components/StagesAndStatuses';

/**
 * Keyed by the stored role. A role missing here, or none, is shown as 'Membro'.
 */
const roleLabels: Record<string, string> = {
  owner: 'Proprietário',
  admin: 'Administrador',
  supervisor: 'Supervisor',
  attendant: 'Atendente',
};

export function CrmSettingsPage() {
  const { companyRole, query } = useCrmCompany();
  const profile = { id: 'perfil', label: 'Perfil', content: <Profile /> };
  // For other roles the settings components are not created, so their reads do not start from this
  // page.
  const tabs = isCrmAdminRole(companyRole)
    ? [
        profile,
        { id: 'pipeline', label: 'Pipeline', content: <StageSettings /> },
        { id: 'status', label: 'Status Lead', content: <LeadStatusSettings /> },
        { id: 'whatsapp', label: 'WhatsApp', content: <GatewaySettings /> },
      ]
    : [profile];
  return (
    <CrmLayout>
      <PageFrame title="Configurações" subtitle="Gerencie suas preferências e integrações">
        <QueryState query={query}>
          {() => (
            <AddressTabs
              label="Configurações do CRM"
              tabs={tabs}
              opensOn={tabs.length > 1 ? 'pipeline' : 'perfil'}
            />
          )}
        </QueryState>
      </PageFrame>
    </CrmLayout>
  );
}

function Profile() {
  const { user, signOut } = useAuth();
  const role = useCrmCompany().companyRole;
  const profile = useQuery({
    queryKey: ['crm-profile', user?.id],
    reads: ['profiles'],
    enabled: Boolean(user),
    // The user is certain here because enabled holds the read back until there is one.
    // fetchProfiles takes and gives lists, hence the one-element array and [0]. Without a profile
    // the result is null, and the page falls back to 'Usuário' and the account's e-mail.
    queryFn: async () => (await fetchProfiles([user!.id]))[0] ?? null,
  });
  return (
    <Section title="Minha Conta" description="Visualize seu perfil e acesse as configurações completas">
      <QueryState query={profile}>
        {(found) => (
          <div className={parts.line}>
            <PersonAvatar name={found?.nome || 'Usuário'} size={56} />
            <div>
              <strong>{found?.nome || 'Usuário'}</strong>
              <div className={parts.quiet}>{found?.email ?? user?.email}</div>
              <StatusPill size="sm" tone="info" label={roleLabels[role ?? ''] ?? 'Membro'} />
            </div>
          </div>
        )}
      </QueryState>
      <div className={parts.toolbar}>
        <Button variant="default" component="a" href="/configuracoes">
          Abrir Configurações Completas
        </Button>
        <Button
          variant="subtle"
          color="red"
          onClick={async () => {
            // The answer of maySignOut is awaited first and can hold the sign-out back; void marks
            // that nothing here waits for signOut itself.
            if (await maySignOut()) void signOut();
          }}
        >
          Sair da Conta
        </Button>
      </div>
    </Section>
  );
}
