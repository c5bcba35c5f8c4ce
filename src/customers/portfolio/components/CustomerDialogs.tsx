import { createContext, type ReactNode, useCallback, useContext, useState } from 'react';
import { BoletosDialog } from '../../receivables/components/BoletosDialog';
import { ClienteFormDialog } from '../../registration/components/ClienteFormDialog';
import { ClienteAgendarVisitaDialog } from '../../scheduling/components/ClienteAgendarVisitaDialog';
import { type Cliente, clienteDisplayName } from '../rules/customer';
import { RealocarClienteDialog, VincularClienteVendedorDialog } from './VendedorDialogs';

type Kind = 'edit' | 'bills' | 'visit' | 'linkSeller' | 'move';

const OpenDialog = createContext<(kind: Kind, cliente: Cliente) => void>(() => {});

export const useOpenCustomerDialog = () => useContext(OpenDialog);

/**
 * The dialogs about one customer of a list. They stand outside its cards: a card that the list takes away, after
 * a scroll or a change from another device, must not take half a form along.
 */
export function CustomerDialogs({ children }: { children: ReactNode }) {
  const [asked, setAsked] = useState<{ kind: Kind; cliente: Cliente } | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  const openDialog = useCallback((kind: Kind, cliente: Cliente) => {
    setAsked({ kind, cliente });
    setIsOpen(true);
  }, []);
  return (
    <OpenDialog value={openDialog}>
      {children}
      {/* Another customer gets fresh dialogs; the last one stays drawn while it closes. */}
      {asked && (
        <Dialog key={asked.cliente.id + asked.kind} {...asked} open={isOpen} onOpenChange={setIsOpen} />
      )}
    </OpenDialog>
  );
}

type DialogProps = { kind: Kind; cliente: Cliente; open: boolean; onOpenChange: (open: boolean) => void };

function Dialog({ kind, cliente, ...state }: DialogProps) {
  const who = { clienteId: cliente.id, clienteNome: clienteDisplayName(cliente) };
  switch (kind) {
    case 'edit':
      return <ClienteFormDialog {...state} cliente={cliente} />;
    case 'bills':
      return <BoletosDialog {...state} cliente={cliente} />;
    case 'visit':
      return <ClienteAgendarVisitaDialog {...state} {...who} />;
    case 'linkSeller':
      return <VincularClienteVendedorDialog {...state} {...who} />;
    case 'move':
      return <RealocarClienteDialog {...state} {...who} />;
  }
}
