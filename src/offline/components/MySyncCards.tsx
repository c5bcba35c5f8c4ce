/*
 * Gives users two views of their own catalog loads: the last one as reported on this device, and a
 * history fetched through a separate query. The first card reads the local report and takes the
 * sync action and its busy flag from the shared offline sync context, so a sync started elsewhere
 * also disables its button. The history card hands its rows to the expandable runs table. The two
 * queries are independent, so refreshing the local report does not refetch the history.
 */
import { Button, Group, Loader } from '@mantine/core';
import { IconCloudDownload } from '@tabler/icons-react';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { Section } from '@/kit/page/Section';
import { formatDateTime, formatDayMonth, formatTime } from '@/shared/dates';
import { formatDurationMs } from '../rules/syncReports';
import { useOfflineSyncContext } from '../sync/offlineSyncContext';
import { useLocalSyncReport, useMyOfflineSyncReports } from '../sync/syncReports';
import { RefreshButton } from './RefreshButton';
import styles from './SyncReports.module.css';
import { SyncRunsTable } from './SyncRunsTable';
import { SyncStatusBadge } from './SyncStatusBadge';
import { SyncStepsTable } from './SyncStepsTable';

export function MyLastSyncCard() {
  // The whole query is kept, not just its data, because RefreshButton needs its isFetching and
  // refetch.
  const local = useLocalSyncReport();
  // Without a report there is nothing to measure, so the tiles and the steps table give way to one
  // quiet line.
  const report = local.data;
  // Here issyncing both disables the button and swaps its icon for the loader, so a running sync
  // cannot be started again from this card.
  const { forceSync, syncStatus } = useOfflineSyncContext();
  return (
    <Section title="Meu último sync" description="Relatório local (deste dispositivo). Atualiza a cada 5s.">
      <Group gap={8}>
        <RefreshButton query={local} />
        <Button
          size="sm"
          px="sm"
          disabled={syncStatus.issyncing}
          onClick={() => forceSync()}
          leftSection={
            syncStatus.issyncing ? <Loader size={16} /> : <IconCloudDownload size={16} aria-hidden />
          }
        >
          Sincronizar agora
        </Button>
      </Group>
      {report ? (
        <>
          <KpiGrid>
            <KpiTile title="Duração total" value={formatDurationMs(report.totalMs)} />
            <KpiTile title="Etapas" value={report.steps.length} />
            <KpiTile
              title="Quando"
              value={`${formatDayMonth(report.finishedAt)} ${formatTime(report.finishedAt)}`}
            />
          </KpiGrid>
          <SyncStepsTable steps={report.steps} />
        </>
      ) : (
        <p className={styles.quiet}>Nenhum sync foi executado neste dispositivo ainda.</p>
      )}
    </Section>
  );
}

export function MySyncHistory() {
  // Fifteen runs at most are asked for. An empty list gets its own text, and a run without steps
  // counts as 0 in the last column.
  const reports = useMyOfflineSyncReports({ limit: 15 });
  return (
    <Section title="Histórico dos meus syncs" description="Últimas execuções salvas no servidor.">
      <QueryState query={reports} loading={<PageSpinner />}>
        {(runs) =>
          runs.length === 0 ? (
            <p className={styles.quiet}>Sem histórico ainda.</p>
          ) : (
            <div className={styles.scroll}>
              <SyncRunsTable
                label="Histórico dos meus syncs"
                runs={runs}
                columns={[
                  { title: 'Quando', cell: (run) => formatDateTime(run.started_at) },
                  { title: 'Status', cell: (run) => <SyncStatusBadge status={run.status} /> },
                  { title: 'Total', cell: (run) => formatDurationMs(run.total_ms) },
                  { title: 'Etapas', cell: (run) => run.steps?.length ?? 0 },
                ]}
              />
            </div>
          )
        }
      </QueryState>
    </Section>
  );
}
