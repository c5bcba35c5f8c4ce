/*
 * Lets administrators compare offline loads across sellers. The period and seller filters are
 * local state that feeds one report query, and its runs supply three things: the seller options,
 * the averages per step and the list of runs. The averages are therefore worked out here from the
 * fetched runs, and both sections always describe the same set.
 */
import { NativeSelect, Table } from '@mantine/core';
import { useState } from 'react';
import { QueryState } from '@/kit/lists/QueryState';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { Section } from '@/kit/page/Section';
import { formatDayMonth, formatTime } from '@/shared/dates';
import { asVendedorId } from '@/shared/ids';
import { formatNumber } from '@/shared/numbers';
import { aggregateSyncSteps, formatDurationMs, sellerLabel, slowestFirst } from '../rules/syncReports';
import { type TenantSyncReport, useTenantOfflineSyncReports } from '../sync/syncReports';
import { StepName } from './StepName';
import styles from './SyncReports.module.css';
import { SyncRunsTable } from './SyncRunsTable';
import { SyncStatusBadge } from './SyncStatusBadge';

/**
 * The values are strings because a native select deals in strings; they are turned into numbers
 * when the query is built.
 */
const PERIODS = [
  { value: '1', label: 'Últimas 24h' },
  { value: '7', label: 'Últimos 7 dias' },
  { value: '30', label: 'Últimos 30 dias' },
];
/**
 * Goes to the query as its limit. The averages and the number of runs in the heading rest on what
 * comes back, not on a separate total.
 */
const MOST_RUNS = 300;
/**
 * Applies to the averages table; an opened run still lists all its steps.
 */
const SHOWN_STEPS = 10;
/**
 * Passed to sellerLabel for the runs table; the seller select calls it without a length.
 */
const SHORT_ID = 8;

/**
 * Builds the choices from the loaded runs, so no separate seller query is needed.
 */
function sellerOptions(runs: readonly TenantSyncReport[]) {
  // The Map leaves one entry per seller, and runs without a seller id are skipped by the empty
  // array. For runs of A, B and A again the result is A, B: A keeps its first place but takes the
  // label of its last run.
  const labels = new Map(
    runs.flatMap((run) => (run.vendedor_id ? [[run.vendedor_id, sellerLabel(run)]] : [])),
  );
  // The empty value stands for no filter and comes first, so it is there even before any run has
  // loaded.
  return [{ value: '', label: 'Todos' }, ...[...labels].map(([value, label]) => ({ value, label }))];
}

/** For the company's administrators: who waits long for a catalog, and for which part of it. */
export function TenantSyncAdminPanel() {
  const [fromDays, setFromDays] = useState('7');
  const [vendedorId, setVendedorId] = useState('');
  // Changing either select changes these arguments. With the initial state the query gets 7 days
  // and a null seller; an empty string must become null here, as it is not an id.
  const reports = useTenantOfflineSyncReports({
    fromDays: Number(fromDays),
    vendedorId: vendedorId ? asVendedorId(vendedorId) : null,
    limit: MOST_RUNS,
  });
  return (
    <Section
      title="Painel Admin — Cargas offline do tenant"
      description="Compare tempos e volumes entre vendedores."
    >
      <div className={styles.filters}>
        <NativeSelect
          label="Período"
          data={PERIODS}
          value={fromDays}
          onChange={(event) => setFromDays(event.currentTarget.value)}
        />
        <NativeSelect
          label="Vendedor"
          data={sellerOptions(reports.data ?? [])}
          value={vendedorId}
          onChange={(event) => setVendedorId(event.currentTarget.value)}
        />
      </div>
      <QueryState query={reports} loading={<PageSpinner />}>
        {(runs) => (
          <>
            <SlowestSteps runs={runs} />
            <Runs runs={runs} />
          </>
        )}
      </QueryState>
    </Section>
  );
}

function SlowestSteps({ runs }: { runs: TenantSyncReport[] }) {
  // The cut keeps the first ten, so the heading relies on aggregateSyncSteps returning the slowest
  // first. With no steps at all the empty text replaces the table.
  const steps = aggregateSyncSteps(runs).slice(0, SHOWN_STEPS);
  return (
    <div>
      <h3 className={styles.label}>Etapas mais lentas (média)</h3>
      {steps.length === 0 ? (
        <p className={styles.quiet}>Sem dados no período.</p>
      ) : (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls what has the focus
        <section className={styles.scroll} tabIndex={0} aria-label="Etapas mais lentas">
          <Table horizontalSpacing={6} className={styles.table}>
            <Table.Thead>
              <Table.Tr>
                <Table.Th>Etapa</Table.Th>
                <Table.Th ta="right">Duração média</Table.Th>
                <Table.Th ta="right">Registros médios</Table.Th>
                <Table.Th ta="right">Execuções</Table.Th>
                <Table.Th ta="right">Erros</Table.Th>
              </Table.Tr>
            </Table.Thead>
            <Table.Tbody>
              {steps.map(({ step, avgMs, avgRows, runs: count, errors }) => (
                <Table.Tr key={step}>
                  <Table.Td>
                    <StepName step={step} />
                  </Table.Td>
                  <Table.Td ta="right">{formatDurationMs(avgMs)}</Table.Td>
                  <Table.Td ta="right">{formatNumber(avgRows)}</Table.Td>
                  <Table.Td ta="right">{count}</Table.Td>
                  <Table.Td ta="right" className={errors > 0 ? styles.bad : undefined}>
                    {errors}
                  </Table.Td>
                </Table.Tr>
              ))}
            </Table.Tbody>
          </Table>
        </section>
      )}
    </div>
  );
}

/**
 * Used directly as a column's cell, so it takes a whole run and picks out the steps.
 */
function slowestStep({ steps }: TenantSyncReport) {
  // A run without steps, or with an empty list, leaves slowest undefined, and the cell shows a
  // dash.
  const [slowest] = slowestFirst(steps ?? []);
  return slowest ? `${slowest.step} (${formatDurationMs(slowest.durationMs ?? 0)})` : '—';
}

/**
 * The heading gives the count even at 0, when the table itself is left out.
 */
const Runs = ({ runs }: { runs: TenantSyncReport[] }) => (
  <div>
    <h3 className={styles.label}>Execuções ({runs.length})</h3>
    {runs.length > 0 && (
      <div className={styles.runs}>
        <SyncRunsTable
          label="Execuções"
          runs={runs}
          columns={[
            { title: 'Vendedor', cell: (run) => sellerLabel(run, SHORT_ID) },
            {
              title: 'Quando',
              cell: (run) => `${formatDayMonth(run.started_at)} ${formatTime(run.started_at)}`,
            },
            { title: 'Status', cell: (run) => <SyncStatusBadge status={run.status} /> },
            { title: 'Total', cell: (run) => formatDurationMs(run.total_ms) },
            { title: 'Etapa mais lenta', cell: slowestStep },
          ]}
        />
      </div>
    )}
  </div>
);
