/*
 * Joins one month's revenue goals to the list of salespeople. The month comes from the address
 * through `useGoalMonth` and decides which goals are read; `VendedoresSection` then gets the
 * totals of all goals and `goalOf`, which looks up one person's goal and builds its details.
 */
import { Progress } from '@mantine/core';
import type { Vendedor } from '@/access/data/vendedores';
import { VendedoresSection } from '@/access/people/components/VendedoresSection';
import { FigureRow } from '@/kit/marks/FigureRow';
import { metasMonthNames } from '@/shared/dates';
import { workLoginOf } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import { type AdminMetaVendas, useAdminMetasVendas } from '../data/goals';
import { percentOfGoal } from '../rules/goalProgress';
import styles from './goals.module.css';
import { goalTotals } from './goalTotals';
import { useGoalMonth } from './useGoalMonth';

/** The salespeople with how far each has come in the month that the lists of goals show. */
export function VendedoresComMetas() {
  const { month, isRunning } = useGoalMonth();
  const { data: goals } = useAdminMetasVendas(month);
  const monthName = `${metasMonthNames[month.mes - 1]}/${month.ano}`;
  const title = `Meta de Vendas - ${monthName}`;

  // Null for a person without a goal this month, and for everybody until the goals have loaded.
  function goalOf(person: Vendedor) {
    // The work login is the key on both sides, the same one that `sellerOptions` gives as a value.
    const goal = goals?.find(({ vendedor_id }) => vendedor_id === workLoginOf(person));
    if (!goal) return null;
    const percent = percentOfGoal(goal.total_vendas, goal.valor_meta);
    return { percent, details: <GoalDetails title={title} goal={goal} percent={percent} /> };
  }
  // Nothing else here tells that the figures are those of another month.
  const figures = goals && goalTotals(goals, isRunning ? undefined : monthName);
  return <VendedoresSection figures={figures} goalOf={goalOf} />;
}

/**
 * The bar stops at 100 while `percent` may pass it: 12,550 sold of 10,000 gives 125.5 and a full
 * bar.
 */
const GoalDetails = ({ title, goal, percent }: { title: string; goal: AdminMetaVendas; percent: number }) => (
  <section className={styles.details}>
    <h3>{title}</h3>
    <FigureRow
      plain
      figures={[
        { key: 'meta', title: 'Meta', value: formatMoney(goal.valor_meta) },
        { key: 'realizado', title: 'Realizado', value: formatMoney(goal.total_vendas) },
      ]}
    />
    <Progress value={Math.min(100, percent)} aria-label={title} />
  </section>
);
