import { importedDate } from '../../rules/importedValue';
import type { CsvTable } from './csvTables';
import type { CsvRow } from './mapCsvRow';

/** Every record has one: an empty cell leaves the stored one, and gives a new record the usual one. */
const ALWAYS_SET = new Set(['ativo', 'status']);

export const rowToWrite = (values: CsvRow): CsvRow =>
  Object.fromEntries(
    Object.entries(values)
      .filter(([field, value]) => value !== null || !ALWAYS_SET.has(field))
      .map(([field, value]) => [
        field,
        field.startsWith('data_') && typeof value === 'string' ? importedDate(value) : value,
      ]),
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
