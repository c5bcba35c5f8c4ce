import { roundToCents } from '@/shared/money';
import { toNumber } from '@/shared/toNumber';

type Valued = { valor_total: number | null };

/** The portal takes its discounts off an order's total: they stand on none of its lines. */
export function storedPortalDiscount(order: Valued & { origem: string | null }, lines: readonly Valued[]) {
  if (order.origem !== 'b2b') return 0;
  const worth = lines.reduce((sum, line) => sum + toNumber(line.valor_total), 0);
  return Math.max(0, roundToCents(worth - toNumber(order.valor_total)));
}
