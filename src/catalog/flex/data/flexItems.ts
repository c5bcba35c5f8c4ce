/*
 * Turns a filter by product, line or group into the ids of the order lines concerned, in two
 * steps: first the tenant's matching products, then the order lines that hold them.
 */
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { fetchInChunks } from '@/shared/chunks';

export type FlexProductFilter = { produtoId?: string; linhaId?: string; grupoId?: string };

/** The order lines of the products asked for; `null` when no product is asked for. */
export async function resolveFlexItemIds(
  tenantId: string,
  { produtoId, linhaId, grupoId }: FlexProductFilter,
): Promise<string[] | null> {
  // `null` and an empty array differ: the first means no restriction, the second that nothing
  // matches.
  if (!produtoId && !linhaId && !grupoId) return null;
  const products = await fetchAllPages<{ id: string }>((first, last) => {
    let rows = supabase.from('produtos').select('id').eq('tenant_id', tenantId);
    // Filters add up: a product outside the given group gives no rows.
    if (produtoId) rows = rows.eq('id', produtoId);
    if (linhaId) rows = rows.eq('linha_produto_id', linhaId);
    if (grupoId) rows = rows.eq('grupo_id', grupoId);
    return rows.order('id').range(first, last);
  });
  // The ids are asked for in chunks because they travel in the request's address, and each chunk
  // is read page by page. The tenant restriction comes from the products found above.
  const items = await fetchInChunks(
    products.map((product) => product.id),
    (ids) =>
      fetchAllPages((first, last) =>
        supabase.from('itens_pedido').select('id').in('produto_id', ids).order('id').range(first, last),
      ),
  );
  return items.map((item) => item.id);
}
