import { supabase } from '@/backend/client';
import { isNetworkErrorMessage } from '@/backend/network';
import { clockAheadMs } from '@/shared/clock';
import { errorMessageOf } from '@/shared/errors';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { joinFilled } from '@/shared/text';
import { toNumber } from '@/shared/toNumber';
import { recordConnectionSample } from '../connection/monitor';
import {
  afterFailure,
  attemptThatArrived,
  describeOutboxError,
  isAlreadyThere,
  isOrderRefusal,
  isPermanentOutboxError,
  SESSION_EXPIRED,
} from '../rules/sendFailures';
import { type OrderOutboxEntry, takenAt } from '../rules/storedRecords';
import { closeVisit } from './closeVisit';
import { noteOrderArrival, updateOutboxOrder, updateUnsentOrder } from './orderStore';
import { requestAs } from './requestAs';
import { findSender, type Sender } from './sender';

class OrderRefused extends Error {}

export type OutboxSendResult = { ok: true } | { ok: false; error: string };

const earlierAttempts = ({ triedAt = [] }: OrderOutboxEntry) => triedAt.slice(0, -1);

/** Sends an order that was claimed, and keeps what became of it. */
export async function sendOutboxOrder(entry: OrderOutboxEntry): Promise<OutboxSendResult> {
  const sender = await findSender(entry.userId);
  if (!sender) {
    await updateUnsentOrder(entry.id, { status: 'pending', triedAt: earlierAttempts(entry) });
    return { ok: false, error: SESSION_EXPIRED };
  }
  try {
    await createOrder(entry, sender);
    return { ok: true };
  } catch (failure) {
    const error = errorMessageOf(failure);
    console.error(`[pedidoOutbox] Falha ao enviar ${entry.id}:`, error);
    const { dead, ...attempt } = afterFailure(entry.retries, isPermanentOutboxError(error));
    await updateUnsentOrder(entry.id, {
      ...attempt,
      status: dead ? 'dead' : 'error',
      lastError: describeOutboxError(error),
      ...(failure instanceof OrderRefused && { wasRefused: true, triedAt: earlierAttempts(entry) }),
    });
    if (isNetworkErrorMessage(error)) recordConnectionSample(false, { timeout: true });
    return { ok: false, error };
  }
}

async function createOrder(entry: OrderOutboxEntry, sender: Sender): Promise<void> {
  const { data, error } = await requestAs(
    sender,
    supabase.rpc('create_pedido_com_itens', {
      p_pedido: entry.pedido as never,
      p_itens: entry.itens as never,
    }),
  );
  const wasThere = isAlreadyThere(error);
  const created = wasThere
    ? await findArrivedOrder(entry.idempotencyKey, sender)
    : (data as ArrivedOrder | null);
  if (!wasThere && (error || !created)) {
    throw new (isOrderRefusal(error) ? OrderRefused : Error)(error?.message || 'sem retorno');
  }
  await noteOrderArrival(
    entry.id,
    wasThere && created ? arrivalOf(created, earlierAttempts(entry)) : Date.now(),
  );

  const remoteId = created?.id ?? null;
  if (entry.roteiroUpdate) {
    await closeVisit(entry.roteiroUpdate, remoteId, sender, entry.tenantId, takenAt(entry));
  }
  await updateOutboxOrder(entry.id, {
    status: 'sent',
    sentAt: Date.now(),
    remoteId,
    lastError: null,
    ...(created && { arrived: { numero: created.numero?.toString() ?? null, status: created.status } }),
  });
  console.info(`[pedidoOutbox] Pedido ${entry.numeroLocal} enviado como ${created?.numero ?? remoteId}`);
  recordConnectionSample(true);
  if (created?.status === 'pending_approval' && entry.pedido.status !== 'pending_approval')
    tellHeldOrder(created);
  else if (created?.status === 'pending' && entry.flexConsumido !== undefined) {
    await tellDearerOrder(created, entry.flexConsumido, sender).catch(() => false);
  }
}

export type HeldOrderNews = { numero: string | number | null; motivos_espera: readonly string[] | null };

const MOST_TOLD = 4;

/** Why an order waits, as far as a notice has room: one reason a line. The order's own page lists them all. */
export function reasonsInNotice(reasons: readonly string[] | null): string {
  if (!reasons || reasons.length < 2) return reasons?.[0] ?? '';
  const told = reasons.length > MOST_TOLD ? reasons.slice(0, MOST_TOLD - 1) : reasons;
  const others = reasons.length - told.length;
  return joinFilled(
    [...told.map((reason) => `• ${reason}`), others > 0 && `E mais ${others} motivos, que estão no pedido.`],
    '\n',
  );
}

/** The salesperson has sent an order that was free to go, as far as he knew. */
export const tellHeldOrder = ({ numero, motivos_espera }: HeldOrderNews) =>
  notice.warning(joinFilled(['Pedido', numero?.toString(), 'aguarda aprovação'], ' '), {
    description: joinFilled(
      [reasonsInNotice(motivos_espera), 'Um líder ou administrador vai decidir.'],
      '\n',
    ),
    duration: 10_000,
  });

/** Each line is booked in whole cents. */
const A_CENT = 0.01;

/** What a stored order takes from its salesperson's budget; 0 where nobody could tell. */
export async function flexSpentBy(orderId: string, sender?: Sender): Promise<number> {
  const asked = supabase.rpc('flex_custos_pedido', { p_pedido_id: orderId });
  const { data } = await (sender ? requestAs(sender, asked) : asked);
  return (data ?? []).reduce((sum, { custo }) => sum + Math.max(0, toNumber(custo)), 0);
}

/** Prices or margins may have changed since the form announced what the order takes from the budget. True when told. */
export async function tellDearerOrder(
  { id, numero }: { id: string; numero?: string | number | null },
  announced: number,
  sender?: Sender,
): Promise<boolean> {
  const spent = await flexSpentBy(id, sender);
  if (spent < announced + A_CENT) return false;
  notice.warning(joinFilled(['Pedido', numero?.toString(), 'consumiu mais verba FLEX'], ' '), {
    description: `Foram ${formatMoney(spent)}, e não ${formatMoney(announced)}: preços ou margens mudaram desde que ele foi digitado.`,
    duration: 10_000,
  });
  return true;
}

type ArrivedOrder = HeldOrderNews & { id: string; status: string | null; created_at: string | null };

/** By this device's clock. */
export const arrivalOf = ({ created_at }: ArrivedOrder, triedAt: readonly number[] = []) =>
  attemptThatArrived(triedAt, created_at ? Date.parse(created_at) + clockAheadMs() : Date.now());

/** The answer that was lost: the order's visit still needs it. Null when the backend doesn't show the order. */
export async function findArrivedOrder(idempotencyKey: string, sender: Sender): Promise<ArrivedOrder | null> {
  const { data, error } = await requestAs(
    sender,
    supabase
      .from('pedidos')
      .select('id, numero, status, motivos_espera, created_at')
      .eq('idempotency_key', idempotencyKey),
  );
  // The next attempt ends here again, and no visit stays open.
  if (error && isNetworkErrorMessage(error.message)) throw new Error(error.message, { cause: error });
  return data?.[0] ?? null;
}
