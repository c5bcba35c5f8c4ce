/*
 * Holds the vocabulary and rules for queue jobs and sync runs, as pure functions without access to
 * the backend. Jobs and runs use different words for status and source type, so each has its own
 * label table, and queueSourceType translates from run to job.
 */
import type { Row } from '@/backend/types';

export type SyncJob = Row<'sync_queue'>;
export type SyncRun = Row<'sync_logs'>;

export const jobStatuses = {
  pending: { label: 'Na fila', color: 'yellow' },
  processing: { label: 'Processando', color: 'blue' },
  completed: { label: 'Concluído', color: 'green' },
  failed: { label: 'Falhou', color: 'red' },
} as const;
export type JobStatus = keyof typeof jobStatuses;

/**
 * Object.hasOwn ignores inherited names, so a status such as 'toString' falls back to 'pending'
 * too.
 */
export const jobStatusOf = (status: string): JobStatus =>
  Object.hasOwn(jobStatuses, status) ? (status as JobStatus) : 'pending';

const jobSources: Record<string, string> = { api: 'API', db: 'Banco', csv: 'CSV', webhook: 'Webhook' };
export const jobSourceLabel = (type: string) => jobSources[type] ?? type;

const runSources: Record<string, string> = {
  database: 'Banco de Dados',
  csv: 'Arquivo CSV',
  api: 'API REST',
};
export const runSourceLabel = (type: string) => runSources[type] ?? type;

/** The queue has another word for the same kind of source. */
export const queueSourceType = (runType: string) => (runType === 'database' ? 'db' : runType);

/**
 * Statuses that prove a run has ended. Adding 'running' would let one unfinished run hide another.
 */
const FINISHED = ['success', 'error', 'failed'];

type Sourced = Pick<SyncRun, 'id' | 'source_id' | 'source_name' | 'target_table' | 'status' | 'started_at'>;

/**
 * Ids decide only if both runs have one. If either lacks it, name and target table must both
 * agree: a run with null and one with 's' still match as 'ERP' on 'clientes'.
 */
const isSameSource = (a: Sourced, b: Sourced) =>
  a.source_id && b.source_id
    ? a.source_id === b.source_id
    : a.source_name === b.source_name && a.target_table === b.target_table;

/** A run that broke off stays marked as running: a later one of its source that has ended tells so. */
export const withoutStaleRuns = <Run extends Sourced>(runs: readonly Run[]): Run[] =>
  runs.filter(
    (run) =>
      run.status !== 'running' ||
      !runs.some(
        (other) =>
          other.id !== run.id &&
          FINISHED.includes(other.status) &&
          isSameSource(run, other) &&
          Date.parse(other.started_at) >= Date.parse(run.started_at),
      ),
  );

/**
 * From 10:00:00 to 10:01:30.400 is 90.4 seconds and gives "90s"; minutes aren't split off. Null
 * leaves the wording for an unfinished span to the caller.
 */
export function secondsBetween(started: string | null, finished: string | null): string | null {
  if (!started || !finished) return null;
  return `${Math.round((Date.parse(finished) - Date.parse(started)) / 1000)}s`;
}

/** One text for each fault; none where there is nothing to tell. */
export function errorTexts(details: unknown): string[] {
  if (details === null || details === undefined || details === '') return [];
  // Strings pass unchanged, without the quotes JSON would add; other values become indented JSON.
  // Thus ['a', { code: 1 }] gives two texts, and an empty array gives none.
  const textOf = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value, null, 2));
  return Array.isArray(details) ? details.map(textOf) : [textOf(details)];
}
