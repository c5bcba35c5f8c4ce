/*
 * Sorts movements into three totals by the kind and signed effect that flexEffect gives them, so a
 * reversal of an order lowers the total it once raised.
 */
import { flexEffect } from './flex';

type FlexMovement = {
  transaction_type: string | null;
  amount: number | string | null;
  pedido_id?: string | null;
};

export type FlexTotals = {
  total_received: number;
  total_transferred_in: number;
  total_transferred_out: number;
};

/** What came into a salesperson's account, and what went over to and came back from others. */
export function summarizeFlexTransactions(transactions: readonly FlexMovement[] = []): FlexTotals {
  const totals: FlexTotals = { total_received: 0, total_transferred_in: 0, total_transferred_out: 0 };
  for (const { transaction_type, ...movement } of transactions) {
    // The kind may differ from the stored type. A negative CREDIT adds 0, while an order's
    // reversal of -4, also of kind CREDIT, does take 4 off.
    const { kind, effect } = flexEffect({ transaction_type: transaction_type ?? '', ...movement });
    // A debit's effect is negative, so subtracting it adds: 0 - (-10) = 10.
    if (kind === 'DEBIT') totals.total_transferred_out -= effect;
    else if (kind === 'REVERSAL') {
      if (effect > 0) totals.total_transferred_in += effect;
      else totals.total_transferred_out -= effect;
    } else if (kind === 'ADJUSTMENT') totals.total_received += Math.max(0, effect);
    else if (kind === 'CREDIT')
      totals.total_received += transaction_type === 'CREDIT' ? Math.max(0, effect) : effect;
  }
  return totals;
}
