import type { FunctionContext } from '../../server/functionRoutes';
import type { ImportResult } from './importRecords';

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
};

const MOST_ERRORS_KEPT = 500;

/** Writes a run into the history; answers its id for `endRun`. */
export async function beginRun(
  { asService }: Pick<FunctionContext, 'asService'>,
  { tenantId, type, id, name, table }: Source,
): Promise<string> {
  const [run] = await asService<{ id: string }>(
    `insert into sync_logs (tenant_id, source_type, source_id, source_name, target_table)
     values ($1, $2, $3, $4, $5) returning id`,
    [tenantId, type, id ?? null, name, table ?? null],
  );
  return run!.id;
}

/** Answers false where somebody has cancelled the run meanwhile: that stays as it is. */
export async function endRun(
  { asService }: Pick<FunctionContext, 'asService'>,
  runId: string,
  { inserted, updated, deactivated = 0, errors, total, failure }: RunOutcome,
): Promise<boolean> {
  const told = [...(failure ? [failure] : []), ...errors.slice(0, MOST_ERRORS_KEPT)];
  if (errors.length > MOST_ERRORS_KEPT) told.push(`… e mais ${errors.length - MOST_ERRORS_KEPT} erros`);
  const ended = await asService(
    `update sync_logs set status = $2, finished_at = now(), records_inserted = $3, records_updated = $4,
       records_deactivated = $5, records_errors = $6, records_total = $7, error_details = $8::jsonb
     where id = $1 and status = 'running' returning id`,
    [
      runId,
      failure ? 'error' : 'success',
      inserted,
      updated,
      deactivated,
      errors.length + (failure ? 1 : 0),
      total,
      told.length > 0 ? JSON.stringify(told) : null,
    ],
  );
  return ended.length > 0;
}
