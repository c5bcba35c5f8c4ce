/*
 * Serves the synchronisation of a company's own database with this one: looking into the external
 * database, keeping mappings, custom tables and the schedule, running a sync and reading its log.
 * Whatever looks outside goes through `lookInto`, which takes the connection of the caller's
 * company. The queries on stored records carry the company's id, so one company does not reach
 * those of another. A sync works from the stored mappings, so a changed mapping counts only once
 * it is saved.
 */
import type { Row } from '../../../src/backend/types';
import { mappingColumns, mappingOf } from '../../../src/integration/rules/mapping';
import { Refusal, requiredText } from './companyAdmins';
import {
  connectionOf,
  ExternalDatabaseError,
  type ExternalSession,
  listColumns,
  listTables,
  readExternal,
} from './externalDatabase';
import { ImportRefused } from './importRecords';
import { refuseMissing, requiredId } from './platformConsole';
import { storedMappings, syncDatabase } from './syncDatabase';
import { done, type WorkspaceActions, type WorkspaceCall } from './workspaceCall';

type MappingRow = Row<'sync_field_mappings'>;

/**
 * Written into the SQL text of `list_sync_logs`, so it must stay a plain whole number.
 */
const MOST_LOGS = 200;

/** What the company's own database says goes to the operator as it stands. */
const inOwnWords = async <Answer>(work: Promise<Answer>): Promise<Answer> =>
  work.catch((error) => {
    // Only these two kinds of error become a 400 with their own message. Others, a `Refusal` among
    // them, are thrown on unchanged.
    throw error instanceof ExternalDatabaseError || error instanceof ImportRefused
      ? new Refusal(400, error.message)
      : error;
  });

/**
 * Finding the connection lies within `inOwnWords` too, so an `ExternalDatabaseError` from that
 * step is put into words like one from the query.
 */
const lookInto = <Answer>(call: WorkspaceCall, work: (session: ExternalSession) => Promise<Answer>) =>
  inOwnWords(connectionOf(call, call.tenantId).then((connection) => readExternal(call, connection, work)));

/**
 * Cuts semicolons and white space from the end only: "select 1; ;" becomes "select 1", while a
 * semicolon inside the text stays.
 */
const queryOf = ({ data }: WorkspaceCall) =>
  requiredText(data, 'sql', 'Digite uma consulta').replace(/[;\s]+$/, '');

export const companySync: WorkspaceActions = {
  test_connection: async (call) => {
    const { rows } = await lookInto(call, ({ read }) =>
      read('select current_database()::text as database, now()::text as server_time'),
    );
    return { success: true, data: rows };
  },
  get_external_tables: async (call) => {
    const { rows } = await lookInto(call, listTables);
    return { tables: rows.map(({ table_name }) => table_name) };
  },
  get_external_columns: async (call) => {
    const table = requiredText(call.data, 'table', 'Informe a tabela');
    const { rows } = await lookInto(call, (session) => listColumns(session, table));
    return { columns: rows.map(({ column_name }) => column_name) };
  },
  execute_custom_sql: async (call) => {
    const { columns, rows } = await lookInto(call, ({ read }) => read(queryOf(call)));
    return { success: true, data: rows, columns };
  },
  execute_external_sql_preview: async (call) => {
    // Only the names of the columns go back; any rows that were read are dropped.
    const { columns } = await lookInto(call, ({ read }) => read(queryOf(call), [], 1));
    return { columns };
  },

  list_local_tables: async ({ asService }) => ({
    tables: (await asService<{ table_name: string }>('select table_name from list_public_tables()')).map(
      ({ table_name }) => table_name,
    ),
  }),
  get_local_columns: async ({ asService, data }) => ({
    columns: (
      await asService<{ column_name: string }>('select column_name from get_table_columns($1)', [
        requiredText(data, 'table', 'Informe a tabela'),
      ])
    ).map(({ column_name }) => column_name),
  }),

  list_sync_mappings: ({ asService, tenantId }) =>
    asService('select * from sync_field_mappings where tenant_id = $1 order by table_name', [tenantId]),
  /** Of a stored one what was changed. Its schedule is the company's own. */
  save_sync_mapping: async ({ asService, tenantId, data }) => {
    const table = requiredText(data, 'table_name', 'Informe a tabela');
    const [stored] = await asService<MappingRow>(
      'select * from sync_field_mappings where tenant_id = $1 and table_name = $2',
      [tenantId, table],
    );
    // What was sent lies over what is stored, so a partial change is checked as a whole mapping.
    // Without a `source_table` in the request the stored one counts, but a blank one that was sent
    // is refused.
    const given = { ...stored, ...data } as MappingRow;
    requiredText(given, 'source_table', 'Informe a origem');
    const columns = mappingColumns(mappingOf(given));
    // A new mapping gets every column that `mappingColumns` yields, a stored one only those named
    // in the request, so that defaults do not overwrite what is kept. Columns starting with
    // `schedule_` are left out in both cases.
    const names = Object.keys(columns).filter(
      (name) => !name.startsWith('schedule_') && (!stored || name in data),
    );
    if (names.length === 0) return done;
    // Makes sure of a row with the bare minimum, which the update then fills. When two saves of a
    // new table meet, the later insert does nothing and both go on to the update.
    await asService(
      `insert into sync_field_mappings (tenant_id, table_name, source_table)
       values ($1, $2, $3) on conflict (tenant_id, table_name) do nothing`,
      [tenantId, table, columns.source_table],
    );
    // The values come from `columns`, worked out from the merged mapping, and not from the raw
    // request.
    await asService(
      `update sync_field_mappings m set ${names.map((name) => `${name} = given.${name}`).join(', ')}
       from jsonb_populate_record(null::sync_field_mappings, $3) given
       where m.tenant_id = $1 and m.table_name = $2`,
      [tenantId, table, columns],
    );
    return done;
  },
  delete_sync_mapping: async ({ asService, tenantId, data }) => {
    refuseMissing(
      await asService('delete from sync_field_mappings where id = $1 and tenant_id = $2 returning id', [
        requiredId(data.id),
        tenantId,
      ]),
    );
    return done;
  },

  list_sync_custom_tables: ({ asService, tenantId }) =>
    asService(
      'select table_key, table_label from sync_custom_tables where tenant_id = $1 order by created_at, table_key',
      [tenantId],
    ),
  save_sync_custom_table: async ({ asService, tenantId, data }) => {
    // Trimmed because the key decides which row is meant: " pedidos " and "pedidos" are one table.
    // Saving it again replaces the label, which falls back to the key when it is missing or empty.
    const key = requiredText(data, 'table_key', 'Informe a tabela').trim();
    await asService(
      `insert into sync_custom_tables (tenant_id, table_key, table_label) values ($1, $2, $3)
       on conflict (tenant_id, table_key) do update set table_label = excluded.table_label`,
      [tenantId, key, String(data.table_label || key)],
    );
    return done;
  },
  delete_sync_custom_table: async ({ asService, tenantId, data }) => {
    // Deleting a key that is not there still answers `done`, unlike the deletion of a mapping.
    await asService('delete from sync_custom_tables where tenant_id = $1 and table_key = $2', [
      tenantId,
      String(data.table_key),
    ]);
    return done;
  },

  /** The stored mappings decide; what the request says of them may be older. */
  trigger_sync: async (call) => {
    const { data, tenantId } = call;
    // Anything but a list counts as an empty one and is passed on as such.
    const tables = (Array.isArray(data.tables) ? data.tables : []).map(String);
    const mappings = await storedMappings(call, tenantId);
    const { results } = await inOwnWords(syncDatabase(call, { tenantId, tables, mappings }));
    // Puts the table before each error: two errors in `clientes` give two entries, both starting
    // with "clientes: ".
    const failures = results.flatMap(({ table, errors }) => errors.map((error) => `${table}: ${error}`));
    const hasWritten = results.some(({ inserted, updated }) => inserted + updated > 0);
    // A sync that wrote something is no refusal. With 3 rows inserted in one table and an error in
    // another, the answer is a success whose `results` still carry the error. If nothing was
    // written, the first failure alone is told. Having nothing to write, without errors, is a
    // success as well.
    if (failures.length > 0 && !hasWritten) throw new Refusal(400, failures[0]!);
    return { success: true, results };
  },

  list_sync_schedule: ({ asService, tenantId }) =>
    asService(
      'select id, enabled, last_sync_at, next_sync_at from sync_schedule_config where tenant_id = $1 order by id',
      [tenantId],
    ),
  save_sync_schedule: async ({ asService, tenantId, data }) => {
    // Only switches the schedule on or off, and only a real `true` switches it on; the times of
    // the last and next run are not touched.
    refuseMissing(
      await asService(
        'update sync_schedule_config set enabled = $3 where id = $1 and tenant_id = $2 returning id',
        [requiredId(data.id), tenantId, data.enabled === true],
      ),
    );
    return done;
  },

  // The newest come first, so the limit drops the oldest; `id` keeps the order steady among runs
  // that started at the same moment.
  list_sync_logs: ({ asService, tenantId }) =>
    asService(
      `select id, started_at, source_type, source_name, target_table, status, records_total, records_inserted,
         records_updated, records_errors
       from sync_logs where tenant_id = $1 order by started_at desc, id limit ${MOST_LOGS}`,
      [tenantId],
    ),
};
