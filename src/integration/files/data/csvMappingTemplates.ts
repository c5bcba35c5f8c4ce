/*
 * Loads, saves and deletes the stored column mappings for CSV imports. The query brings each
 * stored mapping into the form of a list before handing it on, so that the screens need not care
 * how it was stored. Both writes name the table they change, the same one that the query names as
 * read.
 */
import { dataOrThrow } from '@/backend/answers';
import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { parseJsonLeniently } from '@/shared/json';
import type { CsvColumnMapping } from '../rules/csvMapping';

export type CsvMappingTemplate = Pick<Row<'csv_mapping_templates'>, 'id' | 'name' | 'target_table'> & {
  field_mappings: CsvColumnMapping[];
};

/** Some were stored as text. */
function mappingsIn(stored: unknown): CsvColumnMapping[] {
  // Whatever is no array after parsing, null included, counts as an empty mapping.
  const list = typeof stored === 'string' ? parseJsonLeniently(stored) : stored;
  return Array.isArray(list) ? list : [];
}

export function useCsvMappingTemplates() {
  const query = useQuery({
    queryKey: ['csv-mapping-templates'],
    reads: ['csv_mapping_templates'],
    // Templates of the same name are ordered by `id`, so that their sequence does not change
    // between loads.
    queryFn: async (): Promise<CsvMappingTemplate[]> =>
      dataOrThrow(
        await supabase
          .from('csv_mapping_templates')
          .select('id, name, target_table, field_mappings')
          .order('name')
          .order('id'),
      ).map((template) => ({ ...template, field_mappings: mappingsIn(template.field_mappings) })),
  });
  const save = useWrite({
    // With an `id` the record is updated, without one it is inserted under an id from `ids`.
    // `columns` is what remains without the id.
    write: ({ id, ...columns }: Omit<CsvMappingTemplate, 'id'> & { id?: string }, ids) =>
      id
        ? updateRow('csv_mapping_templates', id, columns)
        : insertRow('csv_mapping_templates', { id: ids(), ...columns }),
    success: 'Template salvo com sucesso',
    failure: 'Erro ao salvar template',
    changes: ['csv_mapping_templates'],
  });
  const remove = useWrite({
    write: (id: string) => deleteRow('csv_mapping_templates', id),
    success: 'Template excluído',
    failure: 'Erro ao excluir template',
    changes: ['csv_mapping_templates'],
  });
  return { query, save, remove };
}
