/*
 * Writes one group id, or null for no group, to many products. The ids go out in batches to keep
 * each request bounded.
 */
import { supabase } from '@/backend/client';
import { changeRows } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { chunksOf, IDS_PER_REQUEST } from '@/shared/chunks';

export const useVincularProdutosGrupo = () =>
  useWrite({
    write: async ({ produtoIds, grupoId }: { produtoIds: string[]; grupoId: string | null }) => {
      // Batches run in turn and are separate requests: if the second fails, the first stays saved
      // and later ones are not sent.
      for (const ids of chunksOf(produtoIds, IDS_PER_REQUEST)) {
        await changeRows(
          supabase.from('produtos').update({ grupo_id: grupoId }).in('id', ids).select('id'),
          ids.length,
        );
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
