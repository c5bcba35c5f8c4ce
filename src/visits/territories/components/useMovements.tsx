/*
 * Collects planned customer moves in page state, writes them in one go and keeps what is needed to
 * take them back. Adding stores a snapshot of how the customers are served; saving reduces the
 * list to one destination per customer and turns it into history entries; undoing writes the
 * snapshot of one entry. Saving and undoing share one write function, and its answer decides
 * whether the lists change, so a failed write leaves both as they were.
 */
import { useRef, useState } from 'react';
import type { Cliente } from '@/customers/portfolio/rules/customer';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { explainFailure } from '@/shared/errors';
import { groupBy } from '@/shared/groupBy';
import { newId, type VendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { type PortfolioLink, useTransferClientes } from '../data/transfers';
import {
  type Destination,
  destinationsOf,
  historyOf,
  type PendingTransfer,
  type TransferHistoryEntry,
} from '../rules/movements';
import type { ChosenSeller } from './useTerritories';

/**
 * Up to 5 customers are added without a question; from 6 on the user has to confirm.
 */
const ASKED_ABOVE = 5;

/** Movements that wait to be written, and those that can be taken back, for as long as the page is open. */
export function useMovements(clientes: readonly Cliente[], links: readonly PortfolioLink[]) {
  const transfer = useTransferClientes();
  const [pending, setPending] = useState<readonly PendingTransfer[]>([]);
  /** Other salespeople may be on the map by now; a movement still says where it goes. */
  const [targetNames, setTargetNames] = useState<ReadonlyMap<VendedorId, string>>(new Map());
  const [history, setHistory] = useState<readonly TransferHistoryEntry[]>([]);

  // A ref and not state, because it changes at once, while transfer.isPending reaches the buttons
  // with a later render.
  const isRunning = useRef(false);
  /** A second tap comes before the buttons are off; it would tell and list the same movements twice. */
  async function write(destinations: readonly Destination[], failure: string): Promise<boolean> {
    // An empty list answers false too, so saving with nothing pending neither writes nor reports a
    // success.
    if (isRunning.current || destinations.length === 0) return false;
    isRunning.current = true;
    try {
      await transfer.mutateAsync(destinations);
      return true;
    } catch (error) {
      console.error(`${failure}:`, error);
      // The failure ends here as a notice and a false, so save and undo need no catch of their own
      // and each passes its own wording.
      notice.error(failure, { description: explainFailure(error) });
      return false;
    } finally {
      isRunning.current = false;
    }
  }

  /** Answers whether the movement was added. */
  async function add(
    clientIds: readonly string[],
    target: ChosenSeller,
    shownSellerOf: (clienteId: string) => VendedorId | null,
  ): Promise<boolean> {
    const isMeant =
      clientIds.length <= ASKED_ABOVE ||
      (await confirmAction({
        title: 'Confirmar movimentação',
        message: (
          <>
            <p>
              Você está prestes a adicionar <strong>{clientIds.length} clientes</strong> para transferência
              para <strong>{target.nome}</strong>.
            </p>
            <p>Deseja continuar?</p>
          </>
        ),
      }));
    if (!isMeant) return false;
    const ownLinks = groupBy(links, ({ cliente_id }) => cliente_id);
    const records = new Map(clientes.map((cliente) => [cliente.id, cliente]));
    // The service comes from the stored records and links, not from pending moves: a customer
    // already waiting in an earlier movement still gets its stored service here. Without a record
    // the salesperson is null, without links the list is empty.
    const originals = new Map(
      clientIds.map((id) => [
        id,
        {
          shown: shownSellerOf(id),
          service: {
            vendedor_id: (records.get(id)?.vendedor_id ?? null) as VendedorId | null,
            vinculos: (ownLinks.get(id) ?? []).map(({ vendedor_id }) => vendedor_id),
          },
        },
      ]),
    );
    setTargetNames((before) => new Map(before).set(target.id, target.nome));
    // Movements stay in the order they were added. finalAssignments depends on it, as the last one
    // that names a customer decides the target.
    setPending((before) => [...before, { id: newId(), clientIds, toSalespersonId: target.id, originals }]);
    notice.success(`${clientIds.length} cliente(s) adicionados. Clique "Salvar Tudo" para confirmar.`);
    return true;
  }

  function remove(id: string) {
    setPending((before) => before.filter((movement) => movement.id !== id));
    notice.info('Movimentação removida');
  }

  async function save() {
    const destinations = destinationsOf(pending);
    if (!(await write(destinations, 'Erro ao salvar transferências'))) return;
    // Uses the same pending list the destinations came from, and puts the new entries above those
    // of earlier saves.
    setHistory((before) => [...historyOf(pending, newId), ...before]);
    setPending([]);
    notice.success(`${destinations.length} cliente(s) transferido(s) com sucesso.`);
  }

  async function undo(entry: TransferHistoryEntry, fromNames: string) {
    // entry.before has the shape of a destination, with record and links as they were, so the
    // write that moves customers also brings them back. The entry goes away only after success and
    // can be tried again until then.
    if (!(await write(entry.before, 'Erro ao desfazer transferência'))) return;
    setHistory((before) => before.filter(({ id }) => id !== entry.id));
    notice.success(`${entry.before.length} cliente(s) retornado(s) para ${fromNames}`);
  }

  return { pending, history, targetNames, isWriting: transfer.isPending, add, remove, save, undo };
}

export type Movements = ReturnType<typeof useMovements>;
