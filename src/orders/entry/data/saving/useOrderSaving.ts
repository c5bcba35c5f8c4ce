import { useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo, useRef } from 'react';
import { refreshTables } from '@/backend/queries';
import { notice } from '@/shared/notices';
import {
  approvalNotice,
  BLOCKED_CUSTOMER,
  blockMessage,
  isSaveBlocked,
  missingFieldsText,
  orderChecks,
} from '../../rules/checks/orderChecks';
import { orderInput } from '../../rules/saving/orderInput';
import type { DraftStore } from '../draftStore';
import type { KeptOrder } from '../keptOrder';
import { useCreateOrder } from './createOrder';
import { useUpdateOrder } from './updateOrder';

export type SaveOrigin = { roteiroId?: string | null; recommendActionId?: string | null };

/** What an order is written against, and the office changes during the day. */
const PRICES = [
  'precos_produto',
  'produtos',
  'tabelas_preco',
  'politicas_desconto',
  'desconto_maximo_vendedor',
  'desconto_maximo_uf_valor',
] as const;

/** Saves the order as it stands in the form, once however often it is asked to. */
export function useOrderSaving(
  read: DraftStore['read'],
  kept: KeptOrder,
  { roteiroId, recommendActionId }: SaveOrigin,
  /** Products that are on their way into the order. */
  additions: ReadonlySet<Promise<unknown>>,
  onSaved: () => void,
) {
  const memory = useMemo(() => kept.saveMemoryOf(read), [kept, read]);
  const create = useCreateOrder(memory);
  const update = useUpdateOrder();
  const queryClient = useQueryClient();
  // Two taps can come before the buttons are drawn as disabled.
  const isUnderWay = useRef(false);

  const save = useCallback(
    async (isDraft: boolean): Promise<boolean> => {
      if (isUnderWay.current) return false;
      isUnderWay.current = true;
      try {
        const draft = read();
        const origin = {
          roteiroId: roteiroId ?? undefined,
          recommendActionId: recommendActionId ?? undefined,
        };
        const input = orderInput(draft, { isDraft, origin });
        if (draft.editedOrder) await update.mutateAsync({ ...input, orderId: draft.editedOrder.id });
        else {
          const order = await create.mutateAsync(input);
          const isSent = !isDraft && order.status !== 'draft';
          const { requiresApproval } = orderChecks(draft);
          if (isSent && (requiresApproval || order.status === 'pending_approval')) {
            notice.info(approvalNotice(draft), { duration: 5_000 });
          }
          // The backend held what the form let pass: it knew newer prices, which the next order needs, too.
          if (!isDraft && !requiresApproval && ['pending_approval', 'draft'].includes(order.status)) {
            void refreshTables(queryClient, ...PRICES);
          }
        }
        kept.finish();
        if (isDraft) notice.success('Rascunho salvo com sucesso!');
        onSaved();
        return true;
      } catch (error) {
        // The mutation has told the user; the form keeps everything that was typed.
        if (isDraft) console.error('Error saving draft:', error);
        return false;
      } finally {
        isUnderWay.current = false;
      }
    },
    [read, kept, roteiroId, recommendActionId, onSaved, create.mutateAsync, update.mutateAsync, queryClient],
  );

  const saveOrder = useCallback(async () => {
    await Promise.all(additions);
    const draft = read();
    if (!draft.deliveryDate) return false;
    if (draft.items.length === 0) {
      notice.error('Não é possível salvar um pedido sem itens. Adicione pelo menos um produto.');
      return false;
    }
    if (isSaveBlocked(draft)) {
      const reason = blockMessage(draft);
      if (reason) notice.error(reason);
      return false;
    }
    return save(false);
  }, [read, save, additions]);

  const saveDraft = useCallback(async () => {
    await Promise.all(additions);
    const { customerBlocked, missingHeaderFields } = orderChecks(read());
    if (customerBlocked || missingHeaderFields.length > 0) {
      notice.error(customerBlocked ? BLOCKED_CUSTOMER : missingFieldsText(missingHeaderFields));
      return false;
    }
    return save(true);
  }, [read, save, additions]);

  return { saveOrder, saveDraft, isSaving: create.isPending || update.isPending };
}
