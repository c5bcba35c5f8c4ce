import { Table } from '@mantine/core';
import { valueText } from '@/shared/text';
import styles from './RowsTable.module.css';

type Rows = readonly Readonly<Record<string, unknown>>[];

type Props = {
  label: string;
  rows: Rows;
  /** Those of the first row when left out. */
  columns?: readonly string[];
  maxHeight?: number;
  isDoubtful?: (row: number, column: string) => boolean;
};

/** A few rows as they are stored, to look at before or after they travel. */
export function RowsTable({ label, rows, columns, maxHeight = 400, isDoubtful }: Props) {
  const names = columns ?? Object.keys(rows[0] ?? {});
  return (
    <section
      className={styles.box}
      style={{ maxHeight }}
      aria-label={label}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard
      tabIndex={0}
    >
      <Table>
        <Table.Thead>
          <Table.Tr>
            {names.map((name) => (
              <Table.Th key={name}>{name}</Table.Th>
            ))}
          </Table.Tr>
        </Table.Thead>
        <Table.Tbody>
          {rows.map((row, place) => (
            <Table.Tr key={place}>
              {names.map((name) => (
                <Table.Td
                  key={name}
                  className={isDoubtful?.(place, name) ? styles.doubtful : undefined}
                  title={valueText(row[name] ?? null)}
                >
                  {row[name] === null || row[name] === undefined ? (
                    <em className={styles.missing}>null</em>
                  ) : (
                    valueText(row[name])
                  )}
                </Table.Td>
              ))}
            </Table.Tr>
          ))}
        </Table.Tbody>
      </Table>
    </section>
  );
}
