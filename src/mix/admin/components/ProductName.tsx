/*
 * Shows a product's code in small type before its name, or "-" when the name is missing.
 */
import styles from './mixAdmin.module.css';

export const ProductName = ({ codigo, nome }: { codigo?: string; nome?: string }) => (
  <span className={styles.product}>
    <small>{codigo}</small>
    {nome ?? '-'}
  </span>
);
