/*
 * Reads and writes the prices that products have in one price table. Reading goes to the server,
 * or to the rows kept on the device when offline, and gives the same shape either way: each price
 * with its product. The query and the update share the key from `keyOf`, through which a saved row
 * is put into the loaded list before it is fetched again.
 */
import { useQueryClient } from '@tanstack/react-query';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { isOfflineNow } from '@/offline/connection/monitor';
import { readCatalogRowsStartingWith, readCatalogTable } from '@/offline/store/catalogRows';
import type { Product } from '../../products/rules/product';
import type { TablePrice } from '../rules/tablePrice';

type PricedProduct = Pick<
  Product,
  'id' | 'codigo' | 'nome' | 'preco_base' | 'margem' | 'tolerancia_abaixo' | 'tolerancia_acima'
>;

export type ProductPrice = TablePrice & {
  id: string;
  tabela_preco_id: string;
  /**
   * Null where the price's product was not found, so readers have to allow for a price without
   * one.
   */
  produto: PricedProduct | null;
};

export async function fetchProductPrices(tableId: string): Promise<ProductPrice[]> {
  // Not where the line is merely slow: changes need the rows' ids, which the device lacks.
  if (isOfflineNow()) {
    // The device keeps prices and products apart. Price keys begin with the table's id and a
    // colon, so the prefix picks the rows of this table alone.
    const [prices, products] = await Promise.all([
      readCatalogRowsStartingWith<ProductPrice>('precos_produto', `${tableId}:`),
      readCatalogTable<PricedProduct>('produtos'),
    ]);
    // Joins by a map instead of searching the products once for each price, which would grow with
    // both lists.
    const productOf = new Map(products.map((product) => [product.id, product]));
    return prices.map((price) => ({ ...price, produto: productOf.get(price.produto_id) ?? null }));
  }
  // Pages are fetched in parallel, so each needs the same fixed order, or rows could be repeated
  // or left out between them. `produto_id` gives it, as a table has one row per product.
  return fetchAllPages<ProductPrice>(
    async (first, last) =>
      await supabase
        .from('precos_produto')
        .select(
          '*, produto:produtos(id, codigo, nome, preco_base, margem, tolerancia_abaixo, tolerancia_acima)',
        )
        .eq('tabela_preco_id', tableId)
        .order('produto_id')
        .range(first, last),
    { parallel: true },
  );
}

/**
 * The table's id is part of the key, so each table has its own cached list.
 */
const keyOf = (tableId: string | undefined) => ['precos-produto', tableId];

export const usePrecosProdutoAdmin = (tableId: string | undefined) =>
  useQuery({
    queryKey: keyOf(tableId),
    meta: { keptOnDevice: false },
    reads: ['precos_produto', 'produtos'],
    // `enabled` already holds the query back without a table; the check here also narrows the type
    // and gives an empty list.
    queryFn: () => (tableId ? fetchProductPrices(tableId) : []),
    enabled: !!tableId,
  });

type Percentages = Partial<Pick<TablePrice, 'margem' | 'tolerancia_abaixo' | 'tolerancia_acima'>>;
type InTable = { tabela_preco_id: string };

export const useCreatePrecoProduto = () =>
  useWrite({
    // The caller supplies the id of the new row along with its fields.
    write: (fields: InTable & Percentages & { id: string; produto_id: string; preco: number }) =>
      insertRow('precos_produto', fields as Insert<'precos_produto'> & { id: string }),
    success: 'Preço adicionado com sucesso!',
    failure: 'Erro ao adicionar preço',
    changes: ['precos_produto'],
  });

export function useUpdatePrecoProduto() {
  const client = useQueryClient();
  return useWrite({
    // `id` and `tabela_preco_id` are taken out of the fields: the first picks the row and the
    // second the cached list, and neither is sent as a change.
    write: async ({
      id,
      tabela_preco_id,
      ...fields
    }: InTable & Percentages & { id: string; preco?: number | null }) => {
      // The saved columns are laid over the cached row, which keeps its joined product. With no
      // list cached, `prices` is undefined and stays so.
      const saved = await updateRow('precos_produto', id, fields as Update<'precos_produto'>);
      // A long list takes its time to come anew; until then the old price would pass for the stored one.
      client.setQueryData<ProductPrice[]>(keyOf(tabela_preco_id), (prices) =>
        prices?.map((price) => (price.id === id ? { ...price, ...saved } : price)),
      );
      return tabela_preco_id;
    },
    success: 'Preço atualizado com sucesso!',
    failure: 'Erro ao atualizar preço',
    changes: ['precos_produto'],
  });
}

export const useDeletePrecoProduto = () =>
  useWrite({
    // The id alone picks the row; the table's id is accepted but not used.
    write: ({ id }: InTable & { id: string }) => deleteRow('precos_produto', id),
    success: 'Preço removido com sucesso!',
    failure: 'Erro ao remover preço',
    changes: ['precos_produto'],
  });
