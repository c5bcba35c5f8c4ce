/*
 * Asks what has to be settled before an order is saved or changes between draft and sent. The save
 * flow holds a single question at a time, and each dialog is open while its own name is there, so
 * no two of them show together. Answers either save, change the draft mark, move on to another
 * question or clear the current one. The save functions clear the question themselves before they
 * start, which is why the answers that save do not call close.
 */
import { formatMoney } from '@/shared/money';
import { countOf } from '@/shared/text';
import { orderTotals } from '../../rules/checks/totals';
import type { OrderDraft } from '../../rules/draft';
import { isDraftStatus } from '../../rules/opening/openEdited';
import { ChoiceDialog } from './ChoiceDialog';
import type { SaveFlow } from './useSaveFlow';

/** The questions between the save button and the save. */
export function SaveDialogs({ draft, flow }: { draft: OrderDraft; flow: SaveFlow }) {
  const { question, ask, isSaving, canKeep, requiresApproval } = flow;
  // Clears the question whichever it is. Nothing is saved and the draft mark stays as it was.
  const close = () => ask(null);
  // Missing for a new order, hence the guarded reads below: the contents of a dialog are evaluated
  // even while it is closed.
  const { editedOrder } = draft;
  return (
    <>
      <ChoiceDialog
        opened={question === 'confirmChanges'}
        onClose={close}
        title="Confirmar alterações"
        choices={[
          { label: 'Confirmar', onChoose: flow.saveOrder },
          { label: 'Cancelar', onChoose: close, disabled: isSaving },
        ]}
      >
        Tem certeza que deseja salvar as alterações no pedido {editedOrder?.numero}?{'\n\n'}
        Total: {formatMoney(orderTotals(draft).soldTotal)} • {countOf(draft.items.length, 'item', 'itens')}
        {editedOrder && isDraftStatus(editedOrder.status) && (
          <>{'\n'}O pedido será enviado e deixará de ser rascunho.</>
        )}
      </ChoiceDialog>

      <ChoiceDialog
        opened={question === 'sendOrKeep'}
        onClose={close}
        title="O que deseja fazer com este pedido?"
        choices={[
          {
            label: requiresApproval ? 'Enviar para Aprovação' : 'Salvar e Enviar',
            onChoose: flow.saveOrder,
            color: requiresApproval ? 'yellow' : undefined,
            disabled: isSaving,
          },
          {
            label: 'Salvar Rascunho',
            // Marks the order as a draft besides saving it as one, so that the form agrees with
            // the choice made here. The mark alone saves nothing.
            onChoose: () => {
              flow.setKeepAsDraft(true);
              flow.saveDraft();
            },
            disabled: !canKeep,
          },
          { label: 'Voltar', onChoose: close, variant: 'subtle' },
        ]}
      >
        Escolha uma das opções abaixo para prosseguir.
      </ChoiceDialog>

      <ChoiceDialog
        opened={question === 'leaveDraft'}
        onClose={close}
        title="Tirar do rascunho?"
        choices={[
          {
            label: 'Tirar do rascunho',
            // Takes the mark off without saving; the order is sent only when the user saves
            // afterwards. requestSave does not raise this question, it has to be set through ask.
            onChoose: () => {
              flow.setKeepAsDraft(false);
              close();
            },
          },
          { label: 'Continuar em rascunho', onChoose: close },
        ]}
      >
        Este pedido vai deixar de ser rascunho e será enviado ao salvar.
      </ChoiceDialog>

      <ChoiceDialog
        opened={question === 'draftOrSend'}
        onClose={close}
        title="Este pedido está em rascunho"
        choices={[
          {
            label: 'Desativar rascunho e enviar',
            // Two steps on purpose: the mark is removed, then the confirmation takes this
            // question's place, and nothing is saved until that is answered. The checks for
            // sending apply from here on, so the save flow withdraws the confirmation if saving is
            // blocked and the rules are not still loading.
            onChoose: () => {
              flow.setKeepAsDraft(false);
              ask('confirmChanges');
            },
            disabled: isSaving,
          },
          { label: 'Manter em rascunho', onChoose: flow.saveDraft, disabled: !canKeep },
          { label: 'Voltar', onChoose: close, variant: 'subtle' },
        ]}
      >
        Deseja manter o pedido como rascunho ou desativar o rascunho e enviar o pedido?
      </ChoiceDialog>
    </>
  );
}
