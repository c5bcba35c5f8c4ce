/*
 * Collects the text that goes with an approval or a rejection and sends both to the backend. One
 * dialog serves both decisions: `kind` chooses the words, whether a text is required and which
 * mutation runs. The version of the order that was on the screen at opening travels along as
 * `seenAt`, so that the write can refuse an order that changed since.
 */
import { Textarea } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { notice } from '@/shared/notices';
import { useAprovarPedido, useRejeitarPedido } from '../data/approvals';
import { type HeldOrder, type HoldReason, holdReasonWords } from '../rules/priceApproval';
import { WaitReasons } from './WaitReasons';

export type DecisionKind = 'approve' | 'reject';

type Props = {
  order: HeldOrder;
  reason: HoldReason;
  /** Stays as it is while the dialog fades. */
  kind: DecisionKind;
  open: boolean;
  onClose: () => void;
};

/** Asks for the reason of a decision, and writes both. */
export function DecisionDialog({ order, reason, kind, open, onClose }: Props) {
  const [text, setText] = useState('');
  // While the reason is typed the salesperson may change the order; the decision is about what was seen.
  const [seenAt, setSeenAt] = useState(order.updated_at);
  useOnOpen(open, () => setSeenAt(order.updated_at));
  const approve = useAprovarPedido();
  const reject = useRejeitarPedido();
  const isRejecting = kind === 'reject';
  // With reasons such as ['Cliente bloqueado.'] the approval sentence ends in "que espera por:"
  // and their list follows; without them the words of `reason` are used.
  const reasons = order.motivos_espera ?? [];
  // What the lines show besides need not be why it waits.
  const words = holdReasonWords[reasons.length > 0 ? 'outro' : reason];

  // The component stays mounted while closed, so the text is emptied here; else a rejection's
  // reason would turn up in the next approval.
  function close() {
    setText('');
    onClose();
  }

  function submit() {
    // A text of blanks counts as none, but only a rejection stops here; an approval may go
    // without.
    if (isRejecting && text.trim() === '') return notice.error('Informe o motivo da rejeição');
    const decision = { pedidoId: order.id, motivo: text, seenAt };
    return closeWhenDone((isRejecting ? reject : approve).mutateAsync(decision), close);
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={isRejecting ? 'Rejeitar Pedido' : 'Aprovar Pedido'}
      submitLabel={isRejecting ? 'Confirmar Rejeição' : 'Confirmar Aprovação'}
      danger={isRejecting}
      changed={false}
      onSubmit={submit}
    >
      <p>
        {isRejecting
          ? `Você está prestes a rejeitar o pedido ${order.numero}. Este pedido será cancelado.`
          : `Você está prestes a aprovar o pedido ${order.numero} ${words.approving}`}
      </p>
      {!isRejecting && reasons.length > 0 && <WaitReasons reasons={reasons} />}
      <Textarea
        label={isRejecting ? 'Motivo da rejeição' : 'Justificativa (opcional)'}
        withAsterisk={isRejecting}
        rows={3}
        placeholder={isRejecting ? 'Informe o motivo da rejeição...' : words.placeholder}
        value={text}
        onChange={(event) => setText(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
