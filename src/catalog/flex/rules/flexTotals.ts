import { toNumber } from '@/shared/toNumber';

type FlexMovement = { transaction_type: string | null; amount: number | string | null };

export type FlexTotals = {
  total_received: number;
  total_transferred_in: number;
  total_transferred_out: number;
};

/** What came into a salesperson's account, and what went over to and came back from others. */
export function summarizeFlexTransactions(transactions: readonly FlexMovement[] = []): FlexTotals {
  const totals: FlexTotals = { total_received: 0, total_transferred_in: 0, total_transferred_out: 0 };
  for (const { transaction_type, amount: stored } of transactions) {
    const amount = toNumber(stored);
    switch (transaction_type) {
      case 'CREDIT':
      case 'ADJUSTMENT':
        totals.total_received += Math.max(0, amount);
        break;
      case 'DEBIT':
        totals.total_transferred_out += Math.abs(amount);
        break;
      case 'REVERSAL':
        if (amount > 0) totals.total_transferred_in += amount;
        else totals.total_transferred_out -= amount;
        break;
    }
  }
  return totals;
}
