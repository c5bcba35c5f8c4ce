/*
 * Reads the record of one salesperson by id, under a cache key of its own for each id.
 */
import { type Vendedor, vendedorColumns } from '@/access/data/vendedores';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { VendedorId } from '@/shared/ids';

export const useVendedorDetail = (id: VendedorId) =>
  useQuery({
    queryKey: ['vendedor-detail', id],
    reads: ['vendedores'],
    // With maybeSingle an id without a row is no error, hence the null in the type.
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('vendedores').select(vendedorColumns).eq('id', id).maybeSingle(),
      ) as unknown as Vendedor | null,
  });
