import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { orderForm, orderFormOffer } from '@/calls/orderForm';
import { OrderFormDialog } from './OrderFormDialog';

/** Where `openOrderForm` opens the form. */
export function OrderFormHost() {
  const request = orderForm.useRequest();
  const isOffered = orderFormOffer.useRequest() !== null;
  const { pathname } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the form goes with the page that opened it
  useEffect(() => orderForm.close, [pathname]);
  if (!request && !isOffered) return null;
  const { clienteId, ...inputs } = request ?? {};
  return (
    <OrderFormDialog
      open={request !== null}
      onOpenChange={(open) => !open && orderForm.close()}
      preselectedClientId={clienteId}
      {...inputs}
    />
  );
}
