import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { ticketForm } from '@/calls/ticketForm';
import { LateDialog } from '@/kit/dialogs/LateDialog';
import { loadedAhead } from '@/kit/page/part';

const loadForm = loadedAhead(() => import('./AbrirChamadoDialog'), { ofTheDay: true });

/** Where `openTicketForm` opens the form. */
export function TicketFormHost() {
  const { pathname } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the form goes with the page that opened it
  useEffect(() => ticketForm.close, [pathname]);
  return <TicketForm key={pathname} />;
}

/** Stays in place when closed: what was typed about a customer is there at the next opening. */
function TicketForm() {
  const request = ticketForm.useRequest();
  const [last, setLast] = useState(request);
  if (request && request !== last) setLast(request);
  if (!last) return null;
  return (
    <LateDialog
      load={loadForm}
      isOpen={request !== null}
      onClose={ticketForm.close}
      failureTitle="Não foi possível abrir o chamado"
    >
      {({ AbrirChamadoDialog }) => (
        <AbrirChamadoDialog
          key={last.clienteId}
          open={request !== null}
          onOpenChange={(open) => !open && ticketForm.close()}
          defaultClienteId={last.clienteId}
        />
      )}
    </LateDialog>
  );
}
