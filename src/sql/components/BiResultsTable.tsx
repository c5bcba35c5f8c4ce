import { Text } from '@mantine/core';
import { IconArrowDown, IconArrowUp } from '@tabler/icons-react';
import { type Range, useVirtualizer } from '@tanstack/react-virtual';
import { memo, useDeferredValue, useMemo, useRef, useState } from 'react';
import { SearchField } from '@/kit/fields/SearchField';
import parts from '@/kit/look/parts.module.css';
import { formatNumber } from '@/shared/numbers';
import type { SqlRow } from '../rules/biReply';
import { cellText } from '../rules/cellText';
import { type ResultSort, resultView } from '../rules/resultRows';
import styles from './BiResultsTable.module.css';

const ROW_HEIGHT = 34;
const CHARACTER_PX = 7.9;
const SAMPLE = 60;

type Props = {
  data?: readonly SqlRow[] | null;
  /** In the order of the query; those of the first row otherwise. */
  columns?: readonly string[];
  /** There were more rows than came. */
  isCut?: boolean;
  height?: number | string;
};

/** The rows of a query, searched and sorted here. Only those in sight are drawn. */
export function BiResultsTable({ data, columns: given, isCut, height = 'clamp(260px, 58vh, 720px)' }: Props) {
  const rows = data ?? [];
  // biome-ignore lint/correctness/useExhaustiveDependencies: the columns belong to the rows
  const columns = useMemo(() => given ?? Object.keys(data?.[0] ?? {}), [data]);
  if (rows.length === 0)
    return (
      <Text c="dimmed">
        {isCut
          ? 'O resultado é grande demais para ser mostrado. Escolha menos colunas ou textos menores.'
          : 'Nenhum resultado encontrado'}
      </Text>
    );
  return <Grid rows={rows} columns={columns} isCut={isCut} height={height} />;
}

type GridProps = { rows: readonly SqlRow[]; columns: readonly string[] } & Pick<Props, 'isCut' | 'height'>;

function Grid({ rows, columns, isCut, height }: GridProps) {
  const [search, setSearch] = useState('');
  const [sort, setSort] = useState<ResultSort | null>(null);
  const wanted = useDeferredValue(search);
  const box = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the columns belong to the rows
  const view = useMemo(() => resultView(rows, columns), [rows]);
  const shown = useMemo(() => view(wanted, sort), [view, wanted, sort]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the columns belong to the rows
  const template = useMemo(() => columns.map((column) => `${widthOf(column, rows)}px`).join(' '), [rows]);
  const virtualizer = useVirtualizer({
    count: shown.length,
    getScrollElement: () => box.current,
    estimateSize: () => ROW_HEIGHT,
    rangeExtractor: readyRows,
  });

  const drawn = virtualizer.getVirtualItems();

  return (
    <div className={styles.result}>
      <div className={parts.toolbar} data-spread>
        <SearchField
          value={search}
          onChange={setSearch}
          label="Buscar nos resultados"
          placeholder="Buscar nos resultados..."
        />
        <span className={parts.quiet} role="status">
          {formatNumber(shown.length)} de {formatNumber(rows.length)} registros
          {isCut && ' (resultado cortado: há mais registros do que estes)'}
        </span>
      </div>
      <section
        ref={box}
        className={styles.box}
        style={{ maxHeight: height }}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard
        tabIndex={0}
        aria-label="Resultados"
      >
        <table aria-rowcount={shown.length + 1} className={styles.table}>
          <thead className={styles.head}>
            <tr className={styles.row} style={{ gridTemplateColumns: template }}>
              {columns.map((column) => {
                const isSorted = sort?.column === column;
                const Icon = sort?.descending ? IconArrowDown : IconArrowUp;
                return (
                  <th
                    key={column}
                    aria-sort={isSorted ? (sort.descending ? 'descending' : 'ascending') : undefined}
                  >
                    <button
                      type="button"
                      title={column}
                      onClick={() => setSort({ column, descending: isSorted && !sort.descending })}
                    >
                      <span>{column}</span>
                      {isSorted && <Icon size={14} aria-hidden />}
                    </button>
                  </th>
                );
              })}
            </tr>
          </thead>
          <tbody
            style={{ height: virtualizer.getTotalSize() }}
            // Only the cell under the pointer needs its whole text: set on each, it would slow down scrolling.
            onPointerOver={({ target }) => {
              if (target instanceof HTMLTableCellElement) target.title = target.textContent;
            }}
          >
            {drawn.map(({ index, start }) => (
              <ResultRow
                key={index % drawn.length}
                row={rows[shown[index]!]!}
                columns={columns}
                template={template}
                index={index}
                start={start}
              />
            ))}
          </tbody>
        </table>
      </section>
    </div>
  );
}

type RowProps = {
  row: SqlRow;
  columns: readonly string[];
  template: string;
  index: number;
  start: number;
};

/** While the table scrolls, only the rows that come into sight are filled anew, in the places of those that left. */
const ResultRow = memo(({ row, columns, template, index, start }: RowProps) => (
  <tr
    aria-rowindex={index + 2}
    className={styles.row}
    style={{ gridTemplateColumns: template, transform: `translateY(${start}px)` }}
  >
    {columns.map((column) => (
      <td key={column}>{cellText(row[column])}</td>
    ))}
  </tr>
));

/** Always the same number of rows, so that each finds a place that another one left. */
function readyRows({ startIndex, endIndex, count }: Range): number[] {
  const length = Math.min(count, Math.ceil((endIndex - startIndex + 9) / 8) * 8);
  const first = Math.max(0, Math.min(startIndex - 4, count - length));
  return Array.from({ length }, (_, place) => first + place);
}

function widthOf(column: string, rows: readonly SqlRow[]): number {
  const longest = rows
    .slice(0, SAMPLE)
    .reduce((most, row) => Math.max(most, cellText(row[column]).length), column.length + 3);
  return Math.round(Math.min(300, Math.max(80, longest * CHARACTER_PX + 24)));
}
