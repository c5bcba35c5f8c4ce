import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions, useQuery } from '@/backend/queries';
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

export type OrderDetails = NonNullable<Awaited<ReturnType<typeof fetchOrderDetails>>>;
export type OrderItemRow = StoredLine;

export const orderDetailsQuery = (orderId: string | null | undefined) =>
  queryOptions({
    queryKey: ['order-details', orderId],
    reads: ['clientes', 'pedidos'],
    queryFn: () => (orderId ? fetchOrderDetails(orderId) : null),
    enabled: !!orderId,
  });
export const useOrderDetails = (orderId: string | null | undefined) => useQuery(orderDetailsQuery(orderId));

async function fetchOrderItems(orderId: string): Promise<OrderItemRow[]> {
  const rows = dataOrThrow(
    await supabase
      .from('itens_pedido')
      .select(
        '*, produto:produtos(nome, codigo), unidade:unidades_medida!itens_pedido_unidade_id_fkey(codigo)',
      )
      .eq('pedido_id', orderId),
  );
  return rows.map((row) => ({
    id: row.id,
    produto_id: row.produto_id,
    unidade_id: row.unidade_id,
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
  }));
}

export const orderItemsQuery = (orderId: string | null | undefined) =>
  queryOptions({
    queryKey: ['order-items', orderId],
    reads: ['itens_pedido', 'produtos', 'unidades_medida'],
    queryFn: () => (orderId ? fetchOrderItems(orderId) : []),
    enabled: !!orderId,
  });
export const useOrderItems = (orderId: string | null | undefined) => useQuery(orderItemsQuery(orderId));
