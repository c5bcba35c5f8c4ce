/*
 * Lists the companies and lets an administrator create, edit, delete and choose them. Two choices
 * are kept apart: the row clicked, whose members appear below the table, and the company a dialog
 * was opened for. Both are stored as the row was at the click and are matched against the loaded
 * list through newestOf before use. One dialog state decides which of the two dialogs is open, so
 * they can't be open together.
 */
import { ActionIcon, Badge, Button } from '@mantine/core';
import { IconApps, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import type { Tenant } from '@/access/rules/tenant';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import { TwoLines } from '@/kit/lists/TwoLines';
import { ActivePill } from '@/kit/marks/ActivePill';
import { PageFrame } from '@/kit/page/PageFrame';
import { Section } from '@/kit/page/Section';
import { newestOf } from '@/kit/records/useDialogForm';
import { countOf } from '@/shared/text';
import { useDeleteTenant, useSuperAdminTenants } from '../data/tenants';
import { countModulos, labelOf, modulosOf, tenantPlanOptions } from '../rules/tenants';
import { AllowedModulesDialog } from './AllowedModulesDialog';
import { TenantDialog } from './TenantDialog';
import { TenantMembersSection } from './TenantMembersSection';

/**
 * 'dados' opens the form for a new or existing company, 'modulos' the switches for its modules,
 * and null closes both.
 */
type OpenDialog = 'dados' | 'modulos' | null;

/** Every company of the platform, and the people of the chosen one. */
export function SuperAdminTenantsTab() {
  const tenants = useSuperAdminTenants();
  // One mutation serves all rows, so while a deletion runs the delete button of each row is
  // disabled.
  const remove = useDeleteTenant();
  const [chosen, setChosen] = useState<Tenant | null>(null);
  // Null means a new company for the 'dados' dialog. The value stays when a dialog closes, which
  // keeps the modules dialog mounted with its company while it is shut.
  const [edited, setEdited] = useState<Tenant | null>(null);
  const [dialog, setDialog] = useState<OpenDialog>(null);
  // The members section is keyed by this id, so choosing another company mounts it anew and no
  // state of the former one is carried over.
  const selected = newestOf(tenants.data, chosen);

  // Sets company and dialog together. Closing goes through setDialog alone, so the company isn't
  // taken away from a dialog that is just being shut. Opening for another company changes the key
  // of the modules dialog, which then starts with fresh state.
  function open(next: OpenDialog, tenant: Tenant | null) {
    setEdited(tenant);
    setDialog(next);
  }

  // Deletion waits for the answer to the confirmation, which names the company, as the bin sits in
  // a row that need not be the chosen one.
  async function askToRemove(tenant: Tenant) {
    const isSure = await confirmAction({
      title: 'Excluir Tenant',
      message: (
        <>
          <b>{tenant.name}</b>: Tem certeza que deseja excluir este tenant? Todos os dados associados serão
          perdidos. Esta ação não pode ser desfeita.
        </>
      ),
      confirmLabel: 'Excluir',
      danger: true,
    });
    if (!isSure) return;
    remove.mutate(tenant.id, {
      // Looks at the choice as it is when the deletion succeeds, not as it was at the click. If
      // company A is being deleted and B is chosen meanwhile, B stays; if A is still chosen, the
      // choice is emptied.
      onSuccess: () => setChosen((current) => (current?.id === tenant.id ? null : current)),
    });
  }

  return (
    <PageFrame
      title="Tenants (Multi-Empresa)"
      subtitle="Gerencie as empresas e seus administradores"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => open('dados', null)}>
          Novo Tenant
        </Button>
      }
    >
      <Section plain title={tenants.data ? `Tenants (${tenants.data.length})` : 'Tenants'}>
        <QueryState
          query={tenants}
          loading={<SkeletonRows count={2} />}
          empty={{
            title: 'Nenhum tenant cadastrado',
            actions: <Button onClick={() => open('dados', null)}>Criar Primeiro Tenant</Button>,
          }}
        >
          {(rows) => (
            <DataTable
              label="Tenants"
              rows={rows}
              rowKey={({ id }) => id}
              isMarked={({ id }) => id === selected?.id}
              onRowClick={setChosen}
              columns={[
                {
                  key: 'nome',
                  title: 'Empresa',
                  isMain: true,
                  onPhone: 'title',
                  // A company without a slug shows a dash in place of its code.
                  cell: ({ name, slug }) => <TwoLines main={name} detail={`Código: ${slug ?? '—'}`} />,
                },
                {
                  key: 'plano',
                  title: 'Plano',
                  cell: ({ plano }) => (
                    <Badge variant="outline" color="gray">
                      {labelOf(tenantPlanOptions, plano)}
                    </Badge>
                  ),
                },
                {
                  key: 'status',
                  title: 'Status',
                  cell: ({ ativo }) => <ActivePill ativo={ativo} />,
                },
                {
                  key: 'modulos',
                  title: 'Módulos',
                  // Counted from the same modulosOf that fills the modules dialog, so badge and
                  // dialog start from one reading of the tenant.
                  cell: (tenant) => (
                    <Badge variant="light" color="gray">
                      {countOf(countModulos(modulosOf(tenant)), 'módulo', 'módulos')}
                    </Badge>
                  ),
                },
                {
                  key: 'acoes',
                  title: 'Ações',
                  align: 'right',
                  onPhone: 'wide',
                  // The buttons show icons alone, so each label carries the company's name:
                  // without it a screen reader would read the same three words in every row.
                  cell: (tenant) => (
                    <ActionIcon.Group display="inline-flex">
                      <ActionIcon
                        aria-label={`Gerenciar Módulos de ${tenant.name}`}
                        title="Gerenciar Módulos"
                        onClick={() => open('modulos', tenant)}
                      >
                        <IconApps size={19} aria-hidden />
                      </ActionIcon>
                      <ActionIcon
                        aria-label={`Editar ${tenant.name}`}
                        title="Editar"
                        onClick={() => open('dados', tenant)}
                      >
                        <IconPencil size={19} aria-hidden />
                      </ActionIcon>
                      <ActionIcon
                        aria-label={`Excluir ${tenant.name}`}
                        title="Excluir"
                        color="red"
                        disabled={remove.isPending}
                        onClick={() => askToRemove(tenant)}
                      >
                        <IconTrash size={19} aria-hidden />
                      </ActionIcon>
                    </ActionIcon.Group>
                  ),
                },
              ]}
            />
          )}
        </QueryState>
      </Section>
      <TenantMembersSection key={selected?.id} tenant={selected} />
      <TenantDialog
        open={dialog === 'dados'}
        onOpenChange={() => setDialog(null)}
        tenant={newestOf(tenants.data, edited)}
      />
      {edited && (
        <AllowedModulesDialog
          key={`modulos-${edited.id}`}
          opened={dialog === 'modulos'}
          onClose={() => setDialog(null)}
          tenant={newestOf(tenants.data, edited) ?? edited}
        />
      )}
    </PageFrame>
  );
}
