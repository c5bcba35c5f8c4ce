/*
 * Asks for the details of a transfer from one's own account and sends it. The draft hook holds the
 * fields and the sending, and the caller holds whether the dialog is open.
 */
import { Alert, Stack } from '@mantine/core';
import { IconAlertTriangle } from '@tabler/icons-react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { KpiTile } from '@/kit/marks/KpiTile';
import { formatMoney } from '@/shared/money';
import type { FlexMonthAccount } from '../data/ownAccount';
import { TransferFields, useTransferDraft } from './TransferFields';

type Props = { open: boolean; onOpenChange: (open: boolean) => void; fromAccount: FlexMonthAccount };

export function FlexTransferDialog({ open, onOpenChange, fromAccount }: Props) {
  // Held at this level rather than inside the form, and shared with TransferFields, which edits
  // the same draft. Its request is missing as long as the draft can't be sent, and that disables
  // the submit button.
  const transfer = useTransferDraft(fromAccount);
  // Passed along with the promise of the sending instead of being called on submit, so the dialog
  // isn't closed before the transfer has been tried.
  const close = () => onOpenChange(false);
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Transferir Saldo FLEX"
      submitLabel={transfer.isPending ? 'Transferindo...' : 'Confirmar Transferência'}
      submitDisabled={!transfer.request}
      // What was filled in is still there when the dialog opens again.
      changed={false}
      onSubmit={() => closeWhenDone(transfer.send(), close)}
    >
      <Stack gap="md">
        <span>Transfira parte do seu saldo para outro usuário</span>
        <KpiTile title="Seu saldo disponível" value={formatMoney(fromAccount.current_balance)} />
        <TransferFields
          transfer={transfer}
          amountLabel="Valor a transferir"
          opening="Você está transferindo"
        />
        <Alert color="yellow" icon={<IconAlertTriangle size={18} aria-hidden />}>
          Transferências são irreversíveis. Verifique os dados antes de confirmar.
        </Alert>
      </Stack>
    </FormDialog>
  );
}
