/*
 * Tells a seller how much credit is still waiting for its orders to be invoiced.
 */
import { Text } from '@mantine/core';
import type { VendedorId } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import { usePendingCredits } from '../data/ownAccount';

/** Earned above the price, but not yet to be spent. */
export function PendingCredits({ vendedorId }: { vendedorId: VendedorId }) {
  const { data: amount = 0 } = usePendingCredits(vendedorId);
  // Also covers a query without data yet, whose amount counts as 0.
  if (amount <= 0) return null;
  return (
    <Text c="dimmed" fz="sm">
      {formatMoney(amount)} em créditos pendentes, até o faturamento dos pedidos
    </Text>
  );
}
