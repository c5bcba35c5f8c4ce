import { useMutation, useQueryClient } from '@tanstack/react-query';
import { supabase } from '@/backend/client';
import { refreshTables } from '@/backend/queries';
import { notice } from '@/shared/notices';

async function saveStock([id, quantity]: [string, number]): Promise<boolean> {
  const { data, error } = await supabase
    .from('produtos')
    .update({ estoque_disponivel: quantity })
    .eq('id', id)
    .select('id');
  return !error && data.length > 0;
}

/** Saves counted quantities, by product id. Rejects when any of them was not written. */
export function useSaveStockCounts() {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: async (quantities: ReadonlyMap<string, number>) => {
      const written = await Promise.all([...quantities].map(saveStock));
      const failed = written.filter((isWritten) => !isWritten).length;
      if (failed > 0) throw new Error(`Erro ao salvar ${failed} produto(s)`);
      return written.length;
    },
    onSuccess: (count) => {
      notice.success(`${count} produto(s) atualizado(s)`);
      return refreshTables(queryClient, 'produtos');
    },
    onError: (error) => notice.error(error.message || 'Erro ao salvar alterações'),
  });
}
