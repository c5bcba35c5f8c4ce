import styles from './TwoLines.module.css';

/** A cell that names something and, under it, tells it from others of the same name. */
export const TwoLines = ({ main, detail }: { main?: string | null; detail?: string | null }) => (
  <div>
    <div>{main}</div>
    <div className={styles.detail}>{detail}</div>
  </div>
);
