import { useAuth } from '@/access/data/AuthProvider';
import { dataOrNone, supabase } from '@/backend/client';
import { changeRows } from '@/backend/rowWrites';
import type { Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { flexSpentBy, tellHeldOrder } from '@/offline/outbox/sendOrder';
import { explainFailure } from '@/shared/errors';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { type ManualStatus, orderDetailStatusConfig } from '../rules/statusChanges';

/** The order as the user saw it when he decided. */
export type SeenOrder = { id: string; status: string; updated_at?: string };

const CHANGED_MEANWHILE = 'Este pedido mudou desde que foi aberto. Confira a situação atual.';

/**
 * Writes only from the status that was shown, so that nobody overwrites a decision that he has not seen. An approval
 * is also about what the order holds.
 */
export async function changeSeenOrder(
  { id, status, updated_at }: SeenOrder,
  columns: Update<'pedidos'>,
): Promise<void> {
  const seen = { id, status, ...(columns.status === 'approved' && updated_at && { updated_at }) };
  await changeRows(supabase.from('pedidos').update(columns).match(seen).select('id'), 1, CHANGED_MEANWHILE);
}

/**
 * A draft beyond the FLEX budget doesn't go its way when it is sent: the answer to the change comes too early to say
 * so. Undefined where nobody could look.
 */
const readSentOrder = async (id: string) =>
  dataOrNone(
    await supabase.from('pedidos').select('numero, status, motivos_espera').eq('id', id).maybeSingle(),
  ) ?? undefined;

/** A draft is judged by the prices of the day on which it is sent, and no form has announced what that costs. */
async function tellFlexSpent(id: string, numero: string | null) {
  const spent = await flexSpentBy(id);
  if (spent === 0) return;
  // One that waits because the budget doesn't bear it has taken nothing.
  const missing = dataOrNone(await supabase.rpc('flex_faltante_pedido', { p_pedido_id: id }));
  if (missing !== 0) return;
  notice.warning(`Pedido ${numero} consome ${formatMoney(spent)} da verba FLEX`, {
    description: 'Um rascunho é calculado pelos preços e margens do dia em que é enviado.',
    duration: 10_000,
  });
}

export function useUpdatePedidoStatus() {
  return useWrite({
    write: async ({ order, status }: { order: SeenOrder; status: ManualStatus }) => {
      try {
        await changeSeenOrder(order, { status });
        return status === 'pending' ? await readSentOrder(order.id) : null;
      } catch (error) {
        console.error('Error updating order status:', error);
        notice.error('Erro ao atualizar status do pedido', { description: explainFailure(error) });
        throw error;
      }
    },
    success: (sent, { order, status }) => {
      if (sent === undefined)
        return {
          title: 'Pedido enviado',
          description: 'Não foi possível ver se ele aguarda aprovação. Confira a situação dele.',
        };
      if (sent) void tellFlexSpent(order.id, sent.numero);
      if (sent?.status !== 'pending_approval')
        return `Pedido alterado para "${orderDetailStatusConfig[status].label}"`;
      tellHeldOrder(sent);
      return null;
    },
    failure: null,
    changes: ['pedidos'],
  });
}

export function useCancelPedido() {
  const userId = useAuth().user?.id;
  return useWrite({
    write: ({ order, motivo }: { order: SeenOrder; motivo: string }) =>
      changeSeenOrder(order, {
        status: 'cancelled',
        motivo_cancelamento: motivo,
        data_cancelamento: new Date().toISOString(),
        cancelado_por: userId,
      }),
    success: 'Pedido cancelado',
    failure: 'Erro ao cancelar pedido',
    changes: ['pedidos'],
  });
}

/** Lines, history and stock movements vanish with the order; a refused deletion leaves all of them. */
export async function deletePedido(orderId: string): Promise<void> {
  await changeRows(
    supabase.from('pedidos').delete().eq('id', orderId).select('id'),
    1,
    'Você não tem permissão para excluir este pedido (somente rascunhos ou pedidos cancelados podem ser excluídos).',
  );
}

export const useDeletePedido = () =>
  useWrite({
    write: deletePedido,
    success: 'Pedido excluído',
    failure: 'Erro ao excluir pedido',
    changes: ['pedidos'],
  });
