/*
 * Asks for a reason and cancels the order with it. The order is captured when the dialog opens,
 * and that snapshot, not the live prop, goes into the write, which matches on its status and so
 * changes nothing if the order has moved on. The text on the screen keeps following the live
 * order.
 */
import { Textarea } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import type { PedidoListRow } from '../../list/rules/orderRow';
import { useCancelPedido } from '../data/orderWrites';
import styles from './detail.module.css';

type Props = { order: PedidoListRow; open: boolean; onClose: () => void; onCancelled: () => void };

export function CancelOrderDialog({ order, open, onClose, onCancelled }: Props) {
  const [motivo, setMotivo] = useState('');
  // While the reason is typed the order may go on its way; the decision was about what stood there before.
  const [seen, setSeen] = useState(order);
  useOnOpen(open, () => setSeen(order));
  const cancel = useCancelPedido();

  // Clears the reason as well, because the component stays mounted while closed and would greet
  // the next opening with the old text.
  function close() {
    setMotivo('');
    onClose();
  }

  // Trimmed just as in the check that disables the submit button, so blanks alone never count as a
  // reason; "  erro " is sent as "erro".
  const submit = () =>
    closeWhenDone(cancel.mutateAsync({ order: seen, motivo: motivo.trim() }), () => {
      close();
      onCancelled();
    });

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Cancelar Pedido"
      submitLabel="Confirmar Cancelamento"
      cancelLabel="Voltar"
      submitDisabled={motivo.trim() === ''}
      changed={false}
      danger
      onSubmit={submit}
    >
      <p className={styles.text}>
        Informe o motivo do cancelamento do pedido <strong>{order.numero}</strong>.
        <br />O estoque reservado será devolvido automaticamente.
      </p>
      {(order.envio_erp_desde || order.enviado_erp_em) && (
        <p className={styles.text}>O ERP não é avisado: cancele lá também o que já recebeu deste pedido.</p>
      )}
      <Textarea
        label="Motivo do cancelamento"
        withAsterisk
        rows={3}
        placeholder="Ex: Cliente desistiu da compra, erro no pedido..."
        value={motivo}
        onChange={(event) => setMotivo(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
