/*
 * Gives each part of the filter sheet the same heading, with room beside the title for an optional
 * action such as "Limpar".
 */
import type { ReactNode } from 'react';
import styles from './ClienteFilters.module.css';

type Props = { title: string; action?: ReactNode; children: ReactNode };

/** A titled part of the filter sheet. */
export const FilterGroup = ({ title, action, children }: Props) => (
  <section className={styles.group}>
    <div className={styles.groupHead}>
      <h3>{title}</h3>
      {action}
    </div>
    {children}
  </section>
);
