/*
 * Asks a backend function which products to suggest for a customer's order, and records rows in
 * the suggestion log. The suggestions are cached by customer and product set, so a changed
 * quantity asks nothing new, while adding or removing a product does.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { refreshTables, useQuery } from '@/backend/queries';
import type { Insert } from '@/backend/types';
import type { MixReply } from '../rules/mixSuggestion';

type Line = { produto_id: string };

/** Products that the customer's ideal mix holds and the order doesn't. Quantities play no part in it. */
export function useMixSuggestions(clienteId: string | null, lines: readonly Line[]) {
  // Sorted so that the same products in another order share one cache entry; `map` has made a new
  // array, so the caller's lines keep their order.
  const productIds = lines.map((line) => line.produto_id).sort();
  return useQuery({
    queryKey: ['mix-suggestions', clienteId, productIds.join(',')],
    reads: ['mix_ideal_config', 'mix_ideal_produtos', 'pedidos', 'product_affinity', 'produtos'],
    queryFn: async () => {
      try {
        return await callFunction<MixReply>('generate-mix-suggestions', {
          cliente_id: clienteId,
          itens_atuais: productIds.map((produto_id) => ({ produto_id })),
        });
      } catch (error) {
        // Logged and thrown again, so that the query still ends as failed instead of holding an
        // empty answer.
        console.error('Erro ao buscar sugestões de mix:', error);
        throw error;
      }
    },
    enabled: !!clienteId,
    staleTime: 2 * 60_000,
    refetchOnWindowFocus: false,
    // The panel must not vanish while it asks about an order with one product more.
    placeholderData: (before, query) => (query?.queryKey[1] === clienteId ? before : undefined),
  });
}

export function useLogSugestaoMix() {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: async (row: Insert<'sugestoes_mix_log'>) =>
      dataOrThrow(await supabase.from('sugestoes_mix_log').insert(row).select().single()),
    // Runs only after the insert succeeded; a failed one leaves the cached log as it was.
    onSuccess: () => refreshTables(queryClient, 'sugestoes_mix_log'),
  });
}
