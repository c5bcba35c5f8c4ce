import { useWindowVirtualizer } from '@tanstack/react-virtual';
import { memo, type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { toggled } from '@/shared/toggled';
import styles from './DataTable.module.css';
import { RowTick } from './RowTick';
import { LONGEST_WHOLE_TABLE, openingOf, SelectAll, SortIcon, type TableView } from './tableView';
import { useTopOnPage } from './VirtualList';

/** The column of buttons stays in sight where a wide table is moved sideways. */
const DEEDS = 'acoes';

export function DeskTable<Row>(view: TableView<Row>) {
  const { label, columns, shown, rowKey, selection, minWidth } = view;
  const box = useRef<HTMLDivElement>(null);
  const top = useTopOnPage(box);
  const isTooWide = useIsTooWide(box);
  const isLong = shown.length > LONGEST_WHOLE_TABLE;
  const virtualizer = useWindowVirtualizer({
    enabled: isLong,
    count: shown.length,
    estimateSize: () => 60,
    getItemKey: (index) => rowKey(shown[index]!),
    scrollMargin: top,
    overscan: 6,
  });
  const inSight = virtualizer.getVirtualItems();
  const indexes = isLong ? inSight.map((row) => row.index) : shown.map((_, index) => index);
  const before = isLong && inSight[0] ? inSight[0].start - top : 0;
  const after = isLong && inSight.length > 0 ? virtualizer.getTotalSize() - (inSight.at(-1)!.end - top) : 0;
  const chosen = useMemo(() => new Set(selection?.selected), [selection?.selected]);
  const columnCount = columns.length + (selection ? 1 : 0);

  return (
    <div ref={box} className={styles.box} data-wide={minWidth || isTooWide ? true : undefined}>
      <table
        className={styles.table}
        style={{ minWidth }}
        aria-label={label}
        aria-rowcount={shown.length + 1}
      >
        <DeskHead view={view} />
        <tbody>
          {before > 0 && <SpacerRow height={before} columns={columnCount} />}
          {indexes.map((index) => {
            const key = rowKey(shown[index]!);
            return (
              <DeskRow
                key={key}
                view={view}
                index={index}
                isChosen={chosen.has(key)}
                measure={isLong ? virtualizer.measureElement : undefined}
              />
            );
          })}
          {after > 0 && <SpacerRow height={after} columns={columnCount} />}
        </tbody>
      </table>
    </div>
  );
}

/** Where the columns need more room than there is they can be moved sideways, in place of being cut off. */
function useIsTooWide(box: RefObject<HTMLDivElement | null>): boolean {
  const [isTooWide, setIsTooWide] = useState(false);
  useLayoutEffect(() => {
    const frame = box.current;
    const table = frame?.querySelector('table');
    if (!frame || !table) return;
    const observer = new ResizeObserver(() => setIsTooWide(table.offsetWidth > frame.clientWidth + 1));
    observer.observe(frame);
    observer.observe(table);
    return () => observer.disconnect();
  }, [box]);
  return isTooWide;
}

/** Scrolling leaves it as it is. */
const DeskHead = memo(function DeskHead<Row>({ view }: { view: TableView<Row> }) {
  const { columns, selection, sort, onSortChange } = view;
  return (
    <thead>
      <tr>
        {selection && (
          <th style={{ width: 56 }}>
            <SelectAll {...view} label={undefined} />
          </th>
        )}
        {columns.map((column) => (
          <th
            key={column.key}
            data-align={column.align}
            data-main={column.isMain || undefined}
            data-deeds={column.key === DEEDS || undefined}
            style={{ width: column.width }}
            aria-sort={
              column.sortBy &&
              (sort?.key === column.key ? (sort.descending ? 'descending' : 'ascending') : 'none')
            }
          >
            {column.sortBy ? (
              <button
                type="button"
                className={styles.sort}
                onClick={() =>
                  onSortChange({
                    key: column.key,
                    descending: sort?.key === column.key && !sort.descending,
                  })
                }
              >
                {column.title}
                <SortIcon sort={sort?.key === column.key ? sort : null} />
              </button>
            ) : (
              column.title
            )}
          </th>
        ))}
      </tr>
    </thead>
  );
}) as <Row>(props: { view: TableView<Row> }) => React.ReactNode;

type DeskRowProps<Row> = {
  view: TableView<Row>;
  index: number;
  isChosen: boolean;
  measure: ((row: HTMLTableRowElement | null) => void) | undefined;
};

/** Scrolling leaves `view` as it is: only rows that come into sight are drawn. */
const DeskRow = memo(function DeskRow<Row>({ view, index, isChosen, measure }: DeskRowProps<Row>) {
  const { columns, shown, rowKey, isMarked, selection } = view;
  const row = shown[index]!;
  const { onClick, details } = openingOf(view, row);
  return (
    <>
      <tr
        ref={measure}
        data-index={index}
        aria-rowindex={index + 2}
        data-selected={isChosen || undefined}
        data-marked={isMarked?.(row) || undefined}
        data-clickable={onClick ? true : undefined}
        tabIndex={onClick ? 0 : undefined}
        onClick={(event) => {
          if (!isOwnTarget(event.target, event.currentTarget)) onClick?.();
        }}
        onKeyDown={(event) => {
          if (event.key === 'Enter' && event.target === event.currentTarget) onClick?.();
        }}
      >
        {selection && (
          <td>
            <RowTick
              aria-label={selection.rowLabel ?? 'Selecionar linha'}
              disabled={selection.canSelect?.(row) === false}
              checked={isChosen}
              onChange={() => selection.onChange(toggled(selection.selected, rowKey(row)))}
            />
          </td>
        )}
        {columns.map((column) => (
          <td
            key={column.key}
            data-main={column.isMain || undefined}
            data-align={column.align}
            data-deeds={column.key === DEEDS || undefined}
          >
            {column.cell(row)}
          </td>
        ))}
      </tr>
      {details && (
        <tr>
          <td colSpan={columns.length + (selection ? 1 : 0)}>{details}</td>
        </tr>
      )}
    </>
  );
}) as <Row>(props: DeskRowProps<Row>) => React.ReactNode;

/** A button or box inside the row has a deed of its own; so has anything in a menu opened from it. */
function isOwnTarget(target: EventTarget, row: HTMLElement): boolean {
  const own = (target as HTMLElement).closest('a, button, input, label, select, textarea');
  return own !== null || !row.contains(target as Node);
}

const SpacerRow = ({ height, columns }: { height: number; columns: number }) => (
  <tr aria-hidden>
    <td colSpan={columns} style={{ height, padding: 0, border: 0 }} />
  </tr>
);
