import { IconChevronRight } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import styles from './ListCard.module.css';

type Props = {
  title: ReactNode;
  subtitle?: ReactNode;
  /** An icon, avatar or picture before the text. */
  leading?: ReactNode;
  /** A value or status at the right. */
  aside?: ReactNode;
  /** An address or a deed makes the whole card one large target. Then put no other button inside. */
  to?: string;
  onClick?: () => void;
};

/** One row of a list: a customer, an order, a link to settings. */
export function ListCard({ title, subtitle, leading, aside, to, onClick }: Props) {
  const content = (
    <>
      {leading}
      <span className={styles.body}>
        <span className={styles.title}>{title}</span>
        {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
      </span>
      {aside && <span className={styles.aside}>{aside}</span>}
      {(to || onClick) && <IconChevronRight size={18} className={styles.chevron} aria-hidden />}
    </>
  );
  if (to) {
    return (
      <Link to={to} className={styles.card} onClick={onClick}>
        {content}
      </Link>
    );
  }
  return onClick ? (
    <button type="button" className={styles.card} onClick={onClick}>
      {content}
    </button>
  ) : (
    <div className={styles.card}>{content}</div>
  );
}
