import { dataOrThrow } from '@/backend/answers';
import { supabase } from '@/backend/client';
import { queryOptions } from '@/backend/queries';

/** The company's tables that imports may fill and look codes up in. Their columns: `tableColumnsQuery`. */
export const publicTablesQuery = queryOptions({
  queryKey: ['public-tables'],
  reads: [],
  queryFn: async (): Promise<string[]> =>
    dataOrThrow(await supabase.rpc('list_public_tables')).map(({ table_name }) => table_name),
});
