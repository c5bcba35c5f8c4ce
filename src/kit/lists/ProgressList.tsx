/*
 * Draws a list of work steps, each with its name, a count or status text, and a bar. It keeps no
 * state, so what is seen follows from the given steps alone.
 */
import { Progress } from '@mantine/core';
import { formatNumber } from '@/shared/numbers';
import styles from './ProgressList.module.css';

export type ProgressStep = {
  /**
   * Also the React key of its row, so no two steps in one list may share it.
   */
  name: string;
  done: number;
  /** 0 while it is not known yet. */
  total: number;
  failed?: boolean;
};

/** Long work with its names and counts: "Produtos 1.200 de 9.800". */
export function ProgressList({ steps }: { steps: readonly ProgressStep[] }) {
  return (
    <ul className={styles.steps}>
      {steps.map(({ name, done, total, failed }) => {
        // With a total of 0 the bar stays empty instead of dividing by zero. 1200 of 9800 gives
        // about 12.2, and 11 of 10 is held at 100, which the exact test for green needs.
        const percent = total > 0 ? Math.min(100, (done / total) * 100) : 0;
        return (
          <li key={name} className={styles.step}>
            <span>{name}</span>
            <span className={styles.count}>
              {failed
                ? 'Falhou'
                : total > 0
                  ? `${formatNumber(done)} de ${formatNumber(total)}`
                  : 'Aguardando'}
            </span>
            <Progress
              className={styles.bar}
              value={failed ? 100 : percent}
              color={failed ? 'red' : percent === 100 ? 'green' : undefined}
              aria-label={name}
              radius="xl"
            />
          </li>
        );
      })}
    </ul>
  );
}
