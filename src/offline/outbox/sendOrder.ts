import { supabase } from '@/backend/client';
import { isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';
import { SEND_LIMIT_MS } from '@/shared/backoff';
import { errorMessageOf } from '@/shared/errors';
import { recordConnectionSample } from '../connection/monitor';
import {
  afterFailure,
  describeOutboxError,
  isAlreadyThere,
  isPermanentOutboxError,
  SESSION_EXPIRED,
} from '../rules/sendFailures';
import type { OrderOutboxEntry } from '../rules/storedRecords';
import { updateOutboxOrder, updateUnsentOrder } from './orderStore';
import { findSender } from './sender';

export type OutboxSendResult = { ok: true } | { ok: false; error: string };

/** Sends an order that was claimed, and keeps what became of it. */
export async function sendOutboxOrder(entry: OrderOutboxEntry): Promise<OutboxSendResult> {
  const sender = await findSender(entry.userId);
  if (!sender) {
    await updateUnsentOrder(entry.id, { status: 'pending' });
    return { ok: false, error: SESSION_EXPIRED };
  }
  try {
    await createOrder(entry, sender.authorization);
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
  const closing = supabase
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
  let reason: string;
  try {
    // A line that falls silent here would hold back every order that waits behind this one.
    const { data, error } = await withNetworkTimeout(closing, SEND_LIMIT_MS);
    if (!error && data?.length) return;
    reason = error?.message ?? 'nenhuma linha afetada (RLS ou visita inexistente)';
  } catch (failure) {
    reason = errorMessageOf(failure);
  }
  console.warn(
    `[pedidoOutbox] Pedido ${numeroLocal} enviado, mas a visita ${visit.id} não foi fechada:`,
    reason,
  );
}
