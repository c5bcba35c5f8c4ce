import type { ComponentProps } from 'react';
import styles from './RowButton.module.css';

/**
 * Looks like the library's icon button, at a fraction of its cost: long tables draw some with every row. It bears that
 * one's name, too, by which headings place a lone icon.
 */
export const RowButton = ({ className = '', ...button }: ComponentProps<'button'>) => (
  <button
    type="button"
    className={`mantine-ActionIcon-root mantine-focus-auto mantine-active ${styles.button} ${className}`}
    {...button}
  />
);
