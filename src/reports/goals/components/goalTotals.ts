import type { Figure } from '@/kit/marks/FigureRow';
import { formatMoney } from '@/shared/money';
import { formatPercentFixed } from '@/shared/numbers';
import { salesCounted } from '@/shared/salesCounted';
import type { AdminMetaVendas } from '../data/goals';
import { percentOfGoal } from '../rules/goalProgress';

/**
 * What all revenue goals of a month ask for, and what has come in. The goal of a leader is his team's, and that of an
 * administrator the company's: what they hold is not counted again.
 */
export function goalTotals(all: readonly AdminMetaVendas[], monthName?: string): Figure[] {
  const logins = new Set(all.map(({ vendedor_id }) => vendedor_id));
  const goals = all.filter(({ acima }) => !acima.some((login) => logins.has(login)));
  const goal = goals.reduce((sum, { valor_meta }) => sum + valor_meta, 0);
  const sold = goals.reduce((sum, { total_vendas }) => sum + total_vendas, 0);
  return [
    { key: 'meta', title: monthName ? `Meta Total - ${monthName}` : 'Meta Total', value: formatMoney(goal) },
    { key: 'vendas', title: 'Vendas Realizadas', value: formatMoney(sold), hint: salesCounted.goal },
    { key: 'parte', title: '% da meta', value: formatPercentFixed(percentOfGoal(sold, goal)) },
  ];
}
