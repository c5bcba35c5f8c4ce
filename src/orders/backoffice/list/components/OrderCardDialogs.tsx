/*
 * Keeps the ticket and WhatsApp dialogs for a whole list of orders and lets the cards open them
 * through a context. A card calls useOrderCardDialogs and passes an order or a prepared message;
 * the provider stores it and renders the matching dialog beside its children.
 */
import { createContext, type ReactNode, useContext, useState } from 'react';
import { orderDocuments } from '../../documents/components/useOrderDocuments';
import { WhatsAppShareDialog } from '../../documents/components/WhatsAppShareDialog';
import { whatsAppLink } from '../../documents/rules/whatsApp';
import { AbrirChamadoDialog } from '../../tickets/components/AbrirChamadoDialog';
import type { PedidoListRow } from '../rules/orderRow';

type PreparedMessage = { message: string; pdfUrl: string; telefone: string };
type Open = { openTicket: (order: PedidoListRow) => void; share: (prepared: PreparedMessage) => void };

const OpenContext = createContext<Open | null>(null);

export function useOrderCardDialogs(): Open {
  const open = useContext(OpenContext);
  if (!open) throw new Error('Order cards need OrderCardDialogs around their list');
  return open;
}

/**
 * What the cards of a list open. It stands outside of the cards: one that leaves the list, because somebody else
 * changed its order, must not take along what is being typed.
 */
export function OrderCardDialogs({ children }: { children: ReactNode }) {
  // Closing only turns isOpen off and keeps the order, so the dialog stays mounted. Its key is the
  // order's id: another order starts a fresh dialog, while the same one finds its state again.
  const [ticket, setTicket] = useState<{ order: PedidoListRow; isOpen: boolean } | null>(null);
  const [prepared, setPrepared] = useState<PreparedMessage | null>(null);
  // Created once, so opening a dialog does not change the context value and re-render every card
  // that reads it.
  const [open] = useState<Open>(() => ({
    openTicket: (order) => setTicket({ order, isOpen: true }),
    share: setPrepared,
  }));

  async function send(message: string, telefone: string) {
    // The dialog closes only after this succeeds; if it throws, the prepared message stays on
    // screen.
    (await orderDocuments()).openWhatsApp(whatsAppLink(message, telefone));
    setPrepared(null);
  }

  return (
    <OpenContext value={open}>
      {children}
      {prepared && (
        <WhatsAppShareDialog open onOpenChange={() => setPrepared(null)} onSend={send} {...prepared} />
      )}
      {ticket && (
        <AbrirChamadoDialog
          key={ticket.order.id}
          open={ticket.isOpen}
          onOpenChange={(isOpen) => setTicket({ ...ticket, isOpen })}
          defaultPedidoId={ticket.order.id}
          defaultPedidoNumero={ticket.order.numero}
          defaultPedidoClienteNome={ticket.order.cliente_nome}
          defaultClienteId={ticket.order.cliente_id ?? undefined}
        />
      )}
    </OpenContext>
  );
}
