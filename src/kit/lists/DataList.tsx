import type { Key, ReactNode } from 'react';
import type { QueryLike } from '@/shared/queryLike';
import styles from './DataList.module.css';
import { type EmptyMessage, QueryState, SkeletonRows } from './QueryState';
import { VirtualList } from './VirtualList';

/** Shorter lists are drawn whole: the browser's own search and printing then find every row. */
const LONGEST_WHOLE_LIST = 80;

type Props<Data, Item> = {
  query: QueryLike<Data>;
  /** Picks, filters or sorts the rows; the answer itself when left out. */
  items?: (data: Data) => readonly Item[];
  itemKey: (item: Item) => Key;
  renderItem: (item: Item, index: number) => ReactNode;
  empty: EmptyMessage;
  estimatedHeight?: number;
  gap?: number;
  label?: string;
};

/** A list of rows or cards over a query, with all its states; long lists draw only what is in sight. */
export function DataList<Data, Item = Data extends readonly (infer Row)[] ? Row : never>({
  query,
  items = (data) => data as unknown as readonly Item[],
  itemKey,
  renderItem,
  empty,
  estimatedHeight = 76,
  gap = 10,
  label,
}: Props<Data, Item>) {
  return (
    <QueryState
      query={query}
      isEmpty={(data) => items(data).length === 0}
      empty={empty}
      loading={<SkeletonRows height={estimatedHeight} />}
    >
      {(data) => {
        const rows = items(data);
        if (rows.length > LONGEST_WHOLE_LIST) {
          return <VirtualList {...{ itemKey, renderItem, estimatedHeight, gap, label }} items={rows} />;
        }
        return (
          <ul className={styles.list} style={{ gap }} aria-label={label}>
            {rows.map((item, index) => (
              <li key={itemKey(item)}>{renderItem(item, index)}</li>
            ))}
          </ul>
        );
      }}
    </QueryState>
  );
}
