import { ActionIcon, NativeSelect } from '@mantine/core';
import { IconArrowsSort } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { toggled } from '@/shared/toggled';
import styles from './DataTable.module.css';
import { RowTick } from './RowTick';
import {
  LONGEST_WHOLE_TABLE,
  openingOf,
  SelectAll,
  SortIcon,
  type TableColumn,
  type TableView,
} from './tableView';
import { VirtualList } from './VirtualList';

/** The rows of a table where there is no room for columns. */
export function PhoneCards<Row>(view: TableView<Row>) {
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

function RowCard<Row>({ row, ...view }: TableView<Row> & { row: Row }) {
  const { columns, rowKey, isMarked, selection } = view;
  const { onClick, isExpanded, details } = openingOf(view, row);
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
      data-clickable={onClick ? true : undefined}
    >
      {selection && (
        <RowTick
          className={styles.check}
          aria-label={selection.rowLabel ?? 'Selecionar linha'}
          disabled={selection.canSelect?.(row) === false}
          checked={isSelected}
          onChange={() => selection.onChange(toggled(selection.selected, key))}
        />
      )}
      <div className={styles.cardBody}>
        <div className={styles.cardHead}>
          {onClick ? (
            <button type="button" className={styles.cardTitle} aria-expanded={isExpanded} onClick={onClick}>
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
          {inPlace('line').map((column) => {
            const value = column.cell(row);
            // A dash fills a place in a table; here a missing value goes with its name.
            return value === '-' || value === '—' ? null : (
              <CardLine key={column.key} title={column.title}>
                {value}
              </CardLine>
            );
          })}
        </dl>
        {inPlace('wide').map((column) => (
          <div key={column.key} className={styles.wide}>
            {column.cell(row)}
          </div>
        ))}
        {details}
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
