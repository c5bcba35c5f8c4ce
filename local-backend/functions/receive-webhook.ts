/*
 * Takes the records that an outside system posts and writes them to the table its webhook names.
 * The webhook's row is found by the id in the address and its token compared before the body is
 * read. From there on a refusal or failure is caught, so that the log row and the answer are still
 * made, both from the same figures. `importRecords` fills the `outcome` it is handed step by step.
 */
import { createHash, timingSafeEqual } from 'node:crypto';
import type { Row } from '../../src/backend/types';
import { defaultFkLookups, isUuid, keyColumns } from '../../src/integration/rules/mapping';
import type { EdgeFunction, FunctionContext } from '../server/functionRoutes';
import {
  type ImportField,
  ImportRefused,
  type ImportResult,
  openImport,
  runPostImportSql,
  type SourceRecord,
  valueAt,
} from './shared/importRecords';

/** Outside systems have none of the project's keys: the webhook's token lets them in. */
export const isOpen = true;

type Webhook = Row<'webhook_data_sources'>;

const MOST_RECORDS = 50_000;
const TOLD_ERRORS = 20;

/**
 * `timingSafeEqual` throws on inputs of unequal length; digests have 32 bytes each, whatever the
 * length of the tokens.
 */
const digest = (text: string) => createHash('sha256').update(text).digest();

/** Who sends codes where the table refers to other rows need not know our ids. */
const fieldsOf = ({ field_mappings }: Webhook, records: readonly SourceRecord[]): ImportField[] =>
  Object.entries(field_mappings as { [source: string]: string }).map(([source, target]) => {
    // One code is enough to have the whole column looked up, and missing values don't count: a
    // UUID and `17` give a lookup, a UUID and null give none.
    const isByCode = records.some((record) => {
      const value = valueAt(record, source);
      return value != null && !isUuid(String(value));
    });
    return { source, target, lookup: isByCode ? defaultFkLookups[target] : undefined };
  });

type Outcome = ImportResult & { deactivated: number };

/** What was done stands in `outcome` also where a later step fails. */
async function importRecords(
  context: FunctionContext,
  hook: Webhook,
  records: readonly SourceRecord[],
  outcome: Outcome,
) {
  if (!hook.target_table) throw new ImportRefused('O webhook ainda não tem tabela de destino');
  const importer = await openImport(context, {
    tenantId: hook.tenant_id,
    table: hook.target_table,
    fields: fieldsOf(hook, records),
    keys: keyColumns(hook.upsert_key || 'codigo'),
  });
  // Copied into the caller's object before the next steps, since a returned value would be lost if
  // one of them threw.
  Object.assign(outcome, await importer.write(records));
  // A delivery of which nothing was written, such as an empty list, deactivates nothing.
  if (hook.soft_delete_enabled && outcome.inserted + outcome.updated > 0)
    outcome.deactivated = await importer.deactivateAbsent(records, outcome.errors);
  if (hook.post_import_sql?.trim()) await runPostImportSql(context, hook.tenant_id, hook.post_import_sql);
}

/** A list of records, or one alone. */
function recordsIn(body: unknown): SourceRecord[] {
  // A body that isn't JSON arrives as null, becomes `[null]` and is refused below, while `[]`
  // passes as a list without records.
  const records = Array.isArray(body) ? body : [body];
  if (!records.every((record) => typeof record === 'object' && record !== null && !Array.isArray(record)))
    throw new ImportRefused('Envie uma lista JSON com um objeto por registro');
  if (records.length > MOST_RECORDS)
    throw new ImportRefused(`Envie no máximo ${MOST_RECORDS} registros por vez`);
  return records;
}

const receiveWebhook: EdgeFunction = async (request, context) => {
  if (request.method !== 'POST')
    return Response.json({ error: 'Envie os registros por POST' }, { status: 405 });
  const { searchParams } = new URL(request.url);
  // The id is compared as text, so a malformed one finds no row instead of failing as a UUID.
  // PostgreSQL text can't hold NUL characters, hence their removal.
  const [hook] = await context.asService<Webhook>(
    'select * from webhook_data_sources where id::text = $1 and ativo',
    [(searchParams.get('id') ?? '').replaceAll('\0', '')],
  );
  const token = request.headers.get('x-webhook-token') ?? searchParams.get('token') ?? '';
  if (!hook || !timingSafeEqual(digest(token), digest(hook.secret_token)))
    return Response.json({ error: 'Endereço ou token inválido' }, { status: 401 });

  let records: SourceRecord[] = [];
  const result: Outcome = { inserted: 0, updated: 0, errors: [], deactivated: 0 };
  let failure: string | null = null;
  try {
    records = recordsIn(await request.json().catch(() => null));
    await importRecords(context, hook, records, result);
  } catch (error) {
    if (!(error instanceof ImportRefused)) console.error('[receive-webhook]', error);
    failure = error instanceof ImportRefused ? error.message : 'Não foi possível gravar os registros';
  }
  const written = result.inserted + result.updated;
  const errors = failure ? [failure, ...result.errors] : result.errors;
  // Three written and two errors is still a success; errors with nothing written, or a failure
  // after writing, is not.
  const isDone = !failure && (written > 0 || errors.length === 0);
  // Counter and log row are one statement, so neither is stored without the other. If 10 came, 6
  // were written and a later step failed, 4 count as errors.
  await context.asService(
    `with counted as (
       update webhook_data_sources set last_received_at = now(), last_received_status = $2,
         total_records_received = total_records_received + $3::integer
       where id = $1)
     insert into webhook_received_logs
       (webhook_source_id, status, records_received, records_inserted, records_errors, ip_address, error_details,
        records_deactivated)
     values ($1, $2::text, $3::integer, $4, $5, $6, $7::jsonb, $8)`,
    [
      hook.id,
      isDone ? 'success' : 'error',
      records.length,
      written,
      failure ? records.length - written : Math.min(errors.length, records.length),
      context.callerAddress,
      errors.length > 0 ? JSON.stringify(errors.slice(0, TOLD_ERRORS)) : null,
      result.deactivated,
    ],
  );
  return Response.json(
    {
      success: isDone,
      received: records.length,
      written,
      deactivated: result.deactivated,
      errors: errors.slice(0, TOLD_ERRORS),
    },
    { status: isDone ? 200 : 422 },
  );
};
export default receiveWebhook;
