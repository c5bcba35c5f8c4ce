/*
 * Supplies the write hooks for questionnaires and their groups, questions and score bands. One
 * factory builds creating and editing for all four tables, with the messages looked up by table
 * name. Deleting is separate because it differs: groups and questions are retired, while bands are
 * really deleted. Each hook names the tables it changes, matching the `reads` lists of the
 * queries.
 */
import { useTenant } from '@/access/data/TenantProvider';
import { deleteRow, insertRow, retireRow, type TableWithId, updateRow } from '@/backend/rowWrites';
import type { Insert } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

/**
 * `Extract` keeps only names that `TableWithId` also contains, so a table renamed there drops out
 * and shows up as a type error in `told`.
 */
type Part = Extract<
  TableWithId,
  'questionarios' | 'grupos_perguntas' | 'perguntas' | 'questionario_faixas_score'
>;

/**
 * Being a `Record` over `Part`, this does not compile until a newly added table has all four
 * texts.
 */
const told: Record<Part, { created: string; updated: string; notCreated: string; notUpdated: string }> = {
  questionarios: {
    created: 'Questionário criado!',
    updated: 'Questionário atualizado!',
    notCreated: 'Erro ao criar questionário',
    notUpdated: 'Erro ao atualizar questionário',
  },
  grupos_perguntas: {
    created: 'Grupo criado!',
    updated: 'Grupo atualizado!',
    notCreated: 'Erro ao criar grupo',
    notUpdated: 'Erro ao atualizar grupo',
  },
  perguntas: {
    created: 'Pergunta criada!',
    updated: 'Pergunta atualizada!',
    notCreated: 'Erro ao criar pergunta',
    notUpdated: 'Erro ao atualizar pergunta',
  },
  questionario_faixas_score: {
    created: 'Faixa criada!',
    updated: 'Faixa atualizada!',
    notCreated: 'Erro ao salvar faixa',
    notUpdated: 'Erro ao salvar faixa',
  },
};

/** Creates and edits one part of a questionnaire; `RecordDialog` takes the result whole. */
export const partWrites = <T extends Part>(table: T) => ({
  useCreate() {
    const { withTenant } = useTenant();
    return useWrite({
      // The tenant is added to questionnaires only; the other parts are inserted as given and
      // belong to a questionnaire or group through their own columns. The caller supplies the
      // `id`.
      write: (row: Insert<T> & { id: string }) =>
        insertRow(table, (table === 'questionarios' ? withTenant(row) : row) as never),
      success: told[table].created,
      failure: told[table].notCreated,
      changes: [table],
    });
  },
  useUpdate: () =>
    useWrite({
      // `id` is split off because it selects the row and must not be among the changed columns.
      write: ({ id, ...changes }: Partial<Insert<T>> & { id: string }) =>
        updateRow(table, id as never, changes as never),
      success: told[table].updated,
      failure: told[table].notUpdated,
      changes: [table],
    }),
});

/**
 * These objects contain hooks, so `useCreate` and `useUpdate` have to be called while a component
 * or another hook renders.
 */
export const questionnaireWrites = partWrites('questionarios');
export const groupWrites = partWrites('grupos_perguntas');
export const questionWrites = partWrites('perguntas');
export const bandWrites = partWrites('questionario_faixas_score');

// What was answered in an appointment stays there: such a question is only asked no more.
export const useDeleteGroup = () =>
  useWrite({
    // Only the group's own row is retired. Its questions keep their own `ativo`, so a reader must
    // check the group too; `perguntas` is listed as changed because they disappear with it.
    write: (id: string) => retireRow('grupos_perguntas', id),
    success: 'Grupo excluído',
    failure: 'Erro ao excluir grupo',
    changes: ['grupos_perguntas', 'perguntas'],
  });

export const useDeleteQuestion = () =>
  useWrite({
    write: (id: string) => retireRow('perguntas', id),
    success: 'Pergunta excluída',
    failure: 'Erro ao excluir pergunta',
    changes: ['perguntas'],
  });

export const useDeleteBand = () =>
  useWrite({
    // Removes the row for good, unlike the two hooks above.
    write: (id: string) => deleteRow('questionario_faixas_score', id),
    success: 'Faixa excluída',
    failure: 'Erro ao excluir faixa',
    changes: ['questionario_faixas_score'],
  });
