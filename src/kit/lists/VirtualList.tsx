import { useVirtualizer, useWindowVirtualizer, type Virtualizer } from '@tanstack/react-virtual';
import { type CSSProperties, type Key, type ReactNode, useLayoutEffect, useRef, useState } from 'react';

type Props<Item> = {
  items: readonly Item[];
  /** Left out where rows hold nothing of their own: they are filled anew then, far quicker than being replaced. */
  itemKey?: (item: Item) => Key;
  /**
   * For keyed rows that a search exchanges: new ones are filled into what others have left behind, and those that stay
   * keep theirs. What a row holds of its own must then name its item.
   */
  refill?: boolean;
  renderItem: (item: Item, index: number) => ReactNode;
  /** Pixels of a typical row before it has been measured. */
  estimatedHeight?: number;
  gap?: number;
  /** Height of a box that scrolls by itself; without it the list scrolls with the page. */
  height?: CSSProperties['height'];
  label?: string;
};

/** Enough for a quick flick; all of it is drawn again with every letter of a search. */
const READY_BEYOND_SIGHT_PX = 450;

/** Draws only the rows in sight, so that ten thousand scroll like ten. Rows may differ in height. */
export function VirtualList<Item>(props: Props<Item>) {
  return props.height === undefined ? <PageList {...props} /> : <BoxList {...props} />;
}

function PageList<Item>(props: Props<Item>) {
  const box = useRef<HTMLDivElement>(null);
  const top = useTopOnPage(box);
  const virtualizer = useWindowVirtualizer({ ...measuresOf(props), scrollMargin: top });
  return (
    <div ref={box}>
      <Rows {...props} virtualizer={virtualizer} offset={top} />
    </div>
  );
}

function BoxList<Item>(props: Props<Item>) {
  const box = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({ ...measuresOf(props), getScrollElement: () => box.current });
  return (
    <section
      ref={box}
      style={{ height: props.height, overflowY: 'auto' }}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard
      tabIndex={0}
      aria-label={props.label}
    >
      <Rows {...props} virtualizer={virtualizer} offset={0} />
    </section>
  );
}

function measuresOf<Item>({ items, itemKey, estimatedHeight = 76, gap = 0 }: Props<Item>) {
  return {
    count: items.length,
    estimateSize: () => estimatedHeight,
    getItemKey: itemKey && ((index: number) => itemKey(items[index]!)),
    gap,
    overscan: Math.ceil(READY_BEYOND_SIGHT_PX / estimatedHeight),
  };
}

type RowsProps<Item> = Props<Item> & {
  // biome-ignore lint/suspicious/noExplicitAny: the window and a box give two kinds of the same virtualizer
  virtualizer: Virtualizer<any, Element>;
  offset: number;
};

function Rows<Item>({
  items,
  itemKey,
  refill = !itemKey,
  renderItem,
  virtualizer,
  offset,
  label,
}: RowsProps<Item>) {
  const list = useRef<HTMLUListElement>(null);
  const rows = virtualizer.getVirtualItems();
  const places = usePlaces(rows.map(({ key }) => key));

  // Other texts may need other heights. Left to the browser's own notice, all rows below would jump one frame later.
  // biome-ignore lint/correctness/useExhaustiveDependencies: other items in the rows are what changes the heights
  useLayoutEffect(() => {
    if (refill) for (const row of list.current!.children) virtualizer.measureElement(row);
  }, [items, rows[0]?.key, rows.at(-1)?.key, refill, virtualizer]);

  return (
    <ul
      ref={list}
      aria-label={label}
      style={{
        position: 'relative',
        height: virtualizer.getTotalSize(),
        margin: 0,
        padding: 0,
        listStyle: 'none',
      }}
    >
      {rows.map((row) => (
        <li
          key={itemKey && refill ? places.get(row.key) : row.key}
          ref={virtualizer.measureElement}
          data-index={row.index}
          aria-setsize={items.length}
          aria-posinset={row.index + 1}
          style={{
            position: 'absolute',
            insetInline: 0,
            top: 0,
            transform: `translateY(${row.start - offset}px)`,
          }}
        >
          {renderItem(items[row.index]!, row.index)}
        </li>
      ))}
    </ul>
  );
}

/** A number for each row, which a row keeps while it is drawn; then the next new one takes it over. */
function usePlaces(keys: readonly Key[]): ReadonlyMap<Key, number> {
  const last = useRef<ReadonlyMap<Key, number>>(new Map());
  const staying = new Set(keys.map((key) => last.current.get(key)));
  const places = new Map<Key, number>();
  let free = 0;
  for (const key of keys) {
    const own = last.current.get(key);
    if (own === undefined) while (staying.has(free)) free++;
    places.set(key, own ?? free++);
  }
  useLayoutEffect(() => {
    last.current = places;
  });
  return places;
}

/** Where the list begins on the page; filters that open above it move it. */
export function useTopOnPage(box: { current: HTMLElement | null }): number {
  const [top, setTop] = useState(0);
  useLayoutEffect(() => {
    const measure = () => {
      if (box.current) setTop(Math.round(box.current.getBoundingClientRect().top + window.scrollY));
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(document.body);
    return () => observer.disconnect();
  }, [box]);
  return top;
}
