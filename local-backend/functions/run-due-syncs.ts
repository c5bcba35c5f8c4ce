import { computeNextSyncRun, scheduleOf } from '../../src/integration/rules/schedule';
import type { EdgeFunction, FunctionContext } from '../server/functionRoutes';
import processJob from './process-sync-queue';
import { ExternalDatabaseError } from './shared/externalDatabase';
import { ImportRefused } from './shared/importRecords';
import { storedMappings, syncDatabase } from './shared/syncDatabase';
import { beginRun, endRun } from './shared/syncRuns';

const HOUR_MS = 60 * 60_000;

/**
 * Companies with an import from their database, or with sources, under way. What falls due meanwhile waits for its end,
 * and nobody waits for another company's slow system.
 */
const underWay = { databases: new Set<string>(), queue: new Set<string>() };

function workFor(
  { inBackground }: FunctionContext,
  kind: keyof typeof underWay,
  tenantId: string,
  work: () => Promise<unknown>,
) {
  underWay[kind].add(tenantId);
  inBackground(work().finally(() => underWay[kind].delete(tenantId)));
}

type Scheduled = Parameters<typeof scheduleOf>[0] & {
  id: string;
  tenant_id: string;
  schedule_next_run_at: string | Date | null;
};

/** Times of day are those of the companies, wherever this runs. */
function nextRun(row: Scheduled, now: Date): string | null {
  const clock = new Date(now.toLocaleString('en-US', { timeZone: 'America/Sao_Paulo' }));
  const ahead = clock.getTime() - Math.floor(now.getTime() / 1000) * 1000;
  const next = computeNextSyncRun({ ...scheduleOf(row), schedule_enabled: true }, clock);
  return next && new Date(new Date(next).getTime() - ahead).toISOString();
}

/**
 * The rows whose time has come, each of them once: moving its time on is what makes a run one's own. A schedule
 * without a time gets one and waits for it.
 */
async function takeDue<Row extends Scheduled>(
  { asService }: FunctionContext,
  table: 'external_db_config' | 'sync_field_mappings' | 'api_data_sources',
  now: Date,
): Promise<Row[]> {
  const isOn = table === 'sync_field_mappings' ? '' : 'and ativo';
  const rows = await asService<Row>(
    `select * from ${table} where schedule_enabled ${isOn}
       and (schedule_next_run_at is null or schedule_next_run_at <= $1) and tenant_id <> all ($2::uuid[])`,
    [now, table === 'api_data_sources' ? [] : [...underWay.databases]],
  );
  const taken: Row[] = [];
  for (const row of rows) {
    // What was read has no microseconds, which a time written in the database itself does have.
    const moved = await asService(
      `update ${table} set schedule_next_run_at = $2
       where id = $1 and date_trunc('milliseconds', schedule_next_run_at) is not distinct from $3::timestamptz
       returning id`,
      [row.id, nextRun(row, now), row.schedule_next_run_at],
    );
    if (moved.length > 0 && row.schedule_next_run_at) taken.push(row);
  }
  return taken;
}

async function runDatabases(context: FunctionContext, now: Date) {
  const { asService } = context;
  const hourly = await asService<{ tenant_id: string }>(
    `update sync_schedule_config set next_sync_at = $2
     where enabled and next_sync_at <= $1 and tenant_id <> all ($3::uuid[]) returning tenant_id`,
    [now, new Date(now.getTime() + HOUR_MS), [...underWay.databases]],
  );
  const connections = await takeDue(context, 'external_db_config', now);
  const mappings = await takeDue<Scheduled & { table_name: string }>(context, 'sync_field_mappings', now);
  const whole = new Set([...hourly, ...connections].map(({ tenant_id }) => tenant_id));
  const tenants = new Set([...whole, ...mappings.map(({ tenant_id }) => tenant_id)]);

  const run = async (tenantId: string) => {
    const all = await storedMappings(context, tenantId);
    // A table that is due by several schedules is read once.
    const tables = whole.has(tenantId)
      ? Object.keys(all)
      : mappings.filter(({ tenant_id }) => tenant_id === tenantId).map(({ table_name }) => table_name);
    try {
      const { results } = await syncDatabase(context, { tenantId, tables, mappings: all });
      // The office reads it as "all of this is in".
      if (whole.has(tenantId) && results.every(({ errors }) => errors.length === 0))
        await asService('update sync_schedule_config set last_sync_at = now() where tenant_id = $1', [
          tenantId,
        ]);
    } catch (error) {
      if (!(error instanceof ImportRefused || error instanceof ExternalDatabaseError)) throw error;
      // Nobody is looking: the history tells why nothing came.
      const run = await beginRun(context, { tenantId, type: 'database', name: 'Sincronização automática' });
      const nothing = { inserted: 0, updated: 0, errors: [], total: 0 };
      await endRun(context, run, { ...nothing, failure: error.message });
    }
  };
  for (const tenantId of tenants) workFor(context, 'databases', tenantId, () => run(tenantId));
}

/** REST sources go through the queue, where people see them wait; one that waits already isn't put there again. */
async function queueSources(context: FunctionContext, now: Date) {
  for (const source of await takeDue<Scheduled & { nome: string; target_table: string | null }>(
    context,
    'api_data_sources',
    now,
  ))
    await context.asService(
      `insert into sync_queue (tenant_id, source_type, source_id, source_name, target_table)
       select $1, 'api', $2, $3, $4
       where not exists (select from sync_queue where source_id = $2 and status in ('pending', 'processing'))`,
      [source.tenant_id, source.id, source.nome, source.target_table],
    );
}

async function workOffQueue(context: FunctionContext) {
  // Broken off by a stop of the server, they would keep their source from ever being queued again.
  await context.asService(
    `update sync_queue set status = 'failed', finished_at = now(), error_message = 'A sincronização foi interrompida'
     where status = 'processing' and started_at < now() - interval '1 hour'`,
  );
  const companies = await context.asService<{ tenant_id: string; jobs: string[] }>(
    `select tenant_id, array_agg(id order by priority, created_at) as jobs from sync_queue
     where status = 'pending' and tenant_id <> all ($1::uuid[]) group by tenant_id`,
    [[...underWay.queue]],
  );
  for (const { tenant_id, jobs } of companies)
    workFor(context, 'queue', tenant_id, async () => {
      for (const job_id of jobs)
        await processJob(
          new Request(`${context.publicUrl}/functions/v1/process-sync-queue`, {
            method: 'POST',
            body: JSON.stringify({ job_id }),
          }),
          context,
        );
    });
}

/** Called every few seconds: begins what is due, each once, and doesn't wait for its end. */
const runDueSyncs: EdgeFunction = async (_request, context) => {
  if (context.claims.role !== 'service_role')
    return Response.json({ error: 'Não autorizado' }, { status: 403 });
  const now = new Date();
  await queueSources(context, now);
  await Promise.all([runDatabases(context, now), workOffQueue(context)]);
  return Response.json({ success: true });
};
export default runDueSyncs;
