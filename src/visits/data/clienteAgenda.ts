/*
 * Writes changed columns to one row of `clientes`; the type beside it narrows that row to names,
 * position and schedule.
 */
import { updateRow } from '@/backend/rowWrites';
import type { Row, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

/** What the dialog of a customer's schedule needs of its row. */
export type ClienteComAgenda = Pick<
  Row<'clientes'>,
  | 'id'
  | 'razao_social'
  | 'nome_fantasia'
  | 'latitude'
  | 'longitude'
  | 'dias_atendimento'
  | 'frequencia_atendimento'
  | 'quinzena_inicio'
>;

export const useSaveClienteAgenda = () =>
  useWrite({
    // The id picks the row and is kept out of the columns written.
    write: ({ id, ...columns }: { id: string } & Update<'clientes'>) => updateRow('clientes', id, columns),
    success: 'Cliente atualizado!',
    failure: 'Erro ao atualizar cliente',
    changes: ['clientes'],
  });
