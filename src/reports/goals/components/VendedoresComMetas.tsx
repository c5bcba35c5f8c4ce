import { Progress } from '@mantine/core';
import type { Vendedor } from '@/access/data/vendedores';
import { VendedoresSection } from '@/access/people/components/VendedoresSection';
import { FigureRow } from '@/kit/marks/FigureRow';
import { metasMonthNames } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { type AdminMetaVendas, useAdminMetasVendas } from '../data/goals';
import { monthOf } from '../rules/goalMonth';
import { percentOfGoal } from '../rules/goalProgress';
import styles from './goals.module.css';
import { goalTotals } from './goalTotals';

/** The salespeople with how far each has come this month. */
export function VendedoresComMetas() {
  const month = monthOf(new Date());
  const { data: goals } = useAdminMetasVendas(month);
  const title = `Meta de Vendas - ${metasMonthNames[month.mes - 1]}/${month.ano}`;

  function goalOf({ user_id }: Vendedor) {
    const goal = user_id && goals?.find(({ vendedor_id }) => vendedor_id === user_id);
    if (!goal) return null;
    const percent = percentOfGoal(goal.total_vendas, goal.valor_meta);
    return { percent, details: <GoalDetails title={title} goal={goal} percent={percent} /> };
  }
  return <VendedoresSection figures={goals && goalTotals(goals)} goalOf={goalOf} />;
}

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
