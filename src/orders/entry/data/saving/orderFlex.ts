/*
 * Works out which FLEX movements an order causes and posts them to the backend. Both posting
 * functions get their movements from movementsOf, which reads the order's saved rows, so the order
 * and its lines must be stored before either is called. A new order sends all its movements in one
 * call and hands the verdict back; a changed one sends them singly and returns nothing. A movement
 * that the backend refuses is logged and not thrown, so the caller goes on.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { chunksOf, IDS_PER_REQUEST } from '@/shared/chunks';
import { formatMoneyPoint } from '@/shared/money';
import { notice } from '@/shared/notices';
import { type FlexMovement, flexMovements } from '../../rules/flex/savedLines';
import type { OrderInputLine } from '../../rules/saving/orderInput';

type PlacedOrder = { id: string; numero: string | null; tabela_preco_id: string | null };

/** The margin in the order's table counts, also when it is 0; without one the product's own. */
async function fetchMargins(productIds: string[], tableId: string | null) {
  const margins = new Map<string, number | null>();
  for (const ids of chunksOf(productIds, IDS_PER_REQUEST)) {
    const [products, prices] = await Promise.all([
      supabase.from('produtos').select('id, margem').in('id', ids).then(dataOrThrow),
      tableId
        ? supabase
            .from('precos_produto')
            .select('produto_id, margem')
            .eq('tabela_preco_id', tableId)
            .in('produto_id', ids)
            .then(dataOrThrow)
        : [],
    ]);
    // The product's own margin goes in first, so that the table's can replace it on the next line.
    // With 20 on the product, a table margin of 0 leaves 0 and one of null leaves 20.
    for (const { id, margem } of products) margins.set(id, margem);
    for (const { produto_id, margem } of prices) if (margem !== null) margins.set(produto_id, margem);
  }
  return margins;
}

/** None while FLEX is off. */
async function movementsOf(
  tenantId: string,
  order: PlacedOrder,
  lines: readonly OrderInputLine[],
): Promise<FlexMovement[]> {
  // Lines without a product id drop out, because flatMap flattens the empty array to nothing, and
  // a product on several lines is asked for once.
  const productIds = [...new Set(lines.flatMap(({ productId }) => productId || []))];
  // At once: the salesperson waits for the end of this, often on a slow line.
  const [settings, saved, margins] = await Promise.all([
    supabase.from('flex_settings').select('*').eq('tenant_id', tenantId).maybeSingle().then(dataOrThrow),
    supabase
      .from('itens_pedido')
      .select(
        'id, produto_id, quantidade, preco_unitario, preco_referencia, percentual_desconto, is_bonificado',
      )
      .eq('pedido_id', order.id)
      .order('id')
      .then(dataOrThrow),
    fetchMargins(productIds, order.tabela_preco_id),
  ]);
  // A tenant without a settings row counts as off, too. The check can only come here, since the
  // settings are read together with the rest.
  if (settings?.flex_enabled !== true) return [];
  console.info('[FLEX] Processing FLEX for order:', order.id);
  return flexMovements(saved, lines, settings, margins, order.numero);
}

export type FlexVerdict = { blocked?: boolean; faltante?: number | null } | null | undefined;

/** Posts what a new order moves. The verdict says whether the month's budget carries it. */
export async function postOrderFlex(
  tenantId: string,
  order: PlacedOrder,
  lines: readonly OrderInputLine[],
): Promise<FlexVerdict> {
  const movements = await movementsOf(tenantId, order, lines);
  if (movements.length === 0) return null;
  const { data, error } = await supabase.rpc('process_order_flex_batch', {
    p_pedido_id: order.id,
    p_items: movements,
  });
  // A failed batch gives null, the same answer as for an order that moves nothing.
  if (error) {
    console.error('[FLEX] Batch failed:', error);
    return null;
  }
  console.info('[FLEX] Batch processed:', movements.length, 'items');
  return (data as { flex_saldo?: FlexVerdict } | null)?.flex_saldo;
}

type Edited = { tenantId: string; orderId: string; clienteId: string; items: readonly OrderInputLine[] };

/** Posts what a changed order moves, line by line. */
export async function processOrderFlex({ tenantId, orderId, clienteId, items }: Edited): Promise<void> {
  const order = dataOrThrow(
    await supabase.from('pedidos').select('id, numero, tabela_preco_id').eq('id', orderId).single(),
  );
  // One after the other, in the order of the list; a refused movement does not hold up those after
  // it.
  for (const movement of await movementsOf(tenantId, order, items)) {
    const { error } = await supabase.rpc('process_flex_transaction', {
      p_tenant_id: tenantId,
      p_cliente_id: clienteId,
      p_pedido_id: orderId,
      p_item_pedido_id: movement.item_pedido_id,
      p_transaction_type: movement.transaction_type,
      p_base_price: movement.base_price,
      p_applied_price: movement.applied_price,
      p_margin_percent: movement.margin_percent,
      p_quantity: movement.quantity,
      p_amount: movement.amount,
      p_description: movement.description,
    });
    if (error) console.error('[FLEX] Movement failed:', error);
  }
}

/**
 * An unknown shortfall is shown as zero.
 */
export const tellFlexBlocked = (title: string, missing: number | null | undefined) =>
  notice.error(title, {
    description: `Faltam ${formatMoneyPoint(missing ?? 0)} de verba no mês. O consumo foi estornado e o pedido não foi enviado.`,
    duration: 10_000,
  });
