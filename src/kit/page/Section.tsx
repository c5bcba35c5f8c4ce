import { type ReactNode, useId } from 'react';
import styles from './Section.module.css';

type Props = {
  title?: ReactNode;
  description?: ReactNode;
  actions?: ReactNode;
  /** Without a card the content brings its own surface, as lists do. */
  plain?: boolean;
  children: ReactNode;
};

/** A titled part of a page, on a card of its own. */
export function Section({ title, description, actions, plain, children }: Props) {
  const titleId = useId();
  return (
    <section className={plain ? undefined : styles.card} aria-labelledby={title ? titleId : undefined}>
      {(title || actions) && (
        <div className={styles.head}>
          <div className={styles.titles}>
            {title && (
              <h2 id={titleId} className={styles.title}>
                {title}
              </h2>
            )}
            {description && <p className={styles.description}>{description}</p>}
          </div>
          {actions && <div className={styles.actions}>{actions}</div>}
        </div>
      )}
      <div className={styles.body}>{children}</div>
    </section>
  );
}
