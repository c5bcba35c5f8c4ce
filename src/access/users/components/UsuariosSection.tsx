import { Badge, Button, Group, Switch } from '@mantine/core';
import {
  IconCheck,
  IconHistory,
  IconKey,
  IconLink,
  IconPencil,
  IconPlus,
  IconShieldMinus,
  IconShieldPlus,
} from '@tabler/icons-react';
import { useState } from 'react';
import { useTenant } from '@/access/data/TenantProvider';
import { isTenantAdminRole } from '@/access/rules/tenant';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import type { TableColumn } from '@/kit/lists/tableView';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDate } from '@/shared/dates';
import { countOf } from '@/shared/text';
import {
  type AdminUsuario,
  useAddUserRole,
  useAdminUsuarios,
  useApproveUsuario,
  useRemoveUserRole,
  useUpdateUsuarioStatus,
} from '../data/usuarios';
import { filterUsers, isWaiting, roleLabelOf, type UserFilter } from '../rules/userFilters';
import { AlterarSenhaDialog } from './AlterarSenhaDialog';
import { ConviteDialog } from './ConviteDialog';
import { EditarUsuarioDialog } from './EditarUsuarioDialog';
import { NovoUsuarioDialog } from './NovoUsuarioDialog';
import { UsuarioDetalhesDialog } from './UsuarioDetalhesDialog';
import styles from './UsuariosSection.module.css';

type OpenDialog = 'convite' | 'novo' | 'detalhes' | 'editar' | 'senha' | null;

/** Every login of the company: who waits, who may enter, and with which rights. */
export function UsuariosSection() {
  const users = useAdminUsuarios();
  const { tenantRole } = useTenant();
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState<UserFilter>('todos');
  const [dialog, setDialog] = useState<OpenDialog>(null);
  const [chosen, setChosen] = useState<AdminUsuario | null>(null);
  const columns = useColumns((user, opened) => {
    setChosen(user);
    setDialog(opened);
  });
  const all = users.data ?? [];
  const waiting = all.filter(isWaiting).length;
  const stateOf = (name: OpenDialog) => ({ opened: dialog === name, onClose: () => setDialog(null) });

  return (
    <Section
      plain
      title={
        <Group gap="xs" component="span">
          Gerenciar Usuários
          {waiting > 0 && (
            <Badge color="red" className={styles.waiting}>
              {countOf(waiting, 'pendente', 'pendentes')}
            </Badge>
          )}
        </Group>
      }
      actions={
        <Group gap="xs">
          {isTenantAdminRole(tenantRole) && (
            <Button
              variant="default"
              leftSection={<IconLink size={18} aria-hidden />}
              onClick={() => setDialog('convite')}
            >
              Convite
            </Button>
          )}
          <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setDialog('novo')}>
            Novo
          </Button>
        </Group>
      }
    >
      <SearchField value={search} onChange={setSearch} placeholder="Buscar por nome ou email..." />
      <FilterChips
        label="Situação"
        value={filter}
        onChange={setFilter}
        options={[
          { value: 'todos', label: `Todos (${all.length})` },
          { value: 'pendentes', label: `Pendentes (${waiting})` },
          { value: 'aprovados', label: `Aprovados (${all.length - waiting})` },
        ]}
      />
      <QueryState
        query={users}
        isEmpty={(rows) => filterUsers(rows, filter, search).length === 0}
        empty={{
          title:
            filter === 'pendentes' ? 'Nenhum usuário aguardando aprovação.' : 'Nenhum usuário encontrado.',
        }}
      >
        {(rows) => (
          <DataTable
            label="Usuários"
            columns={columns}
            rows={filterUsers(rows, filter, search)}
            rowKey={({ id }) => id}
            isMarked={isWaiting}
          />
        )}
      </QueryState>
      <ConviteDialog {...stateOf('convite')} />
      <NovoUsuarioDialog {...stateOf('novo')} />
      <UsuarioDetalhesDialog {...stateOf('detalhes')} usuario={chosen} />
      {chosen && (
        <>
          <EditarUsuarioDialog key={`editar-${chosen.id}`} {...stateOf('editar')} usuario={chosen} />
          <AlterarSenhaDialog key={`senha-${chosen.id}`} {...stateOf('senha')} usuario={chosen} />
        </>
      )}
    </Section>
  );
}

function useColumns(open: (user: AdminUsuario, dialog: OpenDialog) => void): TableColumn<AdminUsuario>[] {
  const approve = useApproveUsuario();
  const changeStatus = useUpdateUsuarioStatus();
  const addRole = useAddUserRole();
  const removeRole = useRemoveUserRole();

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
