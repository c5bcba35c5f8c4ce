/*
 * Pairs the fields of a table with CSV columns, by comparing names or from a saved mapping. Both
 * ways return one entry per field in the table's own order, with an empty csvColumn where nothing
 * was found; the last function tells which required fields are still without a column.
 */
import { type CsvTable, csvRequiredFields, csvTableFields } from './csvTables';

/** Without a `csvColumn` the field is not mapped. */
export type CsvColumnMapping = { csvColumn: string; targetField: string };

const compared = (name: string) => name.toLowerCase().replace(/[_\s-]/g, '');

export function mapAutomatically(table: CsvTable, headers: readonly string[]): CsvColumnMapping[] {
  // A header without a name must go: every field name includes the empty string, so it could be
  // taken as a partial match.
  const known = headers
    .map((header) => ({ header, name: compared(header) }))
    .filter(({ name }) => name !== '');
  return csvTableFields[table].map((targetField) => {
    const field = compared(targetField);
    // A price would else be taken from the column of its table, whose name holds the same word.
    const found =
      known.find(({ name }) => name === field) ??
      known.find(({ name }) => name.includes(field) || field.includes(name));
    return { csvColumn: found?.header ?? '', targetField };
  });
}

export const mappingFromTemplate = (
  table: CsvTable,
  saved: readonly CsvColumnMapping[],
): CsvColumnMapping[] =>
  csvTableFields[table].map((targetField) => ({
    csvColumn: saved.find((entry) => entry.targetField === targetField)?.csvColumn ?? '',
    targetField,
  }));

export const unmappedRequired = (table: CsvTable, mapping: readonly CsvColumnMapping[]): string[] =>
  csvRequiredFields[table].filter(
    (field) => !mapping.some(({ targetField, csvColumn }) => targetField === field && csvColumn !== ''),
  );
