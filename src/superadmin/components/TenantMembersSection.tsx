/*
 * Lists the users of the chosen company and lets an administrator invite, create or remove them;
 * with no company chosen it shows a hint instead. The inner component owns the query, the removal
 * mutation and one state value that says which dialog is open. The toolbar and the empty-list
 * button set that value, and both dialogs read it. Removal goes through a confirmation first and
 * then sends the member's id together with the company's.
 */
import { ActionIcon, Badge, Button, Group, Text } from '@mantine/core';
import { IconLink, IconTrash, IconUserPlus } from '@tabler/icons-react';
import { useEffect, useRef, useState } from 'react';
import type { Tenant } from '@/access/rules/tenant';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import { TwoLines } from '@/kit/lists/TwoLines';
import { ActivePill } from '@/kit/marks/ActivePill';
import { Section } from '@/kit/page/Section';
import { useRemoveTenantMember, useSuperAdminTenantMembers } from '../data/tenants';
import { labelOf, tenantMemberRoleOptions } from '../rules/tenants';
import { NewTenantUserDialog } from './NewTenantUserDialog';
import { TenantInviteDialog } from './TenantInviteDialog';

/** Mounted anew for each company: nothing typed for one reaches another. */
export const TenantMembersSection = ({ tenant }: { tenant: Tenant | null }) =>
  tenant ? (
    <MembersOf tenant={tenant} />
  ) : (
    <Section title="Usuários">
      <Text c="dimmed">Selecione um tenant para ver os usuários</Text>
    </Section>
  );

/**
 * Split from the exported component so that its hooks run only when there is a tenant; the outer
 * one can then choose between the two without calling hooks conditionally.
 */
function MembersOf({ tenant }: { tenant: Tenant }) {
  const members = useSuperAdminTenantMembers(tenant.id);
  const remove = useRemoveTenantMember();
  // One value for both dialogs means they cannot be open together; null means neither is.
  const [dialog, setDialog] = useState<'convite' | 'novo' | null>(null);
  const place = useRef<HTMLDivElement>(null);
  // Below a long list, or on a phone, the choice would else seem to do nothing.
  useEffect(() => {
    // The empty dependency list makes this run once per mount. The ref sits on the wrapper around
    // the query state, not on the table, so there is an element to scroll to while the rows are
    // still loading. With 'nearest' the page moves just as far as needed, and not at all if the
    // block is already in view.
    place.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }, []);

  // Name and tenant come from the render in which the button was pressed, so the company named in
  // the question is the one the removal is sent for, even if the selection changes while the
  // question is open.
  async function askAndRemove(memberId: string, name: string) {
    const isSure = await confirmDeletion({
      title: 'Remover membro?',
      message: `${name} perderá o acesso a ${tenant.name}.`,
      confirmLabel: 'Remover',
    });
    // A refusal ends here and leaves the member as it was.
    if (isSure) remove.mutate({ memberId, tenantId: tenant.id });
  }

  // Builds the props that both dialogs share. With dialog at 'novo', stateOf('convite') gives
  // opened false and stateOf('novo') gives opened true; closing either sets the state back to
  // null.
  const stateOf = (name: typeof dialog) => ({ opened: dialog === name, onClose: () => setDialog(null) });

  return (
    <Section
      plain
      title={`Usuários - ${tenant.name}`}
      actions={
        <Group gap="xs">
          <Button
            variant="default"
            leftSection={<IconLink size={18} aria-hidden />}
            onClick={() => setDialog('convite')}
          >
            Gerar Convite
          </Button>
          <Button
            variant="default"
            leftSection={<IconUserPlus size={18} aria-hidden />}
            onClick={() => setDialog('novo')}
          >
            Novo Usuário
          </Button>
        </Group>
      }
    >
      <div ref={place}>
        <QueryState
          query={members}
          loading={<SkeletonRows count={2} />}
          empty={{
            title: 'Nenhum usuário neste tenant',
            actions: <Button onClick={() => setDialog('novo')}>Criar Primeiro Administrador</Button>,
          }}
        >
          {(rows) => (
            <DataTable
              label={`Usuários de ${tenant.name}`}
              rows={rows}
              rowKey={({ id }) => id}
              columns={[
                {
                  key: 'usuario',
                  title: 'Usuário',
                  isMain: true,
                  onPhone: 'title',
                  // The profile may be missing, hence the optional access. A blank name is shown
                  // as a dash too, because || also passes over empty text.
                  cell: ({ profile }) => <TwoLines main={profile?.nome || '—'} detail={profile?.email} />,
                },
                {
                  key: 'papel',
                  title: 'Papel',
                  // The owner stands out by a filled badge; an undefined colour leaves it to the
                  // theme's primary one. The label is looked up in the same options the invitation
                  // dialog offers, so a role added there is named here as well.
                  cell: ({ role }) => (
                    <Badge
                      variant={role === 'owner' ? 'filled' : 'light'}
                      color={role === 'owner' ? undefined : 'gray'}
                    >
                      {labelOf(tenantMemberRoleOptions, role)}
                    </Badge>
                  ),
                },
                { key: 'status', title: 'Status', cell: ({ ativo }) => <ActivePill ativo={ativo} /> },
                {
                  key: 'acoes',
                  title: 'Ações',
                  align: 'right',
                  onPhone: 'corner',
                  // The name falls back to the e-mail and then to a general word. That last word
                  // differs on purpose of grammar: 'membro' completes the button's label, while 'O
                  // usuário' begins the sentence in the question. All rows share one mutation, so
                  // a removal under way disables the button in every row.
                  cell: ({ id, profile }) => (
                    <ActionIcon
                      aria-label={`Remover ${profile?.nome || profile?.email || 'membro'}`}
                      title="Remover"
                      color="red"
                      disabled={remove.isPending}
                      onClick={() => void askAndRemove(id, profile?.nome || profile?.email || 'O usuário')}
                    >
                      <IconTrash size={19} aria-hidden />
                    </ActionIcon>
                  ),
                },
              ]}
            />
          )}
        </QueryState>
      </div>
      <TenantInviteDialog {...stateOf('convite')} tenant={tenant} />
      <NewTenantUserDialog {...stateOf('novo')} tenant={tenant} />
    </Section>
  );
}
