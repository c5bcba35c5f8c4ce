import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useIsAdmin } from './roles';

/** What the company lacks first on its way to its first sale; asked only for its administrators. */
export const useNextStep = () =>
  useQuery({
    queryKey: ['proximo-passo'],
    reads: ['get_proximo_passo'],
    enabled: useIsAdmin().data === true,
    queryFn: async () => dataOrThrow(await supabase.rpc('get_proximo_passo')),
  });
