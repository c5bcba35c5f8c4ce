import type { ReactNode } from 'react';
import { SavedCopiesOfPage } from '../lists/SavedCopies';
import { UnreadReads } from '../lists/UnreadReads';
import { BackButton } from './BackButton';
import styles from './PageFrame.module.css';

type Props = {
  /** Left out where the app header already names the page. */
  title?: ReactNode;
  /** Without a title: a line at the top of the page, which scrolls away with it. */
  subtitle?: ReactNode;
  /** An address, or what to do. */
  back?: string | (() => void);
  /** Buttons at the right of the title; on a phone keep to one or two. */
  actions?: ReactNode;
  /** Stays in reach with the title while the page scrolls on a phone. */
  search?: ReactNode;
  /** For forms and reading: lines stay short on a wide screen. */
  narrow?: boolean;
  children: ReactNode;
};

/** Every page stands in this frame: title and search above, the content in one centred column. */
export function PageFrame({ title, subtitle, back, actions, search, narrow, children }: Props) {
  return (
    <div className={`${styles.frame} ${narrow ? styles.narrow : ''}`}>
      {subtitle && !title && <p className={`${styles.subtitle} ${styles.alone}`}>{subtitle}</p>}
      {(title || back || actions || search) && (
        <div className={styles.head}>
          <div className={styles.column}>
            {(title || back || actions) && (
              <div className={styles.row}>
                {back && <BackButton back={back} className={styles.back} />}
                <div className={styles.titles}>
                  {title && <h1 className={styles.title}>{title}</h1>}
                  {title && subtitle && <p className={styles.subtitle}>{subtitle}</p>}
                </div>
                {actions && <div className={styles.actions}>{actions}</div>}
              </div>
            )}
            {search && <div className={styles.search}>{search}</div>}
          </div>
        </div>
      )}
      <main className={styles.content}>
        <div className={styles.column}>
          <UnreadReads />
          <SavedCopiesOfPage>{children}</SavedCopiesOfPage>
        </div>
      </main>
    </div>
  );
}
