/*
 * Small marks that show a lead's score, days since the last purchase and reason the same way in
 * different tables. Colours come from the tone that the lead rules assign.
 */
import { IconAlertTriangle } from '@tabler/icons-react';
import { toneClass } from '@/kit/marks/tones';
import { formatNumber } from '@/shared/numbers';
import { bandOf, daysWithoutPurchase, REGULARIZE } from '../rules/leads';
import styles from './leads.module.css';

export const ScoreMark = ({ score }: { score: number }) => (
  <span className={`${styles.score} ${toneClass(bandOf(score).tone)}`}>{formatNumber(score, 0)}</span>
);

/**
 * Tests the result object and not its day count, so a purchase made today can still read "0 dias".
 * The dash stands for no result.
 */
export function DaysMark({ last }: { last: string | null | undefined }) {
  const found = daysWithoutPurchase(last);
  return found ? (
    <span className={`${styles.days} ${toneClass(found.tone)}`}>{found.days} dias</span>
  ) : (
    <span>—</span>
  );
}

/** Cut short in a table; the whole text is shown when pointed at. */
export const ReasonText = ({ motivo, tipo }: { motivo: string | null; tipo: string | null }) => (
  <span className={styles.reason} title={motivo ?? undefined}>
    {tipo === REGULARIZE && <IconAlertTriangle size={16} aria-label="Regularizar crédito" />}
    {motivo}
  </span>
);
