import type { StateLook } from '../../list/rules/orderStatus';

/** The states through which people take an order by hand. */
export const orderDetailStatusConfig = {
  draft: { label: 'Rascunho', tone: 'neutral' },
  pending: { label: 'Aguardando', tone: 'warning' },
  approved: { label: 'Aprovado', tone: 'success' },
  shipped: { label: 'Em trânsito', tone: 'accent' },
  delivered: { label: 'Entregue', tone: 'success' },
  cancelled: { label: 'Cancelado', tone: 'danger' },
} as const satisfies Record<string, StateLook>;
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
export const effectiveStatusOf = (status: string | null) =>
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
