/*
 * Decides who may send budget and whether the balance covers an amount.
 */
import { formatMoney } from '@/shared/money';

type TransferRules = {
  flex_allow_transfers: boolean | null;
  flex_only_managers_transfer: boolean | null;
} | null;

/**
 * Rules that are missing count as true, so only leaders may send. Switching transfers off stops
 * leaders as well.
 */
export const mayTransfer = (rules: TransferRules | undefined, isLeader: boolean) =>
  (rules?.flex_allow_transfers ?? true) && (isLeader || !(rules?.flex_only_managers_transfer ?? true));

/** Why this amount cannot leave the account; null when it can. */
export function amountFault(amount: number | null, balance: number): string | null {
  if (amount === null || amount <= 0) return 'O valor deve ser maior que zero';
  return amount <= balance ? null : `Valor máximo: ${formatMoney(balance)}`;
}
