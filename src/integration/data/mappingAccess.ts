import { dataOrThrow, supabase } from '@/backend/client';
import { withLimit } from '../rules/limitedQuery';
import { columnsOfExternalQuery, listExternalColumns, listExternalTables } from './externalDb';
import { listPublicTables } from './tables';

/** Where the mapping dialog reads names from: the administrator's own company, or the one that an operator works on. */
export type MappingAccess = {
  /** Keeps the answers of several companies apart. */
  scope: string;
  localTables: () => Promise<string[]>;
  localColumns: (table: string) => Promise<string[]>;
  externalTables: () => Promise<string[]>;
  externalColumns: (table: string) => Promise<string[]>;
  /** The columns that a saved query gives. */
  queryColumns: (sql: string) => Promise<string[]>;
};

export const ownMappingAccess: MappingAccess = {
  scope: 'own',
  localTables: listPublicTables,
  localColumns: async (table) =>
    dataOrThrow(await supabase.rpc('get_table_columns', { p_table_name: table })).map(
      ({ column_name }) => column_name,
    ),
  externalTables: async () => (await listExternalTables()).map(({ table_name }) => table_name),
  externalColumns: async (table) => (await listExternalColumns(table)).map(({ column_name }) => column_name),
  queryColumns: (sql) => columnsOfExternalQuery(withLimit(sql, 1)),
};
