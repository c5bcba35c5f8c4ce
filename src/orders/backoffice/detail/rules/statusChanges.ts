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

/** What the detail shows and offers for a stored status. */
export function orderActionsFor(storedStatus: string | null) {
  const status = effectiveStatusOf(storedStatus);
  const known = isManual(status) ? status : null;
  return {
    status,
    shown: known ?? 'pending',
    targets: known ? pedidoStatusTransitions[known] : [],
    canEdit: status === 'draft' || status === 'pending',
    canDelete: ['draft', 'pending', 'cancelled'].includes(status),
  };
}
