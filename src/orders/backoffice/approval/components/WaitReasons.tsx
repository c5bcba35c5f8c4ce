import styles from './approval.module.css';

/** Why an order waits, one reason a line. */
export const WaitReasons = ({ reasons }: { reasons: readonly string[] }) => (
  <ul className={styles.reasons}>
    {reasons.map((reason) => (
      <li key={reason}>{reason}</li>
    ))}
  </ul>
);
