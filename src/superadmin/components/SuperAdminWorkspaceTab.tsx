/*
 * Lets a platform administrator pick a company, then manage its users, settings and integrations,
 * or enter it as its administrator. The chosen id is the only state of the tab; the company itself
 * is found in the loaded list at each render. Panels and enter button are keyed by that id, so a
 * change of company discards their state. Both ways of leaving, another company or entering one,
 * first ask mayLeave.
 */
import { Badge, Button, Group } from '@mantine/core';
import {
  IconBuildingSkyscraper,
  IconLogin2,
  IconPlugConnected,
  IconSettings,
  IconUsers,
} from '@tabler/icons-react';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useAuth } from '@/access/data/AuthProvider';
import { useTenantImpersonation } from '@/access/data/TenantImpersonationProvider';
import type { Tenant } from '@/access/rules/tenant';
import { mayLeave } from '@/kit/dialogs/mayLeave';
import { MessageCard } from '@/kit/lists/MessageCard';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { PageFrame } from '@/kit/page/PageFrame';
import { SelectField } from '@/kit/pickers/SelectField';
import { useSuperAdminTenants } from '../data/tenants';
import { useEnterCompany } from '../data/workspace';
import { WorkspaceCompanySettingsPanel } from './WorkspaceCompanySettingsPanel';
import { WorkspaceDataSources } from './WorkspaceDataSources';
import { WorkspaceUsersPanel } from './WorkspaceUsersPanel';

/**
 * The slug is passed as a keyword, not shown in the option; null becomes undefined because the
 * property is simply left unset.
 */
const toOption = ({ id, name, slug, ativo }: Tenant) => ({
  value: id,
  label: name,
  description: ativo ? 'Ativo' : 'Inativo',
  keywords: slug ?? undefined,
});

/** One company's own data, mended from outside. */
export function SuperAdminWorkspaceTab() {
  const tenants = useSuperAdminTenants();
  const [tenantId, setTenantId] = useState<string | null>(null);
  // Undefined while the list is loading, before a choice, and when the id is no longer in the
  // list. In these cases the message to select a company stands in place of the panels.
  const tenant = tenants.data?.find(({ id }) => id === tenantId);

  return (
    <PageFrame title="Workspace" subtitle="Gerencie configurações, usuários e integrações de cada tenant">
      <Group align="flex-end" gap="sm">
        <SelectField
          label="Tenant"
          placeholder="Selecione um tenant..."
          query={tenants}
          toOption={toOption}
          value={tenantId}
          onChange={async (id) => {
            // Picking the same company again asks nothing. For another one the id changes only
            // after mayLeave agrees, since the change unmounts the panels along with whatever is
            // typed in them.
            if (id !== tenantId && (await mayLeave())) setTenantId(id);
          }}
        />
        {tenant?.slug && (
          <Badge variant="outline" color="gray" mb="sm" ff="monospace" tt="none">
            {tenant.slug}
          </Badge>
        )}
        {tenant && <EnterButton key={tenant.id} tenant={tenant} />}
      </Group>
      {tenant ? (
        // Anew for each company: what was typed for one is never saved into another.
        <Workspace key={tenant.id} tenantId={tenant.id} />
      ) : (
        <MessageCard icon={IconBuildingSkyscraper} title="Selecione um tenant para gerenciar" />
      )}
    </PageFrame>
  );
}

/**
 * Hands just the tenant's id down; each panel gets its data by that id on its own.
 */
const Workspace = ({ tenantId }: { tenantId: string }) => (
  <AddressTabs
    label="Workspace"
    tabs={[
      {
        id: 'usuarios',
        label: 'Usuários',
        icon: IconUsers,
        content: <WorkspaceUsersPanel tenantId={tenantId} />,
      },
      {
        id: 'configuracoes',
        label: 'Configurações',
        icon: IconSettings,
        content: <WorkspaceCompanySettingsPanel tenantId={tenantId} />,
      },
      {
        id: 'integracoes',
        label: 'Integrações',
        icon: IconPlugConnected,
        content: <WorkspaceDataSources tenantId={tenantId} />,
      },
    ]}
  />
);

/**
 * Bound to one company through useEnterCompany, which takes the id when the hook is called; that
 * is why the mutation itself gets no argument.
 */
function EnterButton({ tenant }: { tenant: Tenant }) {
  const { startImpersonation } = useTenantImpersonation();
  const enter = useEnterCompany(tenant.id);
  const { user } = useAuth();
  const navigate = useNavigate();

  // The order matters: first the consent to leave, then the check for a signed-in user, and only
  // then the request to enter. Someone without a user is sent to sign in and no pass is asked for.
  async function open() {
    if (!(await mayLeave())) return;
    // The company opens to a person: without one, the console is where the sign-in leads back to.
    if (!user) return navigate('/auth?returnUrl=/super-admin');
    enter.mutate(undefined, {
      // An empty reply starts nothing, and the button is free again once the request has ended.
      onSuccess: (reply) => reply && startImpersonation(handedOver(tenant), reply.pass),
    });
  }
  return (
    <Button leftSection={<IconLogin2 size={18} aria-hidden />} loading={enter.isPending} onClick={open}>
      Entrar como Admin
    </Button>
  );
}

/**
 * Names the fields one by one, so anything else the row carries isn't passed on, and a new field
 * of Tenant has to be added here to get through. An empty text such as a blank cnpj becomes null,
 * while modulos_permitidos gives way only when it is null or undefined, so an empty set of modules
 * stays as it is.
 */
const handedOver = (tenant: Tenant): Tenant => ({
  id: tenant.id,
  name: tenant.name,
  slug: tenant.slug,
  razao_social: tenant.razao_social || null,
  cnpj: tenant.cnpj || null,
  logo_url: tenant.logo_url || null,
  plano: tenant.plano,
  ativo: tenant.ativo,
  max_usuarios: tenant.max_usuarios || null,
  max_vendedores: tenant.max_vendedores || null,
  modulos_permitidos: tenant.modulos_permitidos ?? null,
  created_at: tenant.created_at,
  updated_at: tenant.updated_at,
});
