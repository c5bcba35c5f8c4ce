/*
 * Draws sync runs as a table with their status, record counts, duration and, where there are any,
 * error details. The caller owns the data and may add an action column; nothing is fetched or kept
 * here. The error marker in the duration column and the details of a row both rest on errorTexts,
 * so they agree on which runs have errors.
 */
import { Badge, Code, Loader, Stack, Text } from '@mantine/core';
import { IconAlertCircle } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { DataTable } from '@/kit/lists/DataTable';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import type { Tone } from '@/kit/marks/tones';
import { formatDayMonth, formatTime } from '@/shared/dates';
import { errorTexts, runSourceLabel, type SyncRun, secondsBetween } from '../rules/syncRun';

/**
 * Looked up with the raw status text; one without an entry gets the 'neutral' tone in the status
 * column.
 */
const tones: Record<string, Tone> = { running: 'info', success: 'success', error: 'danger' };

/**
 * The array order is the display order. With "as const" each field stays a literal column name,
 * which lets Records index a run with it in a typed way.
 */
const counts = [
  { field: 'records_updated', sign: '~', color: 'var(--info)' },
  { field: 'records_deactivated', sign: '⊘', color: 'var(--orange)' },
  { field: 'records_errors', sign: '✗', color: 'var(--danger)' },
] as const;

/**
 * With 12 inserted, 3 updated, 0 deactivated, 1 error and a total of 16 this reads "+12 ~3 ✗1 /
 * 16". Inserted and total appear even at zero; the counts between them are left out unless above
 * zero.
 */
function Records({ run }: { run: SyncRun }) {
  return (
    <span style={{ whiteSpace: 'nowrap' }}>
      <span style={{ color: 'var(--success)' }}>+{run.records_inserted}</span>{' '}
      {counts
        .filter(({ field }) => run[field] > 0)
        .map(({ field, sign, color }) => (
          <span key={field} style={{ color }}>
            {sign}
            {run[field]}{' '}
          </span>
        ))}
      <span className={parts.quiet}>/ {run.records_total}</span>
    </span>
  );
}

/**
 * Handed to DataTable as a plain function of the row, not used as a component. A run without error
 * texts gives null instead of a heading over nothing. Line breaks inside a text are kept by
 * pre-wrap, which matters for the indented JSON that errorTexts can produce.
 */
function errorDetails({ error_details }: SyncRun) {
  const texts = errorTexts(error_details);
  if (texts.length === 0) return null;
  return (
    <Stack gap="xs" mt="xs">
      <Text fw={600}>Detalhes do erro</Text>
      {texts.map((text) => (
        <Code key={text} block style={{ whiteSpace: 'pre-wrap' }}>
          {text}
        </Code>
      ))}
    </Stack>
  );
}

/**
 * Without actionOf the action column is left out altogether, not shown empty.
 */
type Props = { runs: readonly SyncRun[]; actionOf?: (run: SyncRun) => ReactNode };

export function SyncRunsTable({ runs, actionOf }: Props) {
  return (
    <DataTable
      label="Logs de sincronização"
      rows={runs}
      rowKey={({ id }) => id}
      detailsOf={errorDetails}
      minWidth={900}
      columns={[
        {
          key: 'tipo',
          title: 'Tipo',
          onPhone: 'line',
          cell: ({ source_type }) => <Badge variant="default">{runSourceLabel(source_type)}</Badge>,
        },
        {
          key: 'fonte',
          title: 'Fonte',
          isMain: true,
          onPhone: 'title',
          cell: ({ source_name }) => source_name,
        },
        { key: 'destino', title: 'Destino', cell: ({ target_table }) => target_table ?? '-' },
        {
          key: 'status',
          title: 'Status',
          // The label is the status as stored, untranslated. The loader marks the running state,
          // in addition to the tone.
          cell: ({ status }) => (
            <span className={parts.line} style={{ display: 'inline-flex' }}>
              <StatusPill size="sm" tone={tones[status] ?? 'neutral'} label={status} />
              {status === 'running' && <Loader size={14} aria-hidden />}
            </span>
          ),
        },
        { key: 'registros', title: 'Registros', cell: (run) => <Records run={run} /> },
        {
          key: 'inicio',
          title: 'Início',
          cell: ({ started_at }) => `${formatDayMonth(started_at)} ${formatTime(started_at)}`,
        },
        {
          key: 'duracao',
          title: 'Duração',
          // A run that hasn't finished has no duration and shows a dash. The icon depends on the
          // details and not on the status, so a successful run that recorded errors carries it as
          // well.
          cell: ({ started_at, finished_at, error_details }) => (
            <span className={parts.line} style={{ display: 'inline-flex' }}>
              {secondsBetween(started_at, finished_at) ?? '-'}
              {errorTexts(error_details).length > 0 && (
                <IconAlertCircle size={16} color="var(--danger)" aria-label="Com erros" />
              )}
            </span>
          ),
        },
        ...(actionOf ? [{ key: 'acoes', title: 'Ação', onPhone: 'corner' as const, cell: actionOf }] : []),
      ]}
    />
  );
}
