/*
 * Builds the columns of the user table, including the controls that write: approval, the active
 * switch and the admin role. The hook holds one mutation per kind of change, and all rows share
 * it, so a pending write shows in the same control of the other rows too. Changes that need a form
 * are not made here but handed to the caller through open. The admin role passes through a
 * confirmation before anything is written.
 */
import { Badge, Button, Switch } from '@mantine/core';
import {
  IconCheck,
  IconHistory,
  IconKey,
  IconPencil,
  IconShieldMinus,
  IconShieldPlus,
} from '@tabler/icons-react';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { RowMenu } from '@/kit/lists/RowMenu';
import type { TableColumn } from '@/kit/lists/tableView';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate } from '@/shared/dates';
import {
  type AdminUsuario,
  useAddUserRole,
  useApproveUsuario,
  useRemoveUserRole,
  useUpdateUsuarioStatus,
} from '../data/usuarios';
import { isWaiting, roleLabelOf } from '../rules/userFilters';
import styles from './UsuariosSection.module.css';

/**
 * The dialogs that a row can ask for. The section compares these names with its own state, so a
 * new one needs a dialog there as well.
 */
export type UsuarioDialog = 'detalhes' | 'editar' | 'senha';

/** What a row shows and what can be done with it. */
export function useUsuariosColumns(
  open: (user: AdminUsuario, dialog: UsuarioDialog) => void,
): TableColumn<AdminUsuario>[] {
  // These are hooks and must run on each render in the same order, so they stand here and not
  // inside the cell functions, which run once per row.
  const approve = useApproveUsuario();
  const changeStatus = useUpdateUsuarioStatus();
  const addRole = useAddUserRole();
  const removeRole = useRemoveUserRole();

  // Gives or takes the admin role, whichever the row calls for. The direction is read once, before
  // the question is asked, so the text that was confirmed and the write that follows agree even if
  // the list is read again in the meantime.
  async function changeAdmin({ id: userId, nome, roles }: AdminUsuario) {
    const isAdmin = roles.includes('admin');
    const isSure = await confirmAction({
      title: isAdmin ? 'Remover Administrador' : 'Tornar Administrador',
      message: isAdmin ? (
        <>
          Você está prestes a remover os privilégios de administrador de <b>{nome}</b>. Este usuário perderá
          acesso às funcionalidades administrativas.
        </>
      ) : (
        <>
          Você está prestes a conceder privilégios de administrador para <b>{nome}</b>. Administradores têm
          acesso total ao sistema.
        </>
      ),
      danger: isAdmin,
    });
    // Both mutations take the same argument, so only the hook has to be chosen. Declining writes
    // nothing, and the other roles of the person stay as they are.
    if (isSure) (isAdmin ? removeRole : addRole).mutate({ userId, role: 'admin' });
  }

  return [
    {
      key: 'nome',
      title: 'Usuário',
      cell: ({ nome }) => (
        <span className={styles.person}>
          <PersonAvatar name={nome} size={36} />
          {nome}
        </span>
      ),
    },
    { key: 'email', title: 'Email', cell: ({ email }) => email || '-' },
    {
      key: 'status',
      title: 'Status',
      // Only a waiting person gets the button. The approval can still be refused: approveUsuario
      // throws when the person has a pending request for the customer portal. While one approval
      // runs, the buttons of all waiting rows show as loading, because they share the mutation.
      cell: (user) =>
        isWaiting(user) ? (
          <span className={styles.approval}>
            <StatusPill size="sm" tone="warning" label="Pendente" />
            <Button
              size="compact-md"
              leftSection={<IconCheck size={16} aria-hidden />}
              loading={approve.isPending}
              onClick={() => approve.mutate(user.id)}
              aria-label={`Aprovar ${user.nome}`}
            >
              Aprovar
            </Button>
          </span>
        ) : (
          <StatusPill size="sm" tone="success" label="Aprovado" />
        ),
    },
    { key: 'papeis', title: 'Papéis', cell: ({ roles }) => <RoleBadges roles={roles} /> },
    {
      key: 'criado',
      title: 'Criado em',
      cell: ({ created_at }) => formatDate(created_at),
    },
    {
      key: 'ativo',
      title: 'Ativo',
      // A stored null counts as active here: null and true show the switch on, false shows it off.
      // The position comes from the record and not from the click, so it moves when the record
      // does. It is locked while a status write runs and for a person who still waits for
      // approval.
      cell: (user) => (
        <Switch
          display="inline-block"
          aria-label={`${user.nome} ativo`}
          checked={user.ativo !== false}
          disabled={changeStatus.isPending || isWaiting(user)}
          onChange={({ currentTarget: { checked } }) =>
            changeStatus.mutate({ userId: user.id, ativo: checked })
          }
        />
      ),
    },
    {
      key: 'acoes',
      title: 'Ações',
      align: 'right',
      onPhone: 'corner',
      // The first three items open a dialog in the section. The last one depends on the roles in
      // the row, so a person is offered either the removal or the grant of the admin role, not
      // both.
      cell: (user) => (
        <RowMenu
          label={`Ações de ${user.nome}`}
          items={[
            { label: 'Ver Detalhes', icon: IconHistory, onClick: () => open(user, 'detalhes') },
            { label: 'Editar Dados', icon: IconPencil, onClick: () => open(user, 'editar') },
            { label: 'Alterar Senha', icon: IconKey, onClick: () => open(user, 'senha') },
            user.roles.includes('admin')
              ? {
                  label: 'Remover Admin',
                  icon: IconShieldMinus,
                  danger: true,
                  onClick: () => changeAdmin(user),
                }
              : { label: 'Tornar Admin', icon: IconShieldPlus, onClick: () => changeAdmin(user) },
          ]}
        />
      ),
    },
  ];
}

/**
 * Somebody without roles still gets an outlined badge, so the cell is not left blank. The role
 * serves as the React key and must therefore not occur twice in one list. Leaving color undefined
 * lets the admin badge take the theme's own color.
 */
const RoleBadges = ({ roles }: { roles: readonly string[] }) => (
  <span className={styles.roles}>
    {roles.length === 0 && (
      <Badge variant="outline" color="gray">
        Usuário
      </Badge>
    )}
    {roles.map((role) => (
      <Badge
        key={role}
        variant={role === 'admin' ? 'filled' : 'light'}
        color={role === 'admin' ? undefined : 'gray'}
      >
        {roleLabelOf(role)}
      </Badge>
    ))}
  </span>
);
