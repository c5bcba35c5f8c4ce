/*
 * Shows the month's sales against the goal, with a ring and a sentence on what is missing.
 * goalProgress decides the whole look: without a result, the goal amount and the ring disappear
 * and the note says that no goal is set.
 */
import type { CSSProperties } from 'react';
import { InfoMark } from '@/kit/marks/InfoMark';
import { ProgressRing } from '@/kit/marks/ProgressRing';
import { formatMoney } from '@/shared/money';
import { salesCounted } from '@/shared/salesCounted';
import type { DashboardStats } from '../data/dashboardStats';
import { goalProgress } from '../rules/salesDay';
import styles from './MonthGoal.module.css';

export function MonthGoal({ vendasMes, metaMes }: Pick<DashboardStats, 'vendasMes' | 'metaMes'>) {
  const progress = goalProgress(vendasMes, metaMes);
  // Formatted once, because its length is also handed to the stylesheet as --characters: an amount
  // of 12 characters sets it to 12.
  const sold = formatMoney(vendasMes);
  return (
    <section className={styles.goal}>
      <div className={styles.text} style={{ '--characters': sold.length } as CSSProperties}>
        <h2>
          Meta do Mês <InfoMark text={salesCounted.net} />
        </h2>
        <p className={styles.figures}>
          <strong>{sold}</strong> {progress && <span>/ {formatMoney(metaMes)}</span>}
        </p>
      </div>
      {progress && (
        <ProgressRing
          progress={progress.percent}
          size={80}
          strokeWidth={6}
          value={`${progress.percent}%`}
          label="atingido"
        />
      )}
      <p className={styles.note}>{noteOn(progress)}</p>
    </section>
  );
}

function noteOn(progress: ReturnType<typeof goalProgress>) {
  if (!progress) return 'Sem meta definida para este mês';
  // With 500 missing the note names that amount, and with 0 or less it says the goal is reached.
  return progress.missing > 0
    ? `Faltam ${formatMoney(progress.missing)} para atingir a meta`
    : 'Meta atingida! 🎉';
}
