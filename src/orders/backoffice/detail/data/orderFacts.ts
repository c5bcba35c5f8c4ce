/*
 * Reads two facts for the order details that the order row doesn't bring along: product weights as
 * a map by product id, and the payment terms of an order.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { getProdutoPeso } from '@/orders/entry/rules/formulas/weight';
import { fetchInChunks } from '@/shared/chunks';
import type { PaymentTerms } from '../rules/orderFacts';

export function useProdutoPesos(productIds: readonly (string | null)[]) {
  // The list is part of the cache key, so b, null, a, b and a, b must both become a, b; otherwise
  // the same products would be fetched again.
  const ids = [...new Set(productIds.filter((id) => id !== null && id !== ''))].sort() as string[];
  return useQuery({
    queryKey: ['peso-produtos', ids],
    reads: ['produtos'],
    enabled: ids.length > 0,
    staleTime: 30 * 60_000,
    queryFn: async () => {
      const products = await fetchInChunks(ids, async (some) =>
        dataOrThrow(
          await supabase.from('produtos').select('id, peso_bruto, peso_liquido').in('id', some).order('id'),
        ),
      );
      // A product that wasn't found has no entry, so looking it up gives undefined.
      return new Map(products.map((product) => [product.id, getProdutoPeso(product)]));
    },
  });
}

export const useOrderCondicao = (orderId: string | undefined) =>
  useQuery({
    queryKey: ['order-condicao-pagamento', orderId],
    reads: ['condicoes_pagamento', 'pedidos'],
    enabled: orderId !== undefined,
    queryFn: async () => {
      const order = dataOrThrow(
        await supabase
          .from('pedidos')
          .select('condicao_pagamento_id, condicao:condicoes_pagamento(codigo, descricao)')
          .eq('id', orderId!)
          .maybeSingle(),
      ) as { condicao: PaymentTerms | null } | null;
      // Null stands for an order without terms or one that wasn't found, which leaves undefined to
      // mean not loaded yet.
      return order?.condicao ?? null;
    },
  });
