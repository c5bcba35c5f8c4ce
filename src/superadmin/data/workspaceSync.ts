/*
 * Reads and changes one tenant's sync setup through named backend actions: mappings, custom
 * tables, schedule, logs, connection tests and queries. The `tenantId` goes with each call, so the
 * caller decides whose data is touched. Lists run through `useWorkspaceList` and writes through
 * `useWorkspaceWrite`; the table named in a write's `changes` is the one its matching list names
 * in `reads`. Name lookups, the saved query and the read of a stored mapping call
 * `callWorkspaceAction` directly.
 */
import type { Row } from '@/backend/types';
import type { MappingAccess } from '@/integration/data/mappingAccess';
import type { SyncTableResult } from '@/integration/rules/syncResults';
import type { SqlRow } from '@/sql/rules/biReply';
import { callWorkspaceAction } from './callWorkspaceAction';
import { useWorkspaceList, useWorkspaceWrite } from './workspaceAccess';

/** The names of the company's own tables and of those in its outside database. */
export function workspaceMappingAccess(tenantId: string): MappingAccess {
  // A reply without the list, or no reply, becomes an empty array, so callers can iterate at once.
  // An error thrown by the call still passes through.
  const tables = async (action: string) =>
    (await callWorkspaceAction<{ tables?: string[] }>(action, tenantId))?.tables ?? [];
  // `data` carries what the names are asked about: a table for the two table lookups, a statement
  // for `queryColumns`.
  const columns = async (action: string, data: object) =>
    (await callWorkspaceAction<{ columns?: string[] }>(action, tenantId, data))?.columns ?? [];
  return {
    scope: tenantId,
    localTables: () => tables('list_local_tables'),
    localColumns: (table) => columns('get_local_columns', { table }),
    externalTables: () => tables('get_external_tables'),
    externalColumns: (table) => columns('get_external_columns', { table }),
    queryColumns: (sql) => columns('execute_external_sql_preview', { sql }),
  };
}

type Connected = { success?: boolean; data?: { database: string; server_time: string }[]; error?: string };

export const useTestWorkspaceConnection = (tenantId: string) =>
  useWorkspaceWrite<undefined, Connected>(tenantId, 'test_connection', {
    // A refused connection arrives as an ordinary reply without `success`, not as a thrown error,
    // so the outcome is chosen here. A missing reply counts as a failure too, then without a
    // description.
    success: (_, reply) =>
      reply?.success
        ? { title: 'Conexão estabelecida com sucesso!' }
        : { title: 'Falha na conexão', description: reply?.error, variant: 'destructive' },
  });

type QueryAnswer = { success?: boolean; data?: SqlRow[]; columns?: string[]; error?: string };

/** The rows of a saved query; why there are none is thrown. */
export async function runWorkspaceQuery(tenantId: string, sql: string) {
  const reply = await callWorkspaceAction<QueryAnswer>('execute_custom_sql', tenantId, { sql });
  // An empty array is truthy, so a query that finds nothing returns `rows: []` instead of
  // throwing. `||` lets an empty error text fall back to the general one as well.
  if (!reply?.success || !reply.data) throw new Error(reply?.error || 'Erro desconhecido');
  return { rows: reply.data, columns: reply.columns };
}

/**
 * Shared by the list hook and by the lookup of a stored mapping, so that both read the same
 * answer.
 */
const LIST_MAPPINGS = 'list_sync_mappings';

export const useWorkspaceSyncMappings = (tenantId: string) =>
  useWorkspaceList<Row<'sync_field_mappings'>>(tenantId, {
    head: 'workspace-sync-mappings',
    action: LIST_MAPPINGS,
    reads: ['sync_field_mappings'],
  });

/** Of a stored one its changes. */
export const useSaveWorkspaceSyncMapping = (tenantId: string) =>
  useWorkspaceWrite<Partial<Row<'sync_field_mappings'>> & { table_name: string }>(
    tenantId,
    'save_sync_mapping',
    {
      success: 'Mapeamento salvo',
      changes: ['sync_field_mappings'],
      // Reads the list again and picks by `table_name`, which the input type requires, while `id`
      // is optional there. For a table that has no mapping yet the result is undefined.
      stored: async ({ table_name }) =>
        (await callWorkspaceAction<Row<'sync_field_mappings'>[]>(LIST_MAPPINGS, tenantId))?.find(
          (mapping) => mapping.table_name === table_name,
        ),
    },
  );

export const useDeleteWorkspaceSyncMapping = (tenantId: string) =>
  useWorkspaceWrite<{ id: string }>(tenantId, 'delete_sync_mapping', {
    success: 'Mapeamento removido',
    changes: ['sync_field_mappings'],
  });

type CustomTable = Pick<Row<'sync_custom_tables'>, 'table_key' | 'table_label'>;

export const useWorkspaceSyncCustomTables = (tenantId: string) =>
  useWorkspaceList<CustomTable>(tenantId, {
    head: 'workspace-sync-custom-tables',
    action: 'list_sync_custom_tables',
    reads: ['sync_custom_tables'],
  });

export const useSaveWorkspaceSyncCustomTable = (tenantId: string) =>
  useWorkspaceWrite<CustomTable>(tenantId, 'save_sync_custom_table', { changes: ['sync_custom_tables'] });

/**
 * Removal goes by `table_key`, the key that a save sends, not by a row id.
 */
export const useDeleteWorkspaceSyncCustomTable = (tenantId: string) =>
  useWorkspaceWrite<{ table_key: string }>(tenantId, 'delete_sync_custom_table', {
    changes: ['sync_custom_tables'],
  });

type SyncRequest = { tables: readonly string[]; fieldMappings: object };

export const useTriggerWorkspaceSync = (tenantId: string) =>
  useWorkspaceWrite<SyncRequest, { results?: SyncTableResult[] }>(tenantId, 'trigger_sync', {
    // A run can finish although single tables failed, so the outcome depends on the `errors` of
    // each table. If `a` has none and `b` has two, the description names only `b`.
    success: (_, reply) => {
      const failed = (reply?.results ?? []).filter(({ errors }) => errors.length > 0);
      return failed.length === 0
        ? { title: 'Sincronização concluída' }
        : {
            title: 'Sincronização concluída com erros',
            description: `Veja os logs de ${failed.map(({ table }) => table).join(', ')}.`,
            variant: 'destructive',
          };
    },
    failure: 'Erro na sincronização',
    changes: ['sync_logs'],
  });

export const useWorkspaceSyncSchedule = (tenantId: string) =>
  useWorkspaceList<Row<'sync_schedule_config'>>(tenantId, {
    head: 'workspace-sync-schedule',
    action: 'list_sync_schedule',
    reads: ['sync_schedule_config'],
  });

export const useSaveWorkspaceSyncSchedule = (tenantId: string) =>
  useWorkspaceWrite<{ id: string; enabled: boolean }>(tenantId, 'save_sync_schedule', {
    success: 'Agendamento salvo',
    changes: ['sync_schedule_config'],
  });

/**
 * Fifteen seconds between two reads of the log list, so that entries the backend writes during a
 * run show up without any action on the page.
 */
const LOGS_EVERY_MS = 15_000;

export const useWorkspaceSyncLogs = (tenantId: string) =>
  useWorkspaceList<Row<'sync_logs'>>(tenantId, {
    head: 'workspace-sync-logs',
    action: 'list_sync_logs',
    reads: ['sync_logs'],
    refetchInterval: LOGS_EVERY_MS,
  });
