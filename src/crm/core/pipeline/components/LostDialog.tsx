/*
 * Asks why a deal was lost and hands the answer to its caller; it writes nothing itself. Saving
 * passes the trimmed reason, the extra button passes an empty string, and closing passes nothing
 * at all, so the caller can tell "no reason" from "not lost after all".
 */
import { Button, TextInput } from '@mantine/core';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';

type Props = { open: boolean; onClose: () => void; onAnswer: (reason: string) => void };

/** The reason is optional, the deed is not a matter of closing the dialog: nothing brings a lost deal back. */
export function LostDialog({ open, onClose, onAnswer }: Props) {
  const [reason, setReason] = useState('');
  // The dialog stays mounted while closed, so a reason typed and abandoned earlier has to be
  // cleared on opening.
  useOnOpen(open, () => setReason(''));
  return (
    <FormDialog
      opened={open}
      onClose={onClose}
      title="Marcar como perdido"
      extraActions={
        <Button variant="default" onClick={() => onAnswer('')}>
          Perdido sem motivo
        </Button>
      }
      submitLabel="Salvar motivo"
      submitDisabled={!reason.trim()}
      changed={false}
      onSubmit={() => onAnswer(reason.trim())}
      size="sm"
    >
      <TextInput
        label="Motivo da perda (opcional):"
        value={reason}
        onChange={({ currentTarget }) => setReason(currentTarget.value)}
      />
    </FormDialog>
  );
}
