/*
 * Splits one company's users into those awaiting approval and those active, and lets the console
 * approve them, change their role or switch them off. A single query feeds both tables, and the
 * split is worked out anew on each render. The three writes change nothing here themselves: a user
 * moves from one table to the other only when the query delivers new rows. Each write is one
 * shared mutation, so its controls are disabled in all rows while it runs.
 */
import { Badge, Button, Stack, Switch } from '@mantine/core';
import { IconCheck } from '@tabler/icons-react';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import {
  useApproveWorkspaceUser,
  useToggleWorkspaceUserActive,
  useUpdateWorkspaceUserRole,
  useWorkspaceUsers,
  type WorkspaceUser,
} from '../data/workspace';
import { labelOf, tenantMemberRoleOptions } from '../rules/tenants';

/**
 * Active needs both flags. With `ativo` true and `aprovado` null the user is pending, and so is
 * one with `ativo` false and `aprovado` true. A missing profile counts as not approved.
 */
const isPending = ({ ativo, profile }: WorkspaceUser) => !ativo || !profile?.aprovado;
/**
 * Used for the labels read aloud, so it has to end in some word even where the profile is missing
 * or has neither name nor email.
 */
const nameOf = ({ profile }: WorkspaceUser) => profile?.nome || profile?.email || 'membro';

/**
 * Shared by both tables, which spread it before their own columns; a change here shows in each of
 * them.
 */
const person: TableColumn<WorkspaceUser>[] = [
  { key: 'nome', title: 'Nome', isMain: true, onPhone: 'title', cell: ({ profile }) => profile?.nome || '—' },
  { key: 'email', title: 'Email', cell: ({ profile }) => profile?.email || '—' },
];

export function WorkspaceUsersPanel({ tenantId }: { tenantId: string }) {
  const users = useWorkspaceUsers(tenantId);
  const approve = useApproveWorkspaceUser(tenantId);
  const changeRole = useUpdateWorkspaceUserRole(tenantId);
  const toggle = useToggleWorkspaceUserActive(tenantId);

  return (
    <QueryState query={users} loading={<SkeletonRows count={3} />}>
      {(all) => {
        // The two filters are exact opposites, so each user lands in one table and in one only. Of
        // 5 users with 2 pending, the titles read (2) and (3).
        const pending = (all ?? []).filter(isPending);
        const active = (all ?? []).filter((user) => !isPending(user));
        return (
          <Stack gap="lg">
            {pending.length > 0 && (
              <Section plain title={`Pendentes de Aprovação (${pending.length})`}>
                <DataTable
                  label="Pendentes de Aprovação"
                  rows={pending}
                  rowKey={({ id }) => id}
                  isMarked={() => true}
                  columns={[
                    ...person,
                    {
                      key: 'role',
                      title: 'Role',
                      // The role is only shown here; it can be edited once the user is in the
                      // active table.
                      cell: ({ role }) => (
                        <Badge variant="light" color="gray">
                          {labelOf(tenantMemberRoleOptions, role)}
                        </Badge>
                      ),
                    },
                    {
                      key: 'acao',
                      title: 'Ação',
                      align: 'right',
                      onPhone: 'corner',
                      // Approval is addressed by `user_id`, whereas the role and the switch below
                      // send the row's own `id` as `member_id`. The two ids are not
                      // interchangeable.
                      cell: (user) => (
                        <Button
                          size="compact-md"
                          leftSection={<IconCheck size={16} aria-hidden />}
                          disabled={approve.isPending}
                          aria-label={`Aprovar ${nameOf(user)}`}
                          onClick={() => approve.mutate({ user_id: user.user_id })}
                        >
                          Aprovar
                        </Button>
                      ),
                    },
                  ]}
                />
              </Section>
            )}
            <Section plain title={`Usuários Ativos (${active.length})`}>
              {active.length === 0 ? (
                'Nenhum usuário ativo'
              ) : (
                <DataTable
                  label="Usuários Ativos"
                  rows={active}
                  rowKey={({ id }) => id}
                  columns={[
                    ...person,
                    {
                      key: 'role',
                      title: 'Role',
                      width: 190,
                      // An empty choice, or picking the role the user already has, sends nothing.
                      // The field shows `user.role` from the query rather than the pick, so a new
                      // role appears when the list is read again.
                      cell: (user) => (
                        <SelectField
                          hideLabel
                          label={`Role de ${nameOf(user)}`}
                          options={tenantMemberRoleOptions}
                          value={user.role}
                          disabled={changeRole.isPending}
                          onChange={(role) =>
                            role && role !== user.role && changeRole.mutate({ member_id: user.id, role })
                          }
                        />
                      ),
                    },
                    {
                      key: 'ativo',
                      title: 'Ativo',
                      // Rows in this table have `ativo` true by the split above, so the switch
                      // serves to turn a user off. Once the list returns with `ativo` false, the
                      // user is shown among the pending.
                      cell: (user) => (
                        <Switch
                          display="inline-block"
                          aria-label={`${nameOf(user)} ativo`}
                          checked={user.ativo}
                          disabled={toggle.isPending}
                          onChange={({ currentTarget: { checked } }) =>
                            toggle.mutate({ member_id: user.id, ativo: checked })
                          }
                        />
                      ),
                    },
                  ]}
                />
              )}
            </Section>
          </Stack>
        );
      }}
    </QueryState>
  );
}
