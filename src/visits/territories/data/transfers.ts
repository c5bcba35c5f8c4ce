import { useQueryClient } from '@tanstack/react-query';
import { fetchSellerScope, useSellerReader } from '@/access/data/sellerScope';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import type { Cliente } from '@/customers/portfolio/rules/customer';
import type { VendedorId } from '@/shared/ids';
import type { Destination } from '../rules/movements';

export type PortfolioLink = { cliente_id: string; vendedor_id: VendedorId };

const LINKS_KEY = ['clientes-vendedores-stats'];

/** Every active link of every portfolio. */
export const usePortfolioLinks = () =>
  useQuery({
    queryKey: LINKS_KEY,
    reads: ['clientes_vendedores'],
    queryFn: (): Promise<PortfolioLink[]> =>
      fetchAllPages(
        (from, to) =>
          supabase
            .from('clientes_vendedores')
            .select('cliente_id, vendedor_id')
            .eq('ativo', true)
            .order('id')
            .range(from, to),
        { parallel: true },
      ),
    meta: { keptOnDevice: false },
  });

/** Between whom the user may move customers: null is everybody. */
export function useTransferScope() {
  const { isKnown, reader, key, orFailure } = useSellerReader();
  const scope = useQuery({
    queryKey: ['rezoneamento-equipe', ...key],
    reads: ['vendedores', 'hierarquia_comercial'],
    queryFn: () => fetchSellerScope(reader),
    enabled: isKnown,
  });
  return orFailure(scope);
}

/** All at once or not at all: after a failure the same movements can be written again. */
export function useTransferClientes() {
  const queryClient = useQueryClient();

  /** Thousands of rows take a while to come back; what was moved shows at once, and the next move starts from it. */
  function showMoved(destinations: readonly Destination[]) {
    const moved = new Map(destinations.map((one) => [one.cliente_id, one]));
    queryClient.setQueryData<PortfolioLink[]>(
      LINKS_KEY,
      (links) =>
        links && [
          ...links.filter(({ cliente_id }) => !moved.has(cliente_id)),
          ...destinations.flatMap(({ cliente_id, vinculos }) =>
            vinculos.map((vendedor_id) => ({ cliente_id, vendedor_id })),
          ),
        ],
    );
    queryClient.setQueryData<Cliente[]>(['clientes', ''], (clientes) =>
      clientes?.map((cliente) => {
        const service = moved.get(cliente.id);
        return service ? { ...cliente, vendedor_id: service.vendedor_id } : cliente;
      }),
    );
  }

  return useWrite({
    write: async (destinations: readonly Destination[]) => {
      dataOrThrow(await supabase.rpc('transferir_clientes', { p_destinos: destinations as never }));
      showMoved(destinations);
    },
    failure: null,
    changes: ['transferir_clientes'],
  });
}
