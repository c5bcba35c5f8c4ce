import { Modal } from '@mantine/core';
import { PageSpinner } from '@/kit/PageSpinner';
import { type OrderFormInputs, useOrderForm } from '../data/useOrderForm';

export type OrderFormDialogProps = Omit<OrderFormInputs, 'onSaved'> & {
  open: boolean;
  /** With false when the form closes itself: after a save, and after the user has left it. */
  onOpenChange: (open: boolean) => void;
};

/**
 * The one form in which orders are taken, changed and copied: `orderId` changes that order,
 * `replicateFromOrderId` copies it into a new one, `preselectedClientId` begins one for that customer.
 */
export function OrderFormDialog({ open, ...props }: OrderFormDialogProps) {
  // Taken off the screen when closed: the next order starts from nothing.
  return open ? <OpenOrderForm {...props} /> : null;
}

function OpenOrderForm({ onOpenChange, ...inputs }: Omit<OrderFormDialogProps, 'open'>) {
  const form = useOrderForm({ ...inputs, onSaved: () => onOpenChange(false) });
  return (
    <Modal opened onClose={() => onOpenChange(false)} fullScreen title="Novo Pedido">
      {form.isLoading && <PageSpinner />}
    </Modal>
  );
}
