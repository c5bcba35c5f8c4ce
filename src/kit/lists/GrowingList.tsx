import { Button } from '@mantine/core';
import { type Key, type ReactNode, useState } from 'react';
import styles from './DataList.module.css';

const AT_ONCE = 30;

type Props<Item> = {
  items: readonly Item[];
  itemKey: (item: Item) => Key;
  renderItem: (item: Item) => ReactNode;
  gap?: number;
  label?: string;
};

/** Draws more when asked to, and drops nothing out of sight: for cards in which people work. */
export function GrowingList<Item>({ items, itemKey, renderItem, gap = 10, label }: Props<Item>) {
  const [shown, setShown] = useState(AT_ONCE);
  const hidden = items.length - shown;
  return (
    <ul className={styles.list} style={{ gap }} aria-label={label}>
      {items.slice(0, shown).map((item) => (
        <li key={itemKey(item)}>{renderItem(item)}</li>
      ))}
      {hidden > 0 && (
        <li>
          <Button variant="default" fullWidth onClick={() => setShown(shown + AT_ONCE)}>
            Mostrar mais ({hidden})
          </Button>
        </li>
      )}
    </ul>
  );
}
