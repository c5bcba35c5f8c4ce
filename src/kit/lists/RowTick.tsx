import type { ComponentProps } from 'react';
import styles from './RowTick.module.css';

/** Looks like the library's box, at a fraction of its cost: a long table draws one with every row that it scrolls in. */
export const RowTick = ({ className = '', ...input }: ComponentProps<'input'>) => (
  <input type="checkbox" className={`mantine-focus-auto ${styles.tick} ${className}`} {...input} />
);
