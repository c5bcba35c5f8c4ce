import type { FunctionContext, RowsOf } from '../../server/functionRoutes';
import { ImportRefused, type ImportResult } from './importRecords';

type Source = {
  tenantId: string;
  /** As the history names it, not the queue, which says "db". */
  type: 'database' | 'csv' | 'api' | 'webhook';
  id?: string | null;
  name: string;
  table?: string | null;
};

export type RunOutcome = ImportResult & {
  total: number;
  deactivated?: number;
  /** Why it ended early. Without it a run counts as done, with whatever single records failed. */
  failure?: string;
  /** What is there already is passed over: having written nothing may be right. */
  isAddingOnly?: boolean;
};

/** Records came, and none of them was good enough: nobody would call that a success. */
export const isAllRefused = ({ inserted, updated, errors }: RunOutcome) =>
  inserted + updated === 0 && errors.length > 0;

const MOST_ERRORS_KEPT = 500;

/** Writes a run into the history; answers its id for `endRun`. One that never ended is told as broken off. */
export async function beginRun(
  { asService }: Pick<FunctionContext, 'asService'>,
  { tenantId, type, id, name, table }: Source,
): Promise<string> {
  const source = [tenantId, type, id ?? null, name, table ?? null];
  await asService(
    `update sync_logs set status = 'error', finished_at = now(),
       error_details = coalesce(error_details, '[]') || '["A importação foi interrompida"]'::jsonb
     where status = 'running' and tenant_id = $1 and source_type = $2 and source_id is not distinct from $3
       and source_name = $4 and target_table is not distinct from $5`,
    source,
  );
  const [run] = await asService<{ id: string }>(
    `insert into sync_logs (tenant_id, source_type, source_id, source_name, target_table)
     values ($1, $2, $3, $4, $5) returning id`,
    source,
  );
  return run!.id;
}

/** Adds what a part of the run did. Answers false where somebody has cancelled it: then go no further. */
export async function addToRun(
  { asService }: Pick<FunctionContext, 'asService'>,
  runId: string,
  { inserted, updated, deactivated = 0, errors, total, failure, isAddingOnly }: RunOutcome,
  status: 'running' | 'success' | 'error' = 'running',
): Promise<boolean> {
  const changed = await asService(
    // The same judgement as above, over all parts of the run.
    `update sync_logs set status = case when $2 = 'success' and not $9 and records_errors + $6 > 0
         and records_inserted + $3 + records_updated + $4 = 0 then 'error' else $2 end,
       finished_at = case when $2 <> 'running' then now() end,
       records_inserted = records_inserted + $3, records_updated = records_updated + $4,
       records_deactivated = records_deactivated + $5, records_errors = records_errors + $6, records_total = $7,
       error_details = nullif((select coalesce(jsonb_agg(told order by place), '[]') from jsonb_array_elements(
         coalesce(error_details, '[]') || $8::jsonb) with ordinality e (told, place) where place <= ${MOST_ERRORS_KEPT}), '[]')
     where id = $1 and status = 'running' returning id`,
    [
      runId,
      status,
      inserted,
      updated,
      deactivated,
      errors.length + (failure ? 1 : 0),
      total,
      JSON.stringify([...(failure ? [failure] : []), ...errors.slice(0, MOST_ERRORS_KEPT)]),
      isAddingOnly ?? false,
    ],
  );
  return changed.length > 0;
}

/** Throws where somebody has cancelled the run; else answers how many records all its parts have written. */
export async function stopIfCancelled(rows: RowsOf, runId: string): Promise<number> {
  const [run] = await rows<{ written: number }>(
    `select records_inserted + records_updated as written from sync_logs where id = $1 and status = 'running'`,
    [runId],
  );
  if (!run) throw new ImportRefused('A importação foi cancelada');
  return run.written;
}

export const endRun = (
  context: Pick<FunctionContext, 'asService'>,
  runId: string,
  outcome: RunOutcome,
): Promise<boolean> => addToRun(context, runId, outcome, outcome.failure ? 'error' : 'success');
