/*
 * Reads which customers belong to which salesperson: the numbers for all of them from a database
 * function, and one salesperson's customers through the link table. Both queries name under
 * `reads` what their data comes from.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { VendedorId } from '@/shared/ids';
import { compareTexts } from '@/shared/text';
import type { ClienteRoteiro } from '../rules/plan';

/** The number of customers that each salesperson serves; who has none is missing. */
export const usePortfolioSizes = () =>
  useQuery({
    queryKey: ['clientes-count-by-vendedor'],
    reads: ['clientes_vendedores', 'contar_clientes_por_vendedor'],
    queryFn: async () =>
      dataOrThrow(await supabase.rpc('contar_clientes_por_vendedor')) as Record<VendedorId, number>,
  });

async function fetchVendedorClientes(vendedorId: VendedorId): Promise<ClienteRoteiro[]> {
  // `ativo` belongs to the link and not to the customer, whose own `status` is read but not
  // filtered.
  const links = dataOrThrow(
    await supabase
      .from('clientes_vendedores')
      .select(
        'clientes (id, codigo, razao_social, nome_fantasia, endereco, numero, bairro, cidade, uf, status, latitude, longitude, dias_atendimento, frequencia_atendimento, quinzena_inicio)',
      )
      .eq('vendedor_id', vendedorId)
      .eq('ativo', true)
      .order('id'),
  );
  // Links without a customer are dropped, and the map keeps one entry per id: links to A, A and B
  // give two customers.
  const byId = new Map(links.flatMap(({ clientes }) => (clientes ? [[clientes.id, clientes]] : [])));
  return [...byId.values()].sort((a, b) => compareTexts(a.razao_social, b.razao_social));
}

/** All customers of a portfolio, inactive ones included. */
export const useVendedorClientes = (vendedorId: VendedorId | null) =>
  useQuery({
    queryKey: ['roteirizacao-vendedor-clientes', vendedorId],
    reads: ['clientes', 'clientes_vendedores'],
    enabled: vendedorId !== null,
    // The cast holds because `enabled` keeps the query from starting with a null id.
    queryFn: () => fetchVendedorClientes(vendedorId as VendedorId),
  });
