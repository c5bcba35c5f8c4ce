/*
 * Reads and writes what price tables are built from: the company's settings, the commercial
 * policies and the tax rules. The reads wait for a tenant, and the tenant is part of their cache
 * key, so one company's answer is not shown for another. Creating and editing work alike for
 * policies, rules and price tables, so `savesOf` builds both hooks from a table name and two
 * messages, while deletion has a hook of its own for policies and for rules.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, type TableWithId, updateRow } from '@/backend/rowWrites';
import type { Insert, Row, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

export type Politica = Row<'pricing_politica_comercial'>;
export type RegraFiscal = Row<'pricing_regras_fiscais'>;

/** The company's collection fee and state; null where nobody has set them. */
export function usePricingSettings() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['pricing-settings', tenantId],
    reads: ['pricing_settings'],
    enabled: Boolean(tenantId),
    // `maybeSingle` answers null for no row and an error for more than one, so a tenant is
    // expected to have at most one row. The cast holds because the query is enabled only with a
    // tenant.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('pricing_settings')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .maybeSingle(),
      ),
  });
}

/** The policies that can be chosen; those switched off, too, for the section that keeps them. */
export function usePricingPoliticas({ withInactive = false } = {}) {
  const tenantId = useTenantId();
  // The full list has 'todas' at the end of its key. Under one key the two variants would
  // overwrite each other in the cache, and switched-off policies would turn up among those to
  // choose.
  return useQuery({
    queryKey: ['pricing-politicas', tenantId, ...(withInactive ? ['todas'] : [])],
    reads: ['pricing_politica_comercial'],
    enabled: Boolean(tenantId),
    queryFn: async () => {
      const read = supabase.from('pricing_politica_comercial').select('*').order('nome').order('id');
      return dataOrThrow(await (withInactive ? read : read.eq('ativo', true)));
    },
  });
}

export function usePricingRegrasFiscais() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['pricing-regras-fiscais', tenantId],
    reads: ['pricing_regras_fiscais'],
    enabled: Boolean(tenantId),
    // Rules for the same pair of states end up next to each other with the newest in front, so
    // whoever looks for a pair must take the first match and keep this order. The `id` settles
    // ties, which keeps the order the same from one read to the next.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('pricing_regras_fiscais')
          .select('*')
          .eq('ativo', true)
          .order('uf_origem')
          .order('uf_destino')
          // Of two for one way the newer one holds.
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

/** Creates and edits one kind of record, as `RecordDialog` takes it. */
function savesOf<T extends TableWithId>(table: T, success: string, failure: string) {
  const told = { success, failure, changes: [table] };
  // The members are hooks, so they must be called unconditionally while a component renders, like
  // any other hook.
  return {
    useCreate: () =>
      useWrite({
        ...told,
        // `as never` is there because the row types do not resolve for a generic `T`. Callers are
        // checked by the type of the parameter instead, which also obliges them to bring the `id`.
        write: (record: Omit<Insert<T>, 'id'> & { id: string }) => insertRow(table, record as never),
      }),
    useUpdate: () =>
      useWrite({
        ...told,
        // The `id` picks the row and is kept out of the changes.
        write: ({ id, ...changes }: Update<T> & { id: string }) =>
          updateRow(table, id as never, changes as never),
      }),
  };
}

export const politicaSaves = savesOf(
  'pricing_politica_comercial',
  'Política comercial salva com sucesso',
  'Erro ao salvar política',
);
export const regraFiscalSaves = savesOf(
  'pricing_regras_fiscais',
  'Regra fiscal salva com sucesso',
  'Erro ao salvar regra fiscal',
);
/**
 * Saves the row of the table alone; its items are not touched.
 */
export const tabelaSaves = savesOf(
  'pricing_tabelas',
  'Tabela de preço salva com sucesso',
  'Erro ao salvar tabela',
);

export const useDeleteRegraFiscal = () =>
  useWrite({
    // Removes the row itself, whereas a rule with `ativo` false merely drops out of the list.
    write: (id: string) => deleteRow('pricing_regras_fiscais', id),
    success: 'Regra fiscal excluída',
    failure: 'Erro ao excluir',
    changes: ['pricing_regras_fiscais'],
  });

export const useDeletePricingPolitica = () =>
  useWrite({
    write: (id: string) => deleteRow('pricing_politica_comercial', id),
    success: 'Política excluída',
    failure: 'Erro ao excluir',
    changes: ['pricing_politica_comercial'],
  });
