import type { CSSProperties } from 'react';
import styles from './report.module.css';

/** The colour stands beside the name: people choose it freely, and not every one could carry a text. */
export const BandMark = ({ nome, cor }: { nome: string; cor: string }) => (
  <span className={styles.band} style={{ '--band': cor } as CSSProperties}>
    {nome}
  </span>
);
