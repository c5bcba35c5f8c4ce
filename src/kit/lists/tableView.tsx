import { Checkbox } from '@mantine/core';
import { IconArrowDown, IconArrowsSort, IconArrowUp } from '@tabler/icons-react';
import { memo, type ReactNode } from 'react';
import type { SortValue, TableSort } from './tableRows';

export type TableColumn<Row> = {
  key: string;
  title: string;
  cell: (row: Row) => ReactNode;
  /** Makes the column sortable. */
  sortBy?: (row: Row) => SortValue;
  align?: 'left' | 'right' | 'center';
  width?: number | string;
  /** What a row is known by: takes the width that the others leave. */
  isMain?: boolean;
  /** Place in the card on a phone: heading, line with the column's name, full width, upper corner, or nowhere. */
  onPhone?: 'title' | 'line' | 'wide' | 'corner' | 'hidden';
};

export type TableProps<Row> = {
  /** Names the table for screen readers. */
  label: string;
  columns: readonly TableColumn<Row>[];
  rows: readonly Row[];
  rowKey: (row: Row) => string;
  /** Tints rows that wait for somebody to act. */
  isMarked?: (row: Row) => boolean;
  onRowClick?: (row: Row) => void;
  /** What a tap opens under a row, in place of `onRowClick`; null for rows that have nothing more to tell. */
  detailsOf?: (row: Row) => ReactNode;
  selection?: {
    selected: readonly string[];
    onChange: (selected: string[]) => void;
    canSelect?: (row: Row) => boolean;
    /** Names the box of one row for screen readers. */
    rowLabel?: string;
  };
  initialSort?: TableSort;
  /** Shows pages of this many rows; without it all rows stand in one list, drawn as they come in sight. */
  pageSize?: number;
  /** More columns than fit: the table scrolls sideways, and its head no longer sticks. */
  minWidth?: number;
};

/** What is drawn of a table at the moment. */
export type TableView<Row> = TableProps<Row> & {
  shown: readonly Row[];
  sort: TableSort | null;
  onSortChange: (sort: TableSort | null) => void;
  /** The row whose details are open. */
  openRow: string | null;
};

/** What a tap on the row does, and what stands open under it. */
export function openingOf<Row>({ detailsOf, onRowClick, rowKey, openRow }: TableView<Row>, row: Row) {
  const details = detailsOf?.(row) ?? null;
  const isOpen = details !== null && rowKey(row) === openRow;
  return {
    onClick: onRowClick && (!detailsOf || details !== null) ? () => onRowClick(row) : undefined,
    isExpanded: details === null ? undefined : isOpen,
    details: isOpen ? details : null,
  };
}

/** Above this only the rows in sight are drawn. */
export const LONGEST_WHOLE_TABLE = 150;

type SelectAllProps<Row> = Omit<TableView<Row>, 'label'> & { label?: string };

/** Looks through all rows, which scrolling leaves as they are. */
export const SelectAll = memo(function SelectAll<Row>({
  rows,
  rowKey,
  selection,
  label,
}: SelectAllProps<Row>) {
  if (!selection) return null;
  const chosen = new Set(selection.selected);
  const keys = rows.filter(selection.canSelect ?? (() => true)).map(rowKey);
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
}) as <Row>(props: SelectAllProps<Row>) => ReactNode;

export function SortIcon({ sort }: { sort: TableSort | null }) {
  if (!sort) return <IconArrowsSort size={14} opacity={0.5} aria-hidden />;
  return sort.descending ? <IconArrowDown size={14} aria-hidden /> : <IconArrowUp size={14} aria-hidden />;
}
