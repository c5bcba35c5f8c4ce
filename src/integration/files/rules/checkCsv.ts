import type { CsvColumnMapping } from './csvMapping';
import { type CsvTable, csvRequiredFields, importKeyOf } from './csvTables';
import { type CsvRow, fieldPlaces, mapCsvRow, numberDoubt } from './mapCsvRow';
import type { ParsedCsv } from './parseCsv';

/** `line` counts as in a file without blank lines, its header being the first. */
export type CheckedRow = { line: number; values: CsvRow };
export type InvalidRow = { line: number; missing: string[] };
export type DoubtfulNumbers = {
  field: string;
  kind: 'point' | 'unread';
  count: number;
  /** The first of them. */
  line: number;
  cell: string;
  value: CsvRow[string];
};

export type CheckedCsv = {
  table: CsvTable;
  valid: CheckedRow[];
  invalid: InvalidRow[];
  /** Keys of all rows that have one: what stands in the file is not absent, however wrong its row may be. */
  keys: string[];
  doubts: DoubtfulNumbers[];
  /** Rows that a later one with the same key takes the place of. */
  repeated: number;
};

export const isMissing = (value: CsvRow[string] | undefined) =>
  value === undefined || value === null || value === '';

export function checkCsv(
  { headers, rows }: Pick<ParsedCsv, 'headers' | 'rows'>,
  mapping: readonly CsvColumnMapping[],
  table: CsvTable,
): CheckedCsv {
  const fields = fieldPlaces(headers, mapping);
  const required = csvRequiredFields[table];
  const key = importKeyOf(table);
  // The database refuses a whole batch that names one row twice.
  const valid = new Map<string, CheckedRow>();
  const invalid: InvalidRow[] = [];
  const keys = new Set<string>();
  const doubts = new Map<string, DoubtfulNumbers>();
  for (const [index, cells] of rows.entries()) {
    const line = index + 2;
    const values = mapCsvRow(table, cells, fields);
    for (const { field, place } of fields) {
      const cell = cells[place] ?? '';
      const kind = numberDoubt(field, cell);
      if (!kind) continue;
      const doubt = doubts.get(`${field} ${kind}`) ?? {
        field,
        kind,
        count: 0,
        line,
        cell,
        value: values[field]!,
      };
      doubts.set(`${field} ${kind}`, { ...doubt, count: doubt.count + 1 });
    }
    const own = key.map((field) => values[field] ?? '').join(' ');
    if (key.length === 1 && own !== '') keys.add(own);
    const missing = required.filter((field) => isMissing(values[field]));
    if (missing.length > 0) invalid.push({ line, missing });
    else {
      valid.delete(own);
      valid.set(own, { line, values });
    }
  }
  return {
    table,
    valid: [...valid.values()],
    invalid,
    keys: [...keys],
    doubts: [...doubts.values()],
    repeated: rows.length - invalid.length - valid.size,
  };
}

/** What a screen needs of it. The rows themselves stay where they were read until they are written. */
export type CsvSummary = Omit<CheckedCsv, 'valid' | 'keys'> & { validCount: number };

export const summaryOf = ({ valid, keys: _, ...rest }: CheckedCsv): CsvSummary => ({
  ...rest,
  validCount: valid.length,
});
