import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions } from '@/backend/queries';

export const listPublicTables = async (): Promise<string[]> =>
  dataOrThrow(await supabase.rpc('list_public_tables')).map(({ table_name }) => table_name);

/** The company's tables that imports may fill and look codes up in. Their columns: `tableColumnsQuery`. */
export const publicTablesQuery = queryOptions({
  queryKey: ['public-tables'],
  reads: ['list_public_tables'],
  queryFn: listPublicTables,
});
