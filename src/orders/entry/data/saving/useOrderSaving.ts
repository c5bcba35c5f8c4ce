import { useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo, useRef, useState } from 'react';
import { refreshTables } from '@/backend/queries';
import { reasonsInNotice, tellDearerOrder } from '@/offline/outbox/sendOrder';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import {
  approvalNotice,
  BLOCKED_CUSTOMER,
  blockMessage,
  isSaveBlocked,
  missingFieldsText,
  orderChecks,
} from '../../rules/checks/orderChecks';
import type { OrderDraft } from '../../rules/draft';
import { orderFlex } from '../../rules/flex/orderFlex';
import { orderInput } from '../../rules/saving/orderInput';
import type { DraftStore } from '../draftStore';
import type { KeptOrder } from '../keptOrder';
import { useCreateOrder } from './createOrder';
import { isChangedMeanwhile, readVersion, type SavedOrder, useUpdateOrder } from './updateOrder';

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

/** `changed`: somebody else has saved the order since it was opened, and nothing was written. */
export type SaveResult = 'saved' | 'failed' | 'changed';

/** An order that doesn't go its way tells why, whatever the form knew of it. */
function tellWaiting(draft: OrderDraft, { status, motivos_espera }: SavedOrder) {
  const description = reasonsInNotice(motivos_espera);
  if (status === 'pending_approval') {
    notice.info(approvalNotice(draft), { description, duration: 8_000 });
  } else if (status === 'draft') {
    const what = draft.editedOrder ? 'Pedido voltou para rascunho' : 'Pedido salvo como rascunho';
    notice.error(`${what}: verba FLEX insuficiente`, { description, duration: 10_000 });
  }
}

/** Whether the order waits or costs more than the form has announced; the cost is told here. */
async function wasJudgedOtherwise(draft: OrderDraft, order: SavedOrder): Promise<boolean> {
  if (order.status !== 'pending') return !orderChecks(draft).requiresApproval;
  const { flexEnabled, totalConsumed } = orderFlex(draft);
  return flexEnabled && tellDearerOrder(order, totalConsumed).catch(() => false);
}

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
  const update = useUpdateOrder(memory);
  const queryClient = useQueryClient();
  // Two taps can come before the buttons are drawn as disabled.
  const isUnderWay = useRef(false);
  /** The version that stands in the way of a save. */
  const newest = useRef<string | null>(null);

  const save = useCallback(
    async (isDraft: boolean, overwrites = false): Promise<SaveResult> => {
      if (isUnderWay.current) return 'failed';
      isUnderWay.current = true;
      try {
        const draft = read();
        const origin = {
          roteiroId: roteiroId ?? undefined,
          recommendActionId: recommendActionId ?? undefined,
        };
        const input = orderInput(draft, { isDraft, origin });
        const { editedOrder } = draft;
        const order = editedOrder
          ? await update.mutateAsync({
              ...input,
              orderId: editedOrder.id,
              version: overwrites ? newest.current : editedOrder.changedAt,
            })
          : await create.mutateAsync(input);
        if (order && !isDraft && !('isLocal' in order)) {
          tellWaiting(draft, order);
          void wasJudgedOtherwise(draft, order).then(
            // By newer prices and rules, which the next order needs, too.
            (isNews) => void (isNews && refreshTables(queryClient, ...PRICES)),
          );
        }
        kept.finish();
        if (isDraft) notice.success('Rascunho salvo com sucesso!');
        onSaved();
        return 'saved';
      } catch (error) {
        if (isChangedMeanwhile(error)) {
          // What the user is about to be asked about, and nothing that comes later.
          newest.current = await readVersion(read().editedOrder!.id).catch(() => null);
          if (newest.current) return 'changed';
          notice.error('Erro ao atualizar pedido', { description: explainFailure(error) });
        }
        // The mutation has told the user; the form keeps everything that was typed.
        if (isDraft) console.error('Error saving draft:', error);
        return 'failed';
      } finally {
        isUnderWay.current = false;
      }
    },
    [read, kept, roteiroId, recommendActionId, onSaved, create.mutateAsync, update.mutateAsync, queryClient],
  );

  const [isWaiting, setIsWaiting] = useState(false);
  /** The form counts as saving meanwhile: if it could be left, its order would be saved all the same. */
  const waitForAdditions = useCallback(async () => {
    if (additions.size === 0) return;
    setIsWaiting(true);
    await Promise.all(additions).finally(() => setIsWaiting(false));
  }, [additions]);

  const saveOrder = useCallback(
    async (overwrites?: boolean): Promise<SaveResult> => {
      await waitForAdditions();
      const draft = read();
      if (!draft.deliveryDate) return 'failed';
      if (draft.items.length === 0) {
        notice.error('Não é possível salvar um pedido sem itens. Adicione pelo menos um produto.');
        return 'failed';
      }
      if (isSaveBlocked(draft)) {
        const reason = blockMessage(draft);
        if (reason) notice.error(reason);
        return 'failed';
      }
      return save(false, overwrites);
    },
    [read, save, waitForAdditions],
  );

  const saveDraft = useCallback(
    async (overwrites?: boolean): Promise<SaveResult> => {
      await waitForAdditions();
      const { customerBlocked, missingHeaderFields } = orderChecks(read());
      if (customerBlocked || missingHeaderFields.length > 0) {
        notice.error(customerBlocked ? BLOCKED_CUSTOMER : missingFieldsText(missingHeaderFields));
        return 'failed';
      }
      return save(true, overwrites);
    },
    [read, save, waitForAdditions],
  );

  return { saveOrder, saveDraft, isSaving: isWaiting || create.isPending || update.isPending };
}
