import { customerNameOf } from '@/customers/rules/customerNameOf';
import type { VendedorId } from '@/shared/ids';
import { joinFilled } from '@/shared/text';
import type { OrderDraft } from '../draft';
import type { Market, OrderCustomer } from '../market';

export const customerOf = (draft: OrderDraft): OrderCustomer | null =>
  draft.market.customers.get(draft.clientId) ?? null;

/** A customer may have several salespeople: whoever of them takes the order sells it. */
export const sellerFor = ({ ownSeller, customers }: Market, clientId: string): VendedorId | null =>
  ownSeller?.customers.has(clientId) ? ownSeller.id : (customers.get(clientId)?.vendedor_id ?? null);

/** For whom the order counts, and whose budget it spends. An order opened for a visit names no salesperson. */
export const responsibleSellerOf = (draft: OrderDraft): VendedorId | null =>
  draft.vendedorIdOverride || sellerFor(draft.market, draft.clientId);

/** The stored order, while it is still for the same customer: he may be missing from the form's list. */
const sameCustomersOrder = (draft: OrderDraft) =>
  draft.editedOrder?.clientId === draft.clientId ? draft.editedOrder : null;

/** Decides on taxes, ceilings and campaigns. */
export const customerUf = (draft: OrderDraft): string | null =>
  (customerOf(draft) ? customerOf(draft)?.uf : sameCustomersOrder(draft)?.clientUf) || null;

export function paysST(draft: OrderDraft): boolean {
  const customer = customerOf(draft);
  if (customer) return customer.calcula_st !== 'N';
  const order = sameCustomersOrder(draft);
  return !!order && order.clientCalculaST !== 'N';
}

export const isCustomerBlocked = (draft: OrderDraft) =>
  customerOf(draft)?.status?.toLowerCase() === 'bloqueado';

/** What the customer's field shows. */
export function customerLabel(draft: OrderDraft): string | null {
  const customer = customerOf(draft);
  if (customer) return `${customer.codigo} - ${customerNameOf(customer)}`;
  const order = sameCustomersOrder(draft);
  if (order?.clientName) return joinFilled([order.clientCode, order.clientName], ' - ');
  return draft.clientId ? 'Cliente selecionado' : null;
}
