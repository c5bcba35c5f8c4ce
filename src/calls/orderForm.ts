import { useEffect } from 'react';
import { createOpening } from './opening';

export type OrderFormRequest = {
  /** Whom a new order is for. */
  clienteId?: string;
  /** The stored order to change. */
  orderId?: string;
  /** The stored order to copy into a new one. */
  replicateFromOrderId?: string;
  /** The visit that the saved order closes. */
  roteiroId?: string;
  recommendActionId?: string;
};

export const orderForm = createOpening<OrderFormRequest>();
export const orderFormOffer = createOpening<true>();

/** Opens the order form over the page; it closes with that page. */
export const openOrderForm = orderForm.open;

/** For a page that offers the form: its catalog is read while the page is idle, so that the form opens at once. */
export function useOrderFormAtHand() {
  useEffect(() => {
    orderFormOffer.open(true);
    return orderFormOffer.close;
  }, []);
}
