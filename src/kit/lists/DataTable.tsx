import { ActionIcon, Checkbox, NativeSelect, Pagination } from '@mantine/core';
import {
  IconArrowDown,
  IconArrowsSort,
  IconArrowUp,
  IconChevronLeft,
  IconChevronRight,
} from '@tabler/icons-react';
import { useWindowVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, useMemo, useRef, useState } from 'react';
import { useIsPhone } from '../page/useIsPhone';
import styles from './DataTable.module.css';
import { type SortValue, sortRows, type TableSort } from './tableRows';
import { useTopOnPage, VirtualList } from './VirtualList';

export type TableColumn<Row> = {
  key: string;
  title: string;
  cell: (row: Row) => ReactNode;
  /** Makes the column sortable. */
  sortBy?: (row: Row) => SortValue;
  align?: 'left' | 'right' | 'center';
  width?: number | string;
  /** Place in the card on a phone: heading, line with the column's name, full width, upper corner, or nowhere. */
  onPhone?: 'title' | 'line' | 'wide' | 'corner' | 'hidden';
};

type Props<Row> = {
  /** Names the table for screen readers. */
  label: string;
  columns: readonly TableColumn<Row>[];
  rows: readonly Row[];
  rowKey: (row: Row) => string;
  /** Tints rows that wait for somebody to act. */
  isMarked?: (row: Row) => boolean;
  onRowClick?: (row: Row) => void;
  selection?: { selected: readonly string[]; onChange: (selected: string[]) => void };
  initialSort?: TableSort;
  /** Shows pages of this many rows; without it all rows stand in one list, drawn as they come in sight. */
  pageSize?: number;
  /** More columns than fit: the table scrolls sideways, and its head no longer sticks. */
  minWidth?: number;
};

/** Above this only the rows in sight are drawn. */
const LONGEST_WHOLE_TABLE = 150;

/** Rows and columns on a desk, cards on a phone. Loading, empty and failed states come from `QueryState` around it. */
export function DataTable<Row>(props: Props<Row>) {
  const { columns, rows, pageSize, initialSort } = props;
  const isPhone = useIsPhone();
  const [sort, setSort] = useState<TableSort | null>(initialSort ?? null);
  const [page, setPage] = useState(1);
  const sortBy = columns.find((column) => column.key === sort?.key)?.sortBy;
  const descending = sort?.descending ?? false;
  // `columns` is usually written in place; the key stands for it, or every render would sort anew.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  const sorted = useMemo(() => sortRows(rows, sortBy, descending), [rows, sort?.key, descending]);
  const pages = pageSize ? Math.max(1, Math.ceil(rows.length / pageSize)) : 1;
  const openPage = Math.min(page, pages);
  const shown = pageSize ? sorted.slice((openPage - 1) * pageSize, openPage * pageSize) : sorted;

  function changeSort(next: TableSort | null) {
    setSort(next);
    setPage(1);
  }

  const view = { ...props, shown, sort, onSortChange: changeSort };
  return (
    <div>
      {isPhone ? <Cards {...view} /> : <Table {...view} />}
      {pageSize && rows.length > pageSize && (
        <div className={styles.foot}>
          <span role="status">
            {(openPage - 1) * pageSize + 1}–{Math.min(openPage * pageSize, rows.length)} de{' '}
            {rows.length.toLocaleString('pt-BR')}
          </span>
          {isPhone ? (
            <PageSteps page={openPage} pages={pages} onChange={setPage} />
          ) : (
            <Pagination
              total={pages}
              value={openPage}
              onChange={setPage}
              size={40}
              styles={{ control: { fontSize: 'var(--mantine-font-size-sm)' } }}
              getControlProps={(control) => ({ 'aria-label': pageSteps[control] })}
            />
          )}
        </div>
      )}
    </div>
  );
}

const pageSteps = {
  first: 'Primeira página',
  previous: 'Página anterior',
  next: 'Próxima página',
  last: 'Última página',
};

type PageStepsProps = { page: number; pages: number; onChange: (page: number) => void };

const PageSteps = ({ page, pages, onChange }: PageStepsProps) => (
  <ActionIcon.Group>
    <ActionIcon
      variant="default"
      aria-label={pageSteps.previous}
      disabled={page === 1}
      onClick={() => onChange(page - 1)}
    >
      <IconChevronLeft size={20} aria-hidden />
    </ActionIcon>
    <ActionIcon
      variant="default"
      aria-label={pageSteps.next}
      disabled={page === pages}
      onClick={() => onChange(page + 1)}
    >
      <IconChevronRight size={20} aria-hidden />
    </ActionIcon>
  </ActionIcon.Group>
);

type View<Row> = Props<Row> & {
  shown: readonly Row[];
  sort: TableSort | null;
  onSortChange: (sort: TableSort | null) => void;
};

function toggled(selected: readonly string[], key: string): string[] {
  return selected.includes(key) ? selected.filter((one) => one !== key) : [...selected, key];
}

function SelectAll<Row>({ rows, rowKey, selection, label }: Omit<View<Row>, 'label'> & { label?: string }) {
  if (!selection) return null;
  const chosen = new Set(selection.selected);
  const keys = rows.map(rowKey);
  const isAll = keys.length > 0 && keys.every((key) => chosen.has(key));
  return (
    <Checkbox
      aria-label="Selecionar todos"
      label={label}
      checked={isAll}
      indeterminate={!isAll && keys.some((key) => chosen.has(key))}
      onChange={() => selection.onChange(isAll ? [] : keys)}
    />
  );
}

function Table<Row>(view: View<Row>) {
  const { label, columns, shown, rowKey, isMarked, onRowClick, selection, sort, onSortChange, minWidth } =
    view;
  const box = useRef<HTMLDivElement>(null);
  const top = useTopOnPage(box);
  const isLong = shown.length > LONGEST_WHOLE_TABLE;
  const virtualizer = useWindowVirtualizer({
    enabled: isLong,
    count: shown.length,
    estimateSize: () => 60,
    getItemKey: (index) => rowKey(shown[index]!),
    scrollMargin: top,
    overscan: 10,
  });
  const inSight = virtualizer.getVirtualItems();
  const indexes = isLong ? inSight.map((row) => row.index) : shown.map((_, index) => index);
  const before = isLong && inSight[0] ? inSight[0].start - top : 0;
  const after = isLong && inSight.length > 0 ? virtualizer.getTotalSize() - (inSight.at(-1)!.end - top) : 0;
  const chosen = new Set(selection?.selected);
  const columnCount = columns.length + (selection ? 1 : 0);

  return (
    <div ref={box} className={styles.box} data-wide={minWidth ? true : undefined}>
      <table
        className={styles.table}
        style={{ minWidth }}
        aria-label={label}
        aria-rowcount={shown.length + 1}
      >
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
        <tbody>
          {before > 0 && <SpacerRow height={before} columns={columnCount} />}
          {indexes.map((index) => {
            const row = shown[index]!;
            const key = rowKey(row);
            return (
              <tr
                key={key}
                ref={isLong ? virtualizer.measureElement : undefined}
                data-index={index}
                aria-rowindex={index + 2}
                data-selected={chosen.has(key) || undefined}
                data-marked={isMarked?.(row) || undefined}
                data-clickable={onRowClick ? true : undefined}
                tabIndex={onRowClick ? 0 : undefined}
                onClick={(event) => {
                  if (onRowClick && !isOwnTarget(event.target, event.currentTarget)) onRowClick(row);
                }}
                onKeyDown={(event) => {
                  if (onRowClick && event.key === 'Enter' && event.target === event.currentTarget)
                    onRowClick(row);
                }}
              >
                {selection && (
                  <td>
                    <Checkbox
                      aria-label="Selecionar linha"
                      checked={chosen.has(key)}
                      onChange={() => selection.onChange(toggled(selection.selected, key))}
                    />
                  </td>
                )}
                {columns.map((column) => (
                  <td key={column.key} data-align={column.align}>
                    {column.cell(row)}
                  </td>
                ))}
              </tr>
            );
          })}
          {after > 0 && <SpacerRow height={after} columns={columnCount} />}
        </tbody>
      </table>
    </div>
  );
}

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

function SortIcon({ sort }: { sort: TableSort | null }) {
  if (!sort) return <IconArrowsSort size={14} opacity={0.5} aria-hidden />;
  return sort.descending ? <IconArrowDown size={14} aria-hidden /> : <IconArrowUp size={14} aria-hidden />;
}

function Cards<Row>(view: View<Row>) {
  const { label, shown, rowKey, columns, selection, sort, onSortChange } = view;
  const sortable = columns.filter((column) => column.sortBy);
  const hasTools = shown.length > 1 && (sortable.length > 0 || selection);
  return (
    <>
      {hasTools && (
        <div className={styles.tools}>
          {selection && <SelectAll {...view} label="Todos" />}
          {sortable.length > 0 && (
            <NativeSelect
              aria-label="Ordenar por"
              leftSection={<IconArrowsSort size={16} aria-hidden />}
              rightSection={null}
              className={styles.sortField}
              value={sort?.key ?? ''}
              onChange={({ currentTarget: { value } }) =>
                onSortChange(value ? { key: value, descending: sort?.descending ?? false } : null)
              }
              data={[
                { value: '', label: 'Ordenar por…' },
                ...sortable.map((column) => ({ value: column.key, label: column.title })),
              ]}
            />
          )}
          {sort && (
            <ActionIcon
              variant="default"
              aria-label={sort.descending ? 'Ordem decrescente' : 'Ordem crescente'}
              onClick={() => onSortChange({ ...sort, descending: !sort.descending })}
            >
              <SortIcon sort={sort} />
            </ActionIcon>
          )}
        </div>
      )}
      {shown.length > LONGEST_WHOLE_TABLE ? (
        <VirtualList
          items={shown}
          itemKey={rowKey}
          label={label}
          gap={10}
          estimatedHeight={130}
          renderItem={(row) => <RowCard {...view} row={row} />}
        />
      ) : (
        <ul className={styles.cards} aria-label={label}>
          {shown.map((row) => (
            <li key={rowKey(row)}>
              <RowCard {...view} row={row} />
            </li>
          ))}
        </ul>
      )}
    </>
  );
}

function RowCard<Row>({ row, columns, rowKey, isMarked, onRowClick, selection }: View<Row> & { row: Row }) {
  const key = rowKey(row);
  const placeOf = (column: TableColumn<Row>, index: number) =>
    column.onPhone ?? (index === 0 ? 'title' : 'line');
  const inPlace = (place: string) => columns.filter((column, index) => placeOf(column, index) === place);
  const isSelected = selection?.selected.includes(key) ?? false;
  const title = inPlace('title').map((column) => <div key={column.key}>{column.cell(row)}</div>);
  return (
    <div
      className={styles.card}
      data-selected={isSelected || undefined}
      data-marked={isMarked?.(row) || undefined}
      data-clickable={onRowClick ? true : undefined}
    >
      {selection && (
        <Checkbox
          className={styles.check}
          aria-label="Selecionar linha"
          checked={isSelected}
          onChange={() => selection.onChange(toggled(selection.selected, key))}
        />
      )}
      <div className={styles.cardBody}>
        <div className={styles.cardHead}>
          {onRowClick ? (
            <button type="button" className={styles.cardTitle} onClick={() => onRowClick(row)}>
              {title}
            </button>
          ) : (
            <div className={styles.cardTitle}>{title}</div>
          )}
          {inPlace('corner').map((column) => (
            <div key={column.key} className={styles.corner}>
              {column.cell(row)}
            </div>
          ))}
        </div>
        <dl className={styles.values}>
          {inPlace('line').map((column) => (
            <CardLine key={column.key} title={column.title}>
              {column.cell(row)}
            </CardLine>
          ))}
          {inPlace('wide').map((column) => (
            <dd key={column.key} className={styles.wide}>
              {column.cell(row)}
            </dd>
          ))}
        </dl>
      </div>
    </div>
  );
}

function CardLine({ title, children }: { title: string; children: ReactNode }) {
  return (
    <>
      <dt>{title}</dt>
      <dd>{children}</dd>
    </>
  );
}
