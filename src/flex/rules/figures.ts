import { flexEffect } from '@/catalog/flex/rules/flex';
import { roundToCents } from '@/shared/money';
import { shortMonthOf } from './months';

/** Movements of one kind in one month; the total carries the sign of what they did to the balance. */
export type MonthTotal = {
  mes: string;
  tipo: string;
  tipo_usuario: string;
  de_pedido: boolean;
  total: number | string;
};

type Moved = Parameters<typeof flexEffect>[0];

/** What came in and what went out, without what orders took and gave back again. */
export function flowOf(movements: readonly Moved[], kinds: readonly string[]) {
  const counted = movements.map(flexEffect).filter(({ kind }) => kinds.includes(kind));
  const sum = (isPart: (one: (typeof counted)[number]) => boolean) =>
    counted.reduce((all, one) => (isPart(one) ? all + one.effect : all), 0);
  let credits = sum(({ kind, effect }) => kind === 'CREDIT' || (kind !== 'DEBIT' && effect > 0));
  let debits = -sum(({ kind, effect }) => kind === 'DEBIT' || (kind !== 'CREDIT' && effect < 0));
  // Orders of earlier months gave back more than this one's have taken, or earned.
  if (debits < 0) [credits, debits] = [credits - debits, 0];
  if (credits < 0) [credits, debits] = [0, debits - credits];
  return { credits: roundToCents(credits), debits: roundToCents(debits) };
}

/** All that moves an account but what the month before has left over. */
export const OWN_KINDS = ['CREDIT', 'DEBIT', 'REVERSAL', 'ADJUSTMENT'];

export const movementOf = ({ tipo, de_pedido, total }: MonthTotal): Moved => ({
  transaction_type: tipo,
  amount: total,
  pedido_id: de_pedido ? tipo : null,
});

/** The company counts what sales earned and discounts cost; a salesperson everything that moved the own account. */
export const monthlyFlow = (
  totals: readonly MonthTotal[],
  months: readonly string[],
  isOwnAccount: boolean,
) =>
  months.map((month) => ({
    month: shortMonthOf(month),
    ...flowOf(
      totals.filter(({ mes }) => mes === month).map(movementOf),
      isOwnAccount ? OWN_KINDS : ['CREDIT', 'DEBIT'],
    ),
  }));
