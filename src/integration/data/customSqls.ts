/*
 * Reads the saved queries and offers to save or remove one. Saving updates the stored row where it
 * can and otherwise inserts a new one.
 */
import { dataOrThrow } from '@/backend/answers';
import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateMatching } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { changedColumns } from '@/shared/changedColumns';

export type CustomSql = Pick<Row<'custom_sqls'>, 'id' | 'name' | 'sql'>;

/** Without an id it is a new one. */
export type CustomSqlInput = Omit<CustomSql, 'id'> & { id?: string; seen: Omit<CustomSql, 'id'> };

/** Saved queries that tables can be filled from. */
export function useCustomSqls() {
  const query = useQuery({
    queryKey: ['custom-sqls'],
    reads: ['custom_sqls'],
    // The id as second order keeps queries of equal name in a steady sequence.
    queryFn: async (): Promise<CustomSql[]> =>
      dataOrThrow(await supabase.from('custom_sqls').select('id, name, sql').order('name').order('id')),
  });
  const save = useWrite({
    write: async ({ id, seen, ...columns }: CustomSqlInput, ids) => {
      // Only columns that differ from what the user had seen are sent, so a new name alone does
      // not overwrite SQL that somebody else changed meanwhile. Without an id the list is empty at
      // once, and the insert below follows with a fresh id and the full columns.
      const changed = id ? await updateMatching('custom_sqls', { id }, changedColumns(seen, columns)) : [];
      // Somebody has deleted it meanwhile: what was typed is kept all the same.
      if (changed.length === 0) await insertRow('custom_sqls', { id: ids(), ...columns });
    },
    success: 'SQL salvo com sucesso',
    failure: 'Erro ao salvar SQL',
    changes: ['custom_sqls'],
  });
  const remove = useWrite({
    write: (id: string) => deleteRow('custom_sqls', id),
    success: 'SQL removido com sucesso',
    failure: 'Erro ao remover SQL',
    changes: ['custom_sqls'],
  });
  return { query, save, remove };
}
