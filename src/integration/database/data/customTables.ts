/*
 * Reads, adds and removes the entries of `sync_custom_tables`, handing them out as `key` and
 * `label` pairs, oldest first. The query and both writes name that same table, one under `reads`
 * and the others under `changes`.
 */
import { dataOrThrow } from '@/backend/answers';
import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, upsertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import type { TableChoice } from '../../rules/tables';

/** Tables that the company has added to those it synchronises. */
export function useCustomTables() {
  const query = useQuery({
    queryKey: ['sync-custom-tables'],
    reads: ['sync_custom_tables'],
    queryFn: async (): Promise<TableChoice[]> =>
      dataOrThrow(
        await supabase.from('sync_custom_tables').select('table_key, table_label').order('created_at'),
      ).map(({ table_key, table_label }) => ({ key: table_key, label: table_label })),
  });
  const add = useWrite({
    // The conflict target is tenant plus key, so adding a key that is already listed changes its
    // label and makes no second entry.
    write: ({ key, label }: TableChoice) =>
      upsertRow('sync_custom_tables', { table_key: key, table_label: label }, 'tenant_id,table_key'),
    success: (_, { label }) => `Tabela "${label}" adicionada`,
    failure: 'Erro ao salvar tabela',
    changes: ['sync_custom_tables'],
  });
  const remove = useWrite({
    // A delete that matches no row raises no error, so the deleted keys are selected back and one
    // row is expected.
    write: async (key: string) => {
      await changeRows(
        supabase.from('sync_custom_tables').delete().eq('table_key', key).select('table_key'),
        1,
        'A tabela já não estava na lista ou falta permissão.',
      );
    },
    failure: 'Erro ao remover tabela',
    changes: ['sync_custom_tables'],
  });
  return { query, add, remove };
}
