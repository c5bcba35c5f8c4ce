import { supabase } from '@/backend/client';
import { isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';
import { SEND_LIMIT_MS, STUCK_AFTER_MS } from '@/shared/backoff';
import { errorMessageOf } from '@/shared/errors';
import { createListeners } from '@/shared/listeners';
import { getConnectionState, isNavigatorOnline, recordConnectionSample } from '../connection/monitor';
import {
  afterFailure,
  describeOutboxError,
  isAlreadyThere,
  isDue,
  isPermanentOutboxError,
  SESSION_EXPIRED,
} from '../rules/sendFailures';
import type { OrderOutboxEntry, OrderOutboxStatus } from '../rules/storedRecords';
import { openOfflineDb } from '../store/database';
import { getOfflineScope } from '../store/offlineContext';
import { recordOutboxFlush } from './outboxFlushes';
import { findSender, resolveOutboxIdentity } from './sender';
import { deleteUnsentWork, openUnsentWork } from './unsentWork';
import { whileAlone } from './whileAlone';

const KEEP_SENT_MS = 30 * 24 * 60 * 60_000;

export type NewOutboxOrder = Pick<
  OrderOutboxEntry,
  'id' | 'pedido' | 'itens' | 'roteiroUpdate' | 'idempotencyKey' | 'tenantId' | 'userId'
>;
export type OutboxInsertResult = 'created' | 'duplicate-id' | 'duplicate-key';
export type OutboxSendResult = { ok: true } | { ok: false; error: string };
export type OutboxFlushResult = { sent: number; failed: number; errors: { id: string; error: string }[] };

const openOrders = () => openUnsentWork('pedidoOutbox');

export async function insertOutboxOrder(
  order: NewOutboxOrder & Pick<OrderOutboxEntry, 'numeroLocal'>,
): Promise<OutboxInsertResult> {
  const tx = await openOrders();
  let result: OutboxInsertResult = 'created';
  if (await tx.store.getKey(order.id)) result = 'duplicate-id';
  else if (order.idempotencyKey && (await tx.store.index('by-idempotencyKey').getKey(order.idempotencyKey)))
    result = 'duplicate-key';
  else
    await tx.store.add({
      ...order,
      status: 'pending',
      lastError: null,
      retries: 0,
      createdAt: Date.now(),
      lastTryAt: null,
      sentAt: null,
      remoteId: null,
    });
  await tx.done;
  return result;
}

/** Reads and writes in one transaction, so that of two senders only one gets the entry. */
export async function claimOutboxOrder(id: string): Promise<OrderOutboxEntry | undefined> {
  const tx = await openOrders();
  const entry = await tx.store.get(id);
  const free = entry?.status === 'pending' || entry?.status === 'error';
  const claimed: OrderOutboxEntry | undefined =
    entry && free ? { ...entry, status: 'syncing', lastTryAt: Date.now() } : undefined;
  if (claimed) await tx.store.put(claimed);
  await tx.done;
  return claimed;
}

async function changeOrder(
  id: string,
  fields: Partial<OrderOutboxEntry>,
  when: (entry: OrderOutboxEntry) => boolean = () => true,
) {
  const tx = await openOrders();
  const entry = await tx.store.get(id);
  if (entry && when(entry)) await tx.store.put({ ...entry, ...fields });
  await tx.done;
}

export const updateOutboxOrder = (id: string, fields: Partial<OrderOutboxEntry>) => changeOrder(id, fields);

/** An attempt that gave up may end after another one that arrived: a sent order stays sent. */
const updateUnsentOrder = (id: string, fields: Partial<OrderOutboxEntry>) =>
  changeOrder(id, fields, (entry) => entry.status !== 'sent');

export async function deleteOutboxOrder(id: string): Promise<void> {
  await deleteUnsentWork('pedidoOutbox', id);
  await notifyPendingOrderCount();
}

/** For all users of the device, oldest first. */
export async function listAllOutboxOrders(status?: OrderOutboxStatus): Promise<OrderOutboxEntry[]> {
  const db = await openOfflineDb();
  if (!status) return db.getAllFromIndex('pedidoOutbox', 'by-createdAt');
  const entries = await db.getAllFromIndex('pedidoOutbox', 'by-status', status);
  return entries.sort((a, b) => a.createdAt - b.createdAt);
}

async function sweepOrders(
  status: OrderOutboxStatus,
  since: 'lastTryAt' | 'sentAt',
  maxAgeMs: number,
  becomes: (entry: OrderOutboxEntry) => OrderOutboxEntry | null,
): Promise<number> {
  const tx = await openOrders();
  const limit = Date.now() - maxAgeMs;
  const entries = await tx.store.index('by-status').getAll(status);
  const old = entries.filter((entry) => (entry[since] ?? entry.createdAt) < limit);
  await Promise.all(
    old.map((entry) => {
      const changed = becomes(entry);
      return changed ? tx.store.put(changed) : tx.store.delete(entry.id);
    }),
  );
  await tx.done;
  return old.length;
}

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

/** Another user's orders stay on the device untouched: neither shown, counted nor sent. */
export async function listOutboxOrders(status?: OrderOutboxStatus): Promise<OrderOutboxEntry[]> {
  const { userId, tenantId } = await resolveOutboxIdentity();
  const entries = await listAllOutboxOrders(status);
  return entries.filter(
    (entry) =>
      userId !== null &&
      entry.userId === userId &&
      entry.tenantId !== null &&
      (tenantId === null || entry.tenantId === tenantId),
  );
}

export const listUnsentOutboxOrders = async () =>
  (await listOutboxOrders()).filter((entry) => entry.status !== 'sent');

export const countPendingOutboxOrders = async () => (await listOutboxOrders('pending')).length;

const pendingCounts = createListeners<number>();

export const subscribePendingOrderCount = pendingCounts.add;

const notifyPendingOrderCount = async () => pendingCounts.notify(await countPendingOutboxOrders());

/**
 * Keeps the order until it is sent. Id and idempotency key belong to the order's content and were made before
 * its first attempt, so that neither a second tap nor a lost answer makes a second order.
 */
export async function enqueueOrder(order: NewOutboxOrder): Promise<OutboxInsertResult> {
  const scope = getOfflineScope();
  const tenantId = order.tenantId ?? (scope.userId === order.userId ? scope.tenantId : null);
  // Such an order would lie on the device unseen and never be sent.
  if (!tenantId) throw new Error('Empresa não identificada: conecte-se uma vez para poder salvar pedidos.');

  const numeroLocal = `RASCUNHO-${order.id.slice(0, 8).toUpperCase()}`;
  const { id, pedido, itens, roteiroUpdate, idempotencyKey, userId } = order;
  const result = await insertOutboxOrder({
    id,
    numeroLocal,
    pedido,
    itens,
    roteiroUpdate,
    idempotencyKey,
    tenantId,
    userId,
  });
  if (result !== 'created') {
    console.warn(`[pedidoOutbox] Enfileiramento ignorado (${result}) para ${id}`);
  }
  await notifyPendingOrderCount();
  return result;
}

/** Sends a claimed order. */
export async function sendOutboxOrder(entry: OrderOutboxEntry): Promise<OutboxSendResult> {
  const sender = await findSender(entry.userId);
  if (!sender) {
    await updateUnsentOrder(entry.id, { status: 'pending' });
    return { ok: false, error: SESSION_EXPIRED };
  }
  try {
    await createOrder(entry, sender.authorization);
    await notifyPendingOrderCount();
    return { ok: true };
  } catch (failure) {
    const error = errorMessageOf(failure);
    console.error(`[pedidoOutbox] Falha ao enviar ${entry.id}:`, error);
    const { dead, ...attempt } = afterFailure(entry.retries, isPermanentOutboxError(error));
    await updateUnsentOrder(entry.id, {
      ...attempt,
      status: dead ? 'dead' : 'error',
      lastError: describeOutboxError(error),
    });
    await notifyPendingOrderCount();
    if (isNetworkErrorMessage(error)) recordConnectionSample(false, { timeout: true });
    return { ok: false, error };
  }
}

async function createOrder(entry: OrderOutboxEntry, authorization: string): Promise<void> {
  const { data, error } = await withNetworkTimeout(
    supabase
      .rpc('create_pedido_com_itens', { p_pedido: entry.pedido as never, p_itens: entry.itens as never })
      .setHeader('Authorization', authorization),
    SEND_LIMIT_MS,
  );
  if (isAlreadyThere(error)) {
    await updateOutboxOrder(entry.id, { status: 'sent', sentAt: Date.now(), lastError: null });
    return;
  }
  const created = data as { id: string; numero: string | number | null } | null;
  if (error || !created) throw new Error(error?.message || 'sem retorno');

  if (entry.roteiroUpdate) await closeVisit(entry, entry.roteiroUpdate, created.id, authorization);
  await updateOutboxOrder(entry.id, {
    status: 'sent',
    sentAt: Date.now(),
    remoteId: created.id,
    lastError: null,
  });
  console.info(`[pedidoOutbox] Pedido ${entry.numeroLocal} enviado como ${created.numero ?? created.id}`);
  recordConnectionSample(true);
}

/** The order counts as sent whatever becomes of its visit. */
async function closeVisit(
  { numeroLocal }: OrderOutboxEntry,
  visit: NonNullable<OrderOutboxEntry['roteiroUpdate']>,
  orderId: string,
  authorization: string,
): Promise<void> {
  const { data, error } = await supabase
    .from('roteiros_visita')
    .update({
      status: 'realizada',
      pedido_id: orderId,
      data_visita: new Date().toISOString(),
      latitude: visit.latitude,
      longitude: visit.longitude,
    })
    .eq('id', visit.id)
    .select('id')
    .setHeader('Authorization', authorization);
  if (!error && data?.length) return;
  console.warn(
    `[pedidoOutbox] Pedido ${numeroLocal} enviado, mas a visita ${visit.id} não foi fechada:`,
    error?.message ?? 'nenhuma linha afetada (RLS ou visita inexistente)',
  );
}

const isOutboxOnline = () => isNavigatorOnline() && getConnectionState().isEffectivelyOnline;

/** The user asks for this one order: its waiting time doesn't count, and a given-up order gets another try. */
export async function retryOutboxOrder(id: string): Promise<OutboxSendResult> {
  if (!isOutboxOnline()) return { ok: false, error: 'Sem conexão — pedido permanece na fila' };
  await resetStuckOutboxOrders();
  const entry = (await listOutboxOrders()).find((order) => order.id === id);
  if (!entry) return { ok: false, error: 'Pedido não encontrado no outbox deste usuário' };
  if (entry.status === 'sent') return { ok: true };
  if (entry.status === 'dead' || entry.nextAttemptAt) {
    await updateUnsentOrder(id, { status: 'pending', nextAttemptAt: null });
  }
  const claimed = await claimOutboxOrder(id);
  return claimed ? sendOutboxOrder(claimed) : { ok: false, error: 'Pedido já está sendo enviado' };
}

/** Sends what is due. New orders go before those that failed, so that one bad order holds nothing back. */
export async function flushOrderOutbox(): Promise<OutboxFlushResult> {
  const nothing: OutboxFlushResult = { sent: 0, failed: 0, errors: [] };
  if (!isOutboxOnline()) return nothing;
  return whileAlone('pedidos', nothing, async () => {
    const result: OutboxFlushResult = { sent: 0, failed: 0, errors: [] };
    await resetStuckOutboxOrders();
    if (!(await findSender())) return result;

    const now = Date.now();
    const waiting = [...(await listOutboxOrders('pending')), ...(await listOutboxOrders('error'))];
    for (const { id } of waiting.filter((entry) => isDue(entry, now))) {
      const claimed = await claimOutboxOrder(id);
      if (!claimed) continue;
      const outcome = await sendOutboxOrder(claimed);
      if (outcome.ok) {
        result.sent += 1;
        continue;
      }
      if (outcome.error === SESSION_EXPIRED) break;
      result.failed += 1;
      result.errors.push({ id, error: outcome.error || 'erro desconhecido' });
      if (isNetworkErrorMessage(outcome.error)) break;
    }
    await notifyPendingOrderCount();
    if (result.sent > 0 || result.failed > 0) recordOutboxFlush(result.sent, result.failed);
    return result;
  });
}
