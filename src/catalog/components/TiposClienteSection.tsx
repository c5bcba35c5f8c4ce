/*
 * Lists the customer types and wires creating, editing and deleting into RecordList. The row being
 * edited reaches the dialog as tipoCliente, and that row decides between a new record and a
 * change.
 */
import { IconUsersGroup } from '@tabler/icons-react';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn, codeColumn, descriptionColumn } from '@/kit/records/recordCells';
import { countGoneWithTipoCliente, useDeleteTipoCliente, useTiposCliente } from '../data/customerTypes';
import { TipoClienteDialog } from './TipoClienteDialog';

export function TiposClienteSection() {
  const types = useTiposCliente();
  const remove = useDeleteTipoCliente();
  return (
    <RecordList
      title="Tipos de Cliente"
      newLabel="Novo Tipo"
      query={types}
      nameOf={(row) => row.descricao}
      columns={[codeColumn(), descriptionColumn(), activeColumn()]}
      empty={{ icon: IconUsersGroup, title: 'Nenhum tipo de cliente cadastrado' }}
      deletion={{
        title: 'Excluir Tipo de Cliente',
        message: 'Tem certeza que deseja excluir este tipo de cliente? Esta ação não pode ser desfeita.',
        // Tells, for this row, how many active mix rows refer to the type, so that the person
        // deleting it can weigh that.
        along: ({ id }) => countGoneWithTipoCliente(id),
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={({ editing, ...state }) => <TipoClienteDialog {...state} tipoCliente={editing} />}
    />
  );
}
