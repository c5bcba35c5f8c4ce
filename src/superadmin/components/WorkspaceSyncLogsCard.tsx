/*
 * Shows one company's synchronisation history as a read-only table. The card hands its tenant id
 * to the query hook, QueryState stands between that query and the table, and DataTable draws each
 * log through the column list. The row type is derived from what the hook returns, so a column
 * that reads a field the hook does not supply fails to compile.
 */
import { Badge } from '@mantine/core';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import { Section } from '@/kit/page/Section';
import { formatLogTime } from '@/shared/dates';
import { useWorkspaceSyncLogs } from '../data/workspaceSync';

type Log = NonNullable<ReturnType<typeof useWorkspaceSyncLogs>['data']>[number];

/**
 * Only these two statuses have a mark of their own; the status column supplies a fallback for the
 * rest.
 */
const marks: Record<string, [mark: string, color: string]> = {
  success: ['✓', 'blue'],
  error: ['✗', 'red'],
};

/**
 * `color` is the name of a CSS variable without its dashes: 'danger' becomes `var(--danger)`.
 */
const count = (key: string, title: string, color: string, of: (log: Log) => number): TableColumn<Log> => ({
  key,
  title,
  align: 'right',
  cell: (log) => <span style={{ color: `var(--${color})` }}>{of(log)}</span>,
});

const columns: readonly TableColumn<Log>[] = [
  {
    key: 'data',
    title: 'Data',
    onPhone: 'title',
    cell: ({ started_at }) => (started_at ? formatLogTime(started_at) : '—'),
  },
  {
    key: 'fonte',
    title: 'Fonte',
    cell: ({ source_type }) => (
      <Badge variant="outline" color="gray">
        {source_type || 'db'}
      </Badge>
    ),
  },
  { key: 'tabela', title: 'Tabela', cell: (log) => log.target_table || log.source_name || '—' },
  {
    key: 'status',
    title: 'Status',
    cell: ({ status }) => {
      // An unlisted status keeps its own text: 'running' would show as "… running" in gray.
      const [mark, color] = marks[status] ?? ['…', 'gray'];
      return (
        <Badge variant="light" color={color}>
          {mark} {status}
        </Badge>
      );
    },
  },
  {
    key: 'registros',
    title: 'Registros',
    align: 'right',
    // `??` lets a total of 0 show as 0 and turns only a missing one into a dash, while the three
    // counts beside it show 0 when missing.
    cell: ({ records_total }) => records_total ?? '—',
  },
  count('inseridos', 'Inseridos', 'success', (log) => log.records_inserted ?? 0),
  count('atualizados', 'Atualizados', 'info', (log) => log.records_updated ?? 0),
  count('erros', 'Erros', 'danger', (log) => log.records_errors ?? 0),
];

export const WorkspaceSyncLogsCard = ({ tenantId }: { tenantId: string }) => (
  <Section
    plain
    title="Logs de Sincronização"
    description="Histórico detalhado de todas as sincronizações realizadas"
  >
    <QueryState
      query={useWorkspaceSyncLogs(tenantId)}
      empty={{ title: 'Nenhum log de sincronização encontrado' }}
    >
      {(logs) => (
        <DataTable label="Logs de Sincronização" rows={logs} rowKey={({ id }) => id} columns={columns} />
      )}
    </QueryState>
  </Section>
);
