/*
 * Saves a new order, either through one backend call or as an entry in the device's outbox.
 * `useCreateOrder` picks the order's memory and calls `createOrder`, which gives `sendOrQueue` one
 * function for each way. The memory's key goes with both, so that a repeated sending can be
 * recognized as the same order. A sent order then has its visit closed and is remembered on the
 * device, while a queued one carries its visit along in the outbox entry. The memory is dropped
 * after success and kept after an error.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useAuth } from '@/access/data/AuthProvider';
import { useTenant } from '@/access/data/TenantProvider';
import { supabase } from '@/backend/client';
import { refreshTables } from '@/backend/queries';
import type { Json, Row } from '@/backend/types';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { closeVisit } from '@/offline/outbox/closeVisit';
import { enqueueOrder, rememberSentOrder } from '@/offline/outbox/orderOutbox';
import { findSender } from '@/offline/outbox/sender';
import { findArrivedOrder } from '@/offline/outbox/sendOrder';
import { sendOrQueue } from '@/offline/outbox/sendOrQueue';
import { isAlreadyThere } from '@/offline/rules/sendFailures';
import type { RoteiroUpdate } from '@/offline/rules/storedRecords';
import { readCatalogRow } from '@/offline/store/catalogRows';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { requestSync } from '@/offline/sync/scheduler';
import { rightNow } from '@/shared/clock';
import type { VendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import type { CreateOrderInput } from '../../rules/saving/orderInput';
import { createPayload, linePayload } from '../../rules/saving/payload';
import { memoryFor, type SaveMemory } from '../../rules/saving/saveMemory';
import { orderDetailsQuery, orderItemsQuery } from '../storedOrder';
import { NO_LINES, OrderSaveError, responsibleSeller } from './orderSave';

type Header = ReturnType<typeof createPayload>;

/** An order that waits on the device; the backend will give it a number. */
export type QueuedOrder = Header & {
  /**
   * The outbox entry's id from the memory, not an id of the backend.
   */
  id: string;
  numero: '';
  digitado_por_user_id: string;
  data_pedido: string;
  isLocal: true;
};
/**
 * `isLocal` tells the two apart: checking it narrows the type to a stored row or a queued order.
 */
export type CreatedOrder = (Row<'pedidos'> & { isLocal?: undefined }) | QueuedOrder;

/**
 * `memory` supplies the outbox id and the key; both have to stay the same when a save is repeated.
 */
type Saver = { userId: string | null; tenantId: string | null; isOnline: boolean; memory: SaveMemory };

/** Stores the order in the backend or, without a usable network, in the device's outbox. Never twice. */
export async function createOrder(input: CreateOrderInput, saver: Saver): Promise<CreatedOrder> {
  const { userId, tenantId, isOnline, memory } = saver;
  if (!userId) throw new Error('Usuário não autenticado');
  if (input.items.length === 0) throw new Error(NO_LINES);

  let vendedorId: VendedorId | null = null;
  // Set by `send` and read by `queue`. It stays undefined if no request was about to go out, which
  // includes a failure while the seller was looked up.
  let triedAt: number[] | undefined;
  const send = async (givenUp: AbortSignal) => {
    vendedorId = (await responsibleSeller(input, userId)) ?? (await savedSeller(input, userId));
    // Noted right before the request: from here on the backend may have the order, even if no
    // answer comes.
    triedAt = [Date.now()];
    return placeOrder(input, createPayload(input, { vendedorId, tenantId, key: memory.key }), saver, givenUp);
  };
  const queue = async (wasTried: boolean): Promise<QueuedOrder> => {
    // A seller found by `send` is kept; the device's data is asked only if there is none yet.
    vendedorId ??= await savedSeller(input, userId);
    const header = createPayload(input, { vendedorId, tenantId, key: memory.key });
    // Taken once, so the outbox entry and the returned order show the same time.
    const data_pedido = rightNow().toISOString();
    // Awaited before the notice, so the user isn't told of a saved order that the device failed to
    // store.
    await enqueueOrder({
      id: memory.localId,
      pedido: { ...header, data_pedido },
      itens: input.items.map(linePayload),
      roteiroUpdate: visitOf(input),
      idempotencyKey: memory.key,
      tenantId,
      userId,
      flexConsumido: input.flexConsumido,
      triedAt,
    });
    if (wasTried) {
      notice.info('Sem conexão estável — pedido salvo na fila', {
        description: 'Será enviado automaticamente quando a rede voltar',
        isDone: true,
      });
    } else {
      notice.info('Pedido salvo localmente', {
        description: 'Será enviado atomicamente quando a conexão for restaurada',
        isDone: true,
      });
    }
    requestSync(wasTried ? 'pedido enfileirado após falha de rede' : 'pedido enfileirado');
    return {
      ...header,
      id: memory.localId,
      numero: '',
      digitado_por_user_id: userId,
      data_pedido,
      isLocal: true,
    };
  };

  // The backend may hold an order already that went unanswered: the key tells it so when the outbox sends it again.
  const order = await sendOrQueue<CreatedOrder>(isOnline, send, queue);
  // The rest is for orders that the backend has answered; a queued one already has its visit in
  // `roteiroUpdate`.
  if (order.isLocal) return order;

  const visit = visitOf(input);
  // Both run side by side, and the save ends when both are done. The remembered copy holds the
  // backend's id, number and status; for a draft it notes 0 as FLEX used, whatever the input says.
  await Promise.all([
    visit && closeOrderVisit(visit, order.id, saver),
    rememberSentOrder({
      id: memory.localId,
      pedido: order,
      itens: input.items.map(linePayload),
      roteiroUpdate: visit,
      idempotencyKey: memory.key,
      tenantId,
      userId,
      remoteId: order.id,
      arrived: { numero: order.numero, status: order.status },
      flexConsumido: order.status === 'draft' ? 0 : input.flexConsumido,
    }),
  ]);
  return order;
}

/**
 * No visit without a `roteiroId`. Missing coordinates become null, while a coordinate of 0 is
 * kept.
 */
const visitOf = ({ roteiroId, latitude, longitude }: CreateOrderInput): RoteiroUpdate | null =>
  roteiroId ? { id: roteiroId, latitude: latitude ?? null, longitude: longitude ?? null } : null;

async function placeOrder(
  input: CreateOrderInput,
  header: Header,
  saver: Saver,
  givenUp: AbortSignal,
): Promise<Row<'pedidos'>> {
  const lines = input.items.map(linePayload);
  // Header and lines go in a single call, and the signal lets `sendOrQueue` break it off.
  const { data: order, error } = await supabase
    .rpc('create_pedido_com_itens', { p_pedido: header as Json, p_itens: lines as Json })
    .abortSignal(givenUp);
  if (order && !error) return order;
  console.error('[useCreateOrder] RPC create_pedido_com_itens falhou:', error);
  const visit = visitOf(input);
  // The app was closed between the order's arrival and the end of its visit.
  if (visit && isAlreadyThere(error)) await closeOrderVisit(visit, null, saver);
  // Also reached when the order is already there: closing the visit doesn't turn the error into a
  // success. An answer with neither order nor error ends here too.
  throw new OrderSaveError(error, 'sem retorno');
}

/** A customer who was registered without a network has no salesperson yet: the order stays with whoever takes it. */
async function savedSeller({ vendedorIdOverride, clientId }: CreateOrderInput, userId: string) {
  // The seller chosen in the form comes first, then the one on the saved customer, then the user's
  // own from the offline snapshot. Null remains if none of them is known.
  if (vendedorIdOverride) return vendedorIdOverride;
  const customer = await readCatalogRow<{ vendedor_id: VendedorId | null }>('clientes', clientId);
  return customer?.vendedor_id || getOfflineUserSnapshot(userId)?.vendedor?.id || null;
}

/** Without its id, the order is looked up by its key. */
async function closeOrderVisit(visit: RoteiroUpdate, orderId: string | null, saver: Saver) {
  // Without a sender the visit stays open and the save goes on.
  const sender = await findSender(saver.userId);
  if (!sender) return;
  // The id may still be null after the lookup; the visit is closed all the same.
  const id = orderId ?? (await findArrivedOrder(saver.memory.key, sender))?.id ?? null;
  await closeVisit(visit, id, sender, saver.tenantId);
}

/** The first that fits names the failure. */
const FAILURE_TITLES: readonly [RegExp, string][] = [
  [/desconto[\s\S]*(uf|estado|limite|valor)/i, 'Desconto excede o limite por UF/valor'],
  [/desconto[\s\S]*(vendedor|máxim|maxim)/i, 'Desconto acima do limite do vendedor'],
  [/idempotency/i, 'Pedido já foi enviado'],
  [/aprovac|approval/i, 'Pedido requer aprovação'],
];

/** `memory` holds the identity of the order under way; whoever keeps it can repeat a save after a restart. */
export function useCreateOrder(memory: { current: SaveMemory | null }) {
  const { user } = useAuth();
  const { tenantId } = useTenant();
  const { isOnline } = useOnlineStatus();
  const queryClient = useQueryClient();
  return useMutation<CreatedOrder, Error, CreateOrderInput>({
    mutationFn: (input) => {
      // Stored before the save starts, so that whoever holds `memory` has the key even if the save
      // never reports back.
      memory.current = memoryFor(memory.current, input);
      return createOrder(input, { userId: user?.id ?? null, tenantId, isOnline, memory: memory.current });
    },
    onSuccess: (order, { roteiroId, isDraft }) => {
      // Dropped on success only. After an error the next attempt hands the same memory to
      // `memoryFor` again.
      memory.current = null;
      // Not awaited: the form needn't wait for lists to be read again.
      void refreshTables(queryClient, 'create_pedido_com_itens');
      if (roteiroId) void refreshTables(queryClient, 'roteiros_visita');
      // An order in the queue was told of as such: it isn't created yet.
      // Its lines are to be there later on without a network, too.
      if (!order.isLocal) {
        void queryClient.prefetchQuery(orderItemsQuery(order.id));
        void queryClient.prefetchQuery(orderDetailsQuery(order.id));
      }
      // A draft gets no such message, whether it was asked for as one or the backend stored it as
      // one.
      if (!order.isLocal && !isDraft && order.status !== 'draft')
        notice.success('Pedido criado com sucesso!');
    },
    onError: (error) => {
      console.error('Error creating order:', error);
      // 'Desconto máximo do vendedor' misses the first pattern and gets the second title. A
      // message that fits none gets the general title below, with its own text as the description.
      const title = FAILURE_TITLES.find(([pattern]) => pattern.test(error.message))?.[1];
      const hint = error instanceof OrderSaveError && error.pgHint ? ` (${error.pgHint})` : '';
      notice.error(title ?? 'Erro ao criar pedido', {
        description: `${error.message || 'Tente novamente'}${hint}`,
        duration: 8_000,
      });
    },
  });
}
