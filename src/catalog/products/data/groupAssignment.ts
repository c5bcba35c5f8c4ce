import { keepPreviousData } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { matchingSearch } from '@/backend/matchingSearch';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import { chunksOf, IDS_PER_REQUEST } from '@/shared/chunks';

export type ProductInGroup = {
  id: string;
  codigo: string;
  nome: string;
  grupo_id: string | null;
  grupo_nome: string | null;
  ativo: boolean | null;
};

async function fetchProductsInGroups(search: string): Promise<ProductInGroup[]> {
  const rows = await fetchAllPages(
    (first, last) => {
      const page = supabase
        .from('produtos')
        .select('id, codigo, nome, grupo_id, ativo, grupos_produtos(nome)')
        .eq('ativo', true)
        .order('nome')
        .order('id')
        .range(first, last);
      return matchingSearch(page, search);
    },
    { parallel: true },
  );
  return rows.map(({ grupos_produtos, ...row }) => ({ ...row, grupo_nome: grupos_produtos?.nome ?? null }));
}

export const useProdutosComGrupo = (search: string, enabled = true) =>
  useQuery({
    queryKey: ['produtos-com-grupo', search],
    meta: { keptOnDevice: false },
    reads: ['grupos_produtos', 'produtos'],
    queryFn: () => fetchProductsInGroups(search),
    enabled,
    placeholderData: keepPreviousData,
  });

export const useVincularProdutosGrupo = () =>
  useWrite({
    write: async ({ produtoIds, grupoId }: { produtoIds: string[]; grupoId: string | null }) => {
      for (const ids of chunksOf(produtoIds, IDS_PER_REQUEST)) {
        dataOrThrow(await supabase.from('produtos').update({ grupo_id: grupoId }).in('id', ids).select('id'));
      }
      return { count: produtoIds.length };
    },
    success: ({ count }) => ({
      title: 'Produtos atualizados',
      description: `${count} produto(s) vinculado(s) ao grupo com sucesso.`,
    }),
    failureTitle: 'Erro ao vincular produtos',
    changes: ['produtos'],
  });
