/*
 * Renders sync runs as a table whose columns the caller defines, with one expandable row of steps.
 * It is generic over the run type, so a caller with richer runs can read its extra fields in its
 * cells.
 */
import { Table } from '@mantine/core';
import { IconChevronDown, IconChevronRight } from '@tabler/icons-react';
import { Fragment, type ReactNode, useState } from 'react';
import type { ServerSyncReport } from '../sync/syncReports';
import styles from './SyncReports.module.css';
import { SyncStepsTable } from './SyncStepsTable';

/**
 * The title is also the React key of header and cells, so titles must differ within one table.
 */
type Column<Run> = { title: string; cell: (run: Run) => ReactNode };

type Props<Run> = { label: string; runs: readonly Run[]; columns: readonly Column<Run>[] };

/** Loads of the catalog; a click opens one of them and shows its steps. */
export function SyncRunsTable<Run extends ServerSyncReport>({ label, runs, columns }: Props<Run>) {
  // A single id, so opening one run closes the one before. It stays valid when the runs are
  // refetched, as it does not depend on the position.
  const [openId, setOpenId] = useState<string | null>(null);
  return (
    <Table horizontalSpacing={6} className={styles.table} highlightOnHover stickyHeader aria-label={label}>
      <Table.Thead>
        <Table.Tr>
          <Table.Th aria-label="Abrir" w={28} px={0} />
          {columns.map(({ title }) => (
            <Table.Th key={title}>{title}</Table.Th>
          ))}
        </Table.Tr>
      </Table.Thead>
      <Table.Tbody>
        {runs.map((run) => {
          const isOpen = run.id === openId;
          const Marker = isOpen ? IconChevronDown : IconChevronRight;
          // The marker button has no handler of its own: its click bubbles to the row, which makes
          // the row work from the keyboard too. The steps cell spans one column more than the
          // caller's, for the marker.
          return (
            <Fragment key={run.id}>
              <Table.Tr className={styles.run} onClick={() => setOpenId(isOpen ? null : run.id)}>
                <Table.Td px={0}>
                  <button
                    type="button"
                    className={styles.marker}
                    aria-expanded={isOpen}
                    aria-label="Etapas desta carga"
                  >
                    <Marker size={16} aria-hidden />
                  </button>
                </Table.Td>
                {columns.map(({ title, cell }) => (
                  <Table.Td key={title}>{cell(run)}</Table.Td>
                ))}
              </Table.Tr>
              {isOpen && (
                <Table.Tr>
                  <Table.Td colSpan={columns.length + 1} className={styles.opened}>
                    <SyncStepsTable steps={run.steps ?? []} />
                  </Table.Td>
                </Table.Tr>
              )}
            </Fragment>
          );
        })}
      </Table.Tbody>
    </Table>
  );
}
