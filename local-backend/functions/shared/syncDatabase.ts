import { isUuid, keyColumns, mappingOf, type SyncFieldMapping } from '../../../src/integration/rules/mapping';
import type { SyncTableResult } from '../../../src/integration/rules/syncResults';
import type { FunctionContext } from '../../server/functionRoutes';
import { quoteName } from '../../server/rest/sql';
import {
  connectionOf,
  ExternalDatabaseError,
  type ExternalSession,
  readForImport,
  tableSource,
} from './externalDatabase';
import { ImportRefused, openImport, runPostImportSql, type SourceRecord } from './importRecords';
import { addToRun, beginRun, endRun, stopIfCancelled } from './syncRuns';

type Context = Pick<FunctionContext, 'asService' | 'asPerson' | 'changeAsPerson' | 'mayReachInside'>;
export type SyncMappings = { readonly [table: string]: SyncFieldMapping };
type Offsets = { [table: string]: number };

export type DatabaseSync = {
  tenantId: string;
  userId?: string | null;
  tables: readonly string[];
  mappings: SyncMappings;
  /** How many rows of each table are in; those that are missing here are done. Absent at the begin. */
  resumeOffsets?: Offsets;
  /** After this long it answers with what is left. Without it, it goes on to the end. */
  partMs?: number;
};

const ROWS_AT_ONCE = 1_000;

/** A table comes after those in which its codes are looked up, whatever order they were ticked in. */
export function inOrderOfLookups(tables: readonly string[], mappings: SyncMappings): string[] {
  const ordered: string[] = [];
  const visiting = new Set<string>();
  const add = (table: string) => {
    if (ordered.includes(table) || visiting.has(table) || !tables.includes(table)) return;
    visiting.add(table);
    // Stock goes into products that are there.
    if (table === 'estoque') add('produtos');
    for (const { lookup_table } of Object.values(mappings[table]?.lookupConfig ?? {})) add(lookup_table);
    ordered.push(table);
  };
  for (const table of tables) add(table);
  return ordered;
}

/** What a mapping reads: a table, or a saved query in brackets. */
async function sourceOf(
  { asService }: Context,
  tenantId: string,
  mapping: SyncFieldMapping,
  session: ExternalSession,
): Promise<string> {
  const queryId = mapping.customSql ?? (isUuid(mapping.sourceTable) ? mapping.sourceTable : null);
  if (!queryId) return tableSource(session, mapping.sourceTable);
  const [query] = await asService<{ sql: string }>(
    'select sql from custom_sqls where id::text = lower($1) and tenant_id = $2',
    [queryId, tenantId],
  );
  if (!query) throw new ImportRefused('A consulta SQL deste mapeamento não existe mais');
  // The line break ends a comment at the end of the query.
  return `(${query.sql.replace(/[;\s]+$/, '')}\n) source`;
}

/** The columns of its rows, in an order that is the same at every reading. */
function rowsOf(mapping: SyncFieldMapping, source: string, columns: readonly string[]): string {
  const keys = keyColumns(mapping.upsertKey).flatMap((key) => mapping.fields[key] ?? []);
  const order = [...new Set([...keys, ...Object.values(mapping.fields)])];
  return `select ${[...new Set(columns)].map(quoteName).join(', ')} from ${source}
    order by ${order.map((name) => `${quoteName(name)}::text collate "C"`).join(', ')}`;
}

/** Fills tables from the company's outside database. One that fails is told in its result, and the others go on. */
export async function syncDatabase(context: Context, sync: DatabaseSync) {
  const { tenantId, userId, mappings, resumeOffsets, partMs = Number.POSITIVE_INFINITY } = sync;
  const wanted = sync.tables.filter((table) => Object.keys(mappings[table]?.fields ?? {}).length > 0);
  if (wanted.length === 0)
    throw new ImportRefused('Configure o mapeamento de pelo menos uma das tabelas selecionadas');
  const connection = await connectionOf(context, tenantId);
  const until = performance.now() + partMs;
  const left: Offsets = {};
  const results: SyncTableResult[] = [];

  for (const table of inOrderOfLookups(wanted, mappings)) {
    if (resumeOffsets && !(table in resumeOffsets)) continue;
    const offset = Math.max(0, Math.trunc(Number(resumeOffsets?.[table] ?? 0)) || 0);
    if (performance.now() >= until) left[table] = offset;
    else {
      const { done, ...result } = await syncTable(table, mappings[table]!, offset);
      results.push(result);
      if (done !== null) left[table] = done;
    }
  }
  const partial = Object.keys(left).length > 0;
  return { results, partial, ...(partial && { resumeOffsets: left }) };

  /** `done` is how far it came where rows are left, and null at the end. */
  async function syncTable(
    table: string,
    mapping: SyncFieldMapping,
    offset: number,
  ): Promise<SyncTableResult & { done: number | null }> {
    const source = { tenantId, type: 'database', id: connection.id, name: connection.nome, table } as const;
    const result: SyncTableResult = { table, inserted: 0, updated: 0, errors: [] };
    const run =
      offset > 0 ? await runningOf(table) : { id: await beginRun(context, source), records_total: 0 };
    if (!run) return { ...result, errors: ['A importação foi cancelada'], done: null };
    let total = 0;
    let done = offset;
    try {
      const importer = await openImport(context, {
        tenantId,
        userId,
        table,
        fields: Object.entries(mapping.fields).map(([target, name]) => ({
          source: name,
          target,
          lookup: mapping.lookupConfig?.[target],
        })),
        keys: keyColumns(mapping.upsertKey),
        strategy: mapping.dedupStrategy,
      });
      const isWhole = await readForImport(context, connection, async (session) => {
        const from = await sourceOf(context, tenantId, mapping, session);
        const counted = await session.read(`select count(*)::int as total from ${from}`);
        total = Number(counted.rows[0]?.total);
        // Where rows have gone since the last part, the next ones have moved up.
        done = Math.max(0, offset - Math.max(0, run.records_total - total));
        for await (const rows of session.stream(
          rowsOf(mapping, from, Object.values(mapping.fields)),
          done,
          ROWS_AT_ONCE,
        )) {
          const written = await importer.write(rows);
          done += rows.length;
          result.inserted += written.inserted;
          result.updated += written.updated;
          result.errors.push(...written.errors);
          if (!(await addToRun(context, run.id, { ...written, total })))
            throw new ImportRefused('A importação foi cancelada');
          if (performance.now() >= until && done < total) return false;
        }
        return true;
      });
      if (!isWhole) return { ...result, totalSourceRecords: total, done };

      const after: string[] = [];
      if (mapping.softDeleteEnabled) result.deactivated = await deactivate(mapping, importer, run.id, after);
      if (mapping.postImportSql && done > 0)
        await runPostImportSql(context, tenantId, mapping.postImportSql, userId).catch((error) => {
          if (!(error instanceof ImportRefused)) throw error;
          after.push(`Pós-SQL: ${error.message}`);
        });
      result.errors.push(...after);
      await endRun(context, run.id, {
        inserted: 0,
        updated: 0,
        deactivated: result.deactivated,
        errors: after,
        total,
        isAddingOnly: mapping.dedupStrategy === 'ignore',
      });
    } catch (error) {
      const isTold = error instanceof ImportRefused || error instanceof ExternalDatabaseError;
      if (!isTold) console.error(`[importação de ${table}]`, error);
      const failure = isTold ? error.message : `A importação parou: ${(error as Error).message}`;
      result.errors.push(failure);
      await endRun(context, run.id, { inserted: 0, updated: 0, errors: [], total, failure });
    }
    return { ...result, totalSourceRecords: total, done: null };
  }

  /** Parts may have read different states of the source: its keys are read once more, whole and at one moment. */
  async function deactivate(
    mapping: SyncFieldMapping,
    importer: Awaited<ReturnType<typeof openImport>>,
    runId: string,
    errors: string[],
  ) {
    const present: SourceRecord[] = [];
    await readForImport(context, connection, async (session) => {
      const columns = importer.keys.map((key) => mapping.fields[key]!);
      const from = await sourceOf(context, tenantId, mapping, session);
      for await (const rows of session.stream(rowsOf(mapping, from, columns), 0, 10_000))
        present.push(...rows);
    });
    const written = await stopIfCancelled(context.asService, runId);
    // What passes over known records may rightly have written nothing.
    return written > 0 || mapping.dedupStrategy === 'ignore' ? importer.deactivateAbsent(present, errors) : 0;
  }

  async function runningOf(table: string) {
    const [run] = await context.asService<{ id: string; records_total: number }>(
      `select id, records_total from sync_logs where tenant_id = $1 and source_id = $2 and target_table = $3 and status = 'running'
       order by started_at desc limit 1`,
      [tenantId, connection.id, table],
    );
    return run;
  }
}

/** The stored mappings of a company, by target table. */
export async function storedMappings(context: Context, tenantId: string): Promise<SyncMappings> {
  const rows = await context.asService<Parameters<typeof mappingOf>[0]>(
    'select * from sync_field_mappings where tenant_id = $1',
    [tenantId],
  );
  return Object.fromEntries(rows.map((row) => [row.table_name, mappingOf(row)]));
}
