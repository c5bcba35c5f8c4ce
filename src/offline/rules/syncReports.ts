/*
 * Turns the step records of sync loads into what a report can show: short durations and ages,
 * averages by step, and a label for the seller. Nothing here changes its input, and only
 * formatElapsed reads the clock, when no time is given.
 */
import { formatAge } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import type { SyncStepRecord } from './catalogLoad';

export const formatDurationMs = (ms: number) => (ms < 1000 ? `${ms}ms` : `${(ms / 1000).toFixed(1)}s`);

export const formatElapsed = (at: number, now = Date.now()) => formatAge(at, new Date(now));

export type StepAverage = { step: string; avgMs: number; avgRows: number; runs: number; errors: number };

/** Slowest first. */
export function aggregateSyncSteps(reports: { steps?: SyncStepRecord[] | null }[]): StepAverage[] {
  const sums = new Map<string, { ms: number; rows: number; runs: number; errors: number }>();
  for (const { step, durationMs, rows, ok } of reports.flatMap((report) => report.steps ?? [])) {
    const sum = sums.get(step) ?? { ms: 0, rows: 0, runs: 0, errors: 0 };
    // A missing duration or row count adds 0 while the run still counts, so it lowers the average.
    sum.ms += durationMs ?? 0;
    sum.rows += rows ?? 0;
    sum.runs += 1;
    // Only an explicit false is an error; a record without a result counts as a plain run.
    if (ok === false) sum.errors += 1;
    sums.set(step, sum);
  }
  return [...sums]
    .map(([step, { ms, rows, runs, errors }]) => ({
      step,
      avgMs: Math.round(ms / runs),
      avgRows: Math.round(rows / runs),
      runs,
      errors,
    }))
    .sort((a, b) => b.avgMs - a.avgMs);
}

/**
 * Sorts a copy, because sort would reorder the caller's array.
 */
export const slowestFirst = (steps: SyncStepRecord[]) =>
  [...steps].sort((a, b) => (b.durationMs ?? 0) - (a.durationMs ?? 0));

export type ReportSeller = {
  vendedor_id: VendedorId | null;
  vendedor_nome: string | null;
  vendedor_codigo_resolvido: string | null;
};

export function sellerLabel(report: ReportSeller, idLength?: number): string {
  const { vendedor_codigo_resolvido: code, vendedor_nome: name, vendedor_id: id } = report;
  if (code) return `${code} — ${name ?? ''}`;
  return name || id?.slice(0, idLength) || '—';
}
