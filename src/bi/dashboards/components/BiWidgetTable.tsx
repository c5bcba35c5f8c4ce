/*
 * Draws query rows as a table that can be sorted by clicking a header, with an optional line of
 * totals. The column settings drive header, alignment, format and totals, while the sort choice is
 * local state and leaves the given rows untouched. Only the first part of the sorted rows is
 * drawn, but totals are taken over all rows received. A note below tells when rows were left out.
 */
import { Text } from '@mantine/core';
import { IconArrowDown, IconArrowsSort, IconArrowUp } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { formatNumber } from '@/shared/numbers';
import type { SqlRow } from '@/sql/rules/biReply';
import { canTotal, compareCells, formatBiCellValue, settingOf, totalOf } from '../rules/cells';
import type { BiColumnSetting } from '../rules/records';
import styles from './BiWidget.module.css';

/** Beyond this a card of a dashboard is no place to read them, and drawing them would hold the others up. */
const MOST_SHOWN = 500;

type Props = {
  rows: readonly SqlRow[];
  columns: readonly string[];
  settings?: readonly BiColumnSetting[];
  isCut?: boolean;
};

export function BiWidgetTable({ rows, columns, settings, isCut }: Props) {
  // Null keeps the order in which the query returned the rows.
  const [sort, setSort] = useState<{ column: string; descending: boolean } | null>(null);
  // Follows the order of `columns`, not that of the stored settings, so settings for other columns
  // have no effect here.
  const shown = columns.map((column) => settingOf(column, settings));
  const sorted = useMemo(() => {
    if (!sort) return rows;
    const sign = sort.descending ? -1 : 1;
    // `toSorted` returns a copy, which keeps the parent's array intact. Sorting comes before the
    // cut to `MOST_SHOWN`, so with 1200 rows a new sort can bring different rows into view.
    return rows.toSorted((a, b) => sign * compareCells(a[sort.column], b[sort.column]));
  }, [rows, sort]);
  // A stored `showTotal` is not enough: the column must also pass `canTotal`, as it may have been
  // ticked before the settings changed. The first column shows the word "Total" unless it has a
  // sum of its own.
  const hasTotal = (setting: BiColumnSetting) => setting.showTotal && canTotal(setting);
  return (
    <>
      <table className={styles.table}>
        <thead>
          <tr>
            {shown.map(({ column, header, align }) => {
              // Decides what a click does: another column starts ascending, and the sorted one
              // switches between ascending and descending. No click leads back to the unsorted
              // order.
              const isSorted = sort?.column === column;
              const Icon = !isSorted ? IconArrowsSort : sort.descending ? IconArrowDown : IconArrowUp;
              return (
                <th
                  key={column}
                  style={{ textAlign: align as 'left' }}
                  aria-sort={isSorted ? (sort.descending ? 'descending' : 'ascending') : undefined}
                >
                  <button
                    type="button"
                    onClick={() => setSort({ column, descending: isSorted && !sort.descending })}
                  >
                    {header || column}
                    <Icon size={13} opacity={isSorted ? 1 : 0.35} aria-hidden />
                  </button>
                </th>
              );
            })}
          </tr>
        </thead>
        <tbody>
          {sorted.slice(0, MOST_SHOWN).map((row, index) => (
            <tr key={index}>
              {shown.map(({ column, align, format }) => {
                const text = formatBiCellValue(row[column], format);
                return (
                  <td key={column} title={text} style={{ textAlign: align as 'left' }}>
                    {text}
                  </td>
                );
              })}
            </tr>
          ))}
        </tbody>
        {shown.some(hasTotal) && (
          <tfoot>
            <tr>
              {shown.map((setting, index) => (
                <td key={setting.column} style={{ textAlign: setting.align as 'left' }}>
                  {hasTotal(setting)
                    ? formatBiCellValue(totalOf(rows, setting.column), setting.format)
                    : index === 0 && 'Total'}
                </td>
              ))}
            </tr>
          </tfoot>
        )}
      </table>
      {(isCut || rows.length > MOST_SHOWN) && (
        <Text size="xs" c="dimmed" mt={6}>
          {rows.length > MOST_SHOWN && `${MOST_SHOWN} de ${formatNumber(rows.length)} registros. `}
          {isCut && 'Resultado cortado: há mais registros do que os somados aqui.'}
        </Text>
      )}
    </>
  );
}
