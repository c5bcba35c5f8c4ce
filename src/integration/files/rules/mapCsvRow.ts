import { importedValue, truthOf } from '../../rules/importedValue';
import type { CsvColumnMapping } from './csvMapping';
import type { CsvTable } from './csvTables';

export type CsvValue = string | number | boolean | null;
export type CsvRow = Record<string, CsvValue>;

const csvNumericFields = new Set(
  `preco_base preco valor limite_credito saldo_devedor estoque_disponivel estoque_minimo desconto_maximo
  comissao_percentual percentual_ajuste parcelas dias_primeira_parcela intervalo_parcelas parcela total_parcelas`.split(
    /\s+/,
  ),
);

/** Points group thousands here, whatever stands behind them. */
function numberIn(cell: string): number | null {
  const value = Number.parseFloat(cell.replaceAll('.', '').replace(',', '.'));
  return Number.isFinite(value) ? value : null;
}

const GROUPED = /^[+-]?[1-9]\d{0,2}(\.\d{3})+(?![\d.])/;

/**
 * A number that would not arrive as it was meant: "12.5" becomes 125, and of "R$ 10" nothing is left. Null where all
 * is well.
 */
export function numberDoubt(field: string, cell: string): 'point' | 'unread' | null {
  if (cell === '' || !csvNumericFields.has(field)) return null;
  if (numberIn(cell) === null) return 'unread';
  return cell.includes('.') && !GROUPED.test(cell) ? 'point' : null;
}

function converted(table: CsvTable, field: string, cell: string): CsvValue {
  if (cell === '') return null;
  if (csvNumericFields.has(field)) return numberIn(cell);
  if (field === 'ativo') return truthOf(cell) ?? false;
  return importedValue(table, field, cell);
}

export type CsvField = { field: string; place: number };

/** Where each mapped field stands in the file; a column that the file lacks takes no part. */
export const fieldPlaces = (
  headers: readonly string[],
  mapping: readonly CsvColumnMapping[],
): readonly CsvField[] =>
  mapping
    .filter(({ csvColumn }) => csvColumn !== '')
    .map(({ csvColumn, targetField }) => ({ field: targetField, place: headers.indexOf(csvColumn) }))
    .filter(({ place }) => place >= 0);

export function mapCsvRow(table: CsvTable, cells: readonly string[], fields: readonly CsvField[]): CsvRow {
  const row: CsvRow = {};
  for (const { field, place } of fields) row[field] = converted(table, field, (cells[place] ?? '').trim());
  return row;
}
