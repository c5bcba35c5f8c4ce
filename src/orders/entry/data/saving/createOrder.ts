import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useAuth } from '@/access/data/AuthProvider';
import { useTenant } from '@/access/data/TenantProvider';
import { supabase } from '@/backend/client';
import { isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';
import type { Json, Row } from '@/backend/types';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { enqueueOrder } from '@/offline/outbox/orderOutbox';
import { readCatalogRow } from '@/offline/store/catalogRows';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { requestSync } from '@/offline/sync/scheduler';
import { SEND_LIMIT_MS } from '@/shared/backoff';
import { notice } from '@/shared/notices';
import type { CreateOrderInput } from '../../rules/saving/orderInput';
import { createPayload, linePayload } from '../../rules/saving/payload';
import { memoryFor, type SaveMemory } from '../../rules/saving/saveMemory';
import { postOrderFlex, tellFlexBlocked } from './orderFlex';
import { answerInTime, NO_LINES, OrderSaveError, responsibleSeller } from './orderSave';

type Header = ReturnType<typeof createPayload>;

/** An order that waits on the device; the backend will give it a number. */
export type QueuedOrder = Header & {
  id: string;
  numero: '';
  digitado_por_user_id: string;
  data_pedido: string;
  isLocal: true;
};
export type CreatedOrder = (Row<'pedidos'> & { isLocal?: undefined }) | QueuedOrder;

type Saver = { userId: string | null; tenantId: string | null; isOnline: boolean; memory: SaveMemory };

/** Stores the order in the backend or, without a usable network, in the device's outbox. Never twice. */
export async function createOrder(input: CreateOrderInput, saver: Saver): Promise<CreatedOrder> {
  const { userId, tenantId, isOnline, memory } = saver;
  if (!userId) throw new Error('Usuário não autenticado');
  if (input.items.length === 0) throw new Error(NO_LINES);

  const found = isOnline ? await responsibleSeller(input, userId) : null;
  const vendedorId = found ?? (await savedSeller(input, userId));
  const header = createPayload(input, { vendedorId, tenantId, key: memory.key });
  const lines = input.items.map(linePayload);

  const queue = async (reason: string, title: string, description: string): Promise<QueuedOrder> => {
    const data_pedido = new Date().toISOString();
    const { roteiroId, latitude = null, longitude = null } = input;
    await enqueueOrder({
      id: memory.localId,
      pedido: { ...header, data_pedido },
      itens: lines,
      roteiroUpdate: roteiroId ? { id: roteiroId, latitude, longitude } : null,
      idempotencyKey: memory.key,
      tenantId,
      userId,
    });
    notice.info(title, { description });
    requestSync(reason);
    return {
      ...header,
      id: memory.localId,
      numero: '',
      digitado_por_user_id: userId,
      data_pedido,
      isLocal: true,
    };
  };

  if (!isOnline) {
    return queue(
      'pedido enfileirado',
      'Pedido salvo localmente',
      'Será enviado atomicamente quando a conexão for restaurada',
    );
  }

  const { data: order, error } = await answerInTime(
    supabase.rpc('create_pedido_com_itens', { p_pedido: header as Json, p_itens: lines as Json }),
  );
  if (error || !order) {
    console.error('[useCreateOrder] RPC create_pedido_com_itens falhou:', error);
    const failure = new OrderSaveError(error, 'sem retorno');
    if (!isNetworkErrorMessage(failure.message)) throw failure;
    // The backend may hold the order already: the key tells it so when the outbox sends it again.
    return queue(
      'pedido enfileirado após falha de rede',
      'Sem conexão estável — pedido salvo na fila',
      'Será enviado automaticamente quando a rede voltar',
    );
  }

  const isHeldBack = !input.isDraft && tenantId !== null && (await spendFlex(tenantId, order, input));
  if (input.roteiroId) await closeVisit(input.roteiroId, order.id, input);
  return isHeldBack ? { ...order, status: 'draft' } : order;
}

/** A customer who was registered without a network has no salesperson yet: the order stays with whoever takes it. */
async function savedSeller({ vendedorIdOverride, clientId }: CreateOrderInput, userId: string) {
  if (vendedorIdOverride) return vendedorIdOverride;
  const customer = await readCatalogRow<{ vendedor_id: string | null }>('clientes', clientId);
  return customer?.vendedor_id || getOfflineUserSnapshot(userId)?.vendedor?.id || null;
}

/** True when the budget doesn't carry the order, which the backend has then made a draft. */
async function spendFlex(tenantId: string, order: Row<'pedidos'>, input: CreateOrderInput): Promise<boolean> {
  try {
    const placed = { ...order, tabela_preco_id: input.priceTableId || null };
    const verdict = await withNetworkTimeout(postOrderFlex(tenantId, placed, input.items), SEND_LIMIT_MS);
    if (!verdict?.blocked) return false;
    tellFlexBlocked('Pedido salvo como rascunho: verba FLEX insuficiente', verdict.faltante);
    return true;
  } catch (error) {
    console.error('Error processing FLEX transactions:', error);
    return false;
  }
}

/** The order is safe whatever becomes of its visit. */
async function closeVisit(visitId: string, orderId: string, { latitude, longitude }: CreateOrderInput) {
  const { error } = await answerInTime(
    supabase
      .from('roteiros_visita')
      .update({
        status: 'realizada',
        pedido_id: orderId,
        data_visita: new Date().toISOString(),
        ...(latitude !== undefined && longitude !== undefined && { latitude, longitude }),
      })
      .eq('id', visitId),
  );
  if (error) console.error('Error updating roteiro:', error);
}

/** The first that fits names the failure. */
const FAILURE_TITLES: readonly [RegExp, string][] = [
  [/desconto[\s\S]*(uf|estado|limite|valor)/i, 'Desconto excede o limite por UF/valor'],
  [/desconto[\s\S]*(vendedor|máxim|maxim)/i, 'Desconto acima do limite do vendedor'],
  [/idempotency/i, 'Pedido já foi enviado'],
  [/aprovac|approval/i, 'Pedido requer aprovação'],
];

const STALE_AFTER_CREATE = [
  'pedidos',
  'pedidos-pendentes-aprovacao',
  'flex-account',
  'flex-accounts',
  'flex-transactions',
  'flex-dashboard',
  'flex-saldo-mes',
];

/** `memory` holds the identity of the order under way; whoever keeps it can repeat a save after a restart. */
export function useCreateOrder(memory: { current: SaveMemory | null }) {
  const { user } = useAuth();
  const { tenantId } = useTenant();
  const { isOnline } = useOnlineStatus();
  const queryClient = useQueryClient();
  return useMutation<CreatedOrder, Error, CreateOrderInput>({
    mutationFn: (input) => {
      memory.current = memoryFor(memory.current, input);
      return createOrder(input, { userId: user?.id ?? null, tenantId, isOnline, memory: memory.current });
    },
    onSuccess: (order, { roteiroId, isDraft }) => {
      memory.current = null;
      const heads = roteiroId ? [...STALE_AFTER_CREATE, 'roteiros'] : STALE_AFTER_CREATE;
      for (const head of heads) void queryClient.invalidateQueries({ queryKey: [head] });
      // An order in the queue was told of as such: it isn't created yet.
      if (!order.isLocal && !isDraft && order.status !== 'draft')
        notice.success('Pedido criado com sucesso!');
    },
    onError: (error) => {
      console.error('Error creating order:', error);
      const title = FAILURE_TITLES.find(([pattern]) => pattern.test(error.message))?.[1];
      const hint = error instanceof OrderSaveError && error.pgHint ? ` (${error.pgHint})` : '';
      notice.error(title ?? 'Erro ao criar pedido', {
        description: `${error.message || 'Tente novamente'}${hint}`,
        duration: 8_000,
      });
    },
  });
}
