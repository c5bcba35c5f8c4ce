/*
 * Holds the queries behind the health report and the purchase history. The report comes whole from
 * a database function, while the history reads `pedidos` with items, products and units nested.
 * Both stay off without a customer id.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { ClienteSaude } from '../rules/clienteSaude';

export const useClienteSaude = (clienteId: string) =>
  useQuery({
    queryKey: ['cliente-saude', clienteId],
    reads: ['boletos', 'clientes', 'itens_pedido', 'pedidos', 'produtos', 'roteiros_visita'],
    enabled: clienteId !== '',
    // The double cast turns off type checking here, so `ClienteSaude` must be kept in step with
    // the database function by hand.
    queryFn: async () =>
      dataOrThrow(
        await supabase.rpc('get_cliente_saude', { p_cliente_id: clienteId }),
      ) as unknown as ClienteSaude,
  });

/**
 * The history dialog compares its row count with this to tell whether the list may be cut.
 */
export const MOST_ORDERS = 20;

/** The newest orders with what was in them. */
export const useHistoricoCompras = (clienteId: string | null, enabled: boolean) =>
  useQuery({
    queryKey: ['lead-purchase-history', clienteId],
    reads: ['itens_pedido', 'pedidos', 'produtos', 'unidades_medida'],
    enabled: enabled && Boolean(clienteId),
    // Sorting by `id` as well settles which orders of the same date make the cut.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('pedidos')
          .select(
            'id, numero, data_pedido, valor_total, valor_bonificacao, status, itens_pedido(id, quantidade, preco_unitario, valor_total, is_bonificado, produto:produtos(codigo, nome), unidade:unidades_medida(codigo))',
          )
          .eq('cliente_id', clienteId as string)
          .order('data_pedido', { ascending: false })
          .order('id')
          .limit(MOST_ORDERS),
      ),
  });

/**
 * Derived from the query, so a changed `select` reaches the components as a type.
 */
export type PurchasedOrder = NonNullable<ReturnType<typeof useHistoricoCompras>['data']>[number];
