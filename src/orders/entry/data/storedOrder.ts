import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions, useQuery } from '@/backend/queries';
import type { Row } from '@/backend/types';
import { readOrderNames } from '@/offline/outbox/orderNames';
import { listOutboxOrders } from '@/offline/outbox/orderOutbox';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { savedResult } from '@/offline/queries/queryClient';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { toNumber } from '@/shared/toNumber';
import type { StoredLine } from '../rules/opening/storedOrder';

async function fetchOrderDetails(orderId: string) {
  const { data, error } = await supabase
    .from('pedidos')
    .select('*, cliente:clientes(codigo, razao_social, nome_fantasia, uf, calcula_st)')
    .eq('id', orderId)
    .maybeSingle();
  if (error) throw error;
  if (!data) return null;
  const { cliente } = data;
  return {
    ...data,
    cliente_codigo: cliente?.codigo ?? data.cliente_codigo ?? null,
    cliente_nome: cliente ? cliente.nome_fantasia || cliente.razao_social : null,
    cliente_uf: cliente?.uf ?? null,
    cliente_calcula_st: cliente?.calcula_st ?? null,
  };
}

export type OrderItemRow = StoredLine;

export const orderDetailsQuery = (orderId: string | null | undefined) =>
  queryOptions({
    queryKey: ['order-details', orderId],
    reads: ['clientes', 'pedidos'],
    queryFn: () => (orderId ? fetchOrderDetails(orderId) : null),
    enabled: !!orderId,
  });
export const useOrderDetails = (orderId: string | null | undefined) => useQuery(orderDetailsQuery(orderId));

type ItemRow = Partial<Row<'itens_pedido'>> & {
  id: string;
  produto: { nome: string; codigo: string | null } | null;
  unidade: { codigo: string } | null;
};

async function fetchOrderItems(orderId: string): Promise<OrderItemRow[]> {
  const rows = dataOrThrow(
    await supabase
      .from('itens_pedido')
      .select(
        '*, produto:produtos(nome, codigo), unidade:unidades_medida!itens_pedido_unidade_id_fkey(codigo)',
      )
      .eq('pedido_id', orderId),
  );
  return rows.map(toOrderItem);
}

function toOrderItem(row: ItemRow): OrderItemRow {
  return {
    id: row.id,
    produto_id: row.produto_id ?? null,
    unidade_id: row.unidade_id ?? null,
    produto_nome: row.produto?.nome || 'Produto',
    produto_codigo: row.produto?.codigo ?? '',
    quantidade: toNumber(row.quantidade),
    preco_unitario: toNumber(row.preco_unitario),
    percentual_desconto: toNumber(row.percentual_desconto),
    valor_total: toNumber(row.valor_total),
    unidade_codigo: row.unidade?.codigo ?? null,
    fator_conversao: toNumber(row.fator_conversao) || 1,
    preco_referencia: toNumber(row.preco_referencia) || null,
    percentual_flexibilidade: toNumber(row.percentual_flexibilidade) || null,
    combo_id: row.combo_id || null,
    combo_codigo: row.combo_codigo || null,
    combo_nome: row.combo_nome || null,
    combo_quantidade: toNumber(row.combo_quantidade) || null,
    combo_grupo_id: row.combo_grupo_id || null,
    combo_grupo_aplicado: row.combo_grupo_aplicado ?? false,
    is_bonificado: row.is_bonificado ?? false,
    campanha_id: row.campanha_id || null,
    campanha_operacao: row.campanha_operacao || null,
  };
}

/** The lines as they were last read, or as this device sent them. */
async function readSavedItems(orderId: string): Promise<OrderItemRow[]> {
  const saved = savedResult<OrderItemRow[]>(orderItemsQuery(orderId).queryKey);
  if (saved) return saved;
  const sent = (await listOutboxOrders('sent')).find(({ remoteId }) => remoteId === orderId);
  if (!sent) throw new Error('Os itens deste pedido não estão neste aparelho.');
  const [names, units] = await Promise.all([
    readOrderNames([sent]),
    readCatalogTable<{ id: string; codigo: string }>('unidades_medida'),
  ]);
  return sent.itens.map((item, index) =>
    toOrderItem({
      ...item,
      id: `${orderId}:${index}`,
      produto: names.productOf(item),
      unidade: units.find(({ id }) => id === item.unidade_id) ?? null,
    }),
  );
}

export const orderItemsQuery = (orderId: string | null | undefined) =>
  queryOptions({
    queryKey: ['order-items', orderId],
    reads: ['itens_pedido', 'produtos', 'unidades_medida'],
    queryFn: () => (orderId ? fetchOrderItems(orderId) : []),
    enabled: !!orderId,
  });

/** To look at, also without a network. Whoever changes the order needs its lines as they stand now. */
export const useOrderItems = (orderId: string) =>
  useQuery({
    ...orderItemsQuery(orderId),
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchOrderItems(orderId),
        () => readSavedItems(orderId),
        () => true,
      ),
  });
