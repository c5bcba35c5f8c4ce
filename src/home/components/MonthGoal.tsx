import type { CSSProperties } from 'react';
import { InfoMark } from '@/kit/marks/InfoMark';
import { ProgressRing } from '@/kit/marks/ProgressRing';
import { formatMoney } from '@/shared/money';
import { salesCounted } from '@/shared/salesCounted';
import type { DashboardStats } from '../data/dashboardStats';
import { goalProgress } from '../rules/salesDay';
import styles from './MonthGoal.module.css';

export function MonthGoal({ vendasMes, metaMes }: Pick<DashboardStats, 'vendasMes' | 'metaMes'>) {
  const { goal, missing, percent } = goalProgress(vendasMes, metaMes);
  const sold = formatMoney(vendasMes);
  return (
    <section className={styles.goal}>
      <div className={styles.text} style={{ '--characters': sold.length } as CSSProperties}>
        <h2>
          Meta do Mês <InfoMark text={salesCounted.net} />
        </h2>
        <p className={styles.figures}>
          <strong>{sold}</strong> <span>/ {formatMoney(goal)}</span>
        </p>
      </div>
      <ProgressRing progress={percent} size={80} strokeWidth={6} value={`${percent}%`} label="atingido" />
      <p className={styles.note}>
        {missing > 0 ? `Faltam ${formatMoney(missing)} para atingir a meta` : 'Meta atingida! 🎉'}
      </p>
    </section>
  );
}
