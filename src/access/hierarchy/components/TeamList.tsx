/*
 * Shows the active people who match search and position filter as a table, with the position
 * editable in its cell and a row menu for linking. Filtering and the lookup of superiors' names
 * are worked out from the props at each render; the component holds no state. Linking is handed to
 * the parent through the callback.
 */
import { Code } from '@mantine/core';
import { IconLink, IconUserSearch } from '@tabler/icons-react';
import type { VendedorComCargo } from '@/access/data/hierarchy';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { RowMenu } from '@/kit/lists/RowMenu';
import type { TableColumn } from '@/kit/lists/tableView';
import type { CargoFilter } from '../rules/cargoLook';
import { matchesPerson } from '../rules/teamFilter';
import { CargoSelect } from './CargoSelect';

type Props = {
  /**
   * Everybody, inactive people included: they aren't listed, but their names may be needed.
   */
  people: readonly VendedorComCargo[];
  search: string;
  cargo: CargoFilter;
  onVincular: (vendedor: VendedorComCargo) => void;
};

/** The active team by name, for finding one person and changing the position. */
export function TeamList({ people, search, cargo, onVincular }: Props) {
  const shown = people.filter((person) => person.ativo && matchesPerson(person, search, cargo));
  // Built from all people and not from those shown, so a superior who is inactive or filtered out
  // still appears by name.
  const nameOf = new Map(people.map(({ id, nome }) => [id, nome]));
  const columns: TableColumn<VendedorComCargo>[] = [
    { key: 'codigo', title: 'Código', onPhone: 'line', cell: ({ codigo }) => <Code>{codigo}</Code> },
    { key: 'nome', title: 'Nome', isMain: true, onPhone: 'title', cell: ({ nome }) => nome },
    { key: 'cargo', title: 'Cargo', cell: (vendedor) => <CargoSelect vendedor={vendedor} /> },
    {
      key: 'superior',
      title: 'Superior Imediato',
      // A dash stands for no superior as well as for an id that isn't among the people.
      cell: ({ superior_imediato_id: id }) => (id && nameOf.get(id)) || '-',
    },
    { key: 'email', title: 'Email', cell: ({ email }) => email || '-' },
    {
      key: 'acoes',
      title: '',
      align: 'right',
      onPhone: 'corner',
      // The menu passes the whole person on, because the parent's dialog needs both id and name.
      cell: (vendedor) => (
        <RowMenu
          label={`Ações de ${vendedor.nome}`}
          items={[{ label: 'Vincular a superior', icon: IconLink, onClick: () => onVincular(vendedor) }]}
        />
      ),
    },
  ];
  if (shown.length === 0) return <MessageCard icon={IconUserSearch} title="Nenhum vendedor encontrado." />;
  return <DataTable label="Equipe de vendas" columns={columns} rows={shown} rowKey={({ id }) => id} />;
}
