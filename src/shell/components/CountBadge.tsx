import { badgeText } from '../rules/identityLook';
import styles from './CountBadge.module.css';

type Props = {
  count: number;
  /** Amber: it waits by itself, and asks nothing of the user. */
  isWaiting?: boolean;
  title?: string;
};

/** A small count on the corner of a button or an icon; nothing at zero. */
export const CountBadge = ({ count, isWaiting, title }: Props) =>
  count > 0 && (
    <span className={styles.badge} data-waiting={isWaiting || undefined} title={title}>
      {badgeText(count)}
    </span>
  );
