import { useState } from 'react';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import type { OrderForm } from '../../data/useOrderForm';
import { orderChecks } from '../../rules/checks/orderChecks';

export type SaveQuestion = 'confirmChanges' | 'sendOrKeep' | 'leaveDraft' | 'draftOrSend';

const confirmOverwriting = () =>
  confirmAction({
    title: 'O pedido mudou enquanto você o editava',
    message:
      'Ele foi salvo de novo depois que você o abriu. Se continuar, o que está nesta tela substitui essas mudanças.',
    confirmLabel: 'Salvar assim mesmo',
    cancelLabel: 'Voltar',
    danger: true,
  });

/** From the press on a save button to the save, through the question that the order's state asks for. */
export function useSaveFlow(form: OrderForm) {
  const { draft, send, saveOrder, saveDraft } = form;
  const [asked, setAsked] = useState<SaveQuestion | null>(null);
  const { isSaving, isSaveBlocked } = form;
  const isEdit = draft.mode === 'edit';
  const canKeep = draft.clientId !== '' && !isSaving;
  const { requiresApproval, rulesLoading } = orderChecks(draft);

  // Forgotten, not hidden: it would open by itself as soon as a further product lifts the block. Rules that are read
  // anew, as when the line is lost, take a moment and forget nothing.
  if (asked === 'confirmChanges' && isSaveBlocked && !rulesLoading) setAsked(null);

  function requestSave() {
    if (!draft.keepAsDraft) setAsked(isEdit ? 'confirmChanges' : 'sendOrKeep');
    else if (isEdit) setAsked('draftOrSend');
    else void saveDraft();
  }

  async function saveAsked(save: OrderForm['saveOrder']) {
    setAsked(null);
    let result = await save();
    while (result === 'changed' && (await confirmOverwriting())) result = await save(true);
  }

  return {
    question: asked,
    ask: setAsked,
    requestSave,
    saveOrder: () => void saveAsked(saveOrder),
    saveDraft: () => void saveAsked(saveDraft),
    setKeepAsDraft: (keep: boolean) => send({ type: 'draftKept', keep }),
    isSaving,
    canKeep,
    canRequest: draft.keepAsDraft ? canKeep : !isSaveBlocked,
    offersDraft: !isEdit || draft.editedOrder?.status === 'draft',
    requiresApproval,
  };
}

export type SaveFlow = ReturnType<typeof useSaveFlow>;
