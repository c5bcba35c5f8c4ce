import { supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { errorMessageOf, explainFailure } from '@/shared/errors';
import { groupBy } from '@/shared/groupBy';
import { refusedColumn } from '@/shared/refusedColumn';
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

/** Where nearly all rows are refused it is no matter of single ones, and each costs two requests. */
const MOST_SINGLED_OUT = 200;

export type BatchOutcome = { written: number; refused: string[]; error: unknown };

/** What the database says of the rows themselves, not of who writes them or of the line. */
const isAboutRows = (error: unknown) => /^2[23]/.test((error as { code?: string }).code ?? '');

/** Orders take the same goods in another sequence. Nothing of the batch is written then. */
const isDeadlock = (error: unknown) => (error as { code?: string }).code === '40P01';
const MOST_TRIES = 5;

/** So that an order cancelled later adds nothing to the file's figure. Answers the failure, if any. */
async function noteImportedStock(products: readonly { id: string }[]): Promise<unknown> {
  const note = supabase.rpc('note_imported_stock', { p_product_ids: products.map(({ id }) => id) });
  return (await settled(note, BATCH_WAIT_MS)).error;
}

/** Writes batches of one table. Codes that stand for other records are looked up as they are met, each once. */
export function csvBatchWriter(table: CsvTable) {
  const key = importKeyOf(table);
  const onConflict = key.length > 1 ? key.join() : `tenant_id,${key[0]}`;
  const references = (csvReferences[table] ?? []).map((reference) => ({
    ...reference,
    ids: new Map<string, string>(),
  }));

  let singledOut = 0;

  /** One bad row costs only itself: a refused batch is halved until the row stands alone. */
  async function write(rows: readonly CheckedRow[], outcome: BatchOutcome, tries = 1): Promise<void> {
    const { data, error: refusal } = await settled(
      supabase
        .from(table as 'produtos')
        .upsert(rows.map(({ values }) => values) as never, { onConflict })
        .select('id'),
      BATCH_WAIT_MS,
    );
    const error = data && 'estoque_disponivel' in rows[0]!.values ? await noteImportedStock(data) : refusal;
    if (!error) outcome.written += data?.length || rows.length;
    else if (isDeadlock(error) && tries < MOST_TRIES) await write(rows, outcome, tries + 1);
    else if (!isAboutRows(error) || singledOut >= MOST_SINGLED_OUT) outcome.error = error;
    else if (rows.length === 1) {
      singledOut += 1;
      const [{ line, values }] = rows as [CheckedRow];
      const column = refusedColumn(errorMessageOf(error), values, table);
      outcome.refused.push(
        `Linha ${line}: ${column ? `${column} "${values[column]}": ` : ''}${explainFailure(error)}`,
      );
    } else {
      const middle = rows.length >> 1;
      for (const half of [rows.slice(0, middle), rows.slice(middle)])
        if (!outcome.error) await write(half, outcome);
    }
  }

  return async (batch: readonly CheckedRow[]): Promise<BatchOutcome> => {
    const outcome: BatchOutcome = { written: 0, refused: [], error: null };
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
        outcome.refused.push(`Linha ${line}: não há "${given}" em ${tableLabel(target)}`);
        return [];
      });
    }
    // Sent together, a field that one of them lacks would be emptied in its record.
    const alike = groupBy(rows, ({ values }) => Object.keys(values).join());
    for (const some of alike.values()) if (!outcome.error) await write(some, outcome);
    return outcome;
  };
}
