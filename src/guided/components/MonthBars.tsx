/*
 * Draws one bar per month, scaled to the strongest month, with the amount in a tooltip and the
 * first and last month named below.
 */
import { Tooltip } from '@mantine/core';
import { formatMoney } from '@/shared/money';
import styles from './CustomerIntelligencePanel.module.css';

type Props = { months: readonly { month: string; total: number }[]; isGrowing: boolean };

/**
 * Keeps a month without purchases visible as a sliver.
 */
const LOWEST_PERCENT = 3;

/** A year at a glance, small enough to stand in a side panel. */
export function MonthBars({ months, isGrowing }: Props) {
  // At least 1, so that a year of zeros doesn't divide by zero. With a highest month of 2000, a
  // total of 500 gives 25%, and 20 gives 1%, raised to 3%.
  const most = Math.max(1, ...months.map(({ total }) => total));
  return (
    <div>
      <ol className={styles.bars} aria-label="Compras por mês">
        {months.map(({ month, total }, index) => {
          const text = `${month}: ${formatMoney(total)}`;
          return (
            <Tooltip key={index} label={text} events={{ hover: true, focus: true, touch: true }}>
              <li aria-label={text}>
                <span
                  data-tone={total > 0 ? (isGrowing ? 'up' : 'down') : undefined}
                  style={{ height: `${Math.max(LOWEST_PERCENT, (total / most) * 100)}%` }}
                />
              </li>
            </Tooltip>
          );
        })}
      </ol>
      <div className={styles.ends} aria-hidden>
        <span>{months[0]?.month}</span>
        <span>{months.at(-1)?.month}</span>
      </div>
    </div>
  );
}
