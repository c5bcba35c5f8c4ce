/*
 * Lists the salespeople with totals, a search and a status filter, and lets admins create, edit
 * and switch them on or off. One query feeds the totals, the table and the edit dialog, while the
 * filters narrow the table alone. Search and status come from the address hooks; which dialog is
 * open lives in the component. The row menu hands the chosen person back through a callback, which
 * opens the edit dialog.
 */
import { Button, Code } from '@mantine/core';
import { IconPencil, IconPlus, IconUserCheck, IconUserOff, IconUserSearch } from '@tabler/icons-react';
import { useState } from 'react';
import { useIsAdmin } from '@/access/data/roles';
import { useAllVendedores, useUpdateVendedor, type Vendedor } from '@/access/data/vendedores';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import type { TableColumn } from '@/kit/lists/tableView';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { newestOf } from '@/kit/records/useDialogForm';
import { readAnew } from '@/shared/queryLike';
import { AppPage } from '@/shell/components/AppPage';
import { EditarVendedorDialog } from '../components/EditarVendedorDialog';
import { NovoVendedorDialog } from '../components/NovoVendedorDialog';
import { filterVendedores, type StatusFilter, statusFilterOptions } from '../rules/vendedorFilter';

export function VendedoresPage() {
  const people = useAllVendedores();
  // While the role has not been read this is false, so the admin actions stay hidden until it is
  // known.
  const isAdmin = useIsAdmin().data === true;
  const [search, setSearch] = useAddressSearch();
  const [status, setStatus] = useAddressParam<StatusFilter>('situacao', 'all');
  const [creating, setCreating] = useState(false);
  // `open` and the person are kept apart, so closing flips the flag and leaves the person in
  // place.
  const [editing, setEditing] = useState<{ open: boolean; vendedor: Vendedor | null }>({
    open: false,
    vendedor: null,
  });
  // Called for everybody, since hooks may not be conditional; the column joins the table for
  // admins only.
  const menuColumn = useMenuColumn((vendedor) => {
    readAnew(people);
    setEditing({ open: true, vendedor });
  });

  return (
    <AppPage title="Vendedores" subtitle="Gestão de vendedores">
      <QueryState query={people}>
        {(all) => {
          // The figures below count `all`, so a search changes the table and leaves them alone.
          const shown = filterVendedores(all, search, status);
          // A null mark counts as inactive, as it does in the filter: of 10 people with 7 true, 2
          // false and 1 null, the figures read 7 and 3.
          const active = all.filter(({ ativo }) => ativo).length;
          return (
            <>
              <FigureRow
                figures={[
                  { key: 'total', title: 'Total', value: all.length },
                  { key: 'ativos', title: 'Ativos', value: active, tone: 'success' },
                  { key: 'inativos', title: 'Inativos', value: all.length - active, tone: 'danger' },
                ]}
              />
              <Section
                plain
                title="Lista de Vendedores"
                actions={
                  isAdmin && (
                    <Button
                      leftSection={<IconPlus size={18} aria-hidden />}
                      onClick={() => setCreating(true)}
                    >
                      Novo Vendedor
                    </Button>
                  )
                }
              >
                <SearchField
                  value={search}
                  onChange={setSearch}
                  placeholder="Buscar por nome, código ou email..."
                />
                <SegmentedFilter
                  label="Status"
                  options={statusFilterOptions}
                  value={status}
                  onChange={setStatus}
                />
                {shown.length === 0 ? (
                  <MessageCard icon={IconUserSearch} title="Nenhum vendedor encontrado." />
                ) : (
                  <DataTable
                    label="Vendedores"
                    rows={shown}
                    rowKey={({ id }) => id}
                    columns={isAdmin ? [...columns, menuColumn] : columns}
                  />
                )}
              </Section>
            </>
          );
        }}
      </QueryState>
      <NovoVendedorDialog open={creating} onOpenChange={setCreating} />
      <EditarVendedorDialog
        open={editing.open}
        vendedor={newestOf(people.data, editing.vendedor)}
        onOpenChange={(open) => setEditing((before) => ({ ...before, open }))}
      />
    </AppPage>
  );
}

/**
 * Declared outside the component, so the array stays the same across renders; for admins a new one
 * with the menu column is made each time.
 */
const columns: TableColumn<Vendedor>[] = [
  {
    key: 'codigo',
    title: 'Código',
    width: 110,
    onPhone: 'line',
    cell: ({ codigo }) => <Code>{codigo}</Code>,
  },
  { key: 'nome', title: 'Nome', isMain: true, onPhone: 'title', cell: ({ nome }) => nome },
  { key: 'email', title: 'Email', onPhone: 'hidden', cell: ({ email }) => email || '-' },
  {
    key: 'telefone',
    title: 'Telefone',
    onPhone: 'hidden',
    // `celular` wins over `telefone`; `||` passes over empty text as well as null, so a person
    // with neither shows the dash.
    cell: ({ celular, telefone }) => celular || telefone || '-',
  },
  {
    key: 'status',
    title: 'Status',
    cell: ({ ativo }) => (
      <StatusPill size="sm" tone={ativo ? 'success' : 'danger'} label={ativo ? 'Ativo' : 'Inativo'} />
    ),
  },
];

/**
 * Builds the actions column around one update mutation that all rows share. It calls a hook
 * itself, so it has to run at the top level of a component.
 */
function useMenuColumn(onEdit: (vendedor: Vendedor) => void): TableColumn<Vendedor> {
  const update = useUpdateVendedor();
  return {
    key: 'acoes',
    title: '',
    align: 'right',
    onPhone: 'corner',
    cell: (vendedor) => {
      // The state to switch to, not the present one: an active person gives false and is offered
      // 'Desativar', while a false or null mark gives true and 'Ativar'.
      const ativo = !vendedor.ativo;
      return (
        <RowMenu
          label={`Ações de ${vendedor.nome}`}
          items={[
            { label: 'Editar', icon: IconPencil, onClick: () => onEdit(vendedor) },
            {
              label: ativo ? 'Ativar' : 'Desativar',
              icon: ativo ? IconUserCheck : IconUserOff,
              // Only the mark is sent, so what this list holds of the other fields is not written
              // back.
              onClick: () => update.mutate({ id: vendedor.id, formData: { ativo } }),
            },
          ]}
        />
      );
    },
  };
}
