import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { chunksOf, IDS_PER_REQUEST } from '@/shared/chunks';

export type FlexProductFilter = { produtoId?: string; linhaId?: string; grupoId?: string };

/** The order lines of the products asked for; `null` when no product is asked for. */
export async function resolveFlexItemIds(
  tenantId: string,
  { produtoId, linhaId, grupoId }: FlexProductFilter,
): Promise<string[] | null> {
  if (!produtoId && !linhaId && !grupoId) return null;
  const products = await fetchAllPages<{ id: string }>((first, last) => {
    let rows = supabase.from('produtos').select('id').eq('tenant_id', tenantId);
    if (produtoId) rows = rows.eq('id', produtoId);
    if (linhaId) rows = rows.eq('linha_produto_id', linhaId);
    if (grupoId) rows = rows.eq('grupo_id', grupoId);
    return rows.order('id').range(first, last);
  });
  const itemIds: string[] = [];
  for (const chunk of chunksOf(products, IDS_PER_REQUEST)) {
    const ids = chunk.map((product) => product.id);
    const items = dataOrThrow(
      await supabase.from('itens_pedido').select('id').in('produto_id', ids).order('id'),
    );
    for (const item of items) itemIds.push(item.id);
  }
  return itemIds;
}

/** Runs a read once, or once for each part of a long list of order lines; nothing left out. */
export async function fetchForItems<Row>(
  itemIds: string[] | null,
  read: (ids: string[] | null) => Promise<Row[]>,
): Promise<Row[]> {
  if (!itemIds) return read(null);
  const rows: Row[] = [];
  for (const ids of chunksOf(itemIds, IDS_PER_REQUEST)) rows.push(...(await read(ids)));
  return rows;
}
