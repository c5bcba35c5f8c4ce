/*
 * Reads a shop's orders with their sub-orders and items in one nested select, and writes a new
 * status to either an order or one of its sub-orders. The read names the three tables it draws on,
 * and the write names both tables it may touch, whichever of them a call really changes.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useLiveTable } from '@/backend/useLiveTable';
import { useWrite } from '@/backend/useWrite';

export type ShopOrder = Row<'vitrine_pedidos'> & {
  vitrine_subpedidos: Row<'vitrine_subpedidos'>[];
  vitrine_itens_pedido: Row<'vitrine_itens_pedido'>[];
};

/** New orders appear by themselves while the page is open. */
export function useShopOrders(vitrineId: string) {
  // Only changes to this shop's order rows are listened for here; sub-orders and items have no
  // subscription of their own.
  useLiveTable({ table: 'vitrine_pedidos', filter: `vitrine_id=eq.${vitrineId}` });
  return useQuery({
    queryKey: ['vitrine-pedidos', vitrineId],
    reads: ['vitrine_pedidos', 'vitrine_subpedidos', 'vitrine_itens_pedido'],
    // What was ordered while no page was listening.
    staleTime: 0,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vitrine_pedidos')
          .select('*, vitrine_subpedidos(*), vitrine_itens_pedido(*)')
          .eq('vitrine_id', vitrineId)
          .order('created_at', { ascending: false })
          .order('id')
          // A changed part must not trade places with the other under the owner's finger.
          .order('origem', { referencedTable: 'vitrine_subpedidos' })
          .order('nome_produto', { referencedTable: 'vitrine_itens_pedido' }),
      ) as ShopOrder[],
  });
}

type StatusChange = { table: 'vitrine_pedidos' | 'vitrine_subpedidos'; id: string; status: string };

export const useSetOrderStatus = () =>
  useWrite({
    // The table comes with each call, so one hook serves both levels. Nothing here checks the
    // status beyond its being a string.
    write: ({ table, id, status }: StatusChange) => updateRow(table, id, { status }),
    success: { title: 'Status atualizado!' },
    failureTitle: 'Erro ao atualizar',
    changes: ['vitrine_pedidos', 'vitrine_subpedidos'],
  });
