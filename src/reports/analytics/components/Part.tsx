import type { ReactNode } from 'react';
import { InfoMark } from '@/kit/marks/InfoMark';
import styles from './reports.module.css';

type Props = {
  title: string;
  /** Explains the title behind a small mark. */
  info?: string;
  /** On a desk, with a frame of its own. */
  boxed?: boolean;
  children: ReactNode;
};

/** A titled part of an analysis. */
export const Part = ({ title, info, boxed, children }: Props) => (
  <section className={styles.part} data-boxed={boxed || undefined}>
    <h3 className={styles.heading}>
      {title}
      {info && <InfoMark text={info} />}
    </h3>
    <div className={styles.stack}>{children}</div>
  </section>
);
