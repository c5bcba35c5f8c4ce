import { dataOrNone, dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { VendedorId } from '@/shared/ids';

/** The salespeople among whom an administrator chooses. */
export const useVendedoresAtivosPedido = (enabled: boolean) =>
  useQuery({
    queryKey: ['vendedores-ativos-pedido'],
    reads: ['vendedores'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vendedores')
          .select('id, codigo, nome')
          .eq('ativo', true)
          .order('nome')
          .order('id'),
      ),
    enabled,
    staleTime: 5 * 60_000,
  });

/** Who looks after a customer whose row on the form names nobody. A failed look-up finds nobody either. */
export async function findCustomerSeller(customerId: string): Promise<VendedorId | null> {
  const customer = dataOrNone(
    await supabase.from('clientes').select('vendedor_id').eq('id', customerId).maybeSingle(),
  );
  if (customer?.vendedor_id) return customer.vendedor_id;
  const link = dataOrNone(
    await supabase
      .from('clientes_vendedores')
      .select('vendedor_id')
      .eq('cliente_id', customerId)
      .eq('ativo', true)
      .order('data_vinculo', { ascending: false })
      .limit(1)
      .maybeSingle(),
  );
  return link?.vendedor_id ?? null;
}
