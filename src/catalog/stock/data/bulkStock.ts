/*
 * Writes many counted stocks at once, one update per product, and reports them as a single result.
 * The updates run side by side, and the tables are refreshed only when all have succeeded.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { refreshTables } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import { notice } from '@/shared/notices';

/**
 * Turns a failure into false, so that Promise.all waits for every update instead of rejecting at
 * the first error.
 */
async function saveStock([id, quantity]: [string, number]): Promise<boolean> {
  try {
    await updateRow('produtos', id, { estoque_disponivel: quantity });
    return true;
  } catch (error) {
    console.error('Error saving stock:', error);
    return false;
  }
}

/** Saves counted quantities, by product id. Rejects when any of them was not written. */
export function useSaveStockCounts() {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: async (quantities: ReadonlyMap<string, number>) => {
      const written = await Promise.all([...quantities].map(saveStock));
      const failed = written.filter((isWritten) => !isWritten).length;
      // Two failures out of five reject the whole mutation, yet the other three rows stay written.
      if (failed > 0) throw new Error(`Erro ao salvar ${failed} produto(s)`);
      return written.length;
    },
    onSuccess: (count) => {
      notice.success(`${count} produto(s) atualizado(s)`);
      // Returned so that the mutation waits for the refresh.
      return refreshTables(queryClient, 'produtos');
    },
    onError: (error) => notice.error(error.message || 'Erro ao salvar alterações'),
  });
}
