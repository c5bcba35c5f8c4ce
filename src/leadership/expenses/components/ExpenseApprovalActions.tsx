/*
 * Offers the approve and reject buttons for one expense. Approval is sent at once, while rejection
 * goes through a dialog that demands a reason. Both report to the same onSuccess, and the bar is
 * shown for a submitted expense, during a call and after one that ended in a network error.
 */
import { Button, Text, Textarea } from '@mantine/core';
import { useState } from 'react';
import { isNetworkErrorMessage } from '@/backend/network';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { ActionBar } from '@/kit/page/ActionBar';
import { errorMessageOf } from '@/shared/errors';
import { useApproveSupervisorExpense, useRejectSupervisorExpense } from '../data/expenses';

type Props = { expenseId: string; isSubmitted: boolean; onSuccess?: () => void };

export function ExpenseApprovalActions({ expenseId, isSubmitted, onSuccess }: Props) {
  const approve = useApproveSupervisorExpense();
  const reject = useRejectSupervisorExpense();
  const [isRejecting, setIsRejecting] = useState(false);
  // Text of spaces alone keeps the submit button disabled, but the reason is sent as typed, not
  // trimmed. Cancelling the dialog keeps it for the next opening.
  const [reason, setReason] = useState('');
  // One pending decision disables both buttons, so approval and rejection cannot be started side
  // by side. It also keeps the bar in place should isSubmitted turn false before the call has
  // ended.
  const isBusy = approve.isPending || reject.isPending;
  // A decision whose answer was lost may have arrived; only pressed again it gets its reason into the history.
  const isUnanswered = [approve, reject].some(
    ({ error }) => error && isNetworkErrorMessage(errorMessageOf(error)),
  );

  return (
    <>
      {(isSubmitted || isBusy || isUnanswered) && (
        <ActionBar>
          <Button variant="outline" color="red" disabled={isBusy} onClick={() => setIsRejecting(true)}>
            Reprovar
          </Button>
          <Button
            color="green"
            loading={approve.isPending}
            disabled={isBusy}
            onClick={() => approve.mutate({ id: expenseId }, { onSuccess })}
          >
            Aprovar
          </Button>
        </ActionBar>
      )}
      <FormDialog
        opened={isRejecting}
        onClose={() => setIsRejecting(false)}
        title="Reprovar despesa"
        submitLabel="Confirmar Reprovação"
        submitDisabled={reason.trim() === ''}
        danger
        size="sm"
        onSubmit={() =>
          closeWhenDone(reject.mutateAsync({ id: expenseId, comment: reason }), () => {
            // Runs once the rejection has gone through; after a failure the reason is still there
            // to send again. The caller is told last, when the dialog's own state is already
            // reset.
            setIsRejecting(false);
            setReason('');
            onSuccess?.();
          })
        }
      >
        <Text>Informe o motivo da reprovação. O supervisor será notificado.</Text>
        <Textarea
          aria-label="Motivo da reprovação"
          placeholder="Motivo da reprovação..."
          rows={4}
          value={reason}
          onChange={(event) => setReason(event.currentTarget.value)}
        />
      </FormDialog>
    </>
  );
}
