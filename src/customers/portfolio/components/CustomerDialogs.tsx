import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react';
import { useIsAdmin } from '@/access/data/roles';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { BoletosDialog } from '../../receivables/components/BoletosDialog';
import { ClienteFormDialog } from '../../registration/components/ClienteFormDialog';
import { ClienteAgendarVisitaDialog } from '../../scheduling/components/ClienteAgendarVisitaDialog';
import { useDesvincularClienteTodos, useVincularCliente } from '../data/linkWrites';
import { type Cliente, clienteDisplayName } from '../rules/customer';
import { RealocarClienteDialog, VincularClienteVendedorDialog } from './VendedorDialogs';

type Kind = 'edit' | 'bills' | 'visit' | 'linkSeller' | 'move';

type Desk = {
  openDialog: (kind: Kind, cliente: Cliente) => void;
  link: (clienteId: string) => void;
  unlink: (clienteId: string) => void;
  /** The customer whose portfolio is being changed right now. */
  changingId: string | null;
  isAdmin: boolean;
  isPhone: boolean;
};

const DeskContext = createContext<Desk | null>(null);

export function useCustomerDesk(): Desk {
  const desk = useContext(DeskContext);
  if (!desk) throw new Error('useCustomerDesk must be used within CustomerDialogs');
  return desk;
}

/**
 * What a list of customers does with one of them, held once for all its cards. The dialogs stand outside the
 * cards: one that the list takes away, after a scroll or a change from another device, must not take half a form
 * along.
 */
export function CustomerDialogs({ children }: { children: ReactNode }) {
  const [asked, setAsked] = useState<{ kind: Kind; cliente: Cliente } | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  const isAdmin = useIsAdmin().data === true;
  const isPhone = useIsPhone();
  const { mutate: link, isPending: isLinking, variables: linkedId } = useVincularCliente();
  const { mutate: unlink, isPending: isUnlinking, variables: unlinkedId } = useDesvincularClienteTodos();
  const changingId = (isLinking && linkedId) || (isUnlinking && unlinkedId) || null;
  const openDialog = useCallback((kind: Kind, cliente: Cliente) => {
    setAsked({ kind, cliente });
    setIsOpen(true);
  }, []);
  const desk = useMemo(
    () => ({ openDialog, link, unlink, changingId, isAdmin, isPhone }),
    [openDialog, link, unlink, changingId, isAdmin, isPhone],
  );
  return (
    <DeskContext value={desk}>
      {children}
      {/* Another customer gets fresh dialogs; the last one stays drawn while it closes. */}
      {asked && (
        <Dialog key={asked.cliente.id + asked.kind} {...asked} open={isOpen} onOpenChange={setIsOpen} />
      )}
    </DeskContext>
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
