import type { PedidoListRow } from '../../list/rules/orderRow';
import { manualStatusConfig as orderDetailStatusConfig } from '../../list/rules/orderStatus';

export { orderDetailStatusConfig };
export type ManualStatus = keyof typeof orderDetailStatusConfig;

export const pedidoStatusTransitions: Readonly<Record<ManualStatus, readonly ManualStatus[]>> = {
  draft: ['pending', 'cancelled'],
  pending: ['approved', 'cancelled'],
  approved: ['shipped', 'cancelled'],
  shipped: ['delivered'],
  delivered: [],
  cancelled: [],
};

const isManual = (status: string): status is ManualStatus => Object.hasOwn(orderDetailStatusConfig, status);

/** An order whose prices wait for approval counts as waiting. */
const effectiveStatusOf = (status: string | null) =>
  !status || status === 'pending_approval' ? 'pending' : status;

type Stored = { status: string | null } & Partial<Pick<PedidoListRow, 'enviado_erp_em' | 'envio_erp_desde'>>;

/** What the detail shows and offers. What the ERP holds, whole or in part, only an administrator cancels. */
export function orderActionsFor(order: Stored, isAdmin = false) {
  const status = effectiveStatusOf(order.status);
  const isOnItsWay = Boolean(order.envio_erp_desde);
  const isInErp = isOnItsWay || Boolean(order.enviado_erp_em);
  const isOpen = (status === 'draft' || status === 'pending') && !isInErp;
  const isOffered = (target: ManualStatus) =>
    target === 'cancelled' ? !isInErp || isAdmin : !isOnItsWay || target === 'approved';
  const known = isManual(status) ? status : null;
  return {
    status,
    shown: known ?? 'pending',
    targets: known ? pedidoStatusTransitions[known].filter(isOffered) : [],
    canEdit: isOpen,
    // The backend refuses to delete what somebody may be working on: such an order is cancelled.
    canDelete: (isOpen && status === 'draft') || status === 'cancelled',
  };
}
