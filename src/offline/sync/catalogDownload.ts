/*
 * Copies the backend's catalog to the device in steps and puts it in place only when every
 * critical step has succeeded. A call passes first through `running`, which joins or queues the
 * calls of one window, and then through a lock between windows, because the staged rows and the
 * last report are shared by all of them. The load fetches the customers first, then finds the
 * price tables they need, then runs the remaining phases with several steps at once. Each step
 * stages its rows and records its outcome; at the end the staged rows are either committed
 * together with a new readiness record or discarded. Either way the report is stored and sent,
 * unless the user has left meanwhile.
 */
import { supabase } from '@/backend/client';
import { companyText } from '@/shared/enteredCompany';
import { errorMessageOf } from '@/shared/errors';
import type { VendedorId } from '@/shared/ids';
import { parseJsonLeniently } from '@/shared/json';
import { getConnectionState } from '../connection/monitor';
import { listDueMutations } from '../outbox/mutationQueue';
import { oneWindowAtATime } from '../outbox/whileAlone';
import {
  CATALOG_PHASES,
  CATALOG_STEPS,
  type CatalogProgress,
  type CatalogScope,
  type CatalogStep,
  criticalSteps,
  failedStepsOf,
  loadStatus,
  parallelSteps,
  type SyncReport,
  type SyncStepRecord,
} from '../rules/catalogLoad';
import type { QueuedMutation } from '../rules/storedRecords';
import { getUsableCatalogReadiness, tableAnsweredAt, writeCatalogReadiness } from '../store/catalogReadiness';
import {
  type CatalogRow,
  commitCatalogStaging,
  discardCatalogStaging,
  readCatalogRows,
  upsertCatalogRows,
  writeCatalogStaging,
} from '../store/catalogRows';
import { bonusPriceTableId, type CatalogLoad, fetchCatalogStep, newCatalogLoad } from './catalogTables';
import { isStillSignedIn, readAs, sessionEnded } from './readAs';

export type CatalogDownloadParams = {
  userId: string;
  /** The user's `vendedores` row. */
  vendedorId: VendedorId | null;
  /**
   * Chooses the scope: true loads every customer and needs no `vendedorId`; false loads the
   * portfolio, and without a `vendedorId` the download throws before it asks for anything.
   */
  podeVerTodos: boolean;
  tenantId: string;
  onProgress?: (progress: CatalogProgress) => void;
};

const REPORT_KEY = 'offline_sync_last_report';
const ATTEMPTS = 3;
const FIRST_WAIT_MS = 400;
const USER_AGENT_LENGTH = 500;

export const catalogConcurrency = () => parallelSteps(getConnectionState().lastLatencyMs);

export const readLastSyncReport = () => parseJsonLeniently<SyncReport>(companyText.read(REPORT_KEY));

/** Results by position; a function that fails leaves its place empty and stops no other. */
export async function runWithConcurrency<T>(
  steps: readonly (() => Promise<T>)[],
  workers: number,
): Promise<(T | undefined)[]> {
  const results: (T | undefined)[] = new Array(steps.length).fill(undefined);
  // Shared by all workers. Each reads and raises it without an `await` in between, so no two of
  // them take the same step.
  let next = 0;
  const work = async () => {
    while (next < steps.length) {
      const position = next;
      next += 1;
      try {
        results[position] = await steps[position]!();
      } catch {
        // The place stays empty, as promised above.
      }
    }
  };
  // With 0 workers nothing would run and every place would stay empty, hence at least one.
  await Promise.all(Array.from({ length: Math.max(1, workers) }, work));
  return results;
}

/**
 * The latest download of this window. With another owner's still under way, the new one takes its
 * place here at once but waits for it before it starts.
 */
let running: { owner: string; report: Promise<SyncReport> } | null = null;

/** One download at a time: a second caller shares the one under way, unless it is for somebody who has left. */
export function startCatalogDownload(params: CatalogDownloadParams): Promise<SyncReport> {
  const owner = `${params.userId}:${params.tenantId}`;
  if (running?.owner === owner) {
    console.info('[orderCatalogSync] Carga ja em andamento — reaproveitando');
    return running.report;
  }
  // The earlier load's failure belongs to its own callers; here only its end matters.
  const earlier = running?.report.catch(() => {});
  const report = (async () => {
    await earlier;
    return downloadUnlessJustDone(params);
  })().finally(() => {
    // A later call for another owner may have replaced the entry already. Clearing that one would
    // let a third call start beside it.
    if (running?.report === report) running = null;
  });
  running = { owner, report };
  return report;
}

/**
 * Windows share the staged rows: the second of two downloads would commit tables that the first has just moved
 * away, and leave them empty. It waits instead, and takes over what the other has loaded for the same user.
 */
function downloadUnlessJustDone(params: CatalogDownloadParams): Promise<SyncReport> {
  // Taken before the wait for the lock, so that only a load which ended during the wait counts.
  // Asked at 1000, a report finished at 1500 is taken over, and one from 900 leads to a new
  // download.
  const askedAt = Date.now();
  return oneWindowAtATime('catalogo', async () => {
    const report = readLastSyncReport();
    const stored = getUsableCatalogReadiness(params.userId, params.tenantId);
    // An incomplete load writes a report but no readiness. The equal times prove that this report
    // belongs to the catalog now in place.
    const isJustDone = report && stored?.completedAt === report.finishedAt && report.finishedAt >= askedAt;
    return isJustDone ? report : downloadOfflineCatalog(params);
  });
}

export async function downloadOfflineCatalog(params: CatalogDownloadParams): Promise<SyncReport> {
  const { userId, vendedorId, podeVerTodos, tenantId, onProgress } = params;
  if (!podeVerTodos && !vendedorId) {
    throw new Error(
      'Não foi possível identificar seu cadastro de vendedor — carga offline abortada para não gravar carteira vazia',
    );
  }
  const startedAt = Date.now();
  const scope: CatalogScope = podeVerTodos ? 'todos' : 'carteira';
  const workers = catalogConcurrency();
  const network = networkClass();
  const load = newCatalogLoad({ scope, userId, vendedorId, tenantId });
  const steps: SyncStepRecord[] = [];
  const unchanged = new Set<string>();
  // Holds only steps that succeeded; for the others the readiness record falls back to the table's
  // earlier time, or to the end of this load if there is none.
  const answeredAt = new Map<string, number>();
  const run = (step: CatalogStep) => runStep(step, load, { steps, unchanged, answeredAt }, onProgress);
  // Read before the first request and again before the commit. A customer sent during the load has
  // left the queue by then, though the backend may have answered before it arrived; one registered
  // during the load is only in the second reading.
  const unsentAtStart = await unsentInserts(userId);

  // These run one after the other, outside the phases: the price tables are worked out from the
  // loaded customers, and must be known before the prices are fetched.
  await run('clientes_vendedores');
  await run('clientes');
  await resolvePriceTables(load);
  for (const phase of CATALOG_PHASES) {
    await runWithConcurrency(
      phase.map((step) => () => run(step)),
      workers,
    );
  }

  const finishedAt = Date.now();
  // Checked after the last step and before anything permanent is written, so a load whose user has
  // left touches neither the catalog nor the readiness nor the last report.
  if (!isStillSignedIn(userId)) {
    await discardCatalogStaging(steps.map(({ step }) => step));
    throw sessionEnded();
  }
  const report: SyncReport = { startedAt, finishedAt, totalMs: finishedAt - startedAt, steps };
  const succeeded = steps.filter((step) => step.ok).map((step) => step.step);
  // Only the critical steps of this scope decide. A failure elsewhere still lets the load be
  // committed and ends up in `failedSteps`.
  const isComplete = criticalSteps(scope).every((step) => succeeded.includes(step));
  if (isComplete && userId) {
    const unsent = [...unsentAtStart, ...(await unsentInserts(userId))];
    const newCustomers = await customersNotLoaded(load, unsent);
    // An unchanged step has staged nothing, and committing it would replace a full table with an
    // empty one.
    await commitCatalogStaging(
      succeeded.filter((step) => !unchanged.has(step)),
      load.marks,
    );
    // Has to follow the commit, which replaces the tables and would take these rows away again.
    await upsertCatalogRows('clientes', newCustomers.rows);
    await upsertCatalogRows('clientes_vendedores', newCustomers.links);
    // Comes last, so that a commit that throws leaves the earlier record standing.
    writeCatalogReadiness({
      userId,
      tenantId,
      scope,
      completedAt: finishedAt,
      criticalOk: true,
      counts: Object.fromEntries(steps.map((step) => [step.step, step.rows])),
      failedSteps: failedStepsOf(report),
      // An order may arrive between two tables. One that failed keeps its old rows.
      answeredAt: Object.fromEntries(
        steps.map(({ step }) => [step, answeredAt.get(step) ?? (tableAnsweredAt(step) || finishedAt)]),
      ),
    });
  } else {
    await discardCatalogStaging(succeeded);
    console.warn(
      '[orderCatalogSync] Carga incompleta — staging descartado, última carga válida preservada.',
      failedStepsOf(report),
    );
  }

  // Also written after an incomplete load, so the last report alone is no sign of a usable
  // catalog.
  companyText.write(REPORT_KEY, JSON.stringify(report));
  logReport(report, workers, network);
  await sendReport(report, { tenantId, vendedorId });
  return report;
}

/**
 * Another user's entries stay out, so that customers registered by a colleague on the same device
 * don't enter this user's catalog.
 */
const unsentInserts = async (userId: string) =>
  (await listDueMutations(true)).filter((entry) => entry.type === 'insert' && entry.userId === userId);

/**
 * Customers registered without signal, which the backend did not have yet when it was asked: replaced by its rows
 * they would be gone from the device, and be registered a second time.
 */
async function customersNotLoaded({ customers }: CatalogLoad, unsent: readonly QueuedMutation[]) {
  const rowsOf = (table: CatalogStep) =>
    unsent.filter((entry) => entry.table === table).map(({ data }) => data as CatalogRow & FetchedRow);
  const loaded = new Set(customers.map(({ id }) => id));
  const missing = new Map(
    rowsOf('clientes')
      .filter(({ id }) => !loaded.has(id))
      .map((row) => [String(row.id), row]),
  );
  // The device's own copy is the newer one: the customer may have got another code.
  for (const row of await readCatalogRows<CatalogRow & FetchedRow>('clientes', [...missing.keys()])) {
    missing.set(String(row.id), row);
  }
  // Links to customers that the backend did return are left out, as those need no rescue. `ativo`
  // is set here so that the link counts as active even if the queued insert doesn't name it.
  const links = rowsOf('clientes_vendedores')
    .filter(({ cliente_id }) => missing.has(String(cliente_id)))
    .map((link) => ({ ...link, ativo: true }));
  return { rows: [...missing.values()], links };
}

/**
 * Only for the log line; the number of parallel steps comes from the latency.
 */
function networkClass() {
  const { quality } = getConnectionState();
  return quality === 'good' ? 'good' : 'poor';
}

/** The customers' price tables, and the one for bonus lines. */
async function resolvePriceTables(load: CatalogLoad): Promise<void> {
  const ids = load.customers.map((customer) => customer.tabela_preco_id as string | null);
  try {
    ids.push(await withAttempts(() => bonusPriceTableId(load.tenantId)));
  } catch (error) {
    // Kept instead of thrown, so that the other steps still run; it comes to light as a failure of
    // the `precos_produto` step.
    load.priceTablesError = error;
    console.warn('[orderCatalogSync] Tabela de bonificação não resolvida:', errorMessageOf(error));
  }
  // Customers without a table drop out and shared tables stay once: a, null, a, b becomes a, b.
  load.priceTableIds = [...new Set(ids.filter((id): id is string => Boolean(id)))];
}

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms));

/**
 * Three tries in all, with waits of 400 and 800 ms between them. The error of the third goes to
 * the caller unchanged.
 */
async function withAttempts<T>(work: () => Promise<T>): Promise<T> {
  for (let attempt = 0; ; attempt += 1) {
    try {
      return await work();
    } catch (error) {
      if (attempt === ATTEMPTS - 1) throw error;
      await pause(FIRST_WAIT_MS * 2 ** attempt);
    }
  }
}

type StepsSoFar = { steps: SyncStepRecord[]; unchanged: Set<string>; answeredAt: Map<string, number> };

/**
 * A failed fetch or a failed write of the staged rows ends up in the record and not in a
 * rejection, so the steps after it still run.
 */
async function runStep(
  step: CatalogStep,
  load: CatalogLoad,
  { steps: done, unchanged, answeredAt }: StepsSoFar,
  onProgress: CatalogDownloadParams['onProgress'],
): Promise<void> {
  const total = CATALOG_STEPS.length;
  // Counts finished steps, so steps that start side by side report the same number.
  onProgress?.({ step, current: done.length, total });
  const startedAt = performance.now();
  const record: SyncStepRecord = { step, durationMs: 0, rows: 0, ok: true };
  try {
    const { rows, isOnDevice } = await readAs(load.userId, () =>
      withAttempts(() => fetchCatalogStep(step, load)),
    );
    // Noted before the rows are written, which may take a while: whatever changes in the backend
    // meanwhile is newer than this answer.
    const givenAt = Date.now();
    record.rows = rows.length;
    if (isOnDevice) unchanged.add(step);
    else await writeCatalogStaging(step, identifyRows(step, rows));
    // Reached only once the rows are staged, or known to be on the device already.
    answeredAt.set(step, givenAt);
  } catch (error) {
    record.ok = false;
    record.error = errorMessageOf(error);
    console.warn(`[orderCatalogSync] Falha em ${step}:`, error);
  }
  record.durationMs = Math.round(performance.now() - startedAt);
  done.push(record);
  onProgress?.({ step, current: done.length, total, durationMs: record.durationMs, rows: record.rows });
}

type FetchedRow = Record<string, unknown>;

/** The device files every row under an id; some of these tables have none of their own, or are read without it. */
function identifyRows(step: CatalogStep, rows: FetchedRow[]): CatalogRow[] {
  const ids: Partial<Record<CatalogStep, (row: FetchedRow, position: number) => unknown>> = {
    // A product in two price tables gives two rows, such as a:p and b:p; the product's id alone
    // would let one overwrite the other.
    precos_produto: (row) => `${row.tabela_preco_id}:${row.produto_id}`,
    // A row read without an id gets its place in the answer, cfg-0 for the first.
    empresa_configuracoes: (row, position) => row.id ?? `cfg-${position}`,
  };
  const makeId = ids[step];
  // Put into the row itself: copying hundreds of thousands of prices would double their memory.
  if (makeId) for (const [position, row] of rows.entries()) row.id = makeId(row, position);
  return rows as CatalogRow[];
}

function logReport({ totalMs, steps }: SyncReport, workers: number, network: string): void {
  const seconds = (totalMs / 1000).toFixed(1);
  console.info(
    `[orderCatalogSync] Concluído em ${seconds}s — ${steps.length} etapas (concorrência: ${workers}, rede: ${network}).`,
  );
  // Sorted in a copy, because `sort` works in place and the report still goes to the backend and
  // the caller in the order in which the steps ended.
  console.table(
    [...steps]
      .sort((a, b) => b.durationMs - a.durationMs)
      .map(({ step, durationMs, rows, ok, error }) => ({
        etapa: step,
        ms: durationMs,
        linhas: rows,
        status: ok ? 'ok' : `erro: ${(error ?? '').slice(0, 60)}`,
      })),
  );
}

async function sendReport(
  report: SyncReport,
  { tenantId, vendedorId }: Pick<CatalogDownloadParams, 'tenantId' | 'vendedorId'>,
): Promise<void> {
  try {
    await supabase.from('offline_sync_reports').insert({
      tenant_id: tenantId,
      vendedor_id: vendedorId,
      started_at: new Date(report.startedAt).toISOString(),
      finished_at: new Date(report.finishedAt).toISOString(),
      total_ms: report.totalMs,
      status: loadStatus(report),
      steps: report.steps,
      app_version: __BUILD_ID__,
      user_agent: globalThis.navigator?.userAgent?.slice(0, USER_AGENT_LENGTH) ?? null,
    });
  } catch (error) {
    // The catalog is settled by now, so an error thrown while sending costs only the report and
    // not the load.
    console.warn('[orderCatalogSync] Falha ao persistir relatório:', errorMessageOf(error));
  }
}
