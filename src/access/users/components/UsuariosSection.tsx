/*
 * Lists the company's logins with a search, a filter by approval and the dialogs that work on
 * them. A single query feeds the badge, the counts on the chips, the table and the record that the
 * dialogs get. Row actions come back through the callback given to useUsuariosColumns, which
 * stores the person and the name of the dialog to open. The two header buttons set the name alone,
 * because their dialogs concern no existing login.
 */
import { Badge, Button, Group } from '@mantine/core';
import { IconLink, IconPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { useTenant } from '@/access/data/TenantProvider';
import { isTenantAdminRole } from '@/access/rules/tenant';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { newestOf } from '@/kit/records/useDialogForm';
import { readAnew } from '@/shared/queryLike';
import { countOf } from '@/shared/text';
import { type AdminUsuario, useAdminUsuarios } from '../data/usuarios';
import { filterUsers, isWaiting, type UserFilter } from '../rules/userFilters';
import { AlterarSenhaDialog } from './AlterarSenhaDialog';
import { ConviteDialog } from './ConviteDialog';
import { EditarUsuarioDialog } from './EditarUsuarioDialog';
import { NovoUsuarioDialog } from './NovoUsuarioDialog';
import { UsuarioDetalhesDialog } from './UsuarioDetalhesDialog';
import styles from './UsuariosSection.module.css';
import { type UsuarioDialog, useUsuariosColumns } from './usuariosColumns';

/**
 * One value stands for all five dialogs, so at most one is open at a time; null means none. The
 * names from UsuarioDialog need a picked person, the first two do not.
 */
type OpenDialog = 'convite' | 'novo' | UsuarioDialog | null;

/** Every login of the company: who waits, who may enter, and with which rights. */
export function UsuariosSection() {
  const users = useAdminUsuarios();
  const { tenantRole } = useTenant();
  const [search, setSearch] = useAddressSearch();
  const [filter, setFilter] = useAddressParam<UserFilter>('situacao', 'todos');
  const [dialog, setDialog] = useState<OpenDialog>(null);
  const [picked, setChosen] = useState<AdminUsuario | null>(null);
  // The record as it stood at the click is in picked. The dialogs get chosen instead, for which
  // newestOf is also given the list as it is now.
  const chosen = newestOf(users.data, picked);
  // Asks for the list anew as a dialog opens, so that editing does not have to start from an old
  // row. React renders the two state changes of one click together, so the dialog opens on the
  // person just picked and not on the one before.
  const columns = useUsuariosColumns((user, opened) => {
    readAnew(users);
    setChosen(user);
    setDialog(opened);
  });
  // Before the first answer this is an empty list, which keeps the sums below at zero and hides
  // the badge.
  const all = users.data ?? [];
  // Counted over the whole list, whatever the search or the filter leaves visible. With 12 logins
  // of which 3 wait, the chips say 12, 3 and 9 even when the search shows a single row; the
  // approved are the remainder, so the two groups add up to the total.
  const waiting = all.filter(isWaiting).length;
  // Nobody was counted while the list is missing.
  const counted = (name: string, count: number) => (users.data ? `${name} (${count})` : name);
  // Gives a dialog its opened flag and its close handler. Closing clears the name but keeps the
  // picked person, so the edit and password dialogs stay mounted while closed. Their keys contain
  // the person's id, and picking somebody else therefore mounts them afresh, without the input
  // meant for the person before.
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
          { value: 'todos', label: counted('Todos', all.length) },
          { value: 'pendentes', label: counted('Pendentes', waiting) },
          { value: 'aprovados', label: counted('Aprovados', all.length - waiting) },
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
