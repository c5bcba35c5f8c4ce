/*
 * Offers the status changes, editing and deletion that the order's rules allow this user. A chosen
 * status goes one of three ways: cancelling opens the dialog for the reason, approving a held
 * order uses the approval write, and the rest updates the status directly. A completed
 * cancellation or deletion closes the surrounding dialog, while the other status changes leave it
 * open to show the new state.
 */
import { Button } from '@mantine/core';
import { useState } from 'react';
import { useIsAdmin, useIsLeader } from '@/access/data/roles';
import { isNetworkErrorMessage } from '@/backend/network';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { errorMessageOf } from '@/shared/errors';
import { useAprovarPedido } from '../../approval/data/approvals';
import type { PedidoListRow } from '../../list/rules/orderRow';
import { useDeletePedido, useUpdatePedidoStatus } from '../data/orderWrites';
import { type ManualStatus, orderActionsFor, orderDetailStatusConfig } from '../rules/statusChanges';
import { CancelOrderDialog } from './CancelOrderDialog';
import styles from './detail.module.css';

/**
 * Approving and shipping ask first; cancelling has a dialog of its own, and the remaining targets
 * are written at once. They are functions because the order number goes into the text.
 */
const confirmations = {
  approved: (numero: string) => ({
    title: 'Aprovar Pedido',
    message: `Tem certeza que deseja aprovar o pedido ${numero}?`,
  }),
  shipped: (numero: string) => ({
    title: 'Enviar Pedido',
    message: `Tem certeza que deseja marcar o pedido ${numero} como "Em trânsito"?`,
  }),
} as const;

type Props = {
  order: PedidoListRow;
  onOpenChange: (open: boolean) => void;
  onEdit?: (orderId: string) => void;
};

/** Where the status of a saved order is changed by hand. */
export function OrderStatusButtons({ order, onOpenChange, onEdit }: Props) {
  // While the role is loading or could not be read, the user counts as no administrator and is
  // offered correspondingly less.
  const isAdmin = useIsAdmin().data === true;
  // `targets` is kept beside the filtered `offered`: if 3 are possible and 2 are offered, the
  // difference brings up the note that a leader must approve the prices.
  const { targets, canEdit, canDelete } = orderActionsFor(order, isAdmin);
  const { isLeader } = useIsLeader();
  const [isCancelling, setIsCancelling] = useState(false);
  const update = useUpdatePedidoStatus();
  const approve = useAprovarPedido();
  const remove = useDeletePedido();
  // One flag for both writes: each status button shows as loading and takes no click while either
  // runs, so a second decision can't overtake the first.
  const isBusy = update.isPending || approve.isPending;
  // It may have arrived although its answer was lost; pressed again it gets into the history.
  const isUnanswered =
    approve.variables?.pedidoId === order.id &&
    approve.error !== null &&
    isNetworkErrorMessage(errorMessageOf(approve.error));
  // Whoever took the order must not accept its prices himself.
  const offered = targets.filter((target) => target !== 'approved' || !order.aguarda_aprovacao || isLeader);

  async function choose(target: ManualStatus) {
    // Nothing is written here; the dialog does that once it has a reason.
    if (target === 'cancelled') return setIsCancelling(true);
    const question = target === 'approved' || target === 'shipped' ? confirmations[target] : null;
    if (question && !(await confirmAction(question(order.numero)))) return;
    // The second condition is for an order whose refreshed row no longer says it is held, although
    // the approval sent from here got no answer. Without it the repeated press would take the
    // plain status update.
    if (target === 'approved' && (order.aguarda_aprovacao || isUnanswered)) {
      // As it stood when the question was asked: the salesperson may have changed it since.
      approve.mutate({ pedidoId: order.id, motivo: '', seenAt: order.updated_at });
    } else update.mutate({ order, status: target });
  }

  async function askToDelete() {
    const isSure = await confirmAction({
      title: 'Excluir Pedido',
      message: (
        <>
          Tem certeza que deseja excluir permanentemente o pedido <strong>{order.numero}</strong>?
          <br />
          <br />
          <span className={styles.discount}>Esta ação não pode ser desfeita.</span>
        </>
      ),
      confirmLabel: 'Excluir Permanentemente',
      danger: true,
    });
    // Closes only after the deletion succeeded; if it is refused, the order stays open in front of
    // the user.
    if (isSure) remove.mutate(order.id, { onSuccess: () => onOpenChange(false) });
  }

  return (
    <>
      {targets.length > 0 ? (
        <div>
          <p className={styles.quiet}>Alterar status para:</p>
          <div className={styles.buttons}>
            {offered.map((target) => (
              <Button
                key={target}
                size="sm"
                variant={target === 'cancelled' ? 'outline' : 'filled'}
                color={target === 'cancelled' ? 'red' : undefined}
                loading={isBusy}
                onClick={() => choose(target)}
              >
                {orderDetailStatusConfig[target].label}
              </Button>
            ))}
          </div>
          {offered.length < targets.length && (
            <p className={styles.quiet}>A aprovação dos preços cabe a um líder ou administrador.</p>
          )}
        </div>
      ) : (
        <p className={styles.quiet}>Este pedido não pode mais ser alterado.</p>
      )}
      {((canEdit && onEdit) || canDelete) && (
        <div className={styles.buttons}>
          {canEdit && onEdit && (
            <Button
              variant="default"
              size="sm"
              onClick={() => {
                // This dialog closes before the caller is given the id, the same sequence as when
                // an order is copied.
                onOpenChange(false);
                onEdit(order.id);
              }}
            >
              Editar pedido
            </Button>
          )}
          {canDelete && (
            <Button variant="subtle" color="red" size="sm" loading={remove.isPending} onClick={askToDelete}>
              Excluir pedido
            </Button>
          )}
        </div>
      )}
      <CancelOrderDialog
        order={order}
        open={isCancelling}
        onClose={() => setIsCancelling(false)}
        onCancelled={() => onOpenChange(false)}
      />
    </>
  );
}
