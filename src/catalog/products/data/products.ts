/*
 * Reads and writes the products of the catalog. The list of active products comes from the backend
 * page by page, gets the names of group and line lifted onto each row and is sorted on the device;
 * the rows saved there stand in through fetchOrReadSaved. A second query reads inactive products
 * too, straight from the backend. Create and update go through useWrite, naming produtos as the
 * table they change.
 */
import { useTenant } from '@/access/data/TenantProvider';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { fetchOrReadSaved, type TellAge } from '@/offline/queries/fetchOrReadSaved';
import { tableAnsweredAt } from '@/offline/store/catalogReadiness';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { byName, type Product } from '../rules/product';

/**
 * The joined names arrive as nested objects, null where a product has no group or no line.
 */
type ProductWithNames = Product & {
  grupos_produtos: { nome: string } | null;
  linhas_produto: { nome: string } | null;
};

/**
 * These rows lack grupo_nome and linha_nome, which only the online path adds. The age told belongs
 * to the saved table as a whole, not to single rows.
 */
async function readSavedProducts(tellAge: TellAge): Promise<Product[]> {
  const products = await readCatalogTable<Product>('produtos');
  tellAge(tableAnsweredAt('produtos'));
  return products.sort(byName);
}

/** Where the line is merely slow the device doesn't answer: a large catalog takes its time, and old stock must not pass for today's. */
export const fetchProducts = () => fetchOrReadSaved(fetchActiveProducts, readSavedProducts, () => false);

async function fetchActiveProducts(): Promise<Product[]> {
  // Pages are asked for in parallel, so each request must cut the same order: without id as the
  // last key, products of equal name could land on two pages or on none.
  const rows = await fetchAllPages<ProductWithNames>(
    (first, last) =>
      supabase
        .from('produtos')
        .select('*, grupos_produtos(nome), linhas_produto(nome)')
        .eq('ativo', true)
        .order('nome')
        .order('id')
        .range(first, last),
    { parallel: true },
  );
  // The database's order only serves the paging; the list is sorted again by byName so that online
  // and saved lists agree.
  return rows
    .map((row) => ({
      ...row,
      grupo_nome: row.grupos_produtos?.nome ?? null,
      linha_nome: row.linhas_produto?.nome ?? null,
    }))
    .sort(byName);
}

/** The active products by name. Searches look through this one list (`productFinder`): no letter waits for a request. */
export const useProdutos = (enabled = true) =>
  useQuery({
    queryKey: ['produtos', 'v3'],
    meta: { keptOnDevice: false },
    reads: ['grupos_produtos', 'linhas_produto', 'produtos'],
    queryFn: fetchProducts,
    enabled,
  });

/** For records that may name products no longer on sale. */
export const useAllProdutos = (enabled = true) =>
  useQuery({
    queryKey: ['produtos', 'combo-dialog-todos-incluindo-inativos'],
    meta: { keptOnDevice: false },
    reads: ['produtos'],
    // No saved rows stand in here: a failed request fails the query.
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

/**
 * Whose product it is and whether it is active are not for the form to say; creating sets both.
 */
export type ProductFields = Omit<Insert<'produtos'>, 'ativo' | 'tenant_id'>;

export function useCreateProduto() {
  const { withTenant } = useTenant();
  return useWrite({
    // The caller brings the id. ativo comes after the spread, so a new product starts active
    // whatever the fields hold.
    write: (fields: ProductFields & { id: string }) =>
      insertRow('produtos', withTenant({ ...fields, ativo: true }) as Insert<'produtos'> & { id: string }),
    success: { title: 'Produto criado com sucesso' },
    failureTitle: 'Erro ao criar produto',
    changes: ['produtos'],
  });
}

export const useUpdateProduto = () =>
  useWrite({
    // id picks the row and is kept out of the values written.
    write: ({ id, ...fields }: Partial<ProductFields> & { id: string }) => updateRow('produtos', id, fields),
    success: { title: 'Produto atualizado com sucesso' },
    failureTitle: 'Erro ao atualizar produto',
    changes: ['produtos'],
  });
