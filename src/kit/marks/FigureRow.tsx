import type { ReactNode } from 'react';
import styles from './FigureRow.module.css';
import { InfoMark } from './InfoMark';
import { type Tone, toneClass } from './tones';

export type Figure = {
  key: string;
  title: ReactNode;
  value: ReactNode;
  tone?: Tone;
  /** Explains the figure behind a small mark. */
  hint?: string;
};

type Props = {
  figures: readonly Figure[];
  /** Inside a card: smaller, and without cards of their own. */
  plain?: boolean;
};

/** A few figures beside each other, each under its name. */
export const FigureRow = ({ figures, plain }: Props) => (
  <dl className={styles.row} data-plain={plain || undefined}>
    {figures.map(({ key, title, value, tone, hint }) => (
      <div
        key={key}
        className={`${styles.figure} ${tone ? toneClass(tone) : ''}`}
        data-toned={tone ? true : undefined}
      >
        <dt>
          {title} {hint && <InfoMark text={hint} />}
        </dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
);
