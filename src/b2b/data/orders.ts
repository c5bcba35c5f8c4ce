import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { Json, Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { fetchInChunks } from '@/shared/chunks';
import { roundToCents } from '@/shared/money';
import { orderNetValue } from '@/shared/orderFigures';
import type { B2BOrderItem } from '../rules/history';
import { type B2BCliente, deliveryDay, orderNotes, type PricedCart } from '../rules/order';
import { markUnanswered, orderIdOfCart, settleOrder } from './cartStore';

export type B2BOrderInput = {
  cliente: B2BCliente;
  cart: PricedCart;
  observacoes: string;
  prazoMinimo: number | null | undefined;
};

/** One step in the backend: nothing of an order is left when its lines are refused, and sent twice it is one. */
export async function sendB2BOrder(id: string, { cliente, cart, observacoes, prazoMinimo }: B2BOrderInput) {
  const order = {
    id,
    cliente_id: cliente.id,
    cliente_codigo: cliente.codigo,
    tabela_preco_id: cliente.tabela_preco_id,
    condicao_pagamento_id: cliente.condicao_pagamento_id,
    forma_pagamento_id: cliente.forma_pagamento_id,
    data_entrega: deliveryDay(prazoMinimo),
    valor_total: cart.total,
    observacoes: orderNotes(observacoes, cart) || null,
  };
  const items = cart.lines.map((line) => ({
    produto_id: line.produtoId,
    produto_codigo: line.produtoCodigo || null,
    quantidade: line.quantidade,
    preco_unitario: roundToCents(line.precoUnitario),
    valor_total: line.valor,
  }));
  return dataOrThrow(
    await supabase.rpc('enviar_pedido_b2b', { p_pedido: order as Json, p_itens: items as Json }),
  );
}

export function useCreateB2BOrder() {
  const { user } = useAuth();
  return useWrite({
    write: async (input: B2BOrderInput) => {
      const id = orderIdOfCart(user!.id);
      try {
        await sendB2BOrder(id, input);
      } catch (error) {
        markUnanswered(user!.id, id);
        throw error;
      }
      // Here, since the page may have been left meanwhile.
      settleOrder(user!.id, input.cart.lines);
    },
    success: {
      title: 'Pedido criado com sucesso!',
      description: 'Seu pedido foi enviado e está sendo processado.',
    },
    failureTitle: 'Erro ao criar pedido',
    changes: ['enviar_pedido_b2b'],
  });
}

/** An order that was sent without an answer; null as long as it hasn't arrived. */
export const useArrivedOrder = (orderId: string | null) =>
  useQuery({
    queryKey: ['b2b-pedido-enviado', orderId],
    reads: ['pedidos', 'itens_pedido'],
    queryFn: async () => {
      const order = dataOrThrow(
        await supabase.from('portal_pedidos').select('id, numero').eq('id', orderId!).maybeSingle(),
      );
      if (!order) return null;
      // After it: the lines of an order that comes in between would be missed.
      const lines = await fetchLines(orderId!);
      return {
        ...order,
        items: lines.map(({ produto_id, quantidade }) => ({ produtoId: produto_id, quantidade })),
      };
    },
    enabled: orderId !== null,
    staleTime: 0,
  });

export type B2BOrder = Pick<
  Row<'pedidos'>,
  'id' | 'numero' | 'data_pedido' | 'data_entrega' | 'valor_total' | 'status'
>;

const REFRESH_MS = 10_000;

export const useB2BOrders = (clienteId: string | null) =>
  useQuery({
    queryKey: ['b2b-pedidos', clienteId],
    reads: ['pedidos'],
    queryFn: async (): Promise<B2BOrder[]> => {
      const orders = dataOrThrow(
        await supabase
          .from('portal_pedidos')
          .select('id, numero, data_pedido, data_entrega, valor_total, valor_bonificacao, status')
          .eq('cliente_id', clienteId!)
          .order('data_pedido', { ascending: false })
          .order('id'),
      ) as (B2BOrder & Pick<Row<'pedidos'>, 'valor_bonificacao'>)[];
      // What a salesperson gave away is part of the order, but nothing that the customer pays.
      return orders.map(({ valor_bonificacao, ...order }) => ({
        ...order,
        valor_total: roundToCents(orderNetValue({ ...order, valor_bonificacao })),
      }));
    },
    enabled: clienteId !== null,
    // Salespeople order for him, and the office moves his orders on. Nobody can listen to a view.
    staleTime: 0,
    refetchInterval: REFRESH_MS,
  });

const fetchLines = async (orderId: string) =>
  dataOrThrow(
    await supabase
      .from('portal_itens_pedido')
      .select(
        'id, produto_id, produto_codigo, quantidade, preco_unitario, valor_total, fator_conversao, is_bonificado, campanha_id',
      )
      .eq('pedido_id', orderId)
      .order('created_at')
      .order('id'),
  ) as Omit<B2BOrderItem, 'produto'>[];

export async function fetchB2BOrderItems(orderId: string): Promise<B2BOrderItem[]> {
  const items = await fetchLines(orderId);
  const products = await fetchInChunks(
    [...new Set(items.flatMap(({ produto_id }) => produto_id ?? []))],
    async (ids) =>
      dataOrThrow(await supabase.from('portal_produtos').select('id, nome, unidade').in('id', ids)),
  );
  const productOf = new Map(
    products.map(({ id, nome, unidade }) => [id, { nome: nome ?? '', unidade: unidade || 'UN' }]),
  );
  return items.map((item) => ({ ...item, produto: productOf.get(item.produto_id) ?? null }));
}

export const useB2BOrderItems = (orderId: string | null) =>
  useQuery({
    queryKey: ['b2b-itens-pedido', orderId],
    reads: ['itens_pedido', 'produtos'],
    queryFn: () => fetchB2BOrderItems(orderId!),
    enabled: orderId !== null,
    // A salesperson may have changed them along with the total.
    staleTime: 0,
  });
