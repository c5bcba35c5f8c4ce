import { roundToCents } from '@/shared/money';
import { toNumber } from '@/shared/toNumber';
import { shortMonthOf } from './months';

/** Movements of one kind in one month; the total carries the sign of what they did to the balance. */
export type MonthTotal = { mes: string; tipo: string; tipo_usuario: string; total: number | string };

/**
 * What came in and what went out each month. The company counts what sales earned and discounts cost; a salesperson
 * everything that moved the own account. What was
 * carried over from the month before is neither.
 */
export const monthlyFlow = (
  totals: readonly MonthTotal[],
  months: readonly string[],
  isOwnAccount: boolean,
) => {
  const kinds = isOwnAccount ? ['CREDIT', 'DEBIT', 'REVERSAL', 'ADJUSTMENT'] : ['CREDIT', 'DEBIT'];
  return months.map((month) => {
    const sum = (sign: 1 | -1) =>
      roundToCents(
        totals
          .filter(({ mes, tipo }) => mes === month && kinds.includes(tipo))
          .reduce((all, { total }) => all + Math.max(0, sign * toNumber(total)), 0),
      );
    return { month: shortMonthOf(month), credits: sum(1), debits: sum(-1) };
  });
};
