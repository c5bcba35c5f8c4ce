import { toNumber } from '@/shared/toNumber';

/** A movement as the people who share the budget see it: a discount leaves the account as a transfer does. */
export type FlexUserType =
  'CREDIT_SHARE' | 'TRANSFER_IN' | 'TRANSFER_OUT' | 'MONTH_RESET' | 'MONTH_CARRYOVER' | 'ADJUSTMENT';

export function mapFlexTransactionUiType(
  type: string | null,
  stored: number | string | null,
): { type: FlexUserType; amount: number } {
  const amount = toNumber(stored);
  if (type === 'CREDIT') return { type: 'CREDIT_SHARE', amount: Math.abs(amount) };
  if (
    type === 'DEBIT' ||
    (amount < 0 && ['REVERSAL', 'ADJUSTMENT', 'MONTH_CARRYOVER'].includes(type ?? ''))
  ) {
    return { type: 'TRANSFER_OUT', amount: -Math.abs(amount) || 0 };
  }
  if (type === 'REVERSAL' && amount > 0) return { type: 'TRANSFER_IN', amount };
  if (type === 'MONTH_CARRYOVER') return { type, amount };
  return { type: 'ADJUSTMENT', amount: Math.abs(amount) };
}
