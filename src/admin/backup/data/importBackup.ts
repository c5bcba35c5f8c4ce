import { rowsOf } from '@/backend/rowWrites';
import { chunksOf } from '@/shared/chunks';
import { hasLostLetters } from '@/shared/decodeText';
import { explainFailure } from '@/shared/errors';
import {
  allBackupParts,
  type BackupEntries,
  type BackupPart,
  companionOf,
  entryName,
  progressOf,
  rowOf,
  writingOrder,
} from '../rules/backupFile';

export type ImportTally = { total: number; imported: number; errors: string[] };
export type ImportTallies = Record<BackupPart, ImportTally>;
type Row = Record<string, unknown>;

const ROWS_PER_REQUEST = 100;
/** Only where a batch was refused and each of its rows is tried for itself. */
const ROWS_AT_ONCE = 8;
/** Faults that lie in a row, told by the database; anything else would meet every row alike. */
const FAULT_OF_A_ROW = /^(21|22|23|42501|P0001)/;

const upsert = async (part: BackupPart, rows: Row[]) =>
  (await rowsOf(part).upsert(rows as never, { onConflict: 'id' })).error;

/** Rows with the same fields: sent together, a field that one of them lacks would be emptied in its record. */
function alikeRows<Given extends { row: Row }>(given: readonly Given[]): Given[][] {
  const groups = new Map<string, Given[]>();
  for (const one of given) {
    const key = Object.keys(one.row).join();
    const group = groups.get(key);
    if (group) group.push(one);
    else groups.set(key, [one]);
  }
  return [...groups.values()];
}

async function writeBatch(part: BackupPart, entries: unknown[], number: number, tally: ImportTally) {
  const first = (number - 1) * ROWS_PER_REQUEST;
  const given = entries.flatMap((entry, place) => {
    const row = rowOf(part, entry);
    const name = entryName(entry, first + place);
    if (row && hasLostLetters(row)) {
      tally.errors.push(`${name}: letras perdidas no arquivo ("\uFFFD")`);
      return [];
    }
    if (row) return [{ row, name }];
    // With an id made here the next import would double the record.
    tally.errors.push(`${name}: registro sem id`);
    return [];
  });
  for (const group of alikeRows(given)) {
    const error = await upsert(
      part,
      group.map(({ row }) => row),
    );
    if (!error) {
      tally.imported += group.length;
    } else if (!FAULT_OF_A_ROW.test(error.code ?? '')) {
      tally.errors.push(`Batch ${number}: ${explainFailure(error)}`);
    } else {
      for (const some of chunksOf(group, ROWS_AT_ONCE)) {
        const refusals = await Promise.all(some.map(({ row }) => upsert(part, [row])));
        refusals.forEach((refusal, index) => {
          if (refusal) tally.errors.push(`${some[index]!.name}: ${explainFailure(refusal)}`);
          else tally.imported += 1;
        });
      }
    }
  }
}

type Run = {
  entries: BackupEntries;
  chosen: readonly BackupPart[];
  onProgress: (percent: number, part: BackupPart) => void;
};

/** Everything by its own id, so that a second run of the same file finds its records and doubles none. */
export async function importBackup({ entries, chosen, onProgress }: Run): Promise<ImportTallies> {
  const tallies = Object.fromEntries(
    allBackupParts.map((part) => [part, { total: 0, imported: 0, errors: [] }]),
  ) as unknown as ImportTallies;
  const steps = writingOrder.filter((kind) => chosen.includes(kind) && entries[kind].length > 0);
  for (const [step, kind] of steps.entries()) {
    const companion = companionOf(kind);
    const parts = companion ? [kind, companion] : [kind];
    for (const [place, part] of parts.entries()) {
      const tally = tallies[part];
      tally.total = entries[part].length;
      const batches = chunksOf(entries[part], ROWS_PER_REQUEST);
      for (const [index, batch] of batches.entries()) {
        const tell = (done: number) =>
          onProgress(progressOf(step, steps.length, place / parts.length, 1 / parts.length, done), part);
        if (index === 0) tell(0);
        await writeBatch(part, batch, index + 1, tally);
        tell((index + 1) / batches.length);
      }
    }
  }
  return tallies;
}
