/*
 * Runs inside the worker and answers the calls that the page posts to it. They build on each
 * other: `read` fills `parsed`, `check` fills `checked` from it, and `batch` and `keys` hand out
 * parts of that. All rows stay here between calls.
 */
import { errorMessageOf } from '@/shared/errors';
import { type CheckedCsv, checkCsv, summaryOf } from '../rules/checkCsv';
import type { CsvColumnMapping } from '../rules/csvMapping';
import type { CsvTable } from '../rules/csvTables';
import { type ParsedCsv, parseCsvText } from '../rules/parseCsv';

let parsed: ParsedCsv = { headers: [], rows: [], preview: [] };
let checked: CheckedCsv | null = null;

const deeds = {
  async read(file: File, encoding: string) {
    const bytes = await file.arrayBuffer().catch((error) => {
      throw new Error('Erro ao ler arquivo', { cause: error });
    });
    parsed = parseCsvText(new TextDecoder(encoding).decode(bytes));
    const { headers, preview, rows } = parsed;
    return { headers, preview, count: rows.length };
  },
  async check(mapping: readonly CsvColumnMapping[], table: CsvTable) {
    checked = checkCsv(parsed, mapping, table);
    return summaryOf(checked);
  },
  // `at` counts batches, not rows: with a size of 100, batch 2 is rows 200 to 299. Past the end,
  // or before any check, the answer is an empty list.
  batch: async (at: number, size: number) => checked?.valid.slice(at * size, (at + 1) * size) ?? [],
  keys: async () => checked?.keys ?? [],
};

export type CsvDeeds = typeof deeds;

self.onmessage = async ({ data: { id, deed, given } }) => {
  try {
    self.postMessage({ id, result: await deeds[deed as 'read'](...(given as [File, string])) });
  } catch (error) {
    // The failure goes back as text under the same `id`, by which the page finds the promise to
    // reject.
    self.postMessage({ id, error: errorMessageOf(error) });
  }
};
