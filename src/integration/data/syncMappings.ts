/*
 * Reads the stored mappings, turns them into a record keyed by target table, and saves or removes
 * one by its table name. Callers do not need a row id: saving looks it up first and then decides
 * between update and insert.
 */
import { useMemo } from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { changedColumns } from '@/shared/changedColumns';
import { mappingColumns, mappingOf, type SyncFieldMapping } from '../rules/mapping';

/** How the company's tables are filled from its external database, by target table. */
export function useSyncMappings() {
  const query = useQuery({
    queryKey: ['sync-mappings'],
    reads: ['sync_field_mappings'],
    queryFn: async () => dataOrThrow(await supabase.from('sync_field_mappings').select('*')),
  });
  // Rebuilt only when the query data changes, so the record stays the same object between renders.
  const mappings = useMemo(
    (): { readonly [table: string]: SyncFieldMapping } =>
      Object.fromEntries((query.data ?? []).map((row) => [row.table_name, mappingOf(row)])),
    [query.data],
  );
  const save = useWrite({
    write: async ({ mapping, seen }: { mapping: SyncFieldMapping; seen?: SyncFieldMapping }, ids) => {
      // Asked of the database and not of the loaded list, which may be out of date. No row gives
      // null and leads to the insert; more than one row is an error and is thrown.
      const { data: stored, error } = await supabase
        .from('sync_field_mappings')
        .select('id')
        .eq('table_name', mapping.targetTable)
        .maybeSingle();
      if (error) throw error;
      const columns = mappingColumns(mapping);
      // With seen, only the columns the user changed are written, and those changed by others
      // stay; without it all mapping columns are overwritten.
      return stored
        ? updateRow(
            'sync_field_mappings',
            stored.id,
            seen ? changedColumns(mappingColumns(seen), columns) : columns,
          )
        : insertRow('sync_field_mappings', { id: ids(), table_name: mapping.targetTable, ...columns });
    },
    success: 'Mapeamento salvo no banco de dados',
    failure: 'Erro ao salvar',
    changes: ['sync_field_mappings'],
  });
  const remove = useWrite({
    // The select makes the delete answer with the ids of the rows it removed.
    write: (table: string) =>
      changeRows(supabase.from('sync_field_mappings').delete().eq('table_name', table).select('id'), 1),
    success: 'Mapeamento removido',
    failure: 'Erro ao remover',
    changes: ['sync_field_mappings'],
  });
  return {
    query,
    mappings,
    mappingRows: query.data ?? [],
    isLoading: query.isLoading,
    error: query.error,
    saveMapping: save.mutate,
    deleteMapping: remove.mutate,
    /** For several at once: each tells its own failure. */
    deleteMappingAsync: remove.mutateAsync,
    isSaving: save.isPending,
  };
}
