import type { Row } from '@/backend/types';
import { pedidoStatusConfig } from '@/orders/backoffice/list/rules/orderStatus';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { countOf } from '@/shared/text';
import type { NewB2BCartItem } from './cart';
import { cartItemOf, type PortalProduct } from './product';

export type B2BOrderItem = Pick<
  Row<'itens_pedido'>,
  | 'id'
  | 'produto_id'
  | 'produto_codigo'
  | 'quantidade'
  | 'preco_unitario'
  | 'valor_total'
  | 'fator_conversao'
  | 'is_bonificado'
  | 'campanha_id'
> & {
  /** Null where the portal no longer shows the product. */
  produto: { nome: string; unidade: string } | null;
};

const b2bOrderStatus: Record<string, { label: string; tone: string }> = {
  pending: { label: 'Pendente', tone: 'warning' },
  approved: { label: 'Aprovado', tone: 'success' },
  completed: { label: 'Concluído', tone: 'accent' },
  cancelled: { label: 'Cancelado', tone: 'danger' },
  pending_approval: { label: 'Em aprovação', tone: 'neutral' },
};

/** The steps in the distributor's house are told without a colour. */
export function b2bStatusLook(status: string) {
  const known: Record<string, { label: string }> = pedidoStatusConfig;
  return b2bOrderStatus[status] ?? { label: known[status]?.label ?? status, tone: 'neutral' };
}

/** "3 UN × R$ 10,00"; what a salesperson sold by the box says how much is in it. */
export function itemAmount({ quantidade, preco_unitario, fator_conversao, produto }: B2BOrderItem) {
  const unit = produto?.unidade ?? 'UN';
  const each = fator_conversao === 1 ? unit : `emb. de ${formatNumber(fator_conversao, 3)} ${unit}`;
  return `${formatNumber(quantidade, 3)} ${each} × ${formatMoney(preco_unitario)}`;
}

/**
 * A past order as the cart would hold it today: in the portal's units, at its prices, without what was given away and
 * what is no longer sold.
 */
export function reorder(
  items: readonly B2BOrderItem[],
  products: readonly PortalProduct[],
): NewB2BCartItem[] {
  const units = new Map<string, number>();
  for (const { produto_id, quantidade, fator_conversao, is_bonificado, campanha_id } of items) {
    if (!produto_id || is_bonificado || campanha_id !== null) continue;
    units.set(produto_id, (units.get(produto_id) ?? 0) + quantidade * fator_conversao);
  }
  const sold = new Map(
    products.filter(({ preco }) => preco !== null).map((product) => [product.id, product]),
  );
  return [...units].flatMap(([id, quantity]) => {
    const product = sold.get(id);
    return product ? [cartItemOf(product, Math.max(1, Math.ceil(quantity)))] : [];
  });
}

export function reorderedText(added: number, items: readonly B2BOrderItem[]): string {
  const text = `${added} produtos foram adicionados.`;
  const gone = new Set(items.map(({ produto_id, id }) => produto_id ?? id)).size - added;
  if (gone === 0) return text;
  return `${text} ${countOf(gone, 'ficou de fora: brinde ou já não está à venda', 'ficaram de fora: brindes ou já não estão à venda')}.`;
}
