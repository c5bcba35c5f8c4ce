import { Button, Loader } from '@mantine/core';
import { useVirtualizer } from '@tanstack/react-virtual';
import { type Key, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import styles from './ChatList.module.css';

type Props<Item> = {
  label: string;
  /** The newest last. */
  items: readonly Item[];
  itemKey: (item: Item) => Key;
  renderItem: (item: Item, index: number) => ReactNode;
  /** Pixels of a typical entry before it has been measured. */
  estimatedHeight?: number;
  /** Left out once everything is there. */
  onOlder?: () => void;
  isLoadingOlder?: boolean;
};

const LOAD_BEFORE_TOP_PX = 600;
const END_PX = 80;

/**
 * A talk: opens at its newest entry and stays there as more arrive, unless somebody reads further up. Older ones are
 * asked for on the way up, and come without moving what is being read. Fills its parent's height.
 */
export function ChatList<Item>({
  label,
  items,
  itemKey,
  renderItem,
  estimatedHeight = 64,
  onOlder,
  isLoadingOlder = false,
}: Props<Item>) {
  const box = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: items.length,
    getScrollElement: () => box.current,
    estimateSize: () => estimatedHeight,
    getItemKey: (index) => itemKey(items[index]!),
    overscan: 8,
    paddingStart: 12,
    paddingEnd: 12,
    anchorTo: 'end',
    followOnAppend: true,
    scrollEndThreshold: END_PX,
  });

  // Before it stands at its end, it would take its first moment for a way up.
  const [hasOpened, setHasOpened] = useState(false);
  useLayoutEffect(() => virtualizer.scrollToEnd({ onSettled: () => setHasOpened(true) }), [virtualizer]);

  // A longer answer below it or a phone's keyboard takes room from the newest entries.
  useEffect(() => {
    const list = box.current!;
    let isAtEnd = true;
    let height = list.clientHeight;
    const look = () => {
      if (list.clientHeight === height)
        isAtEnd = list.scrollHeight - list.scrollTop - list.clientHeight <= END_PX;
    };
    const observer = new ResizeObserver(() => {
      height = list.clientHeight;
      if (isAtEnd) virtualizer.scrollToEnd();
    });
    observer.observe(list);
    list.addEventListener('scroll', look, { passive: true });
    return () => {
      observer.disconnect();
      list.removeEventListener('scroll', look);
    };
  }, [virtualizer]);

  const isNearTop = hasOpened && (virtualizer.scrollOffset ?? 0) < LOAD_BEFORE_TOP_PX;
  const ask = useRef(onOlder);
  ask.current = onOlder;
  // biome-ignore lint/correctness/useExhaustiveDependencies: asks again where the older ones did not fill the box
  useEffect(() => {
    if (isNearTop && !isLoadingOlder) ask.current?.();
  }, [isNearTop, isLoadingOlder, items.length]);

  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard
    <section ref={box} className={styles.box} tabIndex={0} aria-label={label}>
      {onOlder && (
        <div className={styles.older}>
          {isLoadingOlder ? (
            <Loader size="sm" aria-label="Carregando" />
          ) : (
            <Button size="compact-sm" variant="default" onClick={onOlder}>
              Mensagens anteriores
            </Button>
          )}
        </div>
      )}
      <ol className={styles.entries} style={{ height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map((row) => (
          <li
            key={row.key}
            ref={virtualizer.measureElement}
            data-index={row.index}
            aria-setsize={onOlder ? -1 : items.length}
            aria-posinset={row.index + 1}
            style={{ transform: `translateY(${row.start}px)` }}
          >
            {renderItem(items[row.index]!, row.index)}
          </li>
        ))}
      </ol>
    </section>
  );
}
