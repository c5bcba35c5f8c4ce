/*
 * Asks the backend function `generate-smart-order` for suggestions. The customer, the price table
 * and the current items form the key, so changing a quantity from 2 to 3 asks anew, while an
 * unchanged order reuses its reply for two minutes.
 */
import { callFunction } from '@/backend/callFunction';
import { useQuery } from '@/backend/queries';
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
    reads: [
      'stock_checks',
      'pedidos',
      'itens_pedido',
      'produtos',
      'mix_ideal_produtos',
      'mix_ideal_config',
      'product_affinity',
      'smart_order_config',
    ],
    queryFn: async () => {
      try {
        // `enabled` starts the query only once the request names a customer, hence the `!`.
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
