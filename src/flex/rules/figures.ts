import { roundToCents } from '@/shared/money';
import { toNumber } from '@/shared/toNumber';
import { shortMonthOf } from './months';

/** Movements of one kind in one month; the total carries the sign of what they did to the balance. */
export type MonthTotal = {
  mes: string;
  tipo: string;
  tipo_usuario: string;
  de_pedido: boolean;
  total: number | string;
};

/**
 * What came in and what went out each month. The company counts what sales earned and discounts cost, without what
 * orders gave back; a salesperson everything that moved the own account. What was carried over from the month before
 * is neither.
 */
export const monthlyFlow = (
  totals: readonly MonthTotal[],
  months: readonly string[],
  isOwnAccount: boolean,
) => {
  const kinds = isOwnAccount ? ['CREDIT', 'DEBIT', 'REVERSAL', 'ADJUSTMENT'] : ['CREDIT', 'DEBIT'];
  return months.map((month) => {
    const rows = totals.filter(({ mes }) => mes === month);
    const flow = (some: readonly MonthTotal[], sign: 1 | -1) =>
      some.reduce((all, { total }) => all + Math.max(0, sign * toNumber(total)), 0);
    const moved = rows.filter(({ tipo }) => kinds.includes(tipo));
    const givenBack = isOwnAccount
      ? []
      : rows.filter(({ tipo, de_pedido }) => tipo === 'REVERSAL' && de_pedido);
    const sum = (sign: 1 | -1) =>
      roundToCents(Math.max(0, flow(moved, sign) - flow(givenBack, sign === 1 ? -1 : 1)));
    return { month: shortMonthOf(month), credits: sum(1), debits: sum(-1) };
  });
};
