import { useMutation, useQueryClient } from '@tanstack/react-query';
import { dataOrThrow, storedUserId, supabase } from '@/backend/client';
import { refreshTables } from '@/backend/queries';
import type { Json, Row } from '@/backend/types';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import type { UpdateOrderInput } from '../../rules/saving/orderInput';
import { updateLinePayload, updatePayload } from '../../rules/saving/payload';
import { editMemoryFor, type SaveMemory } from '../../rules/saving/saveMemory';
import { answerInTime, NO_LINES, OrderSaveError, responsibleSeller } from './orderSave';

const CHANGED = 'PT409';
export const isChangedMeanwhile = (error: unknown) =>
  error instanceof OrderSaveError && error.pgCode === CHANGED;

export type SavedOrder = Pick<Row<'pedidos'>, 'id' | 'numero' | 'status' | 'motivos_espera'>;

/** The order as it stands now, for whoever saves over it knowingly. */
export const readVersion = async (orderId: string) =>
  dataOrThrow(await supabase.from('pedidos').select('updated_at').eq('id', orderId).single()).updated_at;

/**
 * Replaces a stored order with its lines, unless somebody has changed it since `version`; only online. Sent twice under
 * one key it is written once, and what an earlier attempt has written, whose answer was lost, is the user's own. Null when
 * the order is saved and nobody could tell what became of it.
 */
export async function updateOrder(
  { version, ...input }: UpdateOrderInput,
  { key, earlier = [] }: Pick<SaveMemory, 'key' | 'earlier'>,
): Promise<SavedOrder | null> {
  const { orderId } = input;
  if (input.items.length === 0) throw new Error(NO_LINES);
  const vendedorId = await responsibleSeller(input, storedUserId());
  const header = {
    ...updatePayload(input, vendedorId),
    versao: version ?? null,
    edicao_id: key,
    edicoes_anteriores: [...earlier],
  };
  const { error } = await answerInTime(
    supabase.rpc('update_pedido_com_itens', {
      p_pedido_id: orderId,
      p_pedido: header as Json,
      p_itens: input.items.map(updateLinePayload) as Json,
    }),
  );
  if (error) {
    console.error('[useUpdateOrder] RPC update_pedido_com_itens falhou:', error);
    throw new OrderSaveError(error, 'Erro ao atualizar pedido');
  }
  const saved = await answerInTime(
    supabase.from('pedidos').select('id, numero, status, motivos_espera').eq('id', orderId).single(),
  );
  return saved.data;
}

export function useUpdateOrder(memory: { current: SaveMemory | null }) {
  const queryClient = useQueryClient();
  return useMutation<SavedOrder | null, Error, UpdateOrderInput>({
    mutationFn: (input) => {
      memory.current = editMemoryFor(memory.current, input);
      return updateOrder(input, memory.current);
    },
    onSuccess: (saved) => {
      memory.current = null;
      void refreshTables(queryClient, 'update_pedido_com_itens');
      if (!saved) {
        notice.success('Pedido atualizado', { description: 'Confira na lista se ele aguarda aprovação.' });
      } else if (saved.status !== 'draft') notice.success('Pedido atualizado com sucesso!');
    },
    onError: (error) => {
      console.error('Error updating order:', error);
      // The user is asked about it.
      if (isChangedMeanwhile(error)) return;
      // The backend's reason is what the user can act on.
      notice.error('Erro ao atualizar pedido', { description: explainFailure(error) });
    },
  });
}
