import { isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';
import { explainFailure } from '@/shared/errors';
import { createListeners } from '@/shared/listeners';
import { notice } from '@/shared/notices';
import { countOf } from '@/shared/text';
import { getConnectionState, isNavigatorOnline } from '../connection/monitor';
import { refreshQueries } from '../queries/refreshQueries';
import { isDue, SESSION_EXPIRED } from '../rules/sendFailures';
import {
  isRefusedOrder,
  mayHaveArrived,
  type OrderOutboxEntry,
  type OrderOutboxStatus,
} from '../rules/storedRecords';
import { getOfflineScope } from '../store/offlineContext';
import { listRowsToCreate, replayMutationQueue } from './mutationQueue';
import {
  claimOutboxOrder,
  discardOutboxOrder,
  insertOutboxOrder,
  insertSentOrder,
  listAllOutboxOrders,
  listOrdersSince,
  type NewOutboxOrder,
  noteOrderArrival,
  type OutboxInsertResult,
  resetStuckOutboxOrders,
  updateUnsentOrder,
} from './orderStore';
import { recordOutboxFlush } from './outboxFlushes';
import { onWorkElsewhere } from './ownWork';
import { findSender, resolveOutboxIdentity } from './sender';
import { arrivalOf, findArrivedOrder, type OutboxSendResult, sendOutboxOrder } from './sendOrder';
import { deleteUnsentWork } from './unsentWork';
import { whileAlone } from './whileAlone';

export type OutboxFlushResult = { sent: number; failed: number; errors: { id: string; error: string }[] };

/** Another user's orders stay on the device untouched: neither shown, counted nor sent. */
export const listOutboxOrders = async (status?: OrderOutboxStatus) =>
  ownOf(await listAllOutboxOrders(status));

/** Older ones have long been in every answer of the backend. */
const DAYS_AS_OWN_WORK = 3;

export const listRecentOwnOrders = async () =>
  ownOf(await listOrdersSince(Date.now() - DAYS_AS_OWN_WORK * 24 * 60 * 60_000));

function ownOf(entries: readonly OrderOutboxEntry[]): OrderOutboxEntry[] {
  const { userId, tenantId } = resolveOutboxIdentity();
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

/** Refused ones and those that have to try again, too: none of them is at the office. */
export const countPendingOutboxOrders = async () => (await listUnsentOutboxOrders()).length;

const pendingCounts = createListeners<number>();

export const subscribePendingOrderCount = pendingCounts.add;

const notifyPendingOrderCount = async () => pendingCounts.notify(await countPendingOutboxOrders());

onWorkElsewhere(() => void notifyPendingOrderCount());

const localNumberOf = (id: string) => `RASCUNHO-${id.slice(0, 8).toUpperCase()}`;

/**
 * Keeps the order until it is sent. Id and idempotency key belong to the order's content and were made before
 * its first attempt, so that neither a second tap nor a lost answer makes a second order.
 */
export async function enqueueOrder(order: NewOutboxOrder): Promise<OutboxInsertResult> {
  const scope = getOfflineScope();
  const tenantId = order.tenantId ?? (scope.userId === order.userId ? scope.tenantId : null);
  // Such an order would lie on the device unseen and never be sent.
  if (!tenantId) throw new Error('Empresa não identificada: conecte-se uma vez para poder salvar pedidos.');

  const { id, pedido, itens, roteiroUpdate, idempotencyKey, userId, flexConsumido, triedAt } = order;
  const result = await insertOutboxOrder({
    id,
    numeroLocal: localNumberOf(id),
    pedido,
    itens,
    roteiroUpdate,
    idempotencyKey,
    tenantId,
    userId,
    ...(flexConsumido !== undefined && { flexConsumido }),
    ...(triedAt && { triedAt }),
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

/** Never fails: the order is safe, and only the lists read before it would lack it until they are read again. */
export async function rememberSentOrder(
  order: NewOutboxOrder & Pick<OrderOutboxEntry, 'remoteId' | 'arrived'>,
): Promise<void> {
  try {
    await insertSentOrder({ ...order, numeroLocal: localNumberOf(order.id) });
    await notifyPendingOrderCount();
  } catch (error) {
    console.warn('[pedidoOutbox] Pedido enviado não guardado neste aparelho:', error);
  }
}

const LONGEST_LOOK_MS = 3_000;

/** An attempt whose answer was lost may have brought the order there. Null without a network: nobody can tell. */
async function hasArrived(entry: OrderOutboxEntry): Promise<boolean | null> {
  if (entry.arrivedAt !== undefined) return true;
  const sender = isOutboxOnline() ? await findSender(entry.userId) : null;
  if (!sender) return null;
  const look = withNetworkTimeout(findArrivedOrder(entry.idempotencyKey, sender), LONGEST_LOOK_MS);
  const arrived = await look.catch(() => undefined);
  if (arrived === undefined) return null;
  if (arrived) await noteOrderArrival(entry.id, arrivalOf(arrived, entry.triedAt));
  return arrived !== null;
}

/** The next attempt may be half an hour away, and until then such an order would count twice in all that is read. */
export async function lookForUnansweredOrders(): Promise<void> {
  for (const entry of (await listRecentOwnOrders()).filter(mayHaveArrived)) {
    const isThere = await hasArrived(entry);
    if (isThere === null) return;
    if (isThere) refreshQueries('create_pedido_com_itens');
  }
}

/**
 * While the user was asked, the order may have gone out: it would arrive although it was told as discarded. Answers
 * whether the office may have it all the same.
 */
export async function discardUnsentOrder(id: string): Promise<{ isInDoubt: boolean }> {
  await resetStuckOutboxOrders();
  const entry = (await listOutboxOrders()).find((order) => order.id === id);
  const isThere = entry ? await hasArrived(entry) : false;
  if (isThere) {
    // Finds it there, too, and ends its visit.
    await retryOutboxOrder(id);
    throw new Error('Pedido já foi enviado');
  }
  const tooLate = await discardOutboxOrder(id);
  await notifyPendingOrderCount();
  if (tooLate) throw new Error(tooLate === 'sent' ? 'Pedido já foi enviado' : 'Pedido já está sendo enviado');
  return { isInDoubt: isThere === null && mayHaveArrived(entry!) };
}

/** For an order whose customer another window is sending, or which has to try again itself. */
const LOOK_AGAIN_MS = 10_000;
const NEEDS_EARLIER = 'O cliente deste pedido ainda não foi enviado';

/**
 * Customers and visits made without signal go out first. An order whose customer hasn't arrived stays as it is: the
 * backend would refuse it, ten times over.
 */
async function holdBackTooEarly(orders: readonly OrderOutboxEntry[]): Promise<ReadonlySet<string>> {
  const needs = ({ pedido, roteiroUpdate }: OrderOutboxEntry) => [pedido.cliente_id, roteiroUpdate?.id];
  const toCreate = await listRowsToCreate();
  if (!orders.some((order) => needs(order).some((id) => id && toCreate.has(id)))) return new Set();
  await replayMutationQueue();
  const missing = await listRowsToCreate();
  const tooEarly = orders.filter(({ pedido }) => missing.has(pedido.cliente_id));
  for (const { id, pedido } of tooEarly) {
    // A refused customer waits for the user, who then asks for everything to be sent.
    const isOnItsWay = missing.get(pedido.cliente_id) === 'waiting';
    await updateUnsentOrder(id, {
      lastError: NEEDS_EARLIER,
      nextAttemptAt: isOnItsWay ? Date.now() + LOOK_AGAIN_MS : null,
    });
  }
  return new Set(tooEarly.map(({ id }) => id));
}

async function sendAndCount(claimed: OrderOutboxEntry): Promise<OutboxSendResult> {
  const outcome = await sendOutboxOrder(claimed);
  await notifyPendingOrderCount();
  return outcome;
}

/** The backend's own word of what has arrived can be missed while its channel opens again. */
const CHANGED_BY_ORDERS = ['create_pedido_com_itens', 'roteiros_visita'] as const;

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
  if ((await holdBackTooEarly([entry])).has(id)) return { ok: false, error: NEEDS_EARLIER };
  const claimed = await claimOutboxOrder(id);
  if (!claimed) return { ok: false, error: 'Pedido já está sendo enviado' };
  const outcome = await sendAndCount(claimed);
  if (outcome.ok) refreshQueries(...CHANGED_BY_ORDERS);
  return outcome;
}

/** The salesperson told the customer that it is on its way. He hears of the first refusal, and of the last. */
async function tellRefused(failed: readonly OrderOutboxEntry[]) {
  if (failed.length === 0) return;
  const isNews = ({ id, status }: OrderOutboxEntry) =>
    failed.some((before) => before.id === id && (status === 'dead' || !before.wasRefused));
  const refused = (await listOutboxOrders()).filter(isRefusedOrder).filter(isNews);
  if (refused.length === 0) return;
  const [{ lastError }] = refused as [OrderOutboxEntry];
  notice.error(
    `${countOf(refused.length, 'pedido não foi aceito', 'pedidos não foram aceitos')} pelo servidor`,
    {
      id: 'pedidos-recusados',
      description: `${explainFailure(lastError).replace(/\.$/, '')}. Veja em Pedidos o que fazer`,
      duration: 12_000,
    },
  );
}

let flushUnderWay: Promise<unknown> = Promise.resolve();

/** Sends what is due. New orders go before those that failed, so that one bad order holds nothing back. */
export async function flushOrderOutbox(): Promise<OutboxFlushResult> {
  const nothing: OutboxFlushResult = { sent: 0, failed: 0, errors: [] };
  if (!isOutboxOnline()) return nothing;
  const flush = whileAlone('pedidos', nothing, async () => {
    const result: OutboxFlushResult = { sent: 0, failed: 0, errors: [] };
    await resetStuckOutboxOrders();
    if (!(await findSender())) return result;

    const now = Date.now();
    const waiting = [...(await listOutboxOrders('pending')), ...(await listOutboxOrders('error'))];
    const due = waiting.filter((entry) => isDue(entry, now));
    const tooEarly = await holdBackTooEarly(due);
    for (const { id } of due) {
      if (tooEarly.has(id)) continue;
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
    await tellRefused(due.filter(({ id }) => result.errors.some((failure) => failure.id === id)));
    if (result.sent > 0) refreshQueries(...CHANGED_BY_ORDERS);
    if (result.sent > 0 || result.failed > 0) recordOutboxFlush(result.sent, result.failed);
    await lookForUnansweredOrders();
    return result;
  });
  flushUnderWay = Promise.allSettled([flushUnderWay, flush]).then(() => {});
  return flush;
}

export const endOfOrderFlush = () => flushUnderWay;

/** Before stock and FLEX are downloaded: of rows read while an order arrives nobody can tell whether they hold it. */
export async function sendOrdersFirst(): Promise<void> {
  flushOrderOutbox().catch((error) => console.warn('[pedidoOutbox] Envio antes da carga falhou:', error));
  await flushUnderWay;
}
