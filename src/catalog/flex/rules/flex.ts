import { toNumber } from '@/shared/toNumber';

export type FlexTransactionType = 'CREDIT' | 'DEBIT' | 'REVERSAL' | 'ADJUSTMENT';
type Booking = { transaction_type: string; amount: number | string | null };

/** Debits may be stored with or without a sign; every other booking carries its own. */
export const monthBalance = (bookings: readonly Booking[]) =>
  bookings.reduce((balance, { transaction_type, amount }) => {
    const value = toNumber(amount);
    return transaction_type === 'DEBIT' ? balance - Math.abs(value) : balance + value;
  }, 0);

export type FlexSummary = {
  totalCredits: number;
  totalDebits: number;
  totalReversals: number;
  totalAdjustments: number;
  netBalance: number;
  transactionCount: number;
};

/**
 * What an order gave back, because it was cancelled or saved anew, was neither earned nor spent. Other reversals are
 * shown on their own and leave the net balance alone.
 */
export function summarizeFlex(bookings: readonly (Booking & { pedido_id?: string | null })[]): FlexSummary {
  const total = (type: FlexTransactionType) =>
    bookings.reduce((sum, row) => (row.transaction_type === type ? sum + toNumber(row.amount) : sum), 0);
  const givenBack = bookings
    .filter(({ transaction_type, pedido_id }) => transaction_type === 'REVERSAL' && pedido_id)
    .map(({ amount }) => toNumber(amount));
  const totalCredits = givenBack.reduce((sum, amount) => sum + Math.min(0, amount), total('CREDIT'));
  const totalDebits = givenBack.reduce((sum, amount) => sum - Math.max(0, amount), total('DEBIT'));
  const totalAdjustments = total('ADJUSTMENT');
  return {
    totalCredits,
    totalDebits,
    totalReversals: total('REVERSAL'),
    totalAdjustments,
    netBalance: totalCredits - totalDebits + totalAdjustments,
    transactionCount: bookings.length,
  };
}
