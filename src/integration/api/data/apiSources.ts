/*
 * Reads, saves, deletes and tries REST sources. The list and its changes go straight to
 * `api_data_sources`, while the test and the dry run call the `sync-api-data` function. Everything
 * but reading passes through useWrite and names the tables it changes; the two trials name none.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { changedColumns } from '@/shared/changedColumns';
import { computeNextSyncRun, withNextRun } from '../../rules/schedule';
import { type ApiSourceForm, apiSourceColumns, textToHeaders } from '../rules/apiSource';

const changes = ['api_data_sources'] as const;

/** With their credentials, for the administrator who edits them: nothing of it stays on the device. */
export function useApiSources() {
  const tenantId = useTenantId();
  // The tenant is part of the key, so the rows of one company aren't served from the cache to
  // another. Without a tenant the query stays off, which is what makes the cast below hold.
  return useQuery({
    queryKey: ['api-data-sources', tenantId],
    reads: ['api_data_sources'],
    meta: { secret: true },
    // Runs on a schedule move its times without a word to this screen.
    staleTime: 0,
    enabled: Boolean(tenantId),
    // The id settles the order of rows created at the same moment, so they don't change places
    // between two reads.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('api_data_sources')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

/** Of a stored one, `seen` is the form before it was changed. */
type Save = { id: string; form: ApiSourceForm; seen: ApiSourceForm | null };

export function useSaveApiSource() {
  const tenantId = useTenantId();
  return useWrite({
    // Both forms are turned into columns before they are compared, so only real differences are
    // sent and a colleague's change to another column survives. If just the method differs, the
    // name isn't written.
    write: ({ id, form, seen }: Save) => {
      const columns = apiSourceColumns(form);
      if (seen)
        return updateRow(
          'api_data_sources',
          id,
          withNextRun(changedColumns(apiSourceColumns(seen), columns), form) as Update<'api_data_sources'>,
        );
      // Only a new row needs the tenant; an update finds its row by id.
      if (!tenantId) throw new Error('Nenhuma empresa selecionada');
      const schedule_next_run_at = computeNextSyncRun(form);
      return insertRow('api_data_sources', { ...columns, schedule_next_run_at, id, tenant_id: tenantId });
    },
    success: 'Fonte API salva com sucesso',
    changes,
  });
}

export const useDeleteApiSource = () =>
  useWrite({
    write: (id: string) => deleteRow('api_data_sources', id),
    success: 'Fonte API removida',
    changes,
  });

export type ApiTestResult = {
  /**
   * The status the API itself gave: a 401 arrives here as a result, not as an error.
   */
  status: number;
  is_json: boolean;
  total_records?: number;
  /**
   * Nested fields come as dotted paths, such as 'endereco.cidade'.
   */
  fields?: string[];
  sample?: unknown;
  /**
   * Where the list of records was found, such as 'data.items'; the dialog uses it if no path was
   * typed.
   */
  auto_detected_path?: string;
};

/** The server asks: most APIs answer no browser, and credentials in it would be seen. */
export const useTestApi = () =>
  useWrite({
    // Sends only what is needed to ask the address, not the name or the mappings. Headers are text
    // in the form and are parsed here. A reply without data becomes null, which callers treat like
    // a failed call.
    write: async (form: ApiSourceForm) => {
      const { url, method, body_template, auth_type, auth_config, response_path } = form;
      const headers = textToHeaders(form.headersText);
      const { data } = await callFunction<{ data?: ApiTestResult }>('sync-api-data', {
        action: 'test',
        test_config: { url, method, headers, body_template, auth_type, auth_config, response_path },
      });
      return data ?? null;
    },
    changes: [],
  });

export type DryRunResult = { total: number; warnings: string[]; preview: unknown[] };

export const useDryRun = () =>
  useWrite({
    // Takes only the id, so the form's unsaved values have no way into the simulation.
    write: async (api_source_id: string) =>
      (await callFunction<{ results: DryRunResult }>('sync-api-data', { action: 'dry_run', api_source_id }))
        .results,
    changes: [],
  });
