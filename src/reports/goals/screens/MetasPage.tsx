/*
 * Puts the goals page together for the month in the address. `useGoalMonth` is called once here:
 * the picker gets the month with its setters, the two panels the month alone, so all show the same
 * one.
 */
import { useLiveTable } from '@/backend/useLiveTable';
import { metasMonthNames } from '@/shared/dates';
import { AppPage } from '@/shell/components/AppPage';
import styles from '../components/goals.module.css';
import { MonthPicker } from '../components/MonthPicker';
import { ProductGoals } from '../components/ProductGoals';
import { RevenueGoal } from '../components/RevenueGoal';
import { useGoalMonth } from '../components/useGoalMonth';

/** The month's goals of whoever looks, and how far the sales have come. */
export function MetasPage() {
  const chosen = useGoalMonth();
  const { month } = chosen;
  // Orders and both kinds of goals are followed here, as all three are among the `reads` of the
  // goal queries.
  useLiveTable({ table: 'pedidos' });
  useLiveTable({ table: 'metas_vendas' });
  useLiveTable({ table: 'metas_produtos' });
  return (
    <AppPage title="Metas" subtitle={`${metasMonthNames[month.mes - 1]} ${month.ano}`}>
      <MonthPicker {...chosen} />
      <div className={styles.page}>
        <RevenueGoal month={month} />
        <ProductGoals month={month} />
      </div>
    </AppPage>
  );
}
