import { groupBy } from '@/shared/groupBy';
import type { VendedorId } from '@/shared/ids';

/** Who serves a customer: the one in its record, and all with an active link. */
export type Service = { vendedor_id: VendedorId | null; vinculos: VendedorId[] };

export type PendingTransfer = {
  id: string;
  clientIds: readonly string[];
  toSalespersonId: VendedorId;
  /** Of each customer when the movement was added: whom the map showed, and what an undo brings back. */
  originals: ReadonlyMap<string, { shown: VendedorId | null; service: Service }>;
};

export type Destination = Service & { cliente_id: string };

export type TransferHistoryEntry = {
  id: string;
  toSalespersonId: VendedorId;
  from: readonly (VendedorId | null)[];
  before: readonly Destination[];
};

/** The last movement decides where a customer goes, the first one knows where it came from. */
function finalAssignments(pending: readonly PendingTransfer[]) {
  const assignments = new Map<
    string,
    { clienteId: string; to: VendedorId; shown: VendedorId | null; service: Service }
  >();
  for (const { clientIds, toSalespersonId: to, originals } of pending) {
    for (const clienteId of clientIds) {
      const known = assignments.get(clienteId);
      assignments.set(clienteId, known ? { ...known, to } : { clienteId, to, ...originals.get(clienteId)! });
    }
  }
  return [...assignments.values()];
}

export const destinationsOf = (pending: readonly PendingTransfer[]): Destination[] =>
  finalAssignments(pending).map(({ clienteId, to }) => ({
    cliente_id: clienteId,
    vendedor_id: to,
    vinculos: [to],
  }));

/** One entry for each salesperson who got customers, the latest first. */
export const historyOf = (pending: readonly PendingTransfer[], newId: () => string): TransferHistoryEntry[] =>
  [...groupBy(finalAssignments(pending), ({ to }) => to)]
    .map(([toSalespersonId, moved]) => ({
      id: newId(),
      toSalespersonId,
      from: [...new Set(moved.map(({ shown }) => shown))],
      before: moved.map(({ clienteId, service }) => ({ cliente_id: clienteId, ...service })),
    }))
    .reverse();
