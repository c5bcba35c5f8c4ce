import { supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { groupBy } from '@/shared/groupBy';
import { isUuid } from '../../rules/mapping';
import { tableLabel } from '../../rules/tables';
import type { CheckedRow } from '../rules/checkCsv';
import { type CsvTable, importKeyOf } from '../rules/csvTables';
import { csvReferences, rowToWrite } from '../rules/rowToWrite';

/** A batch of wide rows over a weak line; the usual wait would break it off. */
const BATCH_WAIT_MS = 30_000;

/** The client answers some failures and throws others. */
export async function settled<Data>(
  request: PromiseLike<{ data: Data; error: unknown }>,
  waitMs: number,
): Promise<{ data: Data | null; error: unknown }> {
  try {
    return await withNetworkTimeout(request, waitMs);
  } catch (error) {
    return { data: null, error };
  }
}

export type BatchOutcome = { written: number; unknown: string[]; error: unknown };

/** Writes batches of one table. Codes that stand for other records are looked up as they are met, each once. */
export function csvBatchWriter(table: CsvTable) {
  const key = importKeyOf(table);
  const onConflict = key.length > 1 ? key.join() : `tenant_id,${key[0]}`;
  const references = (csvReferences[table] ?? []).map((reference) => ({
    ...reference,
    ids: new Map<string, string>(),
  }));

  return async (batch: readonly CheckedRow[]): Promise<BatchOutcome> => {
    const outcome: BatchOutcome = { written: 0, unknown: [], error: null };
    let rows = batch.map(({ line, values }) => ({ line, values: rowToWrite(values) }));
    for (const { field, target, ids } of references) {
      const codes = new Set(rows.map(({ values }) => String(values[field])));
      const unseen = [...codes].filter((code) => !isUuid(code) && !ids.has(code));
      if (unseen.length > 0) {
        const { data, error } = await settled(
          supabase
            .from(target as 'produtos')
            .select('id, codigo')
            .in('codigo', unseen),
          BATCH_WAIT_MS,
        );
        if (error) return { ...outcome, error };
        for (const { id, codigo } of data ?? []) ids.set(codigo, id);
      }
      rows = rows.flatMap(({ line, values }) => {
        const given = String(values[field]);
        const id = isUuid(given) ? given : ids.get(given);
        if (id) return [{ line, values: { ...values, [field]: id } }];
        outcome.unknown.push(`Linha ${line}: não há "${given}" em ${tableLabel(target)}`);
        return [];
      });
    }
    // Sent together, a field that one of them lacks would be emptied in its record.
    const alike = groupBy(
      rows.map(({ values }) => values),
      (values) => Object.keys(values).join(),
    );
    for (const some of alike.values()) {
      const { data, error } = await settled(
        supabase
          .from(table as 'produtos')
          .upsert(some as never, { onConflict })
          .select('id'),
        BATCH_WAIT_MS,
      );
      if (error) return { ...outcome, error };
      outcome.written += data?.length || some.length;
    }
    return outcome;
  };
}
