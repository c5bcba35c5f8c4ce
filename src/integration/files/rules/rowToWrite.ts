import { parseDay } from '@/shared/dates';
import type { CsvTable } from './csvTables';
import type { CsvRow } from './mapCsvRow';

/** Every record has one: an empty cell leaves the stored one, and gives a new record the usual one. */
const ALWAYS_SET = new Set(['ativo', 'status']);

/** The database would read 05/03 as the third of May. */
const asDay = (value: CsvRow[string]) =>
  typeof value === 'string' && /^\d{1,2}[/.-]\d{1,2}[/.-]\d{2,4}$/.test(value)
    ? (parseDay(value) ?? value)
    : value;

export const rowToWrite = (values: CsvRow): CsvRow =>
  Object.fromEntries(
    Object.entries(values)
      .filter(([field, value]) => value !== null || !ALWAYS_SET.has(field))
      .map(([field, value]) => [field, field.startsWith('data_') ? asDay(value) : value]),
  );

type Reference = { field: string; target: CsvTable };

/** Columns that hold another record's id. People know its code. */
export const csvReferences: Partial<Record<CsvTable, readonly Reference[]>> = {
  precos_produto: [
    { field: 'produto_id', target: 'produtos' },
    { field: 'tabela_preco_id', target: 'tabelas_preco' },
  ],
  boletos: [{ field: 'cliente_id', target: 'clientes' }],
};
