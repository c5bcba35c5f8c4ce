import { todayKey } from '@/shared/dates';
import { toNumber } from '@/shared/toNumber';

export type FlexTransactionType = 'CREDIT' | 'DEBIT' | 'REVERSAL' | 'ADJUSTMENT';
type Booking = { transaction_type: string; amount: number | string | null };

/** Debits may be stored with or without a sign; every other booking carries its own. */
export const monthBalance = (bookings: readonly Booking[]) =>
  bookings.reduce((balance, { transaction_type, amount }) => {
    const value = toNumber(amount);
    return transaction_type === 'DEBIT' ? balance - Math.abs(value) : balance + value;
  }, 0);

/**
 * What a booking does to the balance, and under which kind it counts. What an order gives back, because it was
 * cancelled or saved anew, was neither earned nor spent nor sent by anybody: it takes from what it had cost or earned.
 */
export function flexEffect({ transaction_type, amount, pedido_id }: Booking & { pedido_id?: string | null }) {
  const effect = monthBalance([{ transaction_type, amount }]);
  const isGivenBack = transaction_type === 'REVERSAL' && Boolean(pedido_id);
  return { kind: isGivenBack ? (effect > 0 ? 'DEBIT' : 'CREDIT') : transaction_type, effect };
}

/** What is booked after the running month was closed counts in the next one, and so does the balance. */
export const openMonthOf = (
  account: { reference_month: string } | undefined,
  month: string,
  now = new Date(),
) =>
  account && month === todayKey(now).slice(0, 7) && account.reference_month > month
    ? account.reference_month
    : month;

export type FlexSummary = {
  totalCredits: number;
  totalDebits: number;
  totalReversals: number;
  totalAdjustments: number;
  netBalance: number;
  transactionCount: number;
};

/** Reversals are shown on their own; those of no order leave the net balance alone. */
export function summarizeFlex(bookings: readonly (Booking & { pedido_id?: string | null })[]): FlexSummary {
  const effects = bookings.map(flexEffect);
  const total = (wanted: FlexTransactionType) =>
    effects.reduce((sum, { kind, effect }) => (kind === wanted ? sum + effect : sum), 0);
  const totalCredits = total('CREDIT');
  const totalDebits = -total('DEBIT') || 0;
  const totalAdjustments = total('ADJUSTMENT');
  return {
    totalCredits,
    totalDebits,
    totalReversals: monthBalance(bookings.filter(({ transaction_type }) => transaction_type === 'REVERSAL')),
    totalAdjustments,
    netBalance: totalCredits - totalDebits + totalAdjustments,
    transactionCount: bookings.length,
  };
}
