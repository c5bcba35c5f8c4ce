import { useQuery } from '@tanstack/react-query';
import { callFunction } from '@/backend/callFunction';
import type { SmartOrderReply, SmartOrderRequest } from '../rules/smartOrder';

/** What the engine would add to the order of this customer. */
export const useSmartOrderSuggestions = (request: SmartOrderRequest | null) =>
  useQuery({
    queryKey: [
      'smart-order-suggestions',
      request?.cliente_id,
      request?.tabela_preco_id ?? null,
      JSON.stringify(request?.itens_atuais ?? []),
    ],
    queryFn: async () => {
      try {
        return await callFunction<SmartOrderReply>('generate-smart-order', request!);
      } catch (error) {
        console.error('Erro ao buscar sugestões inteligentes:', error);
        throw error;
      }
    },
    enabled: !!request?.cliente_id,
    staleTime: 2 * 60_000,
    refetchOnWindowFocus: false,
  });
