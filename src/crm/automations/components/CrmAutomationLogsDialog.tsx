/*
 * Shows the recorded runs of one automation as a table in a dialog. The query is made for the
 * given id, its state is handled around the table, and the rows appear in the order in which they
 * arrive, with no sorting here. The dialog has no closed state of its own: it is open for as long
 * as the parent renders it.
 */
import { IconHistory } from '@tabler/icons-react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate, formatTimeWithSeconds } from '@/shared/dates';
import { countOf } from '@/shared/text';
import { useCrmAutomationLogs } from '../data/automations';
import { automationLogStatus } from '../rules/automations';

const moment = (value: string) => `${formatDate(value)} ${formatTimeWithSeconds(value)}`;
/**
 * An entity type that isn't listed is shown by its raw name.
 */
const kinds: Record<string, string> = { opportunity: 'Oportunidade', lead: 'Lead' };
/**
 * Counts the entries of a list and the keys of an object alike: a list of three gives 3. Null
 * would throw, so the caller checks for it first.
 */
const sizeOf = (actions: unknown) => Object.keys(actions as object).length;

/** What a rule has done, the newest first. */
export const CrmAutomationLogsDialog = ({ id, onClose }: { id: string; onClose: () => void }) => (
  <ViewDialog opened onClose={onClose} title="Histórico de Execuções" size="xl">
    <QueryState
      query={useCrmAutomationLogs(id)}
      empty={{ icon: IconHistory, title: 'Nenhuma execução registrada' }}
    >
      {(logs) => (
        <DataTable
          label="Execuções"
          rows={logs}
          rowKey={(log) => log.id}
          columns={[
            { key: 'time', title: 'Data/Hora', cell: ({ executed_at }) => moment(executed_at) },
            {
              key: 'status',
              title: 'Status',
              cell: ({ status }) => <StatusPill size="sm" {...automationLogStatus(status)} />,
            },
            {
              key: 'entity',
              title: 'Entidade',
              // The first eight characters of the id are enough to tell rows apart at a glance.
              cell: ({ entity_type, entity_id }) =>
                `${kinds[entity_type] ?? entity_type}: ${entity_id.slice(0, 8)}...`,
            },
            {
              key: 'actions',
              title: 'Ações Executadas',
              // A missing value shows a dash, whereas an empty list is still counted, as zero.
              cell: ({ actions_executed }) =>
                actions_executed ? countOf(sizeOf(actions_executed), 'ação', 'ações') : '-',
            },
            { key: 'error', title: 'Erro', cell: ({ error_message }) => error_message ?? '-' },
          ]}
        />
      )}
    </QueryState>
  </ViewDialog>
);
