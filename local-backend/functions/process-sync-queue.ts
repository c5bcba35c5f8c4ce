/*
 * Runs one queued synchronisation and records how it ended. The handler finds the job, claims it,
 * lets work run its source and writes the outcome back. The row's status carries the state between
 * these steps: pending or failed turns into processing, then into completed or failed. Failures
 * that work foresees come back as text, thrown ones are caught by the handler, and both end up in
 * error_message.
 */
import type { Row } from '../../src/backend/types';
import type { ApiSource } from '../../src/integration/api/rules/apiSource';
import type { EdgeFunction, FunctionContext } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { runApiSource } from './shared/runApiSource';
import { isAllRefused } from './shared/syncRuns';

type Job = Row<'sync_queue'>;

/** Why it failed, or null. */
async function work(context: FunctionContext, job: Job): Promise<string | null> {
  if (job.source_type !== 'api') return 'Somente fontes de API são processadas pela fila';
  // The source must belong to the job's own company, because this query runs as the service.
  const [source] = await context.asService<ApiSource>(
    'select * from api_data_sources where id = $1 and tenant_id = $2',
    [job.source_id, job.tenant_id],
  );
  if (!source) return 'A fonte não existe mais';
  const outcome = await runApiSource(context, source, job.created_by);
  // Single refused records don't fail the job; a failure of the whole run does, or a run in which
  // all were refused.
  return (
    outcome.failure ??
    (isAllRefused(outcome) ? `Nenhum registro pôde ser gravado: ${outcome.errors[0]}` : null)
  );
}

/** Works off one job, asked for by an administrator of its company or by the server itself. */
const processJob: EdgeFunction = async (request, context) => {
  const { job_id } = await bodyOf<{ job_id?: unknown }>(request);
  const isService = context.claims.role === 'service_role';
  // This read decides whether the caller may start the job, since the update after it runs as the
  // service for everyone.
  const [visible] = await (isService ? context.asService : context.asCaller)<Job>(
    'select * from sync_queue where id::text = $1',
    [job_id],
  );
  // Taken in one step: whoever comes second finds it under way.
  const [job] = visible
    ? await context.asService<Job>(
        `update sync_queue set status = 'processing', started_at = now(), finished_at = null, error_message = null
         where id = $1 and status in ('pending', 'failed') returning *`,
        [visible.id],
      )
    : [];
  if (!job) return Response.json({ success: false, error: 'Este job não está mais na fila' });

  let failure: string | null;
  try {
    failure = await work(context, job);
  } catch (error) {
    // The details stay in the server's log; the row and the caller get a general sentence.
    console.error('[process-sync-queue]', error);
    failure = 'A sincronização parou por uma falha do servidor';
  }
  // Cancelled meanwhile, it stays so.
  await context.asService(
    `update sync_queue set status = $2, finished_at = now(), error_message = $3 where id = $1 and status = 'processing'`,
    [job.id, failure ? 'failed' : 'completed', failure],
  );
  return Response.json(failure ? { success: false, error: failure } : { success: true });
};
export default processJob;
