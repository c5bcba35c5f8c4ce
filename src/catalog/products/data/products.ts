import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { updateRow } from '@/backend/rowWrites';
import type { Insert } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { isOfflineNow } from '@/offline/connection/useOnlineStatus';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { containsFilter } from '@/shared/literalSearch';
import { byName, findProducts, type Product } from '../rules/product';

type ProductWithNames = Product & {
  grupos_produtos: { nome: string } | null;
  linhas_produto: { nome: string } | null;
};

export async function fetchProducts(search: string, signal?: AbortSignal): Promise<Product[]> {
  if (isOfflineNow())
    return findProducts((await readCatalogTable('produtos')) as Product[], search).sort(byName);
  const rows = await fetchAllPages<ProductWithNames>(
    (first, last) => {
      const page = supabase
        .from('produtos')
        .select('*, grupos_produtos(nome), linhas_produto(nome)')
        .eq('ativo', true)
        .order('nome')
        .order('id')
        .range(first, last);
      if (signal) page.abortSignal(signal);
      return search.trim() ? page.or(containsFilter(['nome', 'codigo', 'categoria'], search)) : page;
    },
    { parallel: true },
  );
  return rows
    .map((row) => ({
      ...row,
      grupo_nome: row.grupos_produtos?.nome ?? null,
      linha_nome: row.linhas_produto?.nome ?? null,
    }))
    .sort(byName);
}

export const productsQuery = (search = '') =>
  queryOptions({
    queryKey: ['produtos', search, 'v3'],
    // A letter more makes the answer to the text before useless: its pages need not arrive.
    queryFn: ({ signal }) => fetchProducts(search, signal),
  });

/** The active products by name. Until the answer to a search arrives, the whole list on hand is searched. */
export function useProdutos(search = '', enabled = true) {
  const queryClient = useQueryClient();
  return useQuery({
    ...productsQuery(search),
    enabled,
    placeholderData: (previous) => {
      const all = queryClient.getQueryData(productsQuery().queryKey);
      return all ? findProducts(all, search) : previous;
    },
  });
}

/** For records that may name products no longer on sale. */
export const useAllProdutos = (enabled = true) =>
  useQuery({
    queryKey: ['produtos', 'combo-dialog-todos-incluindo-inativos'],
    queryFn: () =>
      fetchAllPages(
        (first, last) =>
          supabase
            .from('produtos')
            .select(
              'id, codigo, nome, preco_base, unidade, estoque_disponivel, desconto_maximo, grupo_id, linha_produto_id, margem, ativo',
            )
            .order('nome')
            .order('id')
            .range(first, last),
        { parallel: true },
      ),
    enabled,
  });

export type ProductFields = Omit<Insert<'produtos'>, 'ativo' | 'tenant_id'>;

export function useCreateProduto() {
  const { withTenant } = useTenant();
  return useWrite({
    write: async (fields: ProductFields) =>
      dataOrThrow(
        await supabase
          .from('produtos')
          .insert(withTenant({ ...fields, ativo: true }) as Insert<'produtos'>)
          .select()
          .single(),
      ),
    success: { title: 'Produto criado com sucesso' },
    failureTitle: 'Erro ao criar produto',
    refreshes: ['produtos'],
  });
}

export const useUpdateProduto = () =>
  useWrite({
    write: ({ id, ...fields }: Partial<ProductFields> & { id: string }) => updateRow('produtos', id, fields),
    success: { title: 'Produto atualizado com sucesso' },
    failureTitle: 'Erro ao atualizar produto',
    refreshes: ['produtos'],
  });
