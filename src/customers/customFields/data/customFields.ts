/*
 * Reads and writes the definitions of custom fields, their options and the values that records
 * keep in `campos_custom`. Queries name the tables they depend on in `reads`, and writes name the
 * tables they touch in `changes`; the names must agree for the two to be matched. Definitions are
 * read per tenant, with their options embedded and sorted after the read. Values take another
 * path: the form's values become a patch by key, which is merged into the record only if its
 * stored object has not changed in between.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions, useQuery } from '@/backend/queries';
import { changeRows, deleteRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Json, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { queryClient } from '@/offline/queries/queryClient';
import { getOfflineScope } from '@/offline/store/offlineContext';
import {
  type CustomField,
  type CustomFieldValues,
  customFieldEntities,
  customFieldValuesToCampos,
  type EntityType,
  storedObject,
} from '../rules/customField';

/**
 * A function, so that each query starts from a fresh builder and adds its own filters. The
 * embedded options include inactive ones.
 */
const withOptions = () =>
  supabase
    .from('custom_fields')
    .select('*, options:custom_field_options(id, field_id, value, label, order_index, active)');

/**
 * The queries order the fields but not the options embedded in them, so these are sorted here, in
 * place, on the rows just fetched.
 */
const inOrder = (fields: CustomField[]) => {
  for (const { options } of fields) options.sort((a, b) => a.order_index - b.order_index);
  return fields;
};

/** The fields that a form of this entity shows; new ones all have the same place and follow in time. */
const customFieldsQuery = (entity: EntityType, tenantId: string | null | undefined) =>
  queryOptions({
    queryKey: ['custom-fields', entity, tenantId],
    reads: ['custom_field_options', 'custom_fields'],
    // The cast relies on the callers: the hook is disabled without a tenant, and
    // `keepClienteFields` returns before it fetches.
    queryFn: async () =>
      inOrder(
        dataOrThrow(
          await withOptions()
            .eq('tenant_id', tenantId as string)
            .eq('entity_type', entity)
            .eq('active', true)
            .order('order_index')
            .order('created_at')
            .order('id'),
        ) as CustomField[],
      ),
  });

export function useCustomFields(entity: EntityType) {
  const tenantId = useTenantId();
  return useQuery({ ...customFieldsQuery(entity, tenantId), enabled: Boolean(tenantId) });
}

/** A customer is registered at his door, without a network and on a device that never did so before. */
export async function keepClienteFields(): Promise<void> {
  // No hook can be used in a plain function, so the tenant comes from the offline scope. Using the
  // same query as `useCustomFields('cliente')` puts the result under the same key, where the form
  // finds it. Without a tenant nothing is fetched; a failed fetch rejects to the caller.
  const { tenantId } = getOfflineScope();
  if (tenantId) await queryClient.fetchQuery(customFieldsQuery('cliente', tenantId));
}

/** Inactive ones too, of one entity or of all. */
export function useCustomFieldsAll(entity?: EntityType) {
  const tenantId = useTenantId();
  // A key of its own keeps this list, with its inactive fields, apart from the one that forms use.
  // Without an entity that place in the key is undefined, which stands for all of them.
  return useQuery({
    queryKey: ['custom-fields-all', entity, tenantId],
    reads: ['custom_field_options', 'custom_fields'],
    enabled: Boolean(tenantId),
    queryFn: async () => {
      const all = withOptions().eq('tenant_id', tenantId as string);
      const wanted = entity ? all.eq('entity_type', entity) : all;
      return inOrder(
        dataOrThrow(
          await wanted.order('entity_type').order('order_index').order('created_at').order('id'),
        ) as CustomField[],
      );
    },
  });
}

/**
 * The tenant is left out because `create` adds it after the given columns, so a caller cannot set
 * another.
 */
export type CustomFieldColumns = Omit<Insert<'custom_fields'>, 'id' | 'tenant_id'>;
export type NewOption = Omit<Insert<'custom_field_options'>, 'id'>;

/**
 * A field has to exist before its options: `create` returns the new id, which an option then
 * carries as `field_id`. The writes to options set no success message, so saving a field with five
 * options does not ask for six.
 */
export function useCustomFieldMutations() {
  const tenantId = useTenantId();
  return {
    create: useWrite({
      write: async (columns: CustomFieldColumns) =>
        dataOrThrow(
          await supabase
            .from('custom_fields')
            .insert({ ...columns, tenant_id: tenantId } as Insert<'custom_fields'>)
            .select('id')
            .single(),
        ).id,
      success: 'Campo criado com sucesso',
      changes: ['custom_fields'],
    }),
    update: useWrite({
      // The id is split off to pick the row and is not among the columns sent.
      write: ({ id, ...columns }: Update<'custom_fields'> & { id: string }) =>
        updateRow('custom_fields', id, columns),
      success: 'Campo atualizado',
      changes: ['custom_fields'],
    }),
    remove: useWrite({
      write: (id: string) => deleteRow('custom_fields', id),
      success: 'Campo removido',
      changes: ['custom_fields'],
    }),
    createOption: useWrite({
      write: async (option: NewOption) =>
        dataOrThrow(
          await supabase
            .from('custom_field_options')
            .insert(option as Insert<'custom_field_options'>)
            .select('id')
            .single(),
        ).id,
      changes: ['custom_field_options'],
    }),
    updateOption: useWrite({
      write: ({ id, ...columns }: Update<'custom_field_options'> & { id: string }) =>
        updateRow('custom_field_options', id, columns),
      changes: ['custom_field_options'],
    }),
    deleteOption: useWrite({
      write: (id: string) => deleteRow('custom_field_options', id),
      changes: ['custom_field_options'],
    }),
  };
}

type Entry = { table: (typeof customFieldEntities)[number]['table']; id: string; tenantId: string };

const MOST_ATTEMPTS = 3;

/** Keys outside the patch keep their values, also those that somebody else saves at the same moment. */
export async function mergeCamposCustom({ table, id, tenantId }: Entry, patch: Record<string, Json>) {
  // The ten tables have these columns alike; the client cannot follow a table chosen by a variable.
  const rows = () => supabase.from(table as 'clientes');
  // Each round reads the object, lays the patch over it and writes only if the stored object is
  // still the one read. With {rota: "A"} stored and the patch {porte: "G"}, both keys are written.
  // If somebody saves in between, the condition matches no row, and the next round starts from
  // their version. A null in the patch is stored as null; the key is not removed.
  for (let attempt = 0; attempt < MOST_ATTEMPTS; attempt++) {
    const { campos_custom: before } = dataOrThrow(
      await rows().select('campos_custom').eq('id', id).eq('tenant_id', tenantId).single(),
    );
    // The filter on the old object is what protects the other person's save. A record without
    // values needs `is`, because in SQL a comparison `= null` is not true for any row; `before &&`
    // passes the null on instead of the text "null".
    const written = await changeRows(
      rows()
        .update({ campos_custom: { ...storedObject(before), ...patch } })
        .eq('id', id)
        .eq('tenant_id', tenantId)
        .filter('campos_custom', before === null ? 'is' : 'eq', before && JSON.stringify(before))
        .select('id'),
      'any',
    );
    // A returned row proves that the write took place; an empty list leads to another attempt, up
    // to three in all.
    if (written.length > 0) return;
  }
  throw new Error('O registro está sendo alterado por outra pessoa. Tente novamente.');
}

type Input = { id: string | undefined; fields: readonly CustomField[]; values: CustomFieldValues };

export function useSaveCustomFieldValues(entity: EntityType) {
  const tenantId = useTenantId();
  const table = customFieldEntities.find((known) => known.entity === entity)?.table;
  return useWrite({
    write: async ({ id, fields, values }: Input) => {
      // Without a record id or a tenant the save ends quietly, with nothing written and no error.
      if (!id || !tenantId) return;
      if (!table) throw new Error(`Tabela para entidade "${entity}" não encontrada`);
      const patch = customFieldValuesToCampos(fields, values);
      // An untouched form gives an empty patch, which spares the read and the write.
      if (Object.keys(patch).length > 0) await mergeCamposCustom({ table, id, tenantId }, patch);
    },
    changes: table ? [table] : [],
  });
}

export type TableColumn = { column_name: string; data_type: string };

/**
 * Depends on no table's rows, hence the empty `reads`: saving records does not alter which columns
 * a table has.
 */
export const tableColumnsQuery = (tableName: string) =>
  queryOptions({
    queryKey: ['table-columns', tableName],
    reads: [],
    queryFn: async () =>
      dataOrThrow(await supabase.rpc('get_table_columns', { p_table_name: tableName })) as TableColumn[],
  });

export const useTableColumns = (tableName: string, enabled: boolean) =>
  useQuery({ ...tableColumnsQuery(tableName), enabled });
