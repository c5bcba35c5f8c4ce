/*
 * Lists the steps of one load, slowest first, with rows, duration and outcome. The step name is
 * the row key, so a name must occur once per load. Missing rows or durations show as 0.
 */
import { Table } from '@mantine/core';
import { IconCheck, IconX } from '@tabler/icons-react';
import { formatNumber } from '@/shared/numbers';
import type { SyncStepRecord } from '../rules/catalogLoad';
import { formatDurationMs, slowestFirst } from '../rules/syncReports';
import { StepName } from './StepName';
import styles from './SyncReports.module.css';

/**
 * Only the visible text is cut; the tooltip holds the full error. An error of 80 characters shows
 * its first 60.
 */
const SHOWN_ERROR_LENGTH = 60;

/**
 * A failed step with no error text, or an empty one, falls back to "erro", so the status cell is
 * not left with just an icon.
 */
export function SyncStepsTable({ steps }: { steps: SyncStepRecord[] }) {
  return (
    <Table horizontalSpacing={6} className={styles.table} aria-label="Etapas da carga">
      <Table.Thead>
        <Table.Tr>
          <Table.Th>Etapa</Table.Th>
          <Table.Th ta="right">Registros</Table.Th>
          <Table.Th ta="right">Duração</Table.Th>
          <Table.Th className={styles.state}>Status</Table.Th>
        </Table.Tr>
      </Table.Thead>
      <Table.Tbody>
        {slowestFirst(steps).map(({ step, rows, durationMs, ok, error }) => (
          <Table.Tr key={step}>
            <Table.Td>
              <StepName step={step} />
            </Table.Td>
            <Table.Td ta="right">{formatNumber(rows ?? 0)}</Table.Td>
            <Table.Td ta="right">{formatDurationMs(durationMs ?? 0)}</Table.Td>
            <Table.Td className={styles.state}>
              {ok ? (
                <span className={styles.good}>
                  <IconCheck size={14} aria-hidden /> ok
                </span>
              ) : (
                <span className={styles.bad} title={error}>
                  <IconX size={14} aria-hidden /> {(error || 'erro').slice(0, SHOWN_ERROR_LENGTH)}
                </span>
              )}
            </Table.Td>
          </Table.Tr>
        ))}
      </Table.Tbody>
    </Table>
  );
}
