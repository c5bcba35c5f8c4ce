import { isNetworkErrorMessage } from '@/backend/network';
import { createListeners } from '@/shared/listeners';
import { getConnectionState, isNavigatorOnline } from '../connection/monitor';
import { isDue, SESSION_EXPIRED } from '../rules/sendFailures';
import type { OrderOutboxEntry, OrderOutboxStatus } from '../rules/storedRecords';
import { getOfflineScope } from '../store/offlineContext';
import {
  claimOutboxOrder,
  discardOutboxOrder,
  insertOutboxOrder,
  listAllOutboxOrders,
  type NewOutboxOrder,
  type OutboxInsertResult,
  resetStuckOutboxOrders,
  updateUnsentOrder,
} from './orderStore';
import { recordOutboxFlush } from './outboxFlushes';
import { findSender, resolveOutboxIdentity } from './sender';
import { type OutboxSendResult, sendOutboxOrder } from './sendOrder';
import { deleteUnsentWork } from './unsentWork';
import { whileAlone } from './whileAlone';

export type OutboxFlushResult = { sent: number; failed: number; errors: { id: string; error: string }[] };

/** Another user's orders stay on the device untouched: neither shown, counted nor sent. */
export async function listOutboxOrders(status?: OrderOutboxStatus): Promise<OrderOutboxEntry[]> {
  const { userId, tenantId } = resolveOutboxIdentity();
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

export async function deleteOutboxOrder(id: string): Promise<void> {
  await deleteUnsentWork('pedidoOutbox', id);
  await notifyPendingOrderCount();
}

/** While the user was asked, the order may have gone out: it would arrive although it was told as discarded. */
export async function discardUnsentOrder(id: string): Promise<void> {
  await resetStuckOutboxOrders();
  const tooLate = await discardOutboxOrder(id);
  await notifyPendingOrderCount();
  if (tooLate) throw new Error(tooLate === 'sent' ? 'Pedido já foi enviado' : 'Pedido já está sendo enviado');
}

async function sendAndCount(claimed: OrderOutboxEntry): Promise<OutboxSendResult> {
  const outcome = await sendOutboxOrder(claimed);
  await notifyPendingOrderCount();
  return outcome;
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
  return claimed ? sendAndCount(claimed) : { ok: false, error: 'Pedido já está sendo enviado' };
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
      const outcome = await sendAndCount(claimed);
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
