import { IconPackage } from '@tabler/icons-react';
import { type ReactNode, useDeferredValue } from 'react';
import { Picture } from '@/kit/marks/Picture';
import { formatMoneyPoint } from '@/shared/money';
import type { chargedPrice } from '../rules/goods';
import styles from './GoodCard.module.css';

type Props = {
  name: string;
  picture: string | null;
  detail: string;
  /** Left out for what the shop does not sell. */
  charged?: ReturnType<typeof chargedPrice>;
  /** Among the children; room is kept until they are there. */
  hasFields?: boolean;
  children: ReactNode;
};

/** One product in the owner's lists. Where his customers see another price than the one he typed, it says so. */
export function GoodCard({ name, picture, detail, charged, hasFields = false, children }: Props) {
  // Fields are slow to make: while thousands of goods are scrolled, names and prices come first.
  const isReady = useDeferredValue(true, !hasFields);
  return (
    <article className={styles.card}>
      <Picture src={picture} alt="" size={48} fallback={IconPackage} />
      <div className={styles.texts}>
        <b>{name}</b>
        <span>{detail}</span>
        {charged?.price === null && <span className={styles.charged}>Sem preço: não aparece na loja</span>}
        {charged?.reason && charged.price !== null && (
          <span className={styles.charged}>
            Na loja: {formatMoneyPoint(charged.price)} ({charged.reason})
          </span>
        )}
      </div>
      <div className={styles.actions} data-fields={hasFields || undefined}>
        {isReady && children}
      </div>
    </article>
  );
}
