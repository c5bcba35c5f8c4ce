/*
 * Builds the list, save and delete hooks for four kinds of company records from one description
 * each. The factory forms the server's action names from that description and passes them to the
 * shared list and write helpers. Each result has the same shape, so a panel can take `useAll`,
 * `writesOf` and `useDelete` from any of them alike.
 */
import type { TableName } from '@/backend/tableEffects';
import { PASSWORD_MASK } from '@/integration/data/externalDbConfigs';
import { callWorkspaceAction } from './callWorkspaceAction';
import { useWorkspaceList, useWorkspaceWrite } from './workspaceAccess';

type Names = {
  /** As in `save_webhook` and `list_webhooks`. */
  one: string;
  /**
   * Follows the server's naming and need not be a plural: the external databases use 'external_db'
   * for both names, giving `list_external_db` and `save_external_db`.
   */
  all: string;
  /**
   * The required beginning is what closeConsole matches when it clears the cache.
   */
  head: `workspace-${string}`;
  table: TableName;
  saved: string;
  removed: string;
};

/** Records of one company that are listed, edited and deleted alike. */
const records = <Row extends { id: string }>({ one, all, head, table, saved, removed }: Names) => {
  // The table named here is also the one `useAll` reads, which ties a save to the list it affects.
  const told = { success: saved, changes: [table] } as const;
  return {
    useAll: (tenantId: string) =>
      useWorkspaceList<Row>(tenantId, { head, action: `list_${all}`, reads: [table] }),
    /** For `RecordDialog`. */
    writesOf: (tenantId: string) => ({
      // Creating and updating call the same save action; only `is_new: true` marks a new record.
      // The id comes from the caller in both cases.
      useCreate: () =>
        useWorkspaceWrite<Partial<Row> & { id: string }>(tenantId, `save_${one}`, {
          ...told,
          more: { is_new: true },
        }),
      useUpdate: () =>
        useWorkspaceWrite<Partial<Row> & { id: string }>(tenantId, `save_${one}`, {
          ...told,
          // The record is looked up in a freshly fetched list, and undefined is returned if it has
          // gone. For a stored `{ nome: 'A', password: PASSWORD_MASK }` the merge sees only `{
          // nome: 'A' }`.
          stored: async ({ id }) => {
            const rows = await callWorkspaceAction<Row[]>(`list_${all}`, tenantId);
            // This `one` is a row and hides the outer `one`, the action's name, within the
            // callback.
            const row = rows?.find((one) => one.id === id);
            // The mask says nothing of the password under it.
            return (
              row && Object.fromEntries(Object.entries(row).filter(([, value]) => value !== PASSWORD_MASK))
            );
          },
        }),
    }),
    // Needs no `stored`, as only the id is sent.
    useDelete: (tenantId: string) =>
      useWorkspaceWrite<{ id: string }>(tenantId, `delete_${one}`, { success: removed, changes: [table] }),
  };
};

export const workspaceExternalDbs = records<{
  id: string;
  nome: string;
  host: string;
  port: number;
  database_name: string;
  username: string;
  /**
   * Can arrive as the mask in place of the real value, which is why the update above filters it
   * out.
   */
  password: string;
  ssl_mode: string;
  ativo: boolean;
  schedule_enabled: boolean;
  schedule_frequency: string;
  schedule_time: string;
  schedule_interval_minutes: number;
}>({
  one: 'external_db',
  all: 'external_db',
  head: 'workspace-external-db',
  table: 'external_db_config',
  saved: 'Banco externo salvo',
  removed: 'Banco externo removido',
});

export const workspaceCustomSqls = records<{ id: string; name: string; sql: string }>({
  one: 'custom_sql',
  all: 'custom_sqls',
  head: 'workspace-custom-sqls',
  table: 'custom_sqls',
  saved: 'SQL customizado salvo',
  removed: 'SQL customizado removido',
});

export const workspaceApiSources = records<{
  id: string;
  nome: string;
  url: string;
  method: string;
  auth_type: string;
  ativo: boolean;
  target_table: string | null;
}>({
  one: 'api_source',
  all: 'api_sources',
  head: 'workspace-api-sources',
  table: 'api_data_sources',
  saved: 'API source salva',
  removed: 'API source removida',
});

/**
 * `last_received_at` is part of the row for display; the webhook form has no field for it.
 */
export const workspaceWebhooks = records<{
  id: string;
  nome: string;
  target_table: string | null;
  ativo: boolean;
  last_received_at: string | null;
}>({
  one: 'webhook',
  all: 'webhooks',
  head: 'workspace-webhooks',
  table: 'webhook_data_sources',
  saved: 'Webhook salvo',
  removed: 'Webhook removido',
});
