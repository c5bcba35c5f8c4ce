/*
 * Reads what the portal sells and at which prices. The products and the price list of the customer
 * are fetched side by side and joined by product id, and portalProduct turns each row into what
 * the pages use. The same function serves the whole catalog and a cart that asks for just its own
 * ids.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { fetchWithin } from '@/shared/chunks';
import { brazilianToday } from '@/shared/validity';
import { type PortalProduct, type PortalRow, portalProduct } from '../rules/product';
import { fetchB2BCliente } from './cliente';

const COLUMNS =
  'id, codigo, nome, preco_base, unidade, estoque_disponivel, grupo_id, imagem_url, em_promocao, descricao_promocao, data_inicio_promocao, data_fim_promocao';

/**
 * Only active products that are visible in the portal are returned, so a requested id can be
 * missing from the answer. Offers come first, then names; the id settles equal names, so that the
 * order stays the same from one request to the next.
 */
const fetchRows = (ids: readonly string[] | null) =>
  fetchWithin(ids, async (part) => {
    const sold = supabase.from('portal_produtos').select(COLUMNS).eq('ativo', true).eq('visivel_b2b', true);
    return dataOrThrow(
      await (part ? sold.in('id', part) : sold)
        .order('em_promocao', { ascending: false, nullsFirst: false })
        .order('nome')
        .order('id'),
    ) as PortalRow[];
  });

const fetchPrices = (tableId: string, ids: readonly string[] | null) =>
  fetchWithin(ids, async (part) => {
    const ofTable = supabase.from('portal_precos').select('produto_id, preco').eq('tabela_preco_id', tableId);
    return dataOrThrow(await (part ? ofTable.in('produto_id', part) : ofTable).order('id')) as {
      produto_id: string;
      preco: number | null;
    }[];
  });

/**
 * What the portal sells, at this customer's prices of today; `null` asks for all of it. One answer: a product without
 * its price could be put into the cart at another one.
 */
export async function fetchPortalProducts(
  clienteId: string,
  ids: readonly string[] | null,
): Promise<PortalProduct[]> {
  // The price list is known only from the customer's row, so these two requests must follow each
  // other. A customer without a list gets an empty array here, not an error.
  const readPrices = async () => {
    const tableId = (await fetchB2BCliente(clienteId))?.tabela_preco_id;
    return tableId ? fetchPrices(tableId, ids) : [];
  };
  // If either side fails, the whole call fails, so products are never returned as if they merely
  // had no prices.
  const [rows, prices] = await Promise.all([fetchRows(ids), readPrices()]);
  const priceOf = new Map(prices.map(({ produto_id, preco }) => [produto_id, preco]));
  // The day is taken once, so that all rows are judged by the same date even around midnight.
  const today = brazilianToday();
  return rows.map((row) => portalProduct(row, priceOf, today));
}

export const useB2BProducts = (clienteId: string | null) =>
  useQuery({
    queryKey: ['b2b-produtos', clienteId],
    reads: ['produtos', 'precos_produto', 'clientes'],
    // The id can't be null here, since the query is enabled only with one. It is also part of the
    // key, which keeps the prices of one customer from being shown to another.
    queryFn: () => fetchPortalProducts(clienteId!, null),
    enabled: clienteId !== null,
  });

export const useB2BGroups = () =>
  useQuery({
    queryKey: ['b2b-categorias'],
    reads: ['grupos_produtos'],
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('grupos_produtos').select('id, nome').eq('ativo', true).order('nome').order('id'),
      ),
  });
