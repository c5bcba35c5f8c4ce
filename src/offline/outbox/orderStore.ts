import { STUCK_AFTER_MS } from '@/shared/backoff';
import { isLongAgo } from '../rules/sendFailures';
import type { OrderOutboxEntry, OrderOutboxStatus } from '../rules/storedRecords';
import { openOfflineDb } from '../store/database';
import { changeUnsentWork } from './unsentWork';

/** The orders as they lie in the local database, of all users of the device. */
const KEEP_SENT_MS = 30 * 24 * 60 * 60_000;

export type NewOutboxOrder = Pick<
  OrderOutboxEntry,
  | 'id'
  | 'pedido'
  | 'itens'
  | 'roteiroUpdate'
  | 'idempotencyKey'
  | 'tenantId'
  | 'userId'
  | 'flexConsumido'
  | 'triedAt'
>;
export type OutboxInsertResult = 'created' | 'duplicate-id' | 'duplicate-key';

export const insertOutboxOrder = (
  order: NewOutboxOrder & Pick<OrderOutboxEntry, 'numeroLocal'>,
): Promise<OutboxInsertResult> =>
  changeUnsentWork('pedidoOutbox', async (store) => {
    if (await store.getKey(order.id)) return 'duplicate-id';
    const { idempotencyKey } = order;
    if (idempotencyKey && (await store.index('by-idempotencyKey').getKey(idempotencyKey)))
      return 'duplicate-key';
    await store.add({
      ...order,
      status: 'pending',
      lastError: null,
      retries: 0,
      createdAt: Date.now(),
      lastTryAt: null,
      sentAt: null,
      remoteId: null,
    });
    return 'created';
  });

/** What the backend took at once, for the lists and sums that were read before it. */
export const insertSentOrder = (
  order: NewOutboxOrder & Pick<OrderOutboxEntry, 'numeroLocal' | 'remoteId' | 'arrived'>,
): Promise<unknown> =>
  changeUnsentWork('pedidoOutbox', (store) => {
    const now = Date.now();
    const times = { createdAt: now, lastTryAt: now, sentAt: now };
    return store.put({ ...order, ...times, status: 'sent', lastError: null, retries: 0 });
  });

/** Reads and writes in one transaction, so that of two senders only one gets the entry. */
export const claimOutboxOrder = (id: string): Promise<OrderOutboxEntry | undefined> =>
  changeUnsentWork('pedidoOutbox', async (store) => {
    const entry = await store.get(id);
    if (entry?.status !== 'pending' && entry?.status !== 'error') return undefined;
    const lastTryAt = Date.now();
    const triedAt = [...(entry.triedAt ?? []), lastTryAt];
    const claimed: OrderOutboxEntry = { ...entry, status: 'syncing', lastTryAt, triedAt };
    await store.put(claimed);
    return claimed;
  });

/** What became of it when it could no longer be taken back; null when it is gone from the device. */
export const discardOutboxOrder = (id: string): Promise<'syncing' | 'sent' | null> =>
  changeUnsentWork('pedidoOutbox', async (store) => {
    const status = (await store.get(id))?.status;
    if (status === 'syncing' || status === 'sent') return status;
    await store.delete(id);
    return null;
  });

const changeOrder = (
  id: string,
  fields: Partial<OrderOutboxEntry>,
  when: (entry: OrderOutboxEntry) => boolean = () => true,
): Promise<void> =>
  changeUnsentWork('pedidoOutbox', async (store) => {
    const entry = await store.get(id);
    if (entry && when(entry)) await store.put({ ...entry, ...fields });
  });

export const updateOutboxOrder = (id: string, fields: Partial<OrderOutboxEntry>) => changeOrder(id, fields);

/** An attempt that gave up may end after another one that arrived: a sent order stays sent. */
export const updateUnsentOrder = (id: string, fields: Partial<OrderOutboxEntry>) =>
  changeOrder(id, fields, (entry) => entry.status !== 'sent');

/** The first word of it stands. */
export const noteOrderArrival = (id: string, arrivedAt: number) =>
  changeOrder(id, { arrivedAt }, (entry) => entry.arrivedAt === undefined);

/** Oldest first. */
export async function listAllOutboxOrders(status?: OrderOutboxStatus): Promise<OrderOutboxEntry[]> {
  const db = await openOfflineDb();
  if (!status) return db.getAllFromIndex('pedidoOutbox', 'by-createdAt');
  const entries = await db.getAllFromIndex('pedidoOutbox', 'by-status', status);
  return entries.sort((a, b) => a.createdAt - b.createdAt);
}

/** Those since a moment, and whatever still waits from before. */
export async function listOrdersSince(moment: number): Promise<OrderOutboxEntry[]> {
  const db = await openOfflineDb();
  const recent = await db.getAllFromIndex('pedidoOutbox', 'by-createdAt', IDBKeyRange.lowerBound(moment));
  const waiting = await Promise.all(
    (['pending', 'syncing', 'error', 'dead'] as const).map((status) => listAllOutboxOrders(status)),
  );
  return [...waiting.flat().filter(({ createdAt }) => createdAt < moment), ...recent];
}

const sweepOrders = (
  status: OrderOutboxStatus,
  since: 'lastTryAt' | 'sentAt',
  maxAgeMs: number,
  becomes: (entry: OrderOutboxEntry) => OrderOutboxEntry | null,
): Promise<number> =>
  changeUnsentWork('pedidoOutbox', async (store) => {
    const entries = await store.index('by-status').getAll(status);
    const old = entries.filter((entry) => isLongAgo(entry[since] ?? entry.createdAt, maxAgeMs));
    await Promise.all(
      old.map((entry) => {
        const changed = becomes(entry);
        return changed ? store.put(changed) : store.delete(entry.id);
      }),
    );
    return old.length;
  });

/** Orders whose sending was cut off by the end of the app go back into the queue. */
export async function resetStuckOutboxOrders(maxAgeMs = STUCK_AFTER_MS): Promise<number> {
  const count = await sweepOrders('syncing', 'lastTryAt', maxAgeMs, (entry) => ({
    ...entry,
    status: 'pending',
  }));
  if (count > 0) console.warn(`[offlineDb] ${count} pedido(s) presos em envio devolvidos à fila`);
  return count;
}

export const purgeSentOutboxOrders = (maxAgeMs = KEEP_SENT_MS): Promise<number> =>
  sweepOrders('sent', 'sentAt', maxAgeMs, () => null);

export const forgetSentOrders = (): Promise<void> =>
  changeUnsentWork('pedidoOutbox', async (store) => {
    const sent = await store.index('by-status').getAllKeys('sent');
    await Promise.all(sent.map((id) => store.delete(id)));
  });
