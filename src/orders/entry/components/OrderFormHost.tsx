/*
 * Holds the order form over the pages and loads its code apart from them. A request in `orderForm`
 * opens it; a mere offer mounts it closed, which lets the dialog read the catalog ahead. With
 * neither, nothing is rendered.
 */
import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { orderForm, orderFormOffer } from '@/calls/orderForm';
import { LateDialog } from '@/kit/dialogs/LateDialog';
import { loadedAhead } from '@/kit/page/part';

const loadForm = loadedAhead(() => import('./OrderFormDialog'), { ofTheDay: true });

/** Where `openOrderForm` opens the form. */
export function OrderFormHost() {
  const request = orderForm.useRequest();
  const isOffered = orderFormOffer.useRequest() !== null;
  // The effect on this path hands `close` back as its cleanup, so it runs when the path changes or
  // the host unmounts, not on mount.
  const { pathname } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the form goes with the page that opened it
  useEffect(() => orderForm.close, [pathname]);
  if (!request && !isOffered) return null;
  const { clienteId, ...inputs } = request ?? {};
  return (
    <LateDialog
      load={loadForm}
      isOpen={request !== null}
      onClose={orderForm.close}
      failureTitle="Não foi possível abrir o pedido"
    >
      {({ OrderFormDialog }) => (
        <OrderFormDialog
          open={request !== null}
          onOpenChange={(open) => !open && orderForm.close()}
          preselectedClientId={clienteId}
          {...inputs}
        />
      )}
    </LateDialog>
  );
}
