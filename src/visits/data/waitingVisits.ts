/*
 * Collects the visit changes recorded on this device into one list. Writes already sent and writes
 * still waiting are read for the visits table and filled out with the customer's name, address and
 * position, so a change can be shown without a further lookup. Unsent orders that carry a visit
 * update are then turned into closing changes of their own and put after the writes.
 */
import { readOfferedCliente } from '@/customers/portfolio/data/clientes';
import type { Cliente } from '@/customers/portfolio/rules/customer';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { listWaitingWrites } from '@/offline/outbox/mutationQueue';
import { listUnsentOutboxOrders } from '@/offline/outbox/orderOutbox';
import { listSentWrites } from '@/offline/outbox/sentWrites';
import { isRefusedOrder } from '@/offline/rules/storedRecords';
import { readCatalogRow } from '@/offline/store/catalogRows';
import type { VisitaRoteiro } from '../rules/visita';
import type { VisitChange } from '../rules/waitingChanges';

export type VisitedCustomer = Partial<
  Pick<
    Cliente,
    | 'nome_fantasia'
    | 'razao_social'
    | 'endereco'
    | 'numero'
    | 'bairro'
    | 'cidade'
    | 'uf'
    | 'telefone'
    | 'latitude'
    | 'longitude'
  >
>;

/** What a visit shows of its customer. */
export const customerColumns = (cliente: VisitedCustomer | null | undefined) => ({
  cliente_nome: customerNameOf(cliente),
  cliente_endereco: cliente?.endereco || null,
  cliente_numero: cliente?.numero || null,
  cliente_bairro: cliente?.bairro || null,
  cliente_cidade: cliente?.cidade || null,
  cliente_uf: cliente?.uf || null,
  cliente_telefone: cliente?.telefone || null,
  cliente_latitude: Number(cliente?.latitude) || null,
  cliente_longitude: Number(cliente?.longitude) || null,
});

/** What this device has changed about visits, oldest first; an order taken on a visit closes it, too. */
export async function listOwnVisitChanges(): Promise<VisitChange[]> {
  // The three reads do not depend on each other, so they run together; if one fails, the whole
  // list fails.
  const [sent, waiting, orders] = await Promise.all([
    listSentWrites('roteiros_visita'),
    listWaitingWrites('roteiros_visita'),
    listUnsentOutboxOrders(),
  ]);
  // Sent writes go before waiting ones. Their `at` is renamed to `sentAt`, and having that key is
  // what later tells a sent write from a waiting one.
  const writes = [...sent.map(({ at, ...write }) => ({ ...write, sentAt: at })), ...waiting];
  const changes = writes.map(async (write): Promise<VisitChange> => {
    const { type } = write;
    const change = write.data as VisitChange['data'];
    const when = 'sentAt' in write ? { sentAt: write.sentAt } : {};
    // Deletes and writes that name no customer pass through as they are. Filling them in would put
    // null customer columns into a change that never touched the customer.
    if (type === 'delete' || !change.cliente_id) return { type, data: change, ...when };
    const cliente =
      (await readCatalogRow<VisitedCustomer>('clientes', change.cliente_id)) ??
      (await readOfferedCliente(change.cliente_id));
    return { type, data: { ...change, ...customerColumns(cliente) }, ...when };
  });
  const closed = orders.flatMap((order): VisitChange[] => {
    // A refused order does not close its visit, nor does one taken outside a visit.
    if (!order.roteiroUpdate || isRefusedOrder(order)) return [];
    const { id, latitude, longitude } = order.roteiroUpdate;
    // The position is taken as a pair: with one coordinate missing or 0, neither is put into the
    // change.
    const place: Partial<VisitaRoteiro> = latitude && longitude ? { latitude, longitude } : {};
    return [{ type: 'update', data: { id, status: 'realizada', ...place } }];
  });
  // Promise.all keeps the order of the writes, however long each customer lookup takes.
  return [...(await Promise.all(changes)), ...closed];
}
