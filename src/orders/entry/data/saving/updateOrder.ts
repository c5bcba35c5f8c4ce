import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, storedUserId, supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { refreshTables } from '@/backend/queries';
import type { Json } from '@/backend/types';
import { SEND_LIMIT_MS } from '@/shared/backoff';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import type { EditedOrder } from '../../rules/opening/storedOrder';
import type { UpdateOrderInput } from '../../rules/saving/orderInput';
import { updateLinePayload, updatePayload } from '../../rules/saving/payload';
import { type FlexVerdict, processOrderFlex, tellFlexBlocked } from './orderFlex';
import { answerInTime, LONGEST_LOOKUP_MS, NO_LINES, OrderSaveError, responsibleSeller } from './orderSave';

/** A save replaces the whole order, also what somebody else has put into it since it was opened. */
export async function hasChangedSince({ id, changedAt }: Pick<EditedOrder, 'id' | 'changedAt'>) {
  if (!changedAt) return false;
  const read = supabase.from('pedidos').select('updated_at').eq('id', id).maybeSingle();
  try {
    const now = dataOrThrow(await withNetworkTimeout(read, LONGEST_LOOKUP_MS));
    return now?.updated_at !== changedAt;
  } catch {
    // Without an answer the save itself tells what is wrong.
    return false;
  }
}

/** Replaces a stored order with its lines; only online. */
export async function updateOrder(input: UpdateOrderInput, tenantId: string | null): Promise<string> {
  const { orderId } = input;
  if (input.items.length === 0) throw new Error(NO_LINES);
  const vendedorId = await responsibleSeller(input, storedUserId());

  const { error } = await answerInTime(
    supabase.rpc('update_pedido_com_itens', {
      p_pedido_id: orderId,
      p_pedido: updatePayload(input, vendedorId) as Json,
      p_itens: input.items.map(updateLinePayload) as Json,
    }),
  );
  if (error) {
    console.error('[useUpdateOrder] RPC update_pedido_com_itens falhou:', error);
    throw new OrderSaveError(error, 'Erro ao atualizar pedido');
  }
  if (!input.isDraft && tenantId) await repostFlex(input, tenantId);
  return orderId;
}

/** The order is stored: a failure here is for the log. */
async function repostFlex(input: UpdateOrderInput, tenantId: string) {
  try {
    const verdict = await withNetworkTimeout(flexVerdict(input, tenantId), SEND_LIMIT_MS);
    if (verdict?.blocked) {
      tellFlexBlocked('Pedido voltou para rascunho: verba FLEX insuficiente', verdict.faltante);
    }
  } catch (error) {
    console.error('Error reprocessing FLEX on update:', error);
  }
}

async function flexVerdict({ orderId, clientId, items }: UpdateOrderInput, tenantId: string) {
  const reversal = await supabase.rpc('reverse_pedido_flex', { p_pedido_id: orderId });
  if (reversal.error) throw reversal.error;
  await processOrderFlex({ tenantId, orderId, clienteId: clientId, items });
  const { data, error } = await supabase.rpc('enforce_flex_saldo_pedido', { p_pedido_id: orderId });
  if (error) throw error;
  return data as FlexVerdict;
}

export function useUpdateOrder() {
  const { tenantId } = useTenant();
  const queryClient = useQueryClient();
  return useMutation<string, Error, UpdateOrderInput>({
    mutationFn: (input) => updateOrder(input, tenantId),
    onSuccess: () => {
      void refreshTables(queryClient, 'update_pedido_com_itens', 'process_order_flex_batch');
      notice.success('Pedido atualizado com sucesso!');
    },
    onError: (error) => {
      console.error('Error updating order:', error);
      // The backend's reason is what the user can act on.
      notice.error('Erro ao atualizar pedido', { description: explainFailure(error) });
    },
  });
}
