/*
 * Imports the records of a company's API source into its target table, or shows what would be
 * written. Both ways turn the stored mappings into importer fields, open the importer and then
 * read the source. A real run also passes one outcome object through its steps: they fill it in
 * place, so what was reached before a failure is still there when the history and the source's row
 * are written.
 */
import { apiKeyColumns, mappingEntry } from '../../../src/integration/api/rules/apiMapping';
import type { ApiSource } from '../../../src/integration/api/rules/apiSource';
import type { FunctionContext } from '../../server/functionRoutes';
import { OutsideFailure } from './askOutside';
import { type ImportField, ImportRefused, openImport, runPostImportSql } from './importRecords';
import { readApi } from './readApi';
import { beginRun, endRun, isAllRefused, type RunOutcome, stopIfCancelled } from './syncRuns';

type OwnField = { id: string; key: string; lookup_entity: string | null; lookup_match_field: string | null };

/** What goes where, as the importer wants it. */
async function fieldsOf({ asService }: FunctionContext, source: ApiSource): Promise<ImportField[]> {
  // A source without mappings gives an empty list. An entry counts as active unless it says false
  // outright.
  const entries = Object.entries(source.field_mappings ?? {})
    .map(([key, value]) => ({ key, ...mappingEntry(value) }))
    .filter(({ target_ref, active }) => target_ref && active !== false);
  // The list also holds the targets of ordinary fields, which need not be ids; compared as text,
  // they simply match nothing.
  const own = await asService<OwnField>(
    `select id, key, lookup_entity, lookup_match_field from custom_fields
     where tenant_id = $1 and id::text = any ($2::text[])`,
    [source.tenant_id, entries.map(({ target_ref }) => target_ref)],
  );
  return entries.map(({ key, source_path, target_kind, target_ref, transform }) => {
    // Without a path of its own, the entry's key is the path in the record.
    const path = source_path ?? key;
    if (target_kind !== 'custom_field')
      return {
        source: path,
        target: target_ref,
        lookup: transform?.lookup?.lookup_table ? transform.lookup : undefined,
      };
    // A field of another company isn't found either, since the query is bound to the source's
    // tenant.
    const field = own.find(({ id }) => id === target_ref);
    if (!field) throw new ImportRefused(`O campo personalizado de "${path}" não existe mais`);
    // Such a field keeps the code itself: looked up, a wrong one is told.
    const { lookup_entity: table, lookup_match_field: match } = field;
    return {
      source: path,
      target: field.key,
      isCustom: true,
      lookup: table && match ? { lookup_table: table, match_column: match, return_column: match } : undefined,
    };
  });
}

async function open(context: FunctionContext, source: ApiSource, userId?: string | null) {
  if (!source.target_table) throw new ImportRefused('Escolha a tabela de destino da fonte');
  return openImport(context, {
    tenantId: source.tenant_id,
    userId,
    table: source.target_table,
    fields: await fieldsOf(context, source),
    keys: apiKeyColumns(source.upsert_key),
    onMissingLookup: source.on_missing_lookup as 'warn' | 'fail' | 'create',
  });
}

/**
 * Limits only the rows shown: 50 rows give a total of 50 and a preview of 20.
 */
const PREVIEW_ROWS = 20;

/** What a run would write, without writing it. */
export async function previewApiSource(context: FunctionContext, source: ApiSource) {
  // Opened before reading, so that a missing table or a lost custom field is told without asking
  // the source.
  const importer = await open(context, source, context.claims.sub);
  const { records, shortfall } = await readApi(source, context.publicUrl);
  const { rows, errors } = await importer.preview(records);
  return {
    total: rows.length,
    warnings: shortfall ? [shortfall, ...errors] : errors,
    preview: rows.slice(0, PREVIEW_ROWS),
  };
}

/**
 * Returns nothing: results go into `outcome`, and whatever stops the run is thrown for
 * runApiSource to record.
 */
async function importAll(
  context: FunctionContext,
  source: ApiSource,
  run: string,
  outcome: RunOutcome,
  userId?: string | null,
) {
  if (!source.ativo) throw new ImportRefused('Esta fonte está desativada');
  const importer = await open(context, source, userId);
  const { records, shortfall } = await readApi(source, context.publicUrl);
  // Set before the first cancellation check, so a run cancelled there still tells how many records
  // came.
  outcome.total = records.length;
  await stopIfCancelled(context.asService, run);
  const replaces = source.truncate_before_insert || source.soft_delete_enabled;
  // What is missing from half a reply is not missing at the source.
  if (replaces && shortfall) throw new ImportRefused(`${shortfall}: nada foi alterado`);
  // While replacing, the cancellation check uses the query function that replace hands over, not
  // the context's own.
  const written = source.truncate_before_insert
    ? await importer.replace(context, records, (rows) => stopIfCancelled(rows, run))
    : await importer.write(records);
  // Copied at once, so the counts stand even if a later step throws; the deactivation below reads
  // them too.
  Object.assign(outcome, written);
  if (shortfall) outcome.failure = `${shortfall}: só o que veio foi importado`;
  // A run cancelled while it was writing goes no further, neither to the deactivation nor to the
  // SQL after it.
  await stopIfCancelled(context.asService, run);
  // If nothing was inserted or updated, nothing is deactivated: a reply that was empty or refused
  // whole must not empty the table.
  if (source.soft_delete_enabled && !source.truncate_before_insert && outcome.inserted + outcome.updated > 0)
    outcome.deactivated = await importer.deactivateAbsent(records, outcome.errors);
  if (source.post_import_sql?.trim())
    await runPostImportSql(context, source.tenant_id, source.post_import_sql, userId);
}

/** Reads a source whole, writes its records, and tells the outcome in the history and in the source's own row. */
export async function runApiSource(
  context: FunctionContext,
  source: ApiSource,
  userId?: string | null,
): Promise<RunOutcome> {
  // Stands outside the try: if the run can't be entered in the history, the error goes to the
  // caller and nothing is imported.
  const run = await beginRun(context, {
    tenantId: source.tenant_id,
    type: 'api',
    id: source.id,
    name: source.nome,
    table: source.target_table,
  });
  const outcome: RunOutcome = { inserted: 0, updated: 0, errors: [], total: 0 };
  try {
    await importAll(context, source, run, outcome, userId);
  } catch (error) {
    // These two carry a message meant for the user; other errors go to the server's log and are
    // told in general words.
    const isTold = error instanceof ImportRefused || error instanceof OutsideFailure;
    if (!isTold) console.error('[sync-api-data]', error);
    // A shortfall noted earlier moves to the head of the errors, or the new failure would
    // overwrite it.
    if (outcome.failure) outcome.errors.unshift(outcome.failure);
    outcome.failure = isTold ? error.message : 'A importação parou por uma falha do servidor';
  }
  await endRun(context, run, outcome);
  // A partial reply counts as an error even though its records were written: 80 imported with a
  // shortfall give 'error' and 80.
  await context.asService(
    `update api_data_sources set last_sync_at = now(), last_sync_status = $2, last_sync_records = $3 where id = $1`,
    [
      source.id,
      outcome.failure || isAllRefused(outcome) ? 'error' : 'success',
      outcome.inserted + outcome.updated,
    ],
  );
  // Failures of the import are returned, not thrown, so the caller has to look at `failure`.
  return outcome;
}
