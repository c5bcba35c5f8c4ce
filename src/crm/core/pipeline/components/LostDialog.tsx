import { TextInput } from '@mantine/core';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';

type Props = { open: boolean; onAnswer: (reason: string) => void };

/** Asks why, not whether: without an answer the deal is lost all the same, and the buttons say so. */
export function LostDialog({ open, onAnswer }: Props) {
  const [reason, setReason] = useState('');
  useOnOpen(open, () => setReason(''));
  return (
    <FormDialog
      opened={open}
      onClose={() => onAnswer('')}
      title="Marcar como perdido"
      cancelLabel="Perdido sem motivo"
      submitLabel="Salvar motivo"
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
