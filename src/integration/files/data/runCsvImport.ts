import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { isNetworkErrorMessage } from '@/backend/network';
import { errorMessageOf, explainFailure } from '@/shared/errors';
import { formatNumber } from '@/shared/numbers';
import type { CheckedRow, CsvSummary } from '../rules/checkCsv';
import { importKeyOf } from '../rules/csvTables';
import { skippedLines } from '../rules/skippedLines';
import { csvBatchWriter, settled } from './writeCsvBatch';

const ROWS_PER_BATCH = 100;
/** What runs over the whole table at the end. */
const LONGEST_WAIT_MS = 120_000;

export type CsvImport = {
  checked: CsvSummary;
  rows: {
    batch: (at: number, size: number) => Promise<CheckedRow[]>;
    keys: () => Promise<string[]>;
  };
  skipInvalid: boolean;
  postSql: string;
  softDelete: boolean;
  tenantId: string | null;
};

export type CsvImportResult = {
  /** Rows written. */
  updated: number;
  errors: string[];
  /** Switched off, since the file lacks them. */
  deactivated: number;
  /** How many batches are through, where the connection was lost before the last one. */
  lostAfter: number | null;
};

/** Only the database gives a code. */
const isLostLine = (error: unknown) =>
  !(error as { code?: string }).code && isNetworkErrorMessage(errorMessageOf(error));

/** The explanation alone would not tell which of a hundred rows it was; the database names the value. */
function reasonOf(error: unknown): string {
  const [explained, told] = [explainFailure(error), errorMessageOf(error)];
  return explained === told || isLostLine(error) ? explained : `${explained} (${told})`;
}

const runSql = (sql_text: string) =>
  callFunction('post-import-sql', { sql_text }).then((data) => ({ data, error: null }));

/**
 * Writes what was checked, a hundred rows at a time. Each row meets the stored one by its key, so that nothing is
 * doubled by doing it again. Given the result of a run that lost its connection, it goes on from there.
 */
export async function runCsvImport(
  { checked, rows, skipInvalid, postSql, softDelete, tenantId }: CsvImport,
  onProgress: (done: number) => void = () => {},
  earlier?: CsvImportResult,
): Promise<CsvImportResult> {
  const { table, validCount, invalid } = checked;
  let updated = earlier?.updated ?? 0;
  const errors = earlier ? earlier.errors.slice(0, -1) : skippedLines(invalid, skipInvalid);
  if (!skipInvalid && invalid.length > 0) return { updated, errors, deactivated: 0, lostAfter: null };

  const writeBatch = csvBatchWriter(table);
  const batches = Math.ceil(validCount / ROWS_PER_BATCH);
  for (let at = earlier?.lostAfter ?? 0; at < batches; at++) {
    const { written, refused, error } = await writeBatch(await rows.batch(at, ROWS_PER_BATCH));
    if (error && isLostLine(error)) {
      errors.push(
        `Conexão perdida: ${formatNumber(updated)} de ${formatNumber(validCount)} registros estão gravados`,
      );
      return { updated, errors, deactivated: 0, lostAfter: at };
    }
    updated += written;
    errors.push(...refused);
    if (error) errors.push(`Lote ${at + 1}: ${reasonOf(error)}`);
    onProgress(Math.min((at + 1) * ROWS_PER_BATCH, validCount));
  }

  let deactivated = 0;
  if (updated > 0 && postSql.trim() !== '') {
    const { error } = await settled(runSql(postSql), LONGEST_WAIT_MS);
    if (error) errors.push(`Pós-SQL: ${reasonOf(error)}`);
  }
  const keys = updated > 0 ? await rows.keys() : [];
  const present = { p_table_name: table, p_key_column: importKeyOf(table)[0]!, p_imported_keys: keys };
  // A line without its key may be any of those that seem to be absent.
  const hasNameless = invalid.some(({ missing }) => missing.includes(present.p_key_column));
  if (softDelete && hasNameless)
    errors.push(`Nada foi desativado, pois há registros sem ${present.p_key_column}`);
  // Either call brings back what an earlier import switched off.
  if (softDelete && !hasNameless && tenantId && keys.length > 0) {
    const { data, error } = await settled(
      supabase.rpc('soft_delete_absent_records', { ...present, p_tenant_id: tenantId }),
      LONGEST_WAIT_MS,
    );
    if (error) errors.push(`Soft delete: ${reasonOf(error)}`);
    deactivated = data ?? 0;
  } else if (keys.length > 0) {
    const { error } = await settled(supabase.rpc('restore_present_records', present), LONGEST_WAIT_MS);
    if (error) errors.push(`Reativação: ${reasonOf(error)}`);
  }
  return { updated, errors, deactivated, lostAfter: null };
}
